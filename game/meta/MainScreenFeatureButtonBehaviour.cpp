/*
 * Switches a feature button between its open and its locked look and lets taps through while the
 * feature is not level locked. SetStatus stores the lock and the unlock level, which the click
 * handler and the text then read. The subscriptions last from OnEnabled to OnDisabled.
 */
#include "game/meta/MainScreenFeatureButtonBehaviour.hpp"

#include "game/features/FeatureManager.hpp"
#include "game/ui/LocalizationManager.hpp"

namespace Core::UI {

FIELDS(MainScreenFeatureButtonBehaviour, OnButtonClick, _activeCtrl, _disabledCtrl, _disabledText, _button, _type)

using Managers::FeatureManager;
using Managers::LocalizationManager;

void MainScreenFeatureButtonBehaviour::OnEnabled() {
  // Read at each enabling, because status changes are not heard while the component is disabled.
  SetStatus();
  _button->click.Add(this, &MainScreenFeatureButtonBehaviour::OnClick);
  FeatureManager::OnStatusChanged.Add(this, &MainScreenFeatureButtonBehaviour::OnStatusChanged);
  LocalizationManager::OnLanguageChange.Add(this, &MainScreenFeatureButtonBehaviour::SetLocalizedTexts);
  // SetStatus writes the text just for a locked feature; this call also catches a language change
  // missed while disabled.
  SetLocalizedTexts();
}
void MainScreenFeatureButtonBehaviour::OnDisabled() {
  _button->click.Remove(this, &MainScreenFeatureButtonBehaviour::OnClick);
  FeatureManager::OnStatusChanged.Remove(this, &MainScreenFeatureButtonBehaviour::OnStatusChanged);
  LocalizationManager::OnLanguageChange.Remove(this, &MainScreenFeatureButtonBehaviour::SetLocalizedTexts);
}

void MainScreenFeatureButtonBehaviour::OnClick() {
  if (!IsLevelLocked) OnButtonClick.Raise();
}
void MainScreenFeatureButtonBehaviour::OnStatusChanged(FeatureType type) {
  // The event comes for any feature, so the others are filtered out.
  if (type == _type) SetStatus();
}

void MainScreenFeatureButtonBehaviour::SetStatus() {
  auto state = FeatureManager::Instance()->GetState(_type);
  // Any other status gets the open look. Whether the button shows at all is not decided here.
  IsLevelLocked = state.Status == FeatureStatus::LevelLocked;
  if (IsLevelLocked) {
    // Stored before the text is set, since SetLocalizedTexts reads it.
    _unlockLevel = state.UnlockLevel;
    SetLocalizedTexts();
  }
  _activeCtrl->SetActive(!IsLevelLocked);
  _disabledCtrl->SetActive(IsLevelLocked);
}

void MainScreenFeatureButtonBehaviour::SetLocalizedTexts() {
  _disabledText->SetText(LocalizationManager::Instance()->LocalizedUnlockText(_unlockLevel));
}

}  // namespace Core::UI
