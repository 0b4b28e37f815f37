#pragma once
#include <cstdint>

// The numbers are stored and compared; the gaps among them belong to them.
namespace Core {

enum class FeatureType : int32_t {
  None = 0,
  OfflineAds = 1,
  TraumaTest = 2,
  TraumaTestIntro = 3,
  TraumaTestResult = 4,
  NightmareCreativeVideo = 5,
  NightmareIntro = 6,
  SpecialLevelAtFirstSession = 7,
  DailyChallenge = 8,
  ChallengeLevelsIntro = 9,
  ChallengeLevels = 10,
  TriviaRush = 11,
  TriviaRushIntro = 12
};

enum class FeatureStatus : int32_t { Disabled = 1, Active = 2, LevelLocked = 3, CooldownLocked = 4 };

}  // namespace Core
