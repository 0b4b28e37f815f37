/*
 * Gives the names of both screen enumerations to the engine's tables, without repeating their
 * numbers.
 */
#include "game/ui/GuiState.hpp"

#include "engine/core/Table.hpp"

namespace Core {

// Position in this list is no measure of the value: Named stands first but is -5, and Hint follows
// AdSettings while the value goes from 3 to 5.
ENUMERATION(GuiState, Named, Demo, Missing, Error, Message, None, Settings, Shop, AdSettings, Hint, HintShop,
            DailyBonus, DailyMissedBonus, Fail, Success, Skip, Win, Prodigy, LevelStart, GiftBox, LuckyWheel,
            EndGameCrossPromo, LeaderBoard, SpecialLevelIntro, SpecialLevelMain, SpecialLevelFetchProgress,
            SpecialLevelSecondChance, SpecialLevelSuccess, VideoAdWaiting, RazovuJourney, Language, RewardAnimation,
            FreeHintWithRv, FreeSkipWithRv, MultiGiftBox, FreeVornWithRv, QuitGame, ImageHint, DailyChallenge,
            ChallengeSecondChance, BuildingMeta, TraumaTest, PartialTraumaTest, TraumaTestComplete, TraumaTestResult,
            TraumaTestIntro, AttTrackingWarning, TriviaRush)
ENUMERATION(HeadGuiState, None, Loading, Main, GamePlay)

}  // namespace Core
