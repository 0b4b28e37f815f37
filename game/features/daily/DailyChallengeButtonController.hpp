#pragma once
#include "engine/text/Text.hpp"
#include "engine/time/Date.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/player/UserModel.hpp"

namespace Core::UI {

// The daily challenge's button on the home screen: ready, resting with a countdown, or locked until some level.
class DailyChallengeButtonController : public Component {
 public:
  Event<> OnButtonClick;
  bool IsLevelLocked = true, IsCooldownActive = false;

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void OnUserUpdate(const Models::UserModel& user);
  void OnCooldownStateChanged(bool isCooldownActive);
  void OnCooldownTimeChanged(TimeSpan remaining);
  void SetLocalizedTexts();
  void Refresh();
  void ButtonClickListener();

  Ref<SceneObject> _activeCtrl, _inactiveCtrl, _cooldownCtrl, _disabledCtrl;
  Ref<TextGraphic> _cooldownTimer, _disabledText;
  Ref<Button> _button;

  COMPONENT(DailyChallengeButtonController, Component)
};

}  // namespace Core::UI
