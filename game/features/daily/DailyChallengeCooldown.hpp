#pragma once
#include "engine/core/Event.hpp"
#include "engine/time/Date.hpp"

// One daily challenge a day: after a play the next one waits for a fixed hour.
namespace Core::Managers::DailyChallengeCooldown {

inline Event<TimeSpan> OnCooldownTimeChanged;  // what is left
inline Event<bool> OnCooldownStateChanged;     // whether it runs

// Reckons anew from the last play and tells everyone.
void CheckLastDailyChallengePlayDateTime();
// Each frame; it acts once a second while a cooldown runs.
void CheckCooldown();
// Whether it runs. Without one nothing is left.
bool TryGetRemainingTimeForCooldown(TimeSpan& cooldown);
void SetDailyPlayDateTime();
void ResetCooldown();

}  // namespace Core::Managers::DailyChallengeCooldown
