/*
 * Keeps the daily challenge button in step with two separate conditions, the player's level and
 * the cooldown. Each has its own event handler that stores a flag and calls Refresh, which sets
 * all the state objects from both flags. The level is followed from OnCreated on, even while the
 * button is disabled, whereas cooldown, clicks and language are followed between OnEnabled and
 * OnDisabled.
 */
#include "game/features/daily/DailyChallengeButtonController.hpp"

#include "engine/core/Needed.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/features/daily/DailyChallengeCooldown.hpp"
#include "game/foundation/PrefsExt.hpp"
#include "game/player/ProfileManager.hpp"
#include "game/ui/LocalizationManager.hpp"

namespace Core::UI {

FIELDS(DailyChallengeButtonController, (_activeCtrl, Needed()), (_inactiveCtrl, Needed()), (_cooldownCtrl, Needed()),
       (_disabledCtrl, Needed()), (_cooldownTimer, Needed()), (_disabledText, Needed()), (_button, Needed()),
       OnButtonClick)

using Managers::LocalizationManager;
using Managers::ProfileManager;
namespace DailyChallengeCooldown = Managers::DailyChallengeCooldown;

namespace {

int StartLevel() { return Managers::RemoteConfigManager::ChallengeLevelConfig()->dailyChallengeStartLevel; }

}  // namespace

void DailyChallengeButtonController::OnCreated() {
  ProfileManager::OnUserUpdate.Add(this, &DailyChallengeButtonController::OnUserUpdate);
  // The profile may have been loaded before the handler was added, so the current user is also
  // passed in by hand once it is ready. The reference is tested because the button may be gone by
  // then.
  ProfileManager::Instance()->WhenReady([self = Ref<DailyChallengeButtonController>(this)] {
    if (self) self->OnUserUpdate(ProfileManager::Instance()->CurrentUser());
  });
}

// Once it is open it stays open.
void DailyChallengeButtonController::OnUserUpdate(const Models::UserModel& user) {
  // With a start level of 10, a player at 9 is locked and one at 10 is not.
  IsLevelLocked = user.OpenedLevel < StartLevel();
  if (!IsLevelLocked) ProfileManager::OnUserUpdate.Remove(this, &DailyChallengeButtonController::OnUserUpdate);
  Refresh();
}

void DailyChallengeButtonController::OnEnabled() {
  using Self = DailyChallengeButtonController;
  DailyChallengeCooldown::OnCooldownStateChanged.Add(this, &Self::OnCooldownStateChanged);
  DailyChallengeCooldown::OnCooldownTimeChanged.Add(this, &Self::OnCooldownTimeChanged);
  _button->click.Add(this, &Self::ButtonClickListener);
  // Asked after the cooldown handlers are added, so that whatever it announces reaches this
  // button.
  DailyChallengeCooldown::CheckLastDailyChallengePlayDateTime();
  LocalizationManager::OnLanguageChange.Add(this, &Self::SetLocalizedTexts);
  SetLocalizedTexts();
}
void DailyChallengeButtonController::OnDisabled() {
  DailyChallengeCooldown::OnCooldownStateChanged.RemoveAll(this);
  DailyChallengeCooldown::OnCooldownTimeChanged.RemoveAll(this);
  _button->click.RemoveAll(this);
  LocalizationManager::OnLanguageChange.RemoveAll(this);
}

void DailyChallengeButtonController::OnCooldownStateChanged(bool isCooldownActive) {
  IsCooldownActive = isCooldownActive;
  Refresh();
}
void DailyChallengeButtonController::OnCooldownTimeChanged(TimeSpan remaining) {
  _cooldownTimer->SetText(Core::Utility::DateTimeExt::ToTimeString(remaining));
}
void DailyChallengeButtonController::SetLocalizedTexts() {
  _disabledText->SetText(LocalizationManager::Instance()->LocalizedUnlockText(StartLevel()));
}

void DailyChallengeButtonController::Refresh() {
  // The two conditions can hold at once; then the inactive, cooldown and disabled objects are all
  // on together.
  bool isReady = !IsCooldownActive && !IsLevelLocked;
  _activeCtrl->SetActive(isReady);
  _inactiveCtrl->SetActive(!isReady);
  _cooldownCtrl->SetActive(IsCooldownActive);
  _disabledCtrl->SetActive(IsLevelLocked);
}

// While it rests the screen tells how long, and offers to go on.
void DailyChallengeButtonController::ButtonClickListener() {
  if (!IsLevelLocked) OnButtonClick.Raise();
}

}  // namespace Core::UI
