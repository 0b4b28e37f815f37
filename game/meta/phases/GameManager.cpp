/*
 * Runs the home screen as a series of walks over ordered phase lists. Level events raise flags in
 * mapAdvance; a walk then starts the first phase that is flagged and whose screen opens, and stops
 * there. Starting a phase lowers its flag, so the walk on the next return to the map gets to the
 * phase behind it. autoStartLevel is carried from walk to walk and decides whether the StartLevel
 * phase may open a panel. OnStarted has to build mapAdvance before the first walk, because
 * StartPhase dereferences it.
 */
#include "game/meta/phases/GameManager.hpp"

#include "engine/data/Preferences.hpp"
#include "game/ads/core/AdsManager.hpp"
#include "game/analytics/AnalyticsManager.hpp"
#include "game/config/Chapters.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/features/appstore/RateManager.hpp"
#include "game/foundation/AppConstants.hpp"
#include "game/foundation/DateTimeUtility.hpp"
#include "game/foundation/PrefsExt.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/levels/gameplay/GameScreenController.hpp"
#include "game/meta/MainScreenController.hpp"
#include "game/meta/building/BuildingMetaCurrencyManager.hpp"
#include "game/meta/phases/FirstTimePlayHelper.hpp"
#include "game/ui/UIManager.hpp"

namespace Core {
ENUMERATION(MainScenePhase, None, DailyBonus, DailyMissedBonus, Prodigy, LuckyWheel, LeaderBoard, GiftBox, BonusLevel,
            MapAdvance, StartLevel, EndGameCrossPromo, DailyChallenge, BuildingMeta, TraumaTest, TriviaRush)
}  // namespace Core

namespace Core::Managers {

FIELDS(GameManager)

using UI::MainScreenController;
using UI::UIManager;
using enum MainScenePhase;

namespace {

constexpr float SecondsHome = 0.5f;  // for the map's way back
// MapAdvance and StartLevel are left out: the start of the game shows pages that still wait, but
// neither moves the cursor nor opens a level's panel by itself.
const List<MainScenePhase> OrderOnStart{DailyBonus,     Prodigy,    BonusLevel, GiftBox,     LuckyWheel,
                                        DailyChallenge, TriviaRush, TraumaTest, BuildingMeta};
// MapAdvance leads, so the map gets to move before a page covers it. StartLevel has to stay last,
// or its panel would keep the waiting pages from their turn. CheckLevel takes its priorities from
// this order too.
const List<MainScenePhase> OrderOnMapOpen{MapAdvance, DailyMissedBonus, DailyBonus,     Prodigy,           BonusLevel,
                                          GiftBox,    LuckyWheel,       DailyChallenge, EndGameCrossPromo, TriviaRush,
                                          TraumaTest, BuildingMeta,     StartLevel};
const List<MainScenePhase> OrderOnMapButtonClick{EndGameCrossPromo, StartLevel};
const List<MainScenePhase> OrderWithPastGifts{GiftBox, LuckyWheel, EndGameCrossPromo, StartLevel};

void SetInputLock(bool on) {
  // The head state is read at each call, so a lock and its release reach the same screen only
  // while that state stays unchanged.
  auto screens = UIManager::Instance();
  if (UIManager::CurrentHeadState() == HeadGuiState::GamePlay) screens->GameScreen()->SetInputLock(on);
  else screens->MainScreen()->SetInputLock(on);
}

// 0: not known yet.
int OpenedLevel() {
  auto profile = ProfileManager::Instance();
  return profile->IsReady() ? profile->Get<int>("OpenedLevel") : 0;
}

// Levels may have come since the player had solved the last one.
void OpenNextLevelIfPassed() {
  auto profile = ProfileManager::Instance();
  // Moves one level at most. With OpenedLevel 40, 45 levels and level 40 passed or skipped, it
  // becomes 41; with only 40 levels it stays. An unready profile gives 0 and leaves before the
  // user is touched.
  int opened = OpenedLevel();
  if (opened == 0 || opened >= profile->LevelCount()) return;
  auto& user = profile->CurrentUser();
  auto isHere = [&](auto& level) { return level.LN == opened; };
  for (auto levels : {&user.PassedLevels, &user.SkippedLevels})
    if (std::any_of(levels->begin(), levels->end(), isHere)) return profile->Set("OpenedLevel", opened + 1);
}

void OpenFeature(FeatureType feature, GuiState state, HeadGuiState headState = HeadGuiState::None) {
  AnalyticsManager::OnFeatureClick(feature);
  UIManager::Instance()->SetGuiState(state, headState);
}

}  // namespace

// What others ask.

Date GameManager::Now() { return PellucorGames::Jorbitt::Utilities::DateTimeUtility::Now(); }

// Stores the present time first if nothing is stored yet, so a first call also fixes the date that
// later calls return.
Date GameManager::FirstLoginDateTime() {
  SetFirstLoginDateTime(Now());
  return Utility::PrefsExt::GetDate(AppConstants::PlayerPrefFirstLoginTime, Now());
}
void GameManager::SetFirstLoginDateTime(const Date& date) {
  if (!Preferences::Has(AppConstants::PlayerPrefFirstLoginTime))
    Utility::PrefsExt::SetDate(AppConstants::PlayerPrefFirstLoginTime, date);
}

// Static and built on first use, so callers can have it without a GameManager, and a new map scene
// goes on with the same one.
DailyBonusHelper& GameManager::DailyHelper() {
  if (!dailyHelper) dailyHelper.emplace();
  return *dailyHelper;
}
FreeMapRewardVersionHelper& GameManager::FreeMapRewardVersion() { return freeMapReward; }

void GameManager::OnUserImportFromCloud(std::shared_ptr<UserModel> importedUser) {
  if (instance) instance->profileUpdateHelper.TriggerProfileUpdate(std::move(importedUser));
}

// Answers from the order of the list: a level with both a gift and a lucky wheel gives GiftBox.
// The daily bonus doesn't depend on the level, so while it is ready it hides the level's own
// phases that stand behind it.
MainScenePhase GameManager::CheckLevel(int levelNumber) {
  for (auto phase : OrderOnMapOpen)
    if (IsDueAt(phase, levelNumber)) return phase;
  return None;
}

// Asks what the level holds, not which flags are up in mapAdvance, so it also works for levels the
// player hasn't reached. The two out arguments are needed for the calls only, and phases not tied
// to a level number fall to the default.
bool GameManager::IsDueAt(MainScenePhase phase, int levelNumber) {
  int character = 0;
  auto category = BonusCategory::None;
  switch (phase) {
    case DailyBonus: return DailyHelper().IsDailyBonusReady();
    case Prodigy: return LevelManager::PeekForProdigyAtLevel(levelNumber, character);
    case LuckyWheel: return LevelManager::CheckLuckyWheel(levelNumber);
    case GiftBox: return LevelManager::CheckGift(levelNumber);
    case BonusLevel: return LevelManager::PeekForBonusAtLevel(levelNumber, category);
    case BuildingMeta: return LevelManager::CheckBuildingMeta(levelNumber);
    case TraumaTest: return LevelManager::CheckTraumaTest(levelNumber);
    default: return false;
  }
}

// Start.

void GameManager::OnCreated() {
  // Set before OnReady is raised, so its listeners can already use the static functions that need
  // an instance. In the first scene they still see IsReady as false, and mapAdvance comes only
  // with OnStarted.
  instance = this;
  OnReady.RaiseGuarded();
  IsReady = true;
  SetFirstLoginDateTime(Now());
  UIManager::Instance()->WhenMainScreenCreated([this](auto screen) { OnMainScreenCreated(screen); });
}

void GameManager::OnStarted() {
  UIManager::OnReturnToMap.Add(this, &GameManager::CheckOnMapOpen);
  UI::MapController::AfterNewLevelOpened.Add(this, &GameManager::AfterNewLevelOpened);
  ListenToLevels();
  AdsManager::Instance()->ShowBanner();
  // Has to exist before a level event arrives, because the listeners bound above dereference it
  // without a test.
  mapAdvance.emplace();
  BuildingMetaCurrencyManager::GiveEarned();
  if (!FirstTimePlayHelper::IsFirstLevelPlayed()) {
    FirstTimePlayHelper::InitiatePhase();
    // The walk on the first return to the map may then open the next level's start panel.
    autoStartLevel = true;
    return;
  }
  // Comes before the gift and wheel checks, which read OpenedLevel again and would otherwise ask
  // about the level already passed.
  OpenNextLevelIfPassed();
  GoToOpenedLevel(0);
  // The game may have ended after a level and before the map gave what waits there.
  LevelManager::CheckGiftToUnlockOnReturn(OpenedLevel());
  // A wheel last offered at this same level is looked for again only if the profile's own check
  // agrees. If it was last offered at 30 and the player is at 31, the first test is enough.
  if (!MapAdvanceHelper::WasLuckyWheelOffered(OpenedLevel()) || ProfileManager::Instance()->CheckLuckyWheel(1))
    LevelManager::CheckLuckyWheelToUnlockOnReturn(OpenedLevel());
  UIManager::Instance()->SetHeadGuiState(HeadGuiState::Main, false);
  ExecuteChecks(OrderOnStart);
}

// The present of a day that began while the game was away or in the background.
void GameManager::OnAppFocus(bool on) {
  // Focus can come before OnStarted, when there is no mapAdvance for a walk to use.
  if (!on || !mapAdvance || !IsOnBareMap()) return;
  DailyHelper().Refresh();
  // DailyBonus stands first in this list, so it gets its turn before other waiting pages.
  if (DailyHelper().IsDailyBonusReady()) ExecuteChecks(OrderOnStart);
}

void GameManager::ListenToLevels() {
  auto listen = [this](auto& event, auto trigger) { event.Add(this, trigger); };
  listen(LevelManager::OnLevelComplete, [this](int levelNo) {
    auto& passed = ProfileManager::Instance()->CurrentUser().PassedLevels;
    // A level missing from PassedLevels counts as skipped: if 12 isn't in the list, mapAdvance
    // gets level 12 with true.
    bool isPassed = std::any_of(passed.begin(), passed.end(), [&](auto& level) { return level.LN == levelNo; });
    mapAdvance->TriggerNewLevelOpen(levelNo, !isPassed);
    isLevelDone = true;
  });
  listen(LevelManager::OnAllLevelsCompleted, [this] {
    mapAdvance->TriggerAllLevelsFinished();
    isLevelDone = true;
  });
  listen(LevelManager::OnProdigyUnlocked, [this](auto& character) { mapAdvance->TriggerNewProdigy(character); });
  listen(LevelManager::OnGiftUnlocked, [this](auto gift, int level) { mapAdvance->TriggerGiftPhase(gift, level); });
  listen(LevelManager::OnLuckyWheelUnlocked, [this](int level) { mapAdvance->TriggerLuckyWheel(level); });
  listen(LevelManager::OnSpecialLevelUnlocked, [this](auto family) { mapAdvance->TriggerBonusLevelUnlocked(family); });
  listen(LevelManager::OnDailyChallengeUnlocked, [this] { mapAdvance->TriggerDailyChallengeLevelUnlocked(); });
  listen(LevelManager::OnBuildingMetaUnlocked, [this] { mapAdvance->UnlockBuildingMeta(); });
  listen(LevelManager::OnTraumaTestUnlocked, [this] { mapAdvance->IsNewTraumaTestUnlocked = true; });
  listen(LevelManager::OnTriviaRushUnlocked, [this] { mapAdvance->TriggerTriviaRushUnlocked(); });
}

// The home screen's buttons.

void GameManager::OnMainScreenCreated(Ref<MainScreenController> screen) {
  auto listen = [&](Event<>& button, auto action) { button.Add(this, action); };
  auto screens = UIManager::Instance();
  listen(screen->OnSettingsButtonClick, [=] { screens->SetGuiState(GuiState::Settings); });
  listen(screen->OnShopButtonClick, [=] {
    AnalyticsManager::OnShopButtonClick(Models::Analytics::Variants::Shop::Map);
    screens->SetGuiState(GuiState::Shop);
  });
  listen(screen->OnDailyMissedRewardButtonClick, [=] {
    if (DailyHelper().IsDailyMissedRewardAvailable()) screens->SetGuiState(GuiState::DailyMissedBonus);
  });
  listen(screen->OnSpecialLevelButtonClick, [=] { screens->SetSpecialLevelsMain(BonusMainCategory::Default); });
  listen(screen->OnNightmareSpecialLevelButtonClick,
         [=] { screens->SetSpecialLevelsMain(BonusMainCategory::Nightmare); });
  listen(screen->OnChallengeLevelButtonClick, [=] { screens->SetSpecialLevelsMain(BonusMainCategory::Challenge); });
  listen(screen->OnDailyChallengeLevelButtonClick,
         [] { OpenFeature(FeatureType::DailyChallenge, GuiState::DailyChallenge); });
  listen(screen->OnTriviaRushButtonClick,
         [] { OpenFeature(FeatureType::TriviaRush, GuiState::TriviaRush, HeadGuiState::Main); });
}

// The walk.

void GameManager::OnMapButtonClick(int levelNo) {
  // Both checks come before the walk, so that a gift or wheel they unlock is flagged when its
  // phase is asked. The level number serves only them; the start panel opens for the profile's
  // LevelIndex.
  LevelManager::CheckGiftToUnlockOnReturn(levelNo);
  LevelManager::CheckLuckyWheelToUnlockOnReturn(levelNo);
  if (!instance) return;
  instance->autoStartLevel = true;
  bool hasPastGifts = RemoteConfigManager::AdmostConfig()->isPastGiftsAccessible;
  // Without access to past gifts the walk passes over gift and wheel, and flags that are up wait
  // for the next walk that lists them.
  instance->ExecuteChecks(hasPastGifts ? OrderWithPastGifts : OrderOnMapButtonClick);
}

// It may come late, when the player is in a level already, or in the shop: coming back from there is another occasion.
void GameManager::CheckOnMapOpen() {
  if (!IsOnBareMap()) return;
  DailyHelper().Refresh();
  // Only a walk in which nothing took over brings the cursor back; otherwise the map would scroll
  // beneath the new page.
  if (!ExecuteChecks(OrderOnMapOpen)) GoToOpenedLevel(SecondsHome);
}
bool GameManager::IsOnBareMap() {
  return UIManager::CurrentHeadState() == HeadGuiState::Main && UIManager::CurrentState() == GuiState::None;
}

// An old level is a visit: whoever leaves it, or its panel, is back where the way goes on.
void GameManager::GoToOpenedLevel(float seconds) {
  auto profile = ProfileManager::Instance();
  // Nothing scrolls when LevelIndex is already right, so a caller that needs the map moved in that
  // case has to scroll itself.
  if (!profile->IsReady() || profile->Get<int>("LevelIndex") == profile->NextLevel()) return;
  profile->Set("LevelIndex", profile->NextLevel());
  // LevelIndex is corrected even when the map is covered; just the scrolling needs the bare map.
  if (IsOnBareMap()) UIManager::Instance()->Map->ScrollToLastOpenedLevel(seconds);
}

void GameManager::AfterNewLevelOpened() {
  int openedLevel = ProfileManager::Instance()->Get<int>("OpenedLevel");
  leaderBoard.CheckForLeaderBoardCase(openedLevel);
  auto goOn = [self = Ref<GameManager>(this)] {
    if (self) self->CheckOnMapOpen();
  };
  // On true the callback is left to RateManager, on false it runs here, so one opened level leads
  // to one walk. The callback tests its reference because the scene may be gone by then.
  if (!RateManager::OnLevelOpen(openedLevel, goOn)) goOn();
}

// Locked until the phase that has taken over is done, and the home screen is there again.
bool GameManager::ExecuteChecks(const List<MainScenePhase>& phases) {
  SetInputLock(true);
  for (auto phase : phases) {
    if (!StartPhase(phase)) continue;
    LogOf(*this).Info(EnumName(phase));
    // After a gift, for example, this is true, so the next walk may open the start panel. Once the
    // panel has opened it is false, and a player who closes it stays on the map instead of getting
    // it again.
    autoStartLevel = phase != MainScenePhase::StartLevel;
    return true;
  }
  // Reached only when no phase took over. After a success the lock stays on, since the page or the
  // moving map has the turn.
  SetInputLock(false);
  return false;
}

// Whether it has taken over. One whose screen does not open leaves the turn to the next.
bool GameManager::StartPhase(MainScenePhase phase) {
  auto& map = *mapAdvance;
  auto& daily = DailyHelper();
  // Each condition is tested before its operation, because initiating lowers the flag. A flagged
  // phase whose page fails to open has therefore used up its flag, and the walk goes on.
  switch (phase) {
    case DailyBonus: return daily.IsDailyBonusReady() && daily.InitiateDailyBonusPhase();
    case DailyMissedBonus: return daily.IsDailyMissedRewardReadyToOffer() && daily.InitiateDailyMissedRewardPhase();
    case Prodigy: return map.IsNewProdigyOpened && map.InitiateProdigyPhase();
    case LuckyWheel: return map.IsLuckyWheelOpened && map.InitiateLuckyWheelPhase();
    case LeaderBoard: return leaderBoard.IsLeaderBoardTime() && leaderBoard.InitiateLeaderBoard();
    case GiftBox: return map.IsNewGiftOpened && map.InitiateGiftBoxPhase();
    case BonusLevel: return map.IsBonusLevelUnlocked && map.InitiateBonusLevelUnlockPhase();
    case MapAdvance: return AdvanceMap();
    case EndGameCrossPromo: return map.IsEndGameCrossPromoTime() && map.InitiateEndGameCrossPromoPhase();
    case DailyChallenge: return map.IsDailyChallengeOpened && map.InitiateDailyChallengeLevelUnlockedPhase();
    case TriviaRush: return map.IsTriviaRushUnlocked && map.InitiateTriviaRushUnlockedPhase();
    case TraumaTest: return map.IsNewTraumaTestUnlocked && map.InitiateTraumaTestPhase();
    // Over this one the next level's start panel may open.
    case BuildingMeta: return map.IsBuildingMetaUnlocked && map.InitiateBuildingMetaPhase(), false;
    // Written with its enum, because inside the class the plain name means the method.
    case MainScenePhase::StartLevel: return StartLevel();
    default: return false;
  }
}

// A profile that came late comes first; the cursor then moves at the next occasion.
bool GameManager::AdvanceMap() {
  if (profileUpdateHelper.IsProfileUpdated) return TakeOverLateProfile(), false;
  // The exchange stands first, so the mark is used up whether or not the road is played through.
  if (std::exchange(isLevelDone, false) && ProfileManager::Instance()->IsRoadPlayed()) {
    mapAdvance->IsNewLevelOpened = false;  // what was left out may lie anywhere
    return GoToOpenedLevel(SecondsHome), false;
  }
  // False without a new level, which lets the same walk go on to the pages behind this phase.
  return mapAdvance->IsNewLevelOpened && mapAdvance->InitiateNewLevelOpenPhase();
}

// What was played meanwhile is in it, and the cursor goes where it leads.
void GameManager::TakeOverLateProfile() {
  // Has to come first, as the steps below read the profile. The pending level is then dropped
  // because it belongs to the state before the import.
  profileUpdateHelper.InitiatePhase();
  mapAdvance->IsNewLevelOpened = false;
  BuildingMetaCurrencyManager::GiveEarned();
  DailyHelper().Refresh();
  OpenNextLevelIfPassed();
  GoToOpenedLevel(0);
  // Needed besides the call above, which doesn't scroll when LevelIndex already fits.
  UIManager::Instance()->Map->ScrollToLastOpenedLevel(0);
}

bool GameManager::StartLevel() {
  // The permission is used up even if the panel then fails to open, so a failure isn't tried again
  // at each return to the map.
  if (!std::exchange(autoStartLevel, false)) return false;
  LevelManager::OpenLevelStartPanel(ProfileManager::Instance()->Get<int>("LevelIndex"));
  // Judged by the GUI state: if no panel came up it is None, and the walk ends with the input
  // unlocked.
  return UIManager::CurrentState() != GuiState::None;
}

}  // namespace Core::Managers
