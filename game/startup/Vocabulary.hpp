/*
 * Defines the shared enumerations, text constants and small records that other code uses to name
 * screens, ad placements, features and rewards. The enumerations have a fixed 32-bit size and
 * explicit numbers, so a new entry can be added without moving the old ones. The text constants
 * cover storage keys, tags, layers and sound clips, and the key functions combine some of them
 * with a level and a category. Chapters of trivia lead to bonus categories through one conversion
 * function.
 */
#pragma once
#include <string>

#include "engine/core/List.hpp"

// The names by which all of the game speaks of screens, placements, features, chapters and rewards. The numbers are
// stored and compared; the gaps among them belong to them.
namespace Core {

// Negative numbers stand apart from the ordinary screens, which count up from 1. Unused among the
// positive ones are 4, 19, 29, 32, 33, 38 to 41 and 43. Give a new screen a number above 52
// instead of filling a gap.
enum class GuiState : int32_t {
  Named = -5,  // any screen that was opened by its name
  Demo = -4,
  Missing = -3,
  Error = -2,
  Message = -1,
  // Zero, so a value-initialized state means no screen.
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

// Placements of rewarded ads.
enum class RwType : int32_t {
  // The numbers run from 0 to 29 without a gap, so the next free one is 30.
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
  // The small first letter belongs to the name, and the list in the source file has to repeat it
  // exactly.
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
  // Shares names with RwType but not numbers: Trauma is 5 here and 28 there, so the two must not
  // be cast into each other.
  None = 0,
  BeforeWin = 1,
  AfterWin = 2,
  Settings = 3,
  Nightmare = 4,
  Trauma = 5,
  SpecialLevelsInBetween = 6
};

// The intro and the result of a feature are entries of their own, so each can have a state
// separate from the feature itself.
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

// Starts at 1, so a zeroed value is none of the four states and must be set before it is compared.
enum class FeatureStatus : int32_t { Disabled = 1, Active = 2, LevelLocked = 3, CooldownLocked = 4 };

enum class BonusMainCategory : int32_t { Default = 0, BlackFriday = 1, Nightmare = 2, Challenge = 3 };

// Here None is -1 and 0 is a real category, so a value-initialized variable means Movie; set None
// explicitly where nothing is chosen. The numbers 10 to 12, 19 to 29 and 42 are unused. The names
// matter as much as the numbers, since they become part of the storage keys.
enum class BonusCategory : int32_t {
  None = -1,
  Movie = 0,
  Logo = 1,
  City = 2,
  Band = 3,
  Movie2 = 4,
  Movie3 = 5,
  Logo2 = 6,
  BlackFriday = 7,
  SpotOdd = 8,
  FillInTheBlanks = 9,
  Emoji = 13,
  HistoricalFigures = 14,
  FamousLandmarks = 15,
  AnimalSpecies = 16,
  Flags = 17,
  Detective = 18,
  NMWalls = 30,
  NMBalloons = 31,
  NMFire = 32,
  NMTreasure = 33,
  NMRocks = 34,
  NMSpikes = 35,
  NMRope = 36,
  ChallengeConnectTwoDots = 37,
  ChallengeScrewPinPuzzle = 38,
  ChallengeYouCantDraw = 39,
  ChallengeRoomSort = 40,
  ChallengeKnifeHit = 41,
  ChallengeSwingingSort = 43,
  ChallengeColorSort = 44,
  // The seven Rush entries are the targets of ToBonusCategory, and their order differs from that
  // of TriviaChapterType.
  RushCartoon = 45,
  RushCelebrity = 46,
  RushPopCulture = 47,
  RushBasketball = 48,
  RushCapital = 49,
  RushFood = 50,
  RushCountries = 51
};

// Of the ten chapters after None, seven have a bonus category. A new chapter also needs a case in
// ToBonusCategory, or it ends as None.
enum class TriviaChapterType : int32_t {
  None = 0,
  Food = 1,
  PopCulture = 2,
  Basketball = 3,
  Capital = 4,
  Celebrity = 5,
  Countries = 6,
  // This chapter and the next two have no matching Rush category.
  PopMusic = 7,
  Soccer = 8,
  Nature = 9,
  Cartoon = 10
};

// Has no None: a zeroed value is a Vorn reward.
enum class RewardType : int32_t { Vorn = 0, Hint = 1, Skip = 2 };
// Numbered differently from RewardType: Hint is 1 there and 2 here, so a cast would turn a Hint
// into a Coin. Convert by name.
enum class DailyRewardType : int32_t { None = 0, Coin = 1, Hint = 2, Skip = 3, LuckyWheel = 4 };

// The privacy regulation that holds where the player is.
enum class Area : int32_t { Safe = 0, EuropeEconomicArea = 1, California = 2 };

namespace TriviaChapterTypeExtensions {
// None, with a log line, for a chapter without a category.
BonusCategory ToBonusCategory(TriviaChapterType chapterType);
}  // namespace TriviaChapterTypeExtensions

namespace AdFormat {
// These are character pointers, so == between two of them compares addresses; compare through
// std::string or strcmp. The same holds for the other text constants below.
constexpr const char *BANNER = "BANNER", *INTER = "INTER", *REWARDED = "REWARDED";
}

namespace AppConstants {

// From here to the retention entries each text equals the name of its constant. Changing the text
// makes a value saved under the old one unreachable.
constexpr const char* PlayerPrefFirstLoginTime = "PlayerPrefFirstLoginTime";
constexpr const char* PlayerPrefFirstDayEnter = "PlayerPrefFirstDayEnter";
constexpr const char* PlayerPrefSecondDayEnter = "PlayerPrefSecondDayEnter";
constexpr const char* PlayerPrefThirdDayEnter = "PlayerPrefThirdDayEnter";
constexpr const char* PlayerPrefFourthDayEnter = "PlayerPrefFourthDayEnter";
constexpr const char* PlayerPrefFifthDayEnter = "PlayerPrefFifthDayEnter";
constexpr const char* PlayerPrefSixthDayEnter = "PlayerPrefSixthDayEnter";
constexpr const char* PlayerPrefSeventhDayEnter = "PlayerPrefSeventhDayEnter";
constexpr const char* PlayerPrefFirstWeekSevenDayRetention = "PlayerPrefFirstWeekSevenDayRetention";
constexpr const char* PlayerPrefFirstWeekFiveDayRetention = "PlayerPrefFirstWeekFiveDayRetention";
constexpr const char* PlayerPrefFirstWeekThreeDayRetention = "PlayerPrefFirstWeekThreeDayRetention";
// Prefixes, not complete keys: the underscore and the padded level are added by the functions
// below. The texts are shorter than the constants' names.
constexpr const char *PlayerPrefLevelShowPrefix = "LevelShow", *PlayerPrefLevelCompletePrefix = "LevelComplete";
constexpr const char *PlayerPrefBonusLevelShowPrefix = "BonusLevelShow",
                     *PlayerPrefBonusLevelCompletePrefix = "BonusLevelComplete";
constexpr const char* PlayerPrefKeySound = "PlayerPrefKeySound";
constexpr const char* PlayerPrefKeyMusic = "PlayerPrefKeyMusic";
constexpr const char* PlayerPrefKeyVibrate = "PlayerPrefKeyVibrate";

// Takes the level number as it is, without checking its range.
std::string PlayerPrefLevelShow(int levelNo);
std::string PlayerPrefLevelComplete(int levelNo);
// Uses the name of the category, so renumbering BonusCategory leaves the keys alone, while
// renaming an entry changes them.
std::string PlayerPrefBonusLevelShow(BonusCategory category, int levelNo);
std::string PlayerPrefBonusLevelComplete(BonusCategory category, int levelNo);

}  // namespace AppConstants

namespace Layer {
constexpr const char* Questions = "Questions";
}  // namespace Layer

namespace Tag {
// Tag94ImageTypeAnswerPanel is the one whose text differs from its name, because a C++ name cannot
// begin with a digit.
constexpr const char *Target = "Target", *Player = "Player", *VornImage = "VornImage",
                     *DCLevelContainer = "DCLevelContainer", *DCCanvas = "DCCanvas", *SSCamera = "SSCamera",
                     *SSLevelContainer = "SSLevelContainer", *Shield = "Shield", *Translate = "Translate",
                     *SettingsButton = "SettingsButton", *LevelNumberButton = "LevelNumberButton", *SubHint = "SubHint",
                     *SubSkip = "SubSkip", *SSCanvas = "SSCanvas", *GiftIcoRewarded = "GiftIcoRewarded",
                     *GiftIcoInsta = "GiftIcoInsta", *RingBlock = "RingBlock", *Water = "Water", *Poison = "Poison",
                     *ShopButton = "ShopButton", *WatchAds = "WatchAds", *AdPanel = "AdPanel",
                     *MainWatchAds = "MainWatchAds", *Tag94ImageTypeAnswerPanel = "94ImageTypeAnswerPanel";
}

namespace ClipNames {
constexpr const char *Bg1 = "Bg1", *Click = "Click", *Failure = "Failure", *Success = "Success",
                     *WinPanelClap = "WinPanelClap", *Pop = "Pop", *BuildingNewArea = "BuildingNewArea",
                     *BuildingAreaCompleted = "BuildingAreaCompleted", *BuildingTaskDone = "BuildingTaskDone",
                     *BuildingTokenAdd = "BuildingTokenAdd", *BuildingTokenAppear = "BuildingTokenAppear";
}

// The source file lists these fields again by name, so a new field has to be added there too. The
// defaults describe a single reminder without delay or text.
struct NotificationItem {
  std::string Message;
  int Time = 0;  // seconds
  bool Repeat = false;
  std::string Token;
};

// The reminders that the remote side wants to be shown.
struct CustomLocalNotifications {
  // Empty by default, which means no reminders.
  List<NotificationItem> LocalNotifications;
};

}  // namespace Core
