#pragma once
#include "engine/ui/Widgets.hpp"
#include "game/analytics/Variants.hpp"
#include "game/config/CrossPromo.hpp"
#include "game/features/promotion/CrossPromoConfig.hpp"

namespace Core::UI {

// A large place that shows another of the maker's games: after some levels, and at the end of the map.
class BigCrossPromoController : public Component {
 public:
  // Whether there is a game to show after the level.
  bool IsCrossPromoTime = false;
  Models::CrossPromo::OtherGame CrossPromoGame;
  // Otherwise it is hidden.
  bool HasGame() const { return !bigCrossPromoInfos.empty(); }

  void InitializeWithLevel(int levelIndex);
  void Initialize();  // with any game, by their rates
  void Initialize(int gameIndex);

  void OnStarted() override;

 private:
  void OpenPromoGame();

  List<Ref<SceneObject>> crossPromoRoots;
  Models::Analytics::Variants::CrossPromoPlace variant =
      Models::Analytics::Variants::CrossPromoPlace::none;  // where it stands
  Ref<Button> promoButton;
  OrderedMap<std::string, std::string> overriddenTokensByGames;  // games whose links are made from a tracker token
  List<Ref<SceneObject>> bigCrossPromoInstances;
  List<Models::CrossPromoInfo> bigCrossPromoInfos;
  int _levelIndex = 0;
  bool useLevelInTag = false;

  COMPONENT(BigCrossPromoController, Component)
};

}  // namespace Core::UI
