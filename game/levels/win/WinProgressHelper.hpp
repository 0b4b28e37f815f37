#pragma once

namespace Core::UI {

// How far the player is on the way to the gift of every fifth level, and what a win brings.
class WinProgressHelper {
 public:
  static constexpr int LevelsPerGift = 5;
  bool giftEarnedBool = false, giftEarnedBoolHigherLevels = false;  // of level 5, of a later one
  float ProgressAmount = 0;
  bool IsGiftUiActive = false;

  bool IsAnyGiftEarned() const { return giftEarnedBool || giftEarnedBoolHigherLevels; }
  void SetProgressBar(int levelNo, int& earnedReward);
  // In coins, from shares of the remote value.
  static int UpdateReward(int expectedReward);
};

}  // namespace Core::UI
