/*
 * Holds what a level has unlocked until the map can show it. A trigger stores the details and
 * raises a flag; the matching initiating method lowers the flag, opens the page and hands over the
 * details, and its result tells GameManager whether to stop the walk there. WaitingPage flags are
 * kept in the preferences and outlast a restart. The gift and wheel flags are plain members, which
 * is why GameManager has LevelManager check for both again at start.
 */
#include "game/meta/phases/MapAdvanceHelper.hpp"

#include "engine/data/Preferences.hpp"
#include "game/analytics/AnalyticsManager.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/features/promotion/CrossPromoManager.hpp"
#include "game/features/selftest/TraumaTestData.hpp"
#include "game/foundation/PrefsExt.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/meta/MainScreenController.hpp"
#include "game/player/ProfileManager.hpp"
#include "game/ui/UIManager.hpp"
#include "game/ui/widgets/UIExtensions.hpp"

namespace Core {

using Managers::AnalyticsManager;
using Managers::LevelManager;
using Managers::ProfileManager;
using Managers::RemoteConfigManager;
using UI::UIManager;

namespace {

constexpr const char *LastWheelKey = "LastLuckyWheelOffered", *UnlockedChapterKey = "LastUnlockedChapter";

int OpenedLevel() { return ProfileManager::Instance()->Get<int>("OpenedLevel"); }

// A page comes by itself, where a finger may be busy with the one before it.
Ref<UI::Controller> Shielded(Ref<UI::Controller> page) {
  // A page that didn't open passes through as null, and the phase reports false.
  if (page) UI::UIExtensions::Shield(page->object);
  return page;
}
Ref<UI::Controller> OpenPage(GuiState state) { return Shielded(UIManager::Instance()->OpenIfThere(state)); }

// For phases that tell their popup nothing.
bool Open(GuiState state) { return static_cast<bool>(OpenPage(state)); }

// Counted as if the player had asked for it.
bool OpenFeature(FeatureType feature, GuiState state) {
  // Asked before the click is counted, so a screen that isn't there leaves no trace in the
  // analytics.
  if (!UIManager::Instance()->HasScreen(state)) return false;
  AnalyticsManager::OnFeatureClick(feature);
  return Open(state);
}

}  // namespace

WaitingPage::operator bool() const { return Utility::PrefsExt::GetBool(key); }
WaitingPage& WaitingPage::operator=(bool isWaiting) {
  // Not waiting is stored as a missing key, so only pages that still wait take up an entry.
  if (isWaiting) Utility::PrefsExt::SetBool(key, true);
  else Preferences::Delete(key);
  return *this;
}

MapAdvanceHelper::MapAdvanceHelper()
    : isAllLevelsFinished(ProfileManager::Instance()->IsReady() && ProfileManager::Instance()->IsRoadPlayed() &&
                          Managers::CrossPromoManager::Instance()->IsCrossPromoValid()) {
  // The flags for chapter and prodigy outlast a restart, so what they refer to has to be restored
  // as well. Without a stored chapter the promoted one is taken, without a prodigy index 0.
  ParseEnum(Preferences::GetText(UnlockedChapterKey, LevelManager::PromotedChapter()), UnlockedBonusLevel);
  _unlockedProdigy = LevelManager::GetCharacterByIndex(Models::UserModel::LastUnlockedProdigy().value_or(0));
}

void MapAdvanceHelper::TriggerNewLevelOpen(int openedLevelIndex, bool isSkippedPreviousLevel) {
  _openedLevelIndex = openedLevelIndex, _isSkippedPreviousLevel = isSkippedPreviousLevel;
  // The last level opens nothing: with 50 levels, finishing 49 sets the flag and finishing 50
  // leaves it false.
  IsNewLevelOpened = openedLevelIndex < ProfileManager::Instance()->LevelCount();
}
bool MapAdvanceHelper::InitiateNewLevelOpenPhase() {
  IsNewLevelOpened = false;
  // The map itself takes over here, so there is no page whose opening could fail.
  UIManager::Instance()->MainScreen()->PassLevel(_openedLevelIndex, _isSkippedPreviousLevel);
  return true;
}

void MapAdvanceHelper::TriggerBonusLevelUnlocked(BonusCategory category) {
  UnlockedBonusLevel = category;
  Preferences::SetText(UnlockedChapterKey, EnumName(category));
  IsBonusLevelUnlocked = true;
}
bool MapAdvanceHelper::InitiateBonusLevelUnlockPhase() {
  IsBonusLevelUnlocked = false;
  // Who was quick with the tabs has played another one meanwhile.
  if (auto chapter = EnumName(UnlockedBonusLevel); LevelManager::PromotedChapter() != chapter)
    LevelManager::SetPromotedChapter(chapter);
  auto screens = UIManager::Instance();
  return screens->HasScreen(GuiState::SpecialLevelIntro) &&
         Shielded(screens->SetSpecialLevelsIntro(UnlockedBonusLevel));
}

bool MapAdvanceHelper::InitiateEndGameCrossPromoPhase() {
  // Set before opening, so a failed page isn't tried again. It is kept in memory only, and a new
  // helper may offer the promotion again.
  isEndGameCrossPromoDisplayed = true;
  return Open(GuiState::EndGameCrossPromo);
}

void MapAdvanceHelper::TriggerNewProdigy(const Configs::MapCharacterInfo& unlockedProdigy) {
  _unlockedProdigy = unlockedProdigy;
  IsNewProdigyOpened = true;
}
bool MapAdvanceHelper::InitiateProdigyPhase() {
  IsNewProdigyOpened = false;
  auto popup = OpenPage(GuiState::Prodigy);
  if (auto info = popup.As<IProdigyInfo>())
    info->SetProdigy(true, _unlockedProdigy.CharacterSprite(), _unlockedProdigy.InfoCardKey);
  // Depends on the page alone: one without the interface gets no details but still counts as
  // having taken over.
  return static_cast<bool>(popup);
}

void MapAdvanceHelper::TriggerGiftPhase(const Configs::Gift& unlockedGift, int giftLevel) {
  _unlockedGift = unlockedGift, _giftLevel = giftLevel;
  IsNewGiftOpened = true;
}
bool MapAdvanceHelper::InitiateGiftBoxPhase() {
  IsNewGiftOpened = false;
  auto popup = OpenPage(GuiState::GiftBox);
  // A gift at level 20 is a first time while OpenedLevel is 20; one fetched later from level 10 is
  // not.
  if (auto panel = popup.As<IGiftBoxPanel>()) panel->Initialize(OpenedLevel() == _giftLevel, _giftLevel, _unlockedGift);
  return static_cast<bool>(popup);
}

void MapAdvanceHelper::TriggerLuckyWheel(int luckyWheelLevel) {
  _luckyWheelLevel = luckyWheelLevel;
  IsLuckyWheelOpened = true;
}
// Only the latest offer is remembered: after wheels at 30 and then 20, asking for 30 gives false.
bool MapAdvanceHelper::WasLuckyWheelOffered(int level) { return Preferences::GetInt(LastWheelKey) == level; }
bool MapAdvanceHelper::InitiateLuckyWheelPhase() {
  IsLuckyWheelOpened = false;
  // Written before the page opens, so a wheel whose page fails counts as offered too.
  Preferences::SetInt(LastWheelKey, _luckyWheelLevel);
  auto popup = OpenPage(GuiState::LuckyWheel);
  if (auto wheel = popup.As<ILuckyWheel>()) wheel->levelNo = _luckyWheelLevel;
  return static_cast<bool>(popup);
}

// Without the building game its screen would wait for ever.
bool MapAdvanceHelper::InitiateBuildingMetaPhase() {
  // Lowered even if the config then forbids the page, so switching it on later doesn't bring this
  // one back.
  IsBuildingMetaUnlocked = false;
  auto config = RemoteConfigManager::AdmostConfig();
  return config->isBuildingMetaEnabled && config->openBuildingMetaOnStartLevel && Open(GuiState::BuildingMeta);
}

void MapAdvanceHelper::TriggerDailyChallengeLevelUnlocked() {
  auto config = RemoteConfigManager::ChallengeLevelConfig();
  // Both switches must be on to raise the flag; with one off, a flag that already waits is left as
  // it is.
  if (config->dailyChallengeEnabled && config->dailyChallengeIntroForced) IsDailyChallengeOpened = true;
}
bool MapAdvanceHelper::InitiateDailyChallengeLevelUnlockedPhase() {
  IsDailyChallengeOpened = false;
  return OpenFeature(FeatureType::DailyChallenge, GuiState::DailyChallenge);
}

void MapAdvanceHelper::TriggerTriviaRushUnlocked() {
  auto config = RemoteConfigManager::LevelConfig();
  if (config->triviaRushLevelsEnabled && config->triviaRushForcedIntroEnabled) IsTriviaRushUnlocked = true;
}
bool MapAdvanceHelper::InitiateTriviaRushUnlockedPhase() {
  IsTriviaRushUnlocked = false;
  return OpenFeature(FeatureType::TriviaRush, GuiState::TriviaRush);
}

bool MapAdvanceHelper::InitiateTraumaTestPhase() {
  IsNewTraumaTestUnlocked = false;
  // A completed test ends here, before a click is counted, and its flag is already gone.
  return !TraumaTestData::IsTestCompleted() && OpenFeature(FeatureType::TraumaTestIntro, GuiState::TraumaTestIntro);
}

}  // namespace Core
