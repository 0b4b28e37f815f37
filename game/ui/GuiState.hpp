#pragma once
#include <cstdint>

// The screens that are known by a number.
// The numbers are stored and compared; the gaps among them belong to them.
namespace Core {

enum class GuiState : int32_t {
  Named = -5,  // any screen that was opened by its name
  Demo = -4,
  Missing = -3,
  Error = -2,
  Message = -1,
  None = 0,
  Settings = 1,
  Shop = 2,
  AdSettings = 3,
  Hint = 5,
  HintShop = 6,
  DailyBonus = 7,
  DailyMissedBonus = 8,
  Fail = 9,
  Success = 10,
  Skip = 11,
  Win = 12,
  Prodigy = 13,
  LevelStart = 14,
  GiftBox = 15,
  LuckyWheel = 16,
  EndGameCrossPromo = 17,
  LeaderBoard = 18,
  SpecialLevelIntro = 20,
  SpecialLevelMain = 21,
  SpecialLevelFetchProgress = 22,
  SpecialLevelSecondChance = 23,
  SpecialLevelSuccess = 24,
  VideoAdWaiting = 25,
  RazovuJourney = 26,
  Language = 27,
  RewardAnimation = 28,
  FreeHintWithRv = 30,
  FreeSkipWithRv = 31,
  MultiGiftBox = 34,
  FreeVornWithRv = 35,
  QuitGame = 36,
  ImageHint = 37,
  DailyChallenge = 42,
  ChallengeSecondChance = 44,
  BuildingMeta = 45,
  TraumaTest = 46,
  PartialTraumaTest = 47,
  TraumaTestComplete = 48,
  TraumaTestResult = 49,
  TraumaTestIntro = 50,
  AttTrackingWarning = 51,
  TriviaRush = 52
};

enum class HeadGuiState : int32_t { None = 0, Loading = 1, Main = 2, GamePlay = 3 };

}  // namespace Core
