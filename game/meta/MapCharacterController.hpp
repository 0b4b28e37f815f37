#pragma once
#include "engine/ui/Widgets.hpp"
#include "game/meta/SubContentFitter.hpp"

namespace Core::Configs {
struct MapCharacterInfo;
}

namespace Core::UI {

// A figure that stands beside the map's path.
class MapCharacterController : public Component {
 public:
  Ref<Sprite> InfoImage;  // its face, wherever it is shown
  List<std::string> InfoCardKeys;
  Ref<Utility::SubContentFitter> Fitter;

  void SetActive(bool isActive);

 private:
  Ref<Graphic> passive, active;

  COMPONENT(MapCharacterController, Component)
};

// The place for a figure, to be tapped once the player has passed it.
class MapCharacterButtonController : public Component {
 public:
  Event<Ref<Sprite>, const std::string&> OnButtonClick;
  int Index = 0;

  void InitializeCharacter(Configs::MapCharacterInfo& characterInfo);
  void SetActive(bool isActive);

  void OnCreated() override;

 private:
  bool isLeftButton = true, isCharacterActive = false;
  Ref<Button> button;
  Ref<MapCharacterController> character;
  std::string infoCardKey;

  COMPONENT(MapCharacterButtonController, Component)
};

}  // namespace Core::UI
