#pragma once
#include "engine/text/Text.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/foundation/dreskel/AudioManager.hpp"

namespace Core::UI {

// A switch that shows its state by its picture.
class SettingsCheckButtonController : public Component {
 public:
  // Tells the state; not for the first time means that the player has tapped, and it changes first.
  using Handler = std::function<bool(bool init)>;

  void Initialize(Handler handler);
  // One of the player's switches for sounds and vibration.
  void Initialize(bool (Managers::AudioManager::*isOn)(), void (Managers::AudioManager::*set)(bool));
  bool IsOn() const { return _isOn; }
  void SetIsOn(bool on);

  void OnValidate() override;
  void OnCreated() override;

 private:
  Ref<Sprite> onSprite, offSprite;
  Ref<Image> icon;
  Ref<SceneObject> offFace;  // behind the icon while it is off
  Ref<Button> checkButton;
  Handler OnButtonClick;
  bool _isOn = false;

  COMPONENT(SettingsCheckButtonController, Component)
};

// A button that pays something for its first tap.
class SettingsRewardButtonController : public Component {
 public:
  Event<> OnButtonClick;  // before the reward

  void Initialize(bool isRewardValid, int rewardAmount, const std::string& rewardType);

  void OnCreated() override;

 private:
  void ShowReward();
  void PayOnce();

  Ref<Button> _button;
  Ref<TextGraphic> _rewardText;
  Ref<SceneObject> _titleText, _rewardContainer;
  bool _alignTextToCenter = false;  // once the reward is gone
  bool isValid = false;             // it is still to be paid
  std::string reward;               // the profile's name for it
  int amount = 0;

  COMPONENT(SettingsRewardButtonController, Component)
};

}  // namespace Core::UI
