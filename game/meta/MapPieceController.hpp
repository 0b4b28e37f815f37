#pragma once
#include "game/meta/MapButtonController.hpp"
#include "game/meta/MapCharacterController.hpp"
#include "game/ui/framework/Controller.hpp"

namespace Core::UI {

using namespace PellucorGames::WexmoorCore;

class MapPieceView : public Standalone<EmptyView> {
 public:
  List<Ref<MapButtonController>> ActiveMapButtons;  // along the path
  List<Ref<MapCharacterButtonController>> ActiveCharacterButtons;

  COMPONENT(MapPieceView, Standalone<EmptyView>)
};

// One page of the map. What it shows follows the player's profile, also while the page is out of sight.
class MapPieceController : public ViewController<MapPieceView> {
 public:
  Event<int> OnMapButtonClick;
  Event<Ref<Sprite>, const std::string&> OnCharacterButtonClick;
  OrderedMap<int, Configs::MapButtonInfo> ButtonCache;  // by level

  const List<Ref<MapCharacterButtonController>>& MapCharacterButtons() const { return view->ActiveCharacterButtons; }

  // Once it has its size and place: nothing is measured again later.
  void InitializeSubElements(int minLevelIndex, int maxPossibleLevelIndex,
                             const List<Configs::MapCharacterInfo*>& characters, Ref<SceneObject> scrollableContainer);
  void UpdateSubElements();
  void UpdateGiftStates();

  void AddHandlers() override;

 private:
  void FitIntoPage(Component& part, const char* complaint);

  COMPONENT(MapPieceController, ViewController<MapPieceView>)
};

}  // namespace Core::UI
