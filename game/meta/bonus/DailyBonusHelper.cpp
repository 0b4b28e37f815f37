/*
 * Decides from two values saved in the profile, a time and a day number, whether a daily reward
 * waits, a missed one can be made up for, or nothing is due. Refresh reads them through
 * CheckRewards and sums up the outcome in CheckState. A claim saves the new day and time, grants
 * the items and refreshes again, so that the state follows the profile.
 */
#include "game/meta/bonus/DailyBonusHelper.hpp"

#include "game/ads/core/AdsManager.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/foundation/PrefsExt.hpp"
#include "game/meta/phases/GameManager.hpp"
#include "game/ui/UIManager.hpp"

namespace Core {

using Managers::GameManager;
using Managers::ProfileManager;
using Managers::RemoteConfigManager;

namespace {

// DayKey holds the day to grant next, not the last one granted: once day 1 has been claimed it is
// 2.
constexpr const char *TimeKey = "LastRewardTime", *DayKey = "LastDailyReward";

// False when the saved text does not parse as a time, which the callers take as no reward given
// yet.
bool TryGetLastRewardTime(Date& time) {
  return Utility::DateTimeExt::TryParseDateTime(ProfileManager::Instance()->Get<std::string>(TimeKey), time);
}

void Grant(const Configs::BonusDayItemInfoModel& item) {
  auto profile = ProfileManager::Instance();
  switch (item.RewardType) {
    case DailyRewardType::Coin: return profile->AddCoin(item.Amount);
    case DailyRewardType::Hint: return profile->AddHint(item.Amount);
    case DailyRewardType::Skip: return profile->AddSkip(item.Amount);
    case DailyRewardType::LuckyWheel: return profile->AddLuckyWheel(item.Amount);
    default: LogOf("DailyBonusHelper").ErrorFormat("{0} is not implemented", EnumName(item.RewardType));
  }
}

}  // namespace

bool DailyBonusHelper::IsAnyRewardGivenBefore() {
  Date time;
  return TryGetLastRewardTime(time);
}
bool DailyBonusHelper::IsMissedRewardEnabled() {
  auto config = RemoteConfigManager::AdmostConfig();
  return config && config->missedDailyRewardRV;
}
bool DailyBonusHelper::IsDailyMissedRewardAvailable() const {
  return CheckState == DailyRewardCheckState::WaitingMissedReward &&
         Managers::AdsManager::IsAdReady(AdFormat::REWARDED);
}

void DailyBonusHelper::Refresh() {
  using enum DailyRewardCheckState;
  CheckState = None;
  if (!ProfileManager::Instance()->IsReady()) return;
  // Has to come before the choice below, which reads the AvailableReward and MissedReward it fills
  // in.
  CheckRewards();
  if (!IsAnyRewardGivenBefore()) CheckState = WaitingDailyReward;
  else if (IsMissedRewardEnabled() && MissedReward > 0) CheckState = WaitingMissedReward;
  else CheckState = AvailableReward != 0 ? WaitingDailyReward : Checked;
}

// With a saved day of 4, a gap of one day sets AvailableReward to 5, which only signals that day 4
// can be claimed. After a gap of three days MissedReward becomes 4 if missed rewards are enabled;
// otherwise the row begins again at day 1.
void DailyBonusHelper::CheckRewards() {
  LastReward = ProfileManager::Instance()->Get<int>(DayKey);
  AvailableReward = MissedReward = 0;
  if (!TryGetLastRewardTime(LastRewardTime) || LastReward <= 0) return BeginRow();
  int days = std::abs((GameManager::Now() - LastRewardTime).Days());
  bool isRowOver = LastReward >= AllDaysGranted;
  // Already claimed today: both values are still 0, so Refresh ends in Checked.
  if (days == 0) return;
  if (!IsMissedRewardEnabled()) {
    if (days == 1 && !isRowOver) AvailableReward = LastReward + 1;
    else BeginRow();
  } else if (!isRowOver) {
    if (days == 1) AvailableReward = LastReward + 1;
    else MissedReward = LastReward;
  }
}

void DailyBonusHelper::ClaimPrize(const Configs::DailyBonusConfig& config) {
  if (AvailableReward > 0) Claim(config, LastReward);
  Refresh();
}
void DailyBonusHelper::ClaimMissedPrize(const Configs::DailyBonusConfig& config) {
  if (MissedReward > 0) Claim(config, MissedReward);
  Refresh();
}

void DailyBonusHelper::Claim(const Configs::DailyBonusConfig& config, int day) {
  auto profile = ProfileManager::Instance();
  profile->Set(DayKey, day + 1);
  profile->Set(TimeKey, Utility::DateTimeExt::Convert(GameManager::Now()));
  for (auto& item : config.GetReward(day)) Grant(item);
}

bool DailyBonusHelper::InitiateDailyBonusPhase() {
  return static_cast<bool>(UI::UIManager::Instance()->OpenIfThere(GuiState::DailyBonus));
}
bool DailyBonusHelper::InitiateDailyMissedRewardPhase() {
  // Set even if the popup does not open, and never cleared, so IsDailyMissedRewardReadyToOffer is
  // false from here on for this helper.
  isDailyMissedBonusOffered = true;
  return static_cast<bool>(UI::UIManager::Instance()->OpenIfThere(GuiState::DailyMissedBonus));
}

}  // namespace Core
