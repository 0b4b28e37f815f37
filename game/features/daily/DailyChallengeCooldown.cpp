/*
 * Works out a daily window between two reset times and whether the stored last play lies inside
 * it; while it does, the cooldown runs. Playing or resetting stores a date and then reckons window
 * and state anew, which raises both events. The repeated check reports the time left and ends the
 * cooldown once the window has passed.
 */
#include "game/features/daily/DailyChallengeCooldown.hpp"

#include "engine/time/Time.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/foundation/DateTimeUtility.hpp"
#include "game/foundation/PrefsExt.hpp"

namespace Core::Managers {

namespace {

constexpr const char* PlayerPrefsLastDailyPlayDateTime = "PlayerPrefsLastDailyPlayDateTime";
const Date Never = Date::Of(2000, 1, 1);
constexpr int DefaultResetHour = 9;

bool isCooldownActive = false;
int updateTime = 0;  // whole seconds
Date previousCooldownEndTime = Never, cooldownEndTime = Never;

Date Now() { return PellucorGames::Jorbitt::Utilities::DateTimeUtility::Now(); }

// It comes from outside.
int ResetHour() {
  int hour = RemoteConfigManager::ChallengeLevelConfig()->dailyChallengeCountdownResetHour;
  if (hour >= 0 && hour < 24) return hour;
  static int told = DefaultResetHour;
  // The hour last reported is remembered, so the same bad value is logged once and not at each
  // call.
  if (std::exchange(told, hour) != hour)
    LogOf("DailyChallenge").ErrorFormat("There is no hour {0}, the cooldown ends at {1}.", hour, DefaultResetHour);
  return DefaultResetHour;
}

void UpdateCooldownDateTime() {
  Date now = Now();
  Date reset = now.DayStart() + TimeSpan::FromHours(ResetHour());
  // With hour 9, at 08:00 the window ends today at 09:00; at 09:00 sharp it already ends tomorrow.
  if (reset <= now) reset = reset + TimeSpan::FromDays(1);
  previousCooldownEndTime = reset - TimeSpan::FromDays(1), cooldownEndTime = reset;
}

}  // namespace

void DailyChallengeCooldown::CheckLastDailyChallengePlayDateTime() {
  UpdateCooldownDateTime();
  Date last = Utility::PrefsExt::GetDate(PlayerPrefsLastDailyPlayDateTime, Never);
  isCooldownActive = previousCooldownEndTime < last && last < cooldownEndTime;
  if (isCooldownActive) CheckCooldown();
  OnCooldownStateChanged.Raise(isCooldownActive);
  OnCooldownTimeChanged.Raise(cooldownEndTime - Now());
}

void DailyChallengeCooldown::CheckCooldown() {
  // updateTime has lost its fraction, so after a check at 12.9 the next comes at 13.0 and not at
  // 13.9.
  if (!isCooldownActive || Time::now - updateTime < 1) return;
  if (Now() > cooldownEndTime) {
    isCooldownActive = false;
    // Moves the window on past now, so the stored play lies before it.
    UpdateCooldownDateTime();
    OnCooldownStateChanged.Raise(false);
  } else {
    OnCooldownTimeChanged.Raise(cooldownEndTime - Now());
  }
  updateTime = static_cast<int>(Time::now);
}

bool DailyChallengeCooldown::TryGetRemainingTimeForCooldown(TimeSpan& cooldown) {
  cooldown = isCooldownActive ? cooldownEndTime - Now() : TimeSpan();
  return isCooldownActive;
}

void DailyChallengeCooldown::SetDailyPlayDateTime() {
  Utility::PrefsExt::SetDate(PlayerPrefsLastDailyPlayDateTime, Now());
  CheckLastDailyChallengePlayDateTime();
}
void DailyChallengeCooldown::ResetCooldown() {
  // A date this old lies before the window, so the check below finds no cooldown.
  Utility::PrefsExt::SetDate(PlayerPrefsLastDailyPlayDateTime, Never);
  CheckLastDailyChallengePlayDateTime();
}

}  // namespace Core::Managers
