/*
 * Runs a switch and a button that pays a reward. The switch takes its state from a handler:
 * Initialize asks for it, a tap has it changed, and SetIsOn shows the answer. The reward button
 * raises its event first, then pays if the reward is still due, hides it and starts the
 * celebration.
 */
#include "game/features/settings/SettingsButtons.hpp"

#include "game/player/ProfileManager.hpp"
#include "game/ui/UIManager.hpp"
#include "game/ui/popups/RewardAnimationController.hpp"

namespace Core::UI {

FIELDS(SettingsCheckButtonController, onSprite, offSprite, icon, offFace, checkButton)
FIELDS(SettingsRewardButtonController, OnButtonClick, _button, _rewardText, _titleText, _rewardContainer,
       _alignTextToCenter)

// The switch.

void SettingsCheckButtonController::OnValidate() {
  // Fills only what is empty, so a button or picture already chosen is kept.
  if (!checkButton) checkButton = object->Get<Button>();
  if (icon && !icon->sprite) icon->sprite = onSprite;
}
void SettingsCheckButtonController::OnCreated() {
  checkButton->click.Add(this, [this] {
    // A tap before Initialize finds no handler and does nothing.
    if (OnButtonClick) SetIsOn(OnButtonClick(false));
  });
}

void SettingsCheckButtonController::Initialize(Handler handler) {
  OnButtonClick = std::move(handler);
  // The handler is called right here, so it must not be empty.
  SetIsOn(OnButtonClick(true));
}
void SettingsCheckButtonController::Initialize(bool (Managers::AudioManager::*isOn)(),
                                               void (Managers::AudioManager::*set)(bool)) {
  Initialize([=](bool init) {
    auto& audio = *Managers::AudioManager::Instance();
    // A tap while the setting is on calls set(false); the state is then read back, so the picture
    // shows what the AudioManager really holds.
    if (!init) (audio.*set)(!(audio.*isOn)());
    return (audio.*isOn)();
  });
}
void SettingsCheckButtonController::SetIsOn(bool on) {
  _isOn = on;
  icon->sprite = on ? onSprite : offSprite;
  if (offFace) offFace->SetActive(!on);
}

// The reward.

// It is paid for the tap, also where the phone cannot open the page or share.
void SettingsRewardButtonController::OnCreated() {
  _button->click.Add(this, [this] {
    OnButtonClick.RaiseGuarded();
    if (isValid) PayOnce();
  });
}

void SettingsRewardButtonController::Initialize(bool isRewardValid, int rewardAmount, const std::string& rewardType) {
  isValid = isRewardValid, amount = rewardAmount, reward = rewardType;
  _rewardText->SetText("+" + std::to_string(amount));
  ShowReward();
}

void SettingsRewardButtonController::ShowReward() {
  _rewardContainer->SetActive(isValid);
  // The title moves to the zero position when there is no reward beside it; nothing here moves it
  // back.
  if (_alignTextToCenter && !isValid) _titleText->anchoredPosition = {};
}

void SettingsRewardButtonController::PayOnce() {
  // Cleared before the payment, so a further tap still raises the event but pays nothing.
  isValid = false;
  ShowReward();
  Managers::ProfileManager::Instance()->AddToInventory(reward, amount);
  auto celebration = UIManager::Instance()->SetGuiState(GuiState::RewardAnimation).As<RewardAnimationController>();
  // If the state yields no such controller, the reward is paid without a celebration.
  if (celebration) celebration->Initialize(amount);
}

}  // namespace Core::UI
