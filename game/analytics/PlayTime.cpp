/*
 * Measures play time for one level and for the session, and notes on which days of the first week
 * the player came. Both timers keep a mark up to which time is counted and add only what lies
 * after it. The session timer saves its sum at each update, and the next start moves that sum into
 * the total, so a session that ends abruptly is kept up to its last update.
 */
#include "game/analytics/PlayTime.hpp"

#include "engine/data/Preferences.hpp"
#include "engine/time/Time.hpp"
#include "game/analytics/Nimbrel.hpp"
#include "game/foundation/AppConstants.hpp"
#include "game/foundation/DateTimeUtility.hpp"
#include "game/foundation/PrefsExt.hpp"

namespace Core::Managers {

namespace {

constexpr const char *SessionKey = "PlayerPrefsSessionPlayTime",
                     *AllSessionsKey = "PlayerPrefsCumulativeSessionPlayTime";

// Moves the mark to now and returns the seconds since the old one: from 10.0 to 12.5 gives 2.5. A
// clock that went back gives 0, not a negative span.
double TakeSpan(double& countedUntil) {
  double now = Clock::SinceStart();
  return std::max(0.0, now - std::exchange(countedUntil, now));
}

}  // namespace

void LevelPlayTime::Start() {
  isRunning = true;
  played = paused = 0;
  countedUntil = Clock::SinceStart();
}
void LevelPlayTime::Update() { (isPaused ? paused : played) += TakeSpan(countedUntil); }
void LevelPlayTime::End(const std::string& levelName) {
  Update();
  isRunning = false;
  LogOf("AnalyticsManager")
      .DebugFormat("Finished Level {0} in {1} secs, total pause = {2} secs", levelName, played, paused);
}
void LevelPlayTime::SetPaused(bool on) {
  // Must come before the flag changes, so that the span so far is booked under the old state.
  if (isRunning) Update();
  isPaused = on;
}

void PlayTimeCalculateHelper::Begin() {
  hasBegun = true;
  countedUntil = Clock::SinceStart();
  // The saved session is read before it is cleared: 120 seconds on top of 1000 give 1120. Clearing
  // it keeps the next start from adding it again.
  int last = Preferences::GetInt(SessionKey), all = Preferences::GetInt(AllSessionsKey) + last;
  Preferences::SetInt(SessionKey, 0);
  Preferences::SetInt(AllSessionsKey, all);
  LastSessionPlayTime.MarkReady(last);
  CumulativeSessionPlayTime.MarkReady(all);
}

void PlayTimeCalculateHelper::UpdateSessionPlayTimeCalculation() {
  // The first call only takes over the earlier sessions and sets the mark; counting begins with
  // the next call.
  if (!hasBegun) return Begin();
  if (isPaused) return;
  SessionTotalPlayTime += static_cast<int>(TakeSpan(countedUntil));
  Preferences::SetInt(SessionKey, SessionTotalPlayTime);
  OnSessionPlayTimeChanged.RaiseGuarded(SessionTotalPlayTime);
}

void PlayTimeCalculateHelper::SetPause(bool on) {
  LogOf("AnalyticsManager").DebugFormat("PlayTimeCalculation Paused:{0}", on);
  UpdateSessionPlayTimeCalculation();
  // On return from a pause the update above does nothing, as isPaused is still set. Moving the
  // mark here leaves the time in the background out.
  countedUntil = Clock::SinceStart();
  isPaused = on;
}

void FirstWeekRetentionCheck() {
  using namespace AppConstants;
  using PellucorGames::NimbrelModule::IAdjustAnalyticsService, PellucorGames::NimbrelModule::Nimbrel;
  const List<std::string> dayKeys{PlayerPrefFirstDayEnter,  PlayerPrefSecondDayEnter, PlayerPrefThirdDayEnter,
                                  PlayerPrefFourthDayEnter, PlayerPrefFifthDayEnter,  PlayerPrefSixthDayEnter,
                                  PlayerPrefSeventhDayEnter};
  auto now = PellucorGames::Jorbitt::Utilities::DateTimeUtility::Now();
  auto since = now - Utility::PrefsExt::GetDate(PlayerPrefFirstLoginTime, now);
  // Days are spans of 24 hours from the first login, not calendar days: 30 hours later is day 1,
  // the second key.
  auto day = std::floor(since.TotalSeconds() / 86400);
  if (day >= dayKeys.Count()) return;
  // A clock set back before the first login gives a negative day, which marks nothing.
  if (day >= 0) Preferences::SetInt(dayKeys[static_cast<int>(day)], 1);
  int days =
      static_cast<int>(std::count_if(dayKeys.begin(), dayKeys.end(), [](auto& key) { return Preferences::Has(key); }));

  struct Milestone {
    int days;
    const char *key, *event;
  };
  for (auto& milestone : {Milestone{7, PlayerPrefFirstWeekSevenDayRetention, "retentionFirstWeek7Days"},
                          {5, PlayerPrefFirstWeekFiveDayRetention, "retentionFirstWeek5Days"},
                          {3, PlayerPrefFirstWeekThreeDayRetention, "retentionFirstWeek3Days"}}) {
    // Every milestone is looked at, so with five days both five and three are sent, unless their
    // keys say they were before.
    if (days < milestone.days || Preferences::Has(milestone.key)) continue;
    Nimbrel::SendCustom<IAdjustAnalyticsService>(milestone.event);
    Utility::PrefsExt::SetBool(milestone.key, true);
  }
}

}  // namespace Core::Managers
