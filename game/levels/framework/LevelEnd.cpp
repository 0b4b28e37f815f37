#include "engine/data/Preferences.hpp"
#include "game/ads/core/AdsManager.hpp"
#include "game/analytics/AnalyticsManager.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/levels/gameplay/GameScreenController.hpp"
#include "game/levels/gameplay/SuccessFailController.hpp"
#include "game/meta/building/BuildingMetaCurrencyManager.hpp"
#include "game/player/ProfileManager.hpp"
#include "game/ui/UIManager.hpp"

// How a level ends, and what that opens on the map.
namespace Core::Managers {

using UI::GameScreenController;
using UI::SuccessFailController;
using UI::UIManager;

namespace {

constexpr const char* ProgressionKey = "PrefLevelProgressionIndex";
constexpr float FailedInputLockSeconds = 0.5f;

int solvedPlay = 0;  // the last one that ended well; a level may report that more than once

Ref<SuccessFailController> OpenOverlay(GuiState state) {
  auto overlay = UIManager::Instance()->SetGuiState(state).As<SuccessFailController>();
  if (!overlay) LogOf("LevelManager").ErrorFormat("Could not set the state to {0}", EnumName(state));
  return overlay;
}

void ReturnToMap() { UIManager::Instance()->ReturnToMap(); }
void SetInputLock(bool on) { UIManager::Instance()->GameScreen()->SetInputLock(on); }

bool IsSecondChanceOffered() {
  auto state = UIManager::CurrentState();
  return state == GuiState::SpecialLevelSecondChance || state == GuiState::ChallengeSecondChance;
}

}  // namespace

int LevelManager::LevelProgressionIndex() {
  if (progressionIndex < 0) progressionIndex = std::max(0, Preferences::GetInt(ProgressionKey));
  return progressionIndex;
}
void LevelManager::SetLevelProgressionIndex(int index) {
  progressionIndex = index;
  Preferences::SetInt(ProgressionKey, index);
  LogOf("LevelManager").DebugFormat("New Level Progression Index is: {0}", index);
}

// Success.

void LevelManager::SendLevelSuccessStart(bool success) {
  if (std::exchange(IsLevelFinalized, true)) return;
  OnLevelSuccessStart.RaiseGuarded(success);
  // A chapter goes on without the map: its next level loads meanwhile, or an empty screen would lie between the two.
  if (IsBonusLevelsActive && CurrentLevelNo < BonusCategoryLevelCount()) CacheLevel(CurrentLevelNo + 1);
}

void LevelManager::Success(float delay) {
  SendLevelSuccessStart(true);
  if (std::exchange(solvedPlay, currentPlay) == currentPlay) return;
  SetLevelProgressionIndex(LevelProgressionIndex() + 1);
  if (!UIManager::Instance()) return;  // a level shown alone
  Routines::Start(IsBonusLevelsActive ? BonusWinRoutine(delay, currentPlay) : WinRoutine(delay, currentPlay));
}

Routine LevelManager::WinRoutine(float delay, int play) {
  SetInputLock(true);
  co_await Seconds{delay};
  if (play != currentPlay || !std::exchange(IsGamePlayActive, false)) co_return;
  auto overlay = OpenOverlay(GuiState::Success);
  if (overlay) overlay->SetWin(OpenWinPage);
  AnalyticsManager::OnLevelComplete(CurrentLevelNo);
  FinalizeLevel(true);
  BuildingMetaCurrencyManager::IsHammerNew = BuildingMetaCurrencyManager::GiveEarned() > 0;
  if (!overlay) OpenWinPage();
}

Routine LevelManager::BonusWinRoutine(float delay, int play) {
  SetInputLock(true);
  co_await Seconds{delay};
  if (play != currentPlay || std::exchange(isBonusLevelEnded, true)) co_return;
  AnalyticsManager::OnBonusLevelComplete(CurrentBonusCategory, CurrentLevelNo);
  ProfileManager::Instance()->SaveBonusProgress(CurrentBonusCategory, CurrentLevelNo);
  AdsManager::Instance()->WatchInterstitial(IntersType::BeforeWin);
  auto overlay = OpenOverlay(GuiState::Success);
  if (overlay) overlay->SetWin(OpenNextBonusLevel);
  else OpenNextBonusLevel();
}

void LevelManager::OpenNextBonusLevel() {
  if (CurrentLevelNo < BonusCategoryLevelCount()) SetBonusLevel(CurrentLevelNo + 1);
  else OpenBonusWinPage();
}

void LevelManager::OpenWinPage() {
  if (RemoteConfigManager::AdmostConfig()->intersBeforeWinPage)
    AdsManager::Instance()->WatchInterstitial(IntersType::BeforeWin);
  // Without a panel nothing would lead on.
  if (!UIManager::Instance()->SetGuiState(GuiState::Win)) ReturnToMap();
}

void LevelManager::OpenBonusWinPage() {
  bool isOpen(UIManager::Instance()->SetGuiState(GuiState::SpecialLevelSuccess));
  IsBonusLevelsActive = false;
  if (!isOpen) ReturnToMap();
}

void LevelManager::OpenBonusSecondChancePage() {
  if (!UIManager::Instance()->SetGuiState(GuiState::SpecialLevelSecondChance)) ReturnToMap();
}

// Failure.

// What goes wrong while a level is ending well does no harm any more, nor what was still falling when a second chance
// was offered: one video is enough.
void LevelManager::Failure(float delay) {
  if (IsLevelFinalized || IsSecondChanceOffered()) return;
  SendLevelFailStart();
  if (!UIManager::Instance()) return;
  // Two contacts of one attempt must not take two second chances.
  if (IsBonusLevelsActive && std::exchange(isBonusLevelFailing, true)) return;
  Routines::Start(FailRoutine(delay, currentPlay));
}

// A level that has been solved meanwhile stays solved, and locked.
Routine LevelManager::FailRoutine(float delay, int play) {
  SetInputLock(true);
  co_await Seconds{delay};
  if (play != currentPlay || IsLevelFinalized) co_return;
  FailLevel();
  co_await Seconds{FailedInputLockSeconds};
  if (play == currentPlay && !IsLevelFinalized) SetInputLock(false);
}

void LevelManager::FailLevel() {
  auto overlay = OpenOverlay(GuiState::Fail);
  if (!overlay) {
    isBonusLevelFailing = false;
    return;
  }
  if (!IsBonusLevelsActive) return overlay->SetFail(nullptr, false);
  bool hasChance = BonusSecondChance > 0;
  if (hasChance) --BonusSecondChance;
  overlay->SetFail(
      [hasChance] {
        isBonusLevelFailing = false;
        hasChance ? OpenBonusSecondChancePage() : ReturnToMap();
      },
      true);
}

// Skipping. What comes late from an ad must not skip what was solved meanwhile.

void LevelManager::SkipLevel() {
  if (!IsGamePlayActive || IsLevelFinalized) return;
  SendLevelSuccessStart(false);
  if (IsBonusLevelsActive) return SkipBonusLevel();
  IsGamePlayActive = false;
  auto overlay = OpenOverlay(GuiState::Skip);
  if (overlay) overlay->SetSkip(ReturnToMap);
  AnalyticsManager::OnLevelSkip(CurrentLevelNo);
  FinalizeLevel(false);
  if (!overlay) ReturnToMap();
}

void LevelManager::SkipBonusLevel() {
  isBonusLevelEnded = true;
  auto overlay = OpenOverlay(GuiState::Skip);
  AnalyticsManager::OnBonusLevelSkip(CurrentBonusCategory, CurrentLevelNo);
  ProfileManager::Instance()->SaveBonusProgress(CurrentBonusCategory, CurrentLevelNo);
  if (!overlay) OpenNextBonusLevel();
  else if (CurrentLevelNo < BonusCategoryLevelCount()) overlay->SetSkip(OpenNextBonusLevel);
  else overlay->SetWin(OpenBonusWinPage);
}

// Progress. The profile comes first: listeners read what has been opened. Unlock events come last.

void LevelManager::FinalizeLevel(bool isCompleted) {
  auto profile = ProfileManager::Instance();
  int level = CurrentLevelNo, next = level + 1;
  profile->SaveLevelProgress(level, CurrentQuestionId, isCompleted);
  if (LastOpenedLevelNo != level) return OnLevelComplete.RaiseGuarded(level);
  profile->UpdateDynamicNoHintStreak(GameScreenController::IsHintUsedInThisLevel(), CurrentLevelIsHardInjected);
  if (level >= profile->LevelCount()) return OnAllLevelsCompleted.RaiseGuarded();
  profile->Set("OpenedLevel", next);
  OnLevelComplete.RaiseGuarded(level);
  CheckGiftToUnlockOnReturn(next);
  CheckLuckyWheelToUnlockOnReturn(next);
  CheckBonusAtLevel(next);
  CheckProdigyAtLevel(level);
  CheckDailyChallengeAtLevel(next);
  CheckBuildingMetaAtLevel(next);
  CheckTraumaTestAtLevel(next);
  CheckTriviaRushAtLevel(next);
}

}  // namespace Core::Managers
