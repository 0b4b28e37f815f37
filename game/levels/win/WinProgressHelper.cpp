/*
 * Works out how full the gift bar is after a level and how many coins the win brings.
 * SetProgressBar picks a base amount, and UpdateReward scales it by the remote value and rounds it
 * down to a multiple of 25.
 */
#include "game/levels/win/WinProgressHelper.hpp"

#include <cmath>

#include "engine/data/Random.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/levels/win/WinPanelController.hpp"

namespace Core::UI {

namespace {

constexpr int RewardUnit = 75, RewardStep = 25, FirstGift = 100;

int DrawGift() {
  float luck = Random::Real01();
  return luck <= 0.5f ? 75 : luck <= 0.75f ? 100 : luck <= 0.95f ? 125 : 150;
}

}  // namespace

int WinProgressHelper::UpdateReward(int expectedReward) {
  auto unit = static_cast<float>(Managers::RemoteConfigManager::FirebaseConfig()->MapGiftsReward) / RewardUnit;
  // With a remote value of 90 the unit is 1.2, so 75 becomes 90, or 3.6 steps, and pays 75.
  return static_cast<int>(std::floor(unit * static_cast<float>(expectedReward) / RewardStep)) * RewardStep;
}

void WinProgressHelper::SetProgressBar(int levelNo, int& earnedReward) {
  giftEarnedBool = giftEarnedBoolHigherLevels = IsGiftUiActive = false;
  int step = levelNo % LevelsPerGift;
  ProgressAmount = step == 0 ? 1 : static_cast<float>(step) / LevelsPerGift;
  // A gift level claimed before still shows a full bar, but pays the plain reward and leaves all
  // gift flags off.
  if (step != 0 || WinPanelController::IsRewardClaimed(levelNo)) {
    earnedReward = UpdateReward(RewardUnit);
    return;
  }
  IsGiftUiActive = true;
  (levelNo <= LevelsPerGift ? giftEarnedBool : giftEarnedBoolHigherLevels) = true;
  earnedReward = UpdateReward(giftEarnedBool ? FirstGift : DrawGift());
}

}  // namespace Core::UI
