/*
 * Binds the fields of the remote assets to their keys and turns level numbers into question ids.
 * Main levels go through CurrentLevelList, which filters the remote text by the available
 * questions and falls back on the shipped order. Bonus and trivia questions bypass that list and
 * are computed from the number ranges in ChapterTable. Lists once filled are kept in members and
 * used again without another look at their text, so the text has to be in place before the first
 * question is asked.
 */
#include "game/config/RemoteConfigModels.hpp"

#include <set>

#include "engine/data/Format.hpp"
#include "engine/data/Preferences.hpp"
#include "game/config/ChapterTable.hpp"
#include "game/config/LevelOrder.hpp"

namespace PellucorGames::GameUtilities::Models {

using Core::ChapterTable;
using FaldrenModule::Remote, FaldrenModule::RemoteDefault, FaldrenModule::RemoteJson;

// A mark without a name uses the field's own name as the remote key, so renaming such a field also
// changes its key. A name in the mark replaces it: winpageRVVersion is asked for as
// newwinpageRVVersion. Fields without a mark, such as PaperRollOutSpeed, are not remotely set. The
// two interstitial caps use RemoteDefault, so their defaults count over earlier ones of the same
// keys.
FIELDS(AdmostRemoteConfig, isBuildingMetaEnabled, openBuildingMetaOnStartLevel, bonusWinOfferVersion, successStaysFor,
       missedDailyRewardRV, PaperRollOutSpeed, FooterPanelSpeed, RollStartPointRatio, (crossPromoTestEnabled, Remote()),
       (intersBeforeWinPage, Remote()), (shopBeforeRewardedAd, Remote()), (crossPromoStartRangeFinish, Remote()),
       (freeWPClaimEnabled, Remote()), (isPastGiftsAccessible, Remote()),
       (winpageRVVersion, Remote("newwinpageRVVersion")), (winpageRVBaseReward, Remote("newwinpageRVBaseReward")),
       (skipButtonVersion, Remote("newskipButtonVersion")), (hintButtonVersion, Remote()),
       (mapGiftboxVersion, Remote("newmapGiftboxVersion")), (christmasEntryRv, Remote("newchristmasEntryRv")),
       (crossPromoGameIndex, Remote()), (engagedLevelCap, Remote()), (firstInterstitialShowCap, RemoteDefault()),
       (interstitialShowCap, RemoteDefault()), (specLevelEntryCost, Remote()), freeMapRewardVersion,
       (isAdMuted, Remote()), (isRevisedUI, Remote()), (footerOptions, Remote()), (bonusSecondChanceCount, Remote()),
       (introToLevelEnabled, Remote()), (languageDiscardList, Remote()), (isRichTextEnabledInLevels, Remote()),
       (engagedRvIntersCap, Remote()), (segmentedDelayString, Remote()), (segmentedCapString, Remote()),
       (interForRvEnabled, Remote()), (firstInterEcpmVariant, Remote()), (segmentedEcpmDist, Remote()),
       (ecpmDelayDist, Remote()), (ecpmCapDist, Remote()), (wordOrderInstantShow, Remote()),
       (isNumberChainTimerActive, Remote()), (dynamicLevelOrder, Remote()), (dynamicLevelFrequency, Remote()),
       (enableAXONEvent, Remote()))
FIELDS(FirebaseRemoteConfig, (IsForceOfferUpdateEnabled, Remote()),
       (IsCharacterHidingEnabled, Remote("Character_Hiding_Enabled")),
       (IsCrossPromoEnabled, Remote("Cross_Promo_Enabled")),
       (IsCrossPromoMapButtonEnabled, Remote("Cross_Promo_MapButton_Enabled")),
       (NavigateStoreRate, Remote("Navigate_Store_Rate")), (ForcedVersion, Remote()), (OfferedVersion, Remote()),
       (CrossPromoGames, RemoteJson("Cross_Promo_Games")), (CrossPromoGameIndex, Remote()),
       (CrossPromoRates, Remote("crossPromoRates")), (NewCrossPromoRates, Remote("newCrossPromoRates")),
       (CustomLocalNotifications, RemoteJson("Custom_Local_Notifications")), (TestVersions, Remote()),
       (AttFlowVersion, Remote("attFlowVersion")), (MapGiftsReward, Remote("Map_Gifts_Reward")),
       (NoThanksButtonDelay, Remote("NoThanks_Button_Delay")), (HintCost, Remote()), (SkipCost, Remote()),
       (GamePlayRwReward, Remote()), (ShopRewardedGift, Remote()), (ProfileSaveEnabled, Remote("Profile_Save_Enabled")),
       (ProfileLoadEnabled, Remote("Profile_Load_Enabled")),
       (FreeHintPopupExitButtonDelay, Remote("free_hint_exit_button_delay")), (MultiplyEcpmForTesters, Remote()))
FIELDS(LevelRemoteConfig, IsBackupLevelsActive, AvailableQuestionSpace, (emojiLevelsEnabled, Remote()),
       (triviaRushLevelsEnabled, Remote()), (triviaRushForcedIntroEnabled, Remote()), (triviaRushSpinVariant, Remote()),
       (triviaRushLevelsUnlockStartLevel, Remote()), (specLevelEntrance, Remote()),
       (movieStartLevel, Remote("newmovieStartLevel")), (movie2StartLevel, Remote("newmovie2StartLevel")),
       (movie3StartLevel, Remote("newmovie3StartLevel")), (logo2StartLevel, Remote("newlogo2StartLevel")),
       (cityStartLevel, Remote("newcityStartLevel")), (bandStartLevel, Remote("newbandStartLevel")),
       (logoStartLevel, Remote("newlogoStartLevel")), (blackFridayStartLevel, Remote("newblackFridayStartLevel")),
       (spotOddStartLevel, Remote("newspotOddStartLevel")),
       (fillInTheBlanksStartLevel, Remote("newfillInTheBlanksStartLevel")), (emojiStartLevel, Remote()),
       (historyStartLevel, Remote()), (landmarksStartLevel, Remote()), (animalStartLevel, Remote()),
       (flagsStartLevel, Remote()), (detectiveStartLevel, Remote()), buildingMetaStartLevel, (levels, Remote()),
       (TestLevels, Remote()), (checkForLevelZeroSpecials, Remote()), (hardLevels, Remote()))
FIELDS(ChallengeLevelRemoteConfig, (challengeLevelsEnabled, Remote()), (challengeLevelsIntroForced, Remote()),
       (dailyChallengeEnabled, Remote()), (dailyChallengeIntroForced, Remote()), (dailyChallengeSpinVersion, Remote()),
       (dailyChallengeCountdownResetHour, Remote()), (challengeLevelTimerDuration, Remote()),
       (challengeColorSortStartLevel, Remote()), (challengeUnpuzzleStartLevel, Remote()),
       (challengeKnifeHitStartLevel, Remote()), (challengeRoomSortStartLevel, Remote()),
       (challengeSwingingSortStartLevel, Remote()), (challengeConnectTwoDotsStartLevel, Remote()),
       (challengeScrewPinPuzzleStartLevel, Remote()), (challengeYouCantDrawStartLevel, Remote()),
       (challengeColorSortIntroLevel, Remote()), (challengeUnpuzzleIntroLevel, Remote()),
       (challengeKnifeHitIntroLevel, Remote()), (challengeRoomSortIntroLevel, Remote()),
       (challengeSwingingSortIntroLevel, Remote()), (challengeConnectTwoDotsIntroLevel, Remote()),
       (challengeScrewPinPuzzleIntroLevel, Remote()), (challengeYouCantDrawIntroLevel, Remote()),
       (challengeLevelsUnlockStartLevel, Remote()), (dailyChallengeStartLevel, Remote()))
FIELDS(NightmareLevelRemoteConfig, (nightmareLevelsEnabled, Remote()), (nightmareLevelsIntroForced, Remote()),
       (nmIntroVariant, Remote()), (nmSpecLevelEntrance, Remote()), (nmWallsStartLevel, Remote()),
       (nmBalloonsStartLevel, Remote()), (nmFireStartLevel, Remote()), (nmRocksStartLevel, Remote()),
       (nmSpikesStartLevel, Remote()), (nmTreasureStartLevel, Remote()), (nmRopeStartLevel, Remote()),
       (nmQuestionSize, Remote()), (nmMistakeCount, Remote()), nmMiniGameVariantActive, nmMiniGameQuestionSize,
       nmMiniGameChanceFrequency, nmMiniGameMistakeCount)

namespace {

// A list stored under this key is no longer found once the key changes.
constexpr const char *TestLevelsKey = "PlayerPrefsDebugTestLevels", *LogTag = "LevelRemoteConfig";

// The end is left out: 130 and 133 give 130, 131 and 132. An end not above the first number gives
// an empty list.
List<std::string> Numbers(int first, int end) {
  List<std::string> ids;
  for (int id = first; id < end; ++id) ids.push_back(std::to_string(id));
  return ids;
}

// Order and repeats of the ids survive, since the set only answers whether an id is known: 5, 3,
// 9, 3 filtered by 3 and 5 gives 5, 3, 3.
List<std::string> Filter(const List<std::string>& ids, const List<std::string>& available) {
  std::set<std::string> known(available.begin(), available.end());
  List<std::string> kept;
  for (auto& id : ids)
    if (known.contains(id)) kept.push_back(id);
  return kept;
}

}  // namespace

// An empty space in the asset does not mean that nothing is available, but that the whole shipped
// order is.
const List<std::string>& LevelRemoteConfig::AvailableQuestions() const {
  return AvailableQuestionSpace.empty() ? LevelOrder::Questions() : AvailableQuestionSpace;
}

const List<std::string>& LevelRemoteConfig::CurrentLevelList() {
  if (currentLevelList.empty()) currentLevelList = Filter(SplitEntries(levels, ","), AvailableQuestions());
  // Reached with an empty list when the remote text is empty or names only unknown questions. The
  // shipped order is taken whole, without the filter.
  if (currentLevelList.empty()) currentLevelList = LevelOrder::Questions();
  return currentLevelList;
}

// Demo levels win as far as they reach. With three of them and backup levels active, level 3 takes
// the third demo level, while level 4 takes the fourth entry of the normal list, not its first.
std::string LevelRemoteConfig::GetQuestionId(int level, bool useDemoLevels) {
  if (level >= 1 && useDemoLevels && IsBackupLevelsActive && DemoLevelList.Count() >= level)
    return DemoLevelList[level - 1];
  auto& list = CurrentLevelList();
  // Levels count from 1. This check also keeps the index below from becoming negative when the
  // list is empty.
  if (level < 1 || list.empty())
    return LogOf(LogTag).Error("there is no question for the level " + std::to_string(level)), "";
  // Levels past the end repeat the last question: with 200 entries, level 250 reads index 199.
  return list[std::min(level, list.Count()) - 1];
}

// Unlike the main list, this one has no fallback: if no known question is named, it stays empty
// and is worked out again at the next call.
const List<std::string>& LevelRemoteConfig::GetHardLevelList() {
  if (!hardLevelList.empty()) return hardLevelList;
  auto ids = Split(hardLevels, ",");
  for (auto& id : ids) id = Trim(id);
  // Comes after the trimming, so that entries made only of blanks are empty by now and go too.
  std::erase(ids, "");
  return hardLevelList = Filter(ids, AvailableQuestions());
}

const List<std::string>& LevelRemoteConfig::GetOrderedLevelList(bool useDemoLevels) {
  // Full length is the sign of a finished list. If MaxLevelCount differs from it, the list is
  // built anew from level 1.
  if (orderedLevelList.Count() == MaxLevelCount()) return orderedLevelList;
  orderedLevelList.clear();
  for (int level = 1; level <= MaxLevelCount(); ++level)
    orderedLevelList.push_back(GetQuestionId(level, useDemoLevels));
  return orderedLevelList;
}

// Fills in a question even for a key outside the chapter, and only the return value tells the
// difference. In a chapter of ten questions that starts at 130, key 3 gives 132 and true, while
// key 12 is clamped to slot 10 and gives 139 and false.
bool LevelRemoteConfig::TryGetQuestionId(const std::string& categoryName, int key, std::string& questionId) {
  auto chapter = ChapterTable::Find(categoryName);
  if (!chapter) {
    LogOf(LogTag).Error("Unhandled case: " + categoryName);
    LogOf(LogTag).Error("Keys are not associated with the level");
    // The id is cleared so that the caller does not go on with one from an earlier call.
    return questionId.clear(), false;
  }
  // A locked chapter asks with a slot below 1.
  int count = chapter->QuestionCount(), slot = std::clamp(key, 1, count);
  // Slots count from 1, hence the minus 1. The clamping above needs a count of at least 1, so a
  // chapter has to hold a question.
  questionId = std::to_string(chapter->firstQuestion + slot - 1);
  return key == slot;
}

// Drops the verdict of TryGetQuestionId: a key outside the chapter yields its nearest question, an
// unknown category an empty id.
std::string LevelRemoteConfig::GetQuestionId(const std::string& categoryName, int key) {
  std::string questionId;
  TryGetQuestionId(categoryName, key, questionId);
  return questionId;
}

// The row is looked up by "Rush" and the enumerator's name, so a renamed enumerator or row breaks
// the link. A type without a row is logged and gets the basketball questions instead.
List<std::string> LevelRemoteConfig::GetTriviaRushLevels(Core::TriviaChapterType type) {
  auto chapter = ChapterTable::Find("Rush" + EnumName(type));
  if (!chapter) {
    LogOf(LogTag).Error("Unhandled Case: " + EnumName(type));
    chapter = ChapterTable::Find(Core::BonusCategory::RushBasketball);
  }
  // The chapter's last question belongs to it, while Numbers leaves its end out, hence the plus 1.
  return Numbers(chapter->firstQuestion, chapter->lastQuestion + 1);
}

const List<std::string>& LevelRemoteConfig::DrawSarnixLevels() {
  // Built at the first call and kept. The ends are left out, so these are 130 to 139, 160 to 169
  // and 1300 to 1379, 100 ids in all.
  static const List<std::string> ids = [] {
    List<std::string> all;
    for (auto [first, end] : {std::pair(130, 140), std::pair(160, 170), std::pair(1300, 1380)})
      for (auto& id : Numbers(first, end)) all.push_back(id);
    return all;
  }();
  return ids;
}

// Both ends of a chapter's range count as inside, and an id that is no number is not a bonus
// question. LevelOrder::Mistakes relies on this to excuse such levels from having a place.
bool LevelRemoteConfig::IsBonusQuestion(const std::string& questionId) {
  int32_t number = 0;
  if (!ParseInt(questionId, number)) return false;
  for (auto& chapter : ChapterTable::Rows())
    if (number >= chapter.firstQuestion && number <= chapter.lastQuestion) return true;
  return false;
}

// An empty preference leaves DemoLevelList as it was. Filling the list does not yet put it to use:
// GetQuestionId also wants IsBackupLevelsActive and a caller that asks for demo levels.
void LevelRemoteConfig::InitializeTestLevels() {
  auto text = Preferences::GetText(TestLevelsKey);
  if (text.empty()) return LogOf(LogTag).Info("Cached Test Level List is empty.");
  DemoLevelList = SplitEntries(text, ",");
}

}  // namespace PellucorGames::GameUtilities::Models
