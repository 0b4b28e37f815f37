#pragma once
#include "engine/time/Date.hpp"
#include "game/config/ContentConfigs.hpp"

namespace Core {

enum class DailyRewardCheckState : int32_t { None = 0, WaitingDailyReward = 1, WaitingMissedReward = 2, Checked = 3 };

// The reward of each day, over seven days in a row. A missed day can be made up for with an ad, or ends the row.
class DailyBonusHelper {
 public:
  Date LastRewardTime;
  int AvailableReward = 0;  // not 0: today's reward waits
  int LastReward = 0;       // the day of the row that a claim grants
  int MissedReward = 0;     // the day that can be made up for, or 0
  DailyRewardCheckState CheckState = DailyRewardCheckState::None;

  DailyBonusHelper() { Refresh(); }
  void Refresh();

  bool IsDailyBonusReady() const { return CheckState == DailyRewardCheckState::WaitingDailyReward; }
  bool IsDailyMissedRewardAvailable() const;
  bool IsDailyMissedRewardReadyToOffer() const { return !isDailyMissedBonusOffered && IsDailyMissedRewardAvailable(); }
  static bool IsAnyRewardGivenBefore();
  static bool IsMissedRewardEnabled();

  void ClaimPrize(const Configs::DailyBonusConfig& config);
  void ClaimMissedPrize(const Configs::DailyBonusConfig& config);

  // Whether the popup opened.
  bool InitiateDailyBonusPhase();
  bool InitiateDailyMissedRewardPhase();

 private:
  void CheckRewards();
  void BeginRow() { AvailableReward = 2, LastReward = 1; }
  void Claim(const Configs::DailyBonusConfig& config, int day);

  bool isDailyMissedBonusOffered = false;
};

}  // namespace Core
