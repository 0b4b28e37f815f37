/*
 * Supplies the names behind the numbers of the vocabulary and builds the storage keys for levels.
 * The enumerator lists serve EnumName, whose text flows into the keys of bonus levels and into log
 * lines. LevelKey gives the keys of normal and bonus levels one shared ending. A change to a name
 * or format here therefore changes which saved entries are found.
 */
#include "game/startup/Vocabulary.hpp"

#include "engine/data/Format.hpp"

namespace Core {

// The lists repeat the enumerators of the header without their numbers. A new enumerator has to be
// added in both places.
ENUMERATION(GuiState, Named, Demo, Missing, Error, Message, None, Settings, Shop, AdSettings, Hint, HintShop,
            DailyBonus, DailyMissedBonus, Fail, Success, Skip, Win, Prodigy, LevelStart, GiftBox, LuckyWheel,
            EndGameCrossPromo, LeaderBoard, SpecialLevelIntro, SpecialLevelMain, SpecialLevelFetchProgress,
            SpecialLevelSecondChance, SpecialLevelSuccess, VideoAdWaiting, RazovuJourney, Language, RewardAnimation,
            FreeHintWithRv, FreeSkipWithRv, MultiGiftBox, FreeVornWithRv, QuitGame, ImageHint, DailyChallenge,
            ChallengeSecondChance, BuildingMeta, TraumaTest, PartialTraumaTest, TraumaTestComplete, TraumaTestResult,
            TraumaTestIntro, AttTrackingWarning, TriviaRush)
ENUMERATION(HeadGuiState, None, Loading, Main, GamePlay)
ENUMERATION(RwType, None, Shop, X2Hint, HintSkipShop, WinDouble, OpenGift, WinClaim, WinGachaClaim, DailyMissed,
            GamePlay, Skip, LuckyWheel, x2LuckyWheel, BonusFetch, BonusSecond, FreeHintWithRv, FreeSkipWithRv, Hint,
            BonusEntrance, BonusEntranceIntro, MultiOpenGift, FreeVornWithRv, ScrewPintHintWithRv, DailyChallenge,
            SwSortHint, ColorSortHint, ChallengeLevels, DailyChallengeCooldown, Trauma, TriviaRush)
ENUMERATION(IntersType, None, BeforeWin, AfterWin, Settings, Nightmare, Trauma, SpecialLevelsInBetween)
ENUMERATION(FeatureType, None, OfflineAds, TraumaTest, TraumaTestIntro, TraumaTestResult, NightmareCreativeVideo,
            NightmareIntro, SpecialLevelAtFirstSession, DailyChallenge, ChallengeLevelsIntro, ChallengeLevels,
            TriviaRush, TriviaRushIntro)
ENUMERATION(FeatureStatus, Disabled, Active, LevelLocked, CooldownLocked)
ENUMERATION(BonusMainCategory, Default, BlackFriday, Nightmare, Challenge)
ENUMERATION(BonusCategory, None, Movie, Logo, City, Band, Movie2, Movie3, Logo2, BlackFriday, SpotOdd, FillInTheBlanks,
            Emoji, HistoricalFigures, FamousLandmarks, AnimalSpecies, Flags, Detective, NMWalls, NMBalloons, NMFire,
            NMTreasure, NMRocks, NMSpikes, NMRope, ChallengeConnectTwoDots, ChallengeScrewPinPuzzle,
            ChallengeYouCantDraw, ChallengeRoomSort, ChallengeKnifeHit, ChallengeSwingingSort, ChallengeColorSort,
            RushCartoon, RushCelebrity, RushPopCulture, RushBasketball, RushCapital, RushFood, RushCountries)
ENUMERATION(TriviaChapterType, None, Food, PopCulture, Basketball, Capital, Celebrity, Countries, PopMusic, Soccer,
            Nature, Cartoon)
ENUMERATION(RewardType, Vorn, Hint, Skip)
ENUMERATION(DailyRewardType, None, Coin, Hint, Skip, LuckyWheel)
ENUMERATION(Area, Safe, EuropeEconomicArea, California)
RECORD(NotificationItem, Message, Time, Repeat, Token)
RECORD(CustomLocalNotifications, LocalNotifications)

BonusCategory TriviaChapterTypeExtensions::ToBonusCategory(TriviaChapterType chapterType) {
  // Mapped case by case because the numbers of the two types do not agree: Food is 1 and RushFood
  // is 50, so a plain cast would turn Food into Logo.
  switch (chapterType) {
    case TriviaChapterType::Food: return BonusCategory::RushFood;
    case TriviaChapterType::PopCulture: return BonusCategory::RushPopCulture;
    case TriviaChapterType::Basketball: return BonusCategory::RushBasketball;
    case TriviaChapterType::Capital: return BonusCategory::RushCapital;
    case TriviaChapterType::Celebrity: return BonusCategory::RushCelebrity;
    case TriviaChapterType::Countries: return BonusCategory::RushCountries;
    case TriviaChapterType::Cartoon: return BonusCategory::RushCartoon;
    // None, PopMusic, Soccer and Nature end up here, as does a number outside the enumeration.
    default: break;
  }
  Log::Error("TriviaChapterType", EnumName(chapterType) + " is not defined.");
  return BonusCategory::None;
}

namespace {

// Pads the level to at least three digits: 7 gives _007, 45 gives _045, and 1234 stays whole as
// _1234. Keys up to 999 therefore sort in the order of their levels.
std::string LevelKey(const std::string& prefix, int levelNo) { return prefix + Format("_{0:000}", levelNo); }

}  // namespace

// Level 7 gives LevelShow_007.
std::string AppConstants::PlayerPrefLevelShow(int levelNo) { return LevelKey(PlayerPrefLevelShowPrefix, levelNo); }
std::string AppConstants::PlayerPrefLevelComplete(int levelNo) {
  // Differs from the key for showing only in its prefix, so both can be stored for one level.
  return LevelKey(PlayerPrefLevelCompletePrefix, levelNo);
}
std::string AppConstants::PlayerPrefBonusLevelShow(BonusCategory category, int levelNo) {
  // Level 7 of Movie gives BonusLevelShow_Movie_007. The inner parentheses are needed: the prefix
  // and the underscore are both plain character pointers, which cannot be added, so the underscore
  // must first join the std::string from EnumName.
  return LevelKey(PlayerPrefBonusLevelShowPrefix + ("_" + EnumName(category)), levelNo);
}
std::string AppConstants::PlayerPrefBonusLevelComplete(BonusCategory category, int levelNo) {
  // The category is part of the key, so the same level number in two categories is stored apart.
  return LevelKey(PlayerPrefBonusLevelCompletePrefix + ("_" + EnumName(category)), levelNo);
}

}  // namespace Core
