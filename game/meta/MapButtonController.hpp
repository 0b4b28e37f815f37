#pragma once
#include "engine/text/Text.hpp"
#include "engine/ui/Widgets.hpp"

namespace Core::UI {

// One level on the map's path.
class MapButtonController : public Component {
 public:
  Event<int> OnEntryButtonClick;

  // Once; what changes later comes by Refresh.
  void Initialize(int levelNo, bool hasGift, bool hasLuckyWheel, bool hasGlow);
  void Refresh(bool hasGift, bool hasLuckyWheel, bool hasGlow);
  // A look that is not given stays as it is.
  void SetSpecialSprite(Ref<Sprite> activeSprite, Ref<Sprite> passiveSprite, Ref<Sprite> currentSprite);
  void SetCurrent();
  // A skipped level looks locked, and opens all the same.
  void SetActive(bool isActive, bool isSkipped);
  // Shown once, when the player gets here.
  void OpenLevel();

  int LevelNo() const { return _levelNo; }
  bool IsLevelOpen() const { return isLevelOpen; }
  void SetIsGiftActive(bool on) { SetMarker(_giftTemplate, giftMarker, on); }
  void SetIsLuckyWheelActive(bool on) { SetMarker(_luckyWheelTemplate, luckyWheelMarker, on); }

 private:
  void OnClick();
  void Show(Ref<Sprite> look);
  void SetMarker(Ref<SceneObject> markerTemplate, Ref<SceneObject>& marker, bool on);

  Ref<Sprite> _activeButtonSprite, _passiveButtonSprite, _currentButtonSprite;
  Ref<Button> _entryButton;
  Ref<Image> _activeButtonImage;
  Ref<TextGraphic> _levelNoText;
  Ref<SceneObject> _giftTemplate, _luckyWheelTemplate, _glowEffect, _nextLevelVFX;
  Ref<SceneObject> _nextLevelPivot;  // hidden by the effect

  int _levelNo = 999;
  bool isLevelOpen = false;
  Ref<SceneObject> giftMarker, luckyWheelMarker;

  COMPONENT(MapButtonController, Component)
};

}  // namespace Core::UI

namespace Core::Configs {

struct MapButtonInfo {
  Ref<UI::MapButtonController> Controller;
  Vector2 PositionToViewRect;  // as the map's content sees it
};

}  // namespace Core::Configs
