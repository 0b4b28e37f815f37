#pragma once
#include "game/config/CrossPromo.hpp"
#include "game/config/LocalNotifications.hpp"
#include "game/config/RemoteConfigAsset.hpp"

namespace Core {
enum class TriviaChapterType : int32_t;
}

// The game's remotely tunable values. A new asset has the values given here.
namespace PellucorGames::GameUtilities::Models {

namespace CrossPromo = Core::Models::CrossPromo;
using FaldrenModule::RemoteConfigAsset;
using FaldrenModule::Services::AdmostRemoteConfigService;
using FaldrenModule::Services::FirebaseRemoteConfigService;

// Ads, economy and interface.
class AdmostRemoteConfig : public RemoteConfigAsset<AdmostRemoteConfigService> {
 public:
  bool isBuildingMetaEnabled = false, openBuildingMetaOnStartLevel = false;
  std::string bonusWinOfferVersion = "0,0";
  int successStaysFor = 1500;
  bool missedDailyRewardRV = false;
  int PaperRollOutSpeed = 6000, FooterPanelSpeed = 2000;
  float RollStartPointRatio = 0.25f;
  bool crossPromoTestEnabled = false, intersBeforeWinPage = true, shopBeforeRewardedAd = false;
  std::string crossPromoStartRangeFinish = "10,10";
  bool freeWPClaimEnabled = true, isPastGiftsAccessible = false;
  int winpageRVVersion = 0, winpageRVBaseReward = 25, skipButtonVersion = 0, hintButtonVersion = 0,
      mapGiftboxVersion = 0, christmasEntryRv = 0;
  std::string crossPromoGameIndex = "0,1", engagedLevelCap;
  int firstInterstitialShowCap = 0, interstitialShowCap = 0, specLevelEntryCost = 100;
  std::string freeMapRewardVersion;
  bool isAdMuted = true, isRevisedUI = false;
  std::string footerOptions = "0,1,2";
  int bonusSecondChanceCount = 10;
  bool introToLevelEnabled = true;
  std::string languageDiscardList;
  bool isRichTextEnabledInLevels = false;
  std::string engagedRvIntersCap, segmentedDelayString, segmentedCapString;
  bool interForRvEnabled = false;
  int firstInterEcpmVariant = 0;
  std::string segmentedEcpmDist = "84,234,765,2741,442382", ecpmDelayDist = "10,20,30,40,50,60",
              ecpmCapDist = "10,20,30,40,50,60";
  bool wordOrderInstantShow = true, isNumberChainTimerActive = false, dynamicLevelOrder = false;
  int dynamicLevelFrequency = 5;
  bool enableAXONEvent = true;

  COMPONENT(AdmostRemoteConfig, RemoteConfigAsset<AdmostRemoteConfigService>)
};

// Prices, promotion of other games, and services.
class FirebaseRemoteConfig : public RemoteConfigAsset<FirebaseRemoteConfigService> {
 public:
  bool IsCrossPromoEnabled = true, IsCrossPromoMapButtonEnabled = true;
  CrossPromo::CrossPromo CrossPromoGames;
  std::string CrossPromoGameIndex = "K2,0,K3,1,TQ,2,WU,3", CrossPromoRates, NewCrossPromoRates;
  Core::CustomLocalNotifications CustomLocalNotifications;
  int MapGiftsReward = 50, HintCost = 50, SkipCost = 50, GamePlayRwReward = 50, ShopRewardedGift = 50;
  bool ProfileSaveEnabled = true;
  int FreeHintPopupExitButtonDelay = 0;
  bool MultiplyEcpmForTesters = false;

  // Received without effect: nothing reads them.
  bool IsForceOfferUpdateEnabled = false, IsCharacterHidingEnabled = true, NavigateStoreRate = true,
       ProfileLoadEnabled = true;
  std::string ForcedVersion, OfferedVersion, TestVersions = "193";
  int AttFlowVersion = 0, NoThanksButtonDelay = 3;

  int FinalHintCost() const { return HintCost; }
  int FinalSkipCost() const { return SkipCost; }

  COMPONENT(FirebaseRemoteConfig, RemoteConfigAsset<FirebaseRemoteConfigService>)
};

// Which question plays in which level slot, and where the bonus chapters start. A slot counts from 1; a question id is
// the address of a level's content.
class LevelRemoteConfig : public RemoteConfigAsset<AdmostRemoteConfigService> {
 public:
  bool IsBackupLevelsActive = false;
  List<std::string> AvailableQuestionSpace;
  bool emojiLevelsEnabled = false, triviaRushLevelsEnabled = false, triviaRushForcedIntroEnabled = false;
  int triviaRushSpinVariant = 0, triviaRushLevelsUnlockStartLevel = 17, specLevelEntrance = 0, movieStartLevel = 0,
      movie2StartLevel = 0, movie3StartLevel = 0, logo2StartLevel = 0, cityStartLevel = 0, bandStartLevel = 0,
      logoStartLevel = 0, blackFridayStartLevel = 60, spotOddStartLevel = 70, fillInTheBlanksStartLevel = 80,
      emojiStartLevel = 8, historyStartLevel = 100, landmarksStartLevel = 110, animalStartLevel = 120,
      flagsStartLevel = 130, detectiveStartLevel = 140, buildingMetaStartLevel = 3;
  std::string levels, TestLevels;
  bool checkForLevelZeroSpecials = false;
  std::string hardLevels;

  // The main order, fixed at its first use: the remote one as far as there is content, else the shipped one.
  const List<std::string>& CurrentLevelList();
  int MaxLevelCount() { return CurrentLevelList().Count(); }
  // A slot beyond the last level has the last level's question. Empty for a slot below 1 or without any levels.
  std::string GetQuestionId(int level, bool useDemoLevels);
  const List<std::string>& GetHardLevelList();
  const List<std::string>& GetOrderedLevelList(bool useDemoLevels);

  // Of a bonus chapter. False when the slot lies outside it; the id is then its nearest one, or empty without a
  // chapter.
  static bool TryGetQuestionId(const std::string& categoryName, int key, std::string& questionId);
  static std::string GetQuestionId(const std::string& categoryName, int key);
  static List<std::string> GetTriviaRushLevels(Core::TriviaChapterType type);
  static const List<std::string>& DrawSarnixLevels();
  static bool IsBonusQuestion(const std::string& questionId);
  static bool IsBonusLevelsEnabled() { return true; }

  // Levels that a tester wants to play instead.
  List<std::string> DemoLevelList;
  void InitializeTestLevels();

 private:
  const List<std::string>& AvailableQuestions() const;

  List<std::string> currentLevelList, hardLevelList, orderedLevelList;

  COMPONENT(LevelRemoteConfig, RemoteConfigAsset<AdmostRemoteConfigService>)
};

// Challenge chapters and the daily challenge.
class ChallengeLevelRemoteConfig : public RemoteConfigAsset<AdmostRemoteConfigService> {
 public:
  bool challengeLevelsEnabled = false, challengeLevelsIntroForced = false, dailyChallengeEnabled = false,
       dailyChallengeIntroForced = false;
  int dailyChallengeSpinVersion = 0, dailyChallengeCountdownResetHour = 9, challengeLevelTimerDuration = 45,
      challengeColorSortStartLevel = -1, challengeUnpuzzleStartLevel = -1, challengeKnifeHitStartLevel = -1,
      challengeRoomSortStartLevel = -1, challengeSwingingSortStartLevel = -1, challengeConnectTwoDotsStartLevel = -1,
      challengeScrewPinPuzzleStartLevel = -1, challengeYouCantDrawStartLevel = -1, challengeColorSortIntroLevel = 13,
      challengeUnpuzzleIntroLevel = 35, challengeKnifeHitIntroLevel = 18, challengeRoomSortIntroLevel = 23,
      challengeSwingingSortIntroLevel = 28, challengeConnectTwoDotsIntroLevel = 33,
      challengeScrewPinPuzzleIntroLevel = 38, challengeYouCantDrawIntroLevel = 43, challengeLevelsUnlockStartLevel = 10,
      dailyChallengeStartLevel = 10;

  COMPONENT(ChallengeLevelRemoteConfig, RemoteConfigAsset<AdmostRemoteConfigService>)
};

// Nightmare chapters.
class NightmareLevelRemoteConfig : public RemoteConfigAsset<AdmostRemoteConfigService> {
 public:
  bool nightmareLevelsEnabled = false, nightmareLevelsIntroForced = false;
  int nmIntroVariant = 1, nmSpecLevelEntrance = 0, nmWallsStartLevel = 150, nmBalloonsStartLevel = 160,
      nmFireStartLevel = 170, nmRocksStartLevel = 180, nmSpikesStartLevel = 190, nmTreasureStartLevel = 200,
      nmRopeStartLevel = 210, nmQuestionSize = 10, nmMistakeCount = 2;
  bool nmMiniGameVariantActive = false;
  int nmMiniGameQuestionSize = 3, nmMiniGameChanceFrequency = 3, nmMiniGameMistakeCount = 1;

  COMPONENT(NightmareLevelRemoteConfig, RemoteConfigAsset<AdmostRemoteConfigService>)
};

}  // namespace PellucorGames::GameUtilities::Models
