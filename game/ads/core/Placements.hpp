#pragma once
#include <cstdint>

// Where ads are shown.
// The numbers are stored and compared; the gaps among them belong to them.
namespace Core {

// Placements of rewarded ads.
enum class RwType : int32_t {
  None = 0,
  Shop = 1,
  X2Hint = 2,
  HintSkipShop = 3,
  WinDouble = 4,
  OpenGift = 5,
  WinClaim = 6,
  WinGachaClaim = 7,
  DailyMissed = 8,
  GamePlay = 9,
  Skip = 10,
  LuckyWheel = 11,
  x2LuckyWheel = 12,
  BonusFetch = 13,
  BonusSecond = 14,
  FreeHintWithRv = 15,
  FreeSkipWithRv = 16,
  Hint = 17,
  BonusEntrance = 18,
  BonusEntranceIntro = 19,
  MultiOpenGift = 20,
  FreeVornWithRv = 21,
  ScrewPintHintWithRv = 22,
  DailyChallenge = 23,
  SwSortHint = 24,
  ColorSortHint = 25,
  ChallengeLevels = 26,
  DailyChallengeCooldown = 27,
  Trauma = 28,
  TriviaRush = 29
};

// Placements of interstitials.
enum class IntersType : int32_t {
  None = 0,
  BeforeWin = 1,
  AfterWin = 2,
  Settings = 3,
  Nightmare = 4,
  Trauma = 5,
  SpecialLevelsInBetween = 6
};

namespace AdFormat {
constexpr const char *BANNER = "BANNER", *INTER = "INTER", *REWARDED = "REWARDED";
}

}  // namespace Core
