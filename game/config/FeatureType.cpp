/*
 * Names the values of both enums for the engine's tables; the lists repeat the header's
 * enumerators, so a new one belongs in both.
 */
#include "game/config/FeatureType.hpp"

#include "engine/core/Table.hpp"

namespace Core {

ENUMERATION(FeatureType, None, OfflineAds, TraumaTest, TraumaTestIntro, TraumaTestResult, NightmareCreativeVideo,
            NightmareIntro, SpecialLevelAtFirstSession, DailyChallenge, ChallengeLevelsIntro, ChallengeLevels,
            TriviaRush, TriviaRushIntro)
ENUMERATION(FeatureStatus, Disabled, Active, LevelLocked, CooldownLocked)

}  // namespace Core
