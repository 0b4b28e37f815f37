/*
 * Takes a level from the choice of its slot to the moment it plays, and clears up on the way back
 * to the map. UpdateCurrentLevel is the hub: it fixes the current number and key, drops other
 * levels from the pool and asks for this one, so the bonus flags must be right before it runs.
 * Once the game screen is open, ActivateLevelWhenReady shows the level at once or starts a wait,
 * which OnLevelLoaded ends. The counters currentPlay and shownPlay tell a new start from a return
 * to a running level. A main level that fails to load gives way to the next slot; a bonus level is
 * given up.
 */
#include "game/levels/framework/LevelManager.hpp"

#include "engine/assets/Assets.hpp"
#include "engine/scene/Layers.hpp"
#include "game/analytics/AnalyticsManager.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/features/chapters/BonusSecondChanceController.hpp"
#include "game/features/chapters/RazovuJourneyIntroController.hpp"
#include "game/features/chapters/SpecialChapterConfig.hpp"
#include "game/foundation/Module.hpp"
#include "game/foundation/dreskel/AudioManager.hpp"
#include "game/levels/framework/BaseCellManager.hpp"
#include "game/levels/framework/LevelMusicConfig.hpp"
#include "game/levels/framework/Tags.hpp"
#include "game/levels/gameplay/GameScreenController.hpp"
#include "game/meta/LevelStartPanelController.hpp"
#include "game/meta/MapConfigs.hpp"
#include "game/player/BonusCategoryInfo.hpp"
#include "game/player/ProfileManager.hpp"
#include "game/ui/UIManager.hpp"

// How a level is chosen, loaded ahead, opened and released.
namespace Core::Managers {

FIELDS(LevelManager)

BonusCategory LevelManager::CurrentBonusCategory = BonusCategory::None;

using PellucorGames::Jorbitt::ConfigUtility::LoadConfig;
using UI::UIManager;

namespace {

constexpr int SlotWithoutInjection = 5;
constexpr int MostMissingInARow = 5;     // then it is not the question but the catalogue
constexpr float LongestWaitSeconds = 8;  // for a level, with the game screen open

}  // namespace

// LastOpenedLevelNo mirrors the profile's "OpenedLevel" from here on, so static readers such as
// NextProdigy need not ask the profile. That subscription waits for the profile to be ready.
void LevelManager::Initialize(IBaseManagerService*) {
  LevelPool::OnLevelLoaded.Add(this, &LevelManager::OnLevelLoaded);
  ProfileManager::Instance()->WhenReady([self = Ref<LevelManager>(this)](InitializationResult) {
    ProfileManager::Instance()->Subscribe("OpenedLevel", self,
                                          [](bool, const Value& level) { LastOpenedLevelNo = level.Get<int>(); });
  });
  RemoteConfigManager::Instance()->NowAndWhenReady([self = Ref<LevelManager>(this)] { self->OnRemoteConfigReady(); });
  UIManager::OnHeadGuiStateChange.Add(this, &LevelManager::OnHeadGuiStateChange);
  ProfileManager::OnUserUpdate.Add(this, [] { RefreshCategoryInfos(); });
}

// Without a config nothing is set, and the gift version stays as it was.
void LevelManager::OnRemoteConfigReady() {
  auto config = RemoteConfigManager::AdmostConfig();
  if (!config) return;
  SetGiftVersionConfig(config->mapGiftboxVersion);
  LogOf(*this).InfoFormat("Dynamic level order: {0}", config->dynamicLevelOrder);
}

std::string LevelManager::GetLevelKey(int levelNo) { return std::to_string(levelNo); }
std::string LevelManager::GetLevelKey(int levelNo, BonusCategory category) {
  return EnumName(category) + "_" + std::to_string(levelNo);
}
// The bonus flag decides the form: slot 7 is "7" on the road, but the chapter's name followed by
// "_7" in a bonus chapter. Both kinds can therefore lie in the pool without clashing.
std::string LevelManager::GetCurrentLevelKey(int levelNo) {
  return IsBonusLevelsActive ? GetLevelKey(levelNo, CurrentBonusCategory) : GetLevelKey(levelNo);
}

// Choosing.

void LevelManager::UpdateCurrentLevel(int levelNo) {
  // Counts up even when the slot stays the same, so that a restart is a new play and TryActivate
  // begins the level again.
  ++currentPlay;
  IsLevelFinalized = isBonusLevelEnded = isBonusLevelFailing = false;
  // Another slot clears the count of misses. OnLevelLoadFail, which moves on through this method,
  // has to put its count back afterwards.
  if (levelNo != CurrentLevelNo) missingInARow = 0;
  CurrentLevelNo = levelNo;
  // Must stand before CacheLevel: the pool may announce a kept instance before the call returns,
  // and OnLevelLoaded compares its key with this one.
  CurrentLevelKey = GetCurrentLevelKey(levelNo);
  // A level loaded ahead on the map survives this if it is the one now chosen, and CacheLevel then
  // finds it.
  Instance()->pool->RemoveExcept(CurrentLevelKey);
  CurrentQuestionId = CacheLevel(levelNo);
}

std::string LevelManager::CacheLevel(int levelNo) {
  return IsBonusLevelsActive ? LoadBonusLevel(levelNo, CurrentBonusCategory) : LoadLevel(levelNo);
}

std::string LevelManager::LoadLevel(int levelNo) {
  CurrentLevelIsHardInjected = false;
  auto profile = ProfileManager::Instance();
  // Until the profile is ready the remote config alone names the question. After that the profile
  // decides, and for slots other than 5 it may also set CurrentLevelIsHardInjected.
  auto question = !profile->IsReady() ? RemoteConfigManager::GetQuestionId(levelNo)
                  : levelNo == SlotWithoutInjection
                      ? profile->GetQuestionOnRoad(levelNo)
                      : profile->GetQuestionIdForLevel(levelNo, CurrentLevelIsHardInjected);
  auto key = GetLevelKey(levelNo);
  LoadUnlessCached(key, question, [levelNo, key, question] {
    // The pool may have kept an earlier question for this key; that is the one to pass over. If it
    // recorded none, because the question was not found, the one chosen here is used.
    ProfileManager::Instance()->PassOver(Instance()->pool->LevelQuestion.Get(key, question));
    OnLevelLoadFail(levelNo);
  });
  // This is the question asked for. The pool prefers one it already knows for the key, so
  // TryActivate sets CurrentQuestionId again from the pool.
  return question;
}

std::string LevelManager::LoadBonusLevel(int levelNo, BonusCategory category) {
  CurrentLevelIsHardInjected = false;
  auto question = RemoteConfigManager::GetBonusQuestionId(category, levelNo);
  auto key = GetLevelKey(levelNo, category);
  LoadUnlessCached(key, question, [key] { OnBonusLevelLoadFail(key); });
  return question;
}

void LevelManager::LoadUnlessCached(const std::string& key, const std::string& question, std::function<void()> onFail) {
  auto& pool = *Instance()->pool;
  // IsCached is also true for an entry whose instance is still on its way, so a running load is
  // not started twice.
  if (Ref<SceneObject> level; !pool.IsCached(key, level)) pool.LoadLevel(key, question, std::move(onFail));
}

void LevelManager::OpenLevelStartPanel(int levelNo) {
  if (IsGamePlayActive) return;
  // Comes before UpdateCurrentLevel, which would otherwise build a bonus key and load a bonus
  // question.
  LeaveBonusChapter();
  UpdateCurrentLevel(levelNo);
  int episode = 0;
  // Relies on CurrentQuestionId, just set by UpdateCurrentLevel. Only one of the two casts below
  // is expected to match the page that opened.
  bool isJourney = Configs::SpecialChapterConfig::IsRazovuJourneyLevel(CurrentQuestionId, episode);
  auto opened = UIManager::Instance()->SetGuiState(isJourney ? GuiState::RazovuJourney : GuiState::LevelStart);
  if (auto panel = opened.As<UI::LevelStartPanelController>())
    panel->Initialize(NextProdigy().CharacterSprite(), levelNo);
  if (auto card = opened.As<UI::RazovuJourneyIntroController>()) card->Initialize(levelNo, CurrentQuestionId, episode);
}

void LevelManager::PlayLevel(int levelNo, bool forceOpen) {
  if (IsGamePlayActive && !forceOpen) return;
  LeaveBonusChapter();
  // Without the removal, UpdateCurrentLevel would keep the solved instance, since its key is the
  // current one.
  if (forceOpen) Instance()->pool->RemoveLevel(GetLevelKey(levelNo));  // solved a moment ago, it begins anew
  UpdateCurrentLevel(levelNo);
  auto screens = UIManager::Instance();
  if (forceOpen) screens->SetGuiState(GuiState::None, HeadGuiState::GamePlay);
  else screens->SetHeadGuiState(HeadGuiState::GamePlay, false);
  screens->GameScreen()->PrepareForLevel(levelNo);
  IsGamePlayActive = true;
  OnPlayLevel.Raise(levelNo, BonusCategory::None);
}

void LevelManager::LeaveBonusChapter() { CurrentBonusCategory = BonusCategory::None, IsBonusLevelsActive = false; }

// Bonus chapters.

void LevelManager::PlaySpecialChapter(BonusCategory category, int levelNo) {
  if (IsGamePlayActive) return;
  CurrentBonusCategory = category, IsBonusLevelsActive = true;
  BonusSecondChance = RemoteConfigManager::AdmostConfig()->bonusSecondChanceCount;
  if (BonusCategoryInfo::IsChallenge(category)) {
    // A locked chapter, or one without progress, has opened level -1.
    int opened = ProfileManager::Instance()->GetBonusProgress(EnumName(category));
    // Challenges go on where the player stopped: progress 4 of 10 opens level 5, and progress -1
    // gives max(1, 0) = 1. Once all levels are done, the level passed in stands.
    if (opened < BonusCategoryLevelCount(category)) levelNo = std::max(1, opened + 1);
    AnalyticsManager::OnFeatureDisplay(FeatureType::ChallengeLevels);
  }
  UpdateCurrentLevel(levelNo);
  auto screens = UIManager::Instance();
  screens->SetHeadGuiState(HeadGuiState::GamePlay, false);
  screens->GameScreen()->PrepareForBonusLevel(levelNo, true);
  IsGamePlayActive = true;
  SetPromotedChapter(EnumName(category));
  OnPlayLevel.Raise(levelNo, category);
}

// Goes on to another level of the running chapter. The head state is already GamePlay, so the
// screen is asked directly to enter the level.
void LevelManager::SetBonusLevel(int newLevel) {
  UpdateCurrentLevel(newLevel);
  auto screen = UIManager::Instance()->GameScreen();
  screen->PrepareForBonusLevel(newLevel, false);
  screen->EnterLevelWhenReady();
  OnPlayLevel.Raise(newLevel, CurrentBonusCategory);
}

void LevelManager::CheckForProgress() {
  int opened = ProfileManager::Instance()->GetBonusProgress(EnumName(CurrentBonusCategory));
  // Progress is offered only when it lies at or beyond the level just opened: with 4 of 10 done
  // and level 1 current, the offer goes up to level 5.
  bool isUnderWay = opened > 0 && opened < BonusCategoryLevelCount() && opened >= CurrentLevelNo;
  if (isUnderWay && !BonusCategoryInfo::IsChallenge(CurrentBonusCategory))
    AskFetchProgress(CurrentBonusCategory, opened + 1);
}

void LevelManager::AskFetchProgress(BonusCategory category, int maxProgress) {
  auto page = UIManager::Instance()->SetGuiState(GuiState::SpecialLevelFetchProgress);
  if (auto offer = page.As<UI::BonusFetchProgressController>()) offer->Initialize(category, maxProgress);
}

void LevelManager::LoadLevelOutsideGameFlowAsync(const std::string& questionName, Ref<SceneObject> root,
                                                 std::function<void(Ref<SceneObject>)> callback) {
  // Goes past the pool, so no key, ticket or current level is touched, and releasing the instance
  // is left to the receiver.
  Assets::Make(questionName, root, [questionName, callback](Ref<SceneObject> level) {
    if (level) {
      level->layer = Layers::Number(Layer::Questions);
      if (auto script = level->Get<BaseCellManager>()) script->KeepOutOfPlay();
      LogOf("LevelManager").Info("Loaded " + questionName + " outside level flow");
    }
    callback(level);
  });
}

// Opening.

// Comes again each time a screen over the running level is closed.
void LevelManager::ActivateLevelWhenReady() {
  if (UIManager::CurrentHeadState() != HeadGuiState::GamePlay) return;
  // Input stays locked while the level is missing; TryActivate sets the lock anew once the level
  // is there.
  UIManager::Instance()->GameScreen()->SetInputLock(true);
  auto key = GetCurrentLevelKey(CurrentLevelNo);
  if (TryActivate(key)) return;
  LogOf("LevelManager").Info("Waiting for level to load: " + key);
  SetIsWaitingForLevel(true);
}

// Gives false, with nothing shown, while the question is not yet recorded or the instance is not
// yet made. The caller then waits or gives up.
bool LevelManager::TryActivate(const std::string& levelKey) {
  auto& pool = *Instance()->pool;
  auto question = pool.LevelQuestion.Find(levelKey);
  if (!question) return false;
  CurrentQuestionId = *question;
  Ref<SceneObject> level;
  if (!pool.IsCached(levelKey, level) || !level) return false;
  auto info = level->Get<ILevelInfo>();
  if (!info) LogFault(MissingReference("Updated level does not contain levelInfo type."), "LevelManager", level->name);
  SetCurrentHintType(info ? info->LevelHintType() : HintType::Default);
  // Whoever starts over is given the level that is there already.
  bool begins = std::exchange(shownPlay, currentPlay) != currentPlay;
  level->SetActive(true);
  // A finalized level stays locked, even when a screen over it is closed.
  UIManager::Instance()->GameScreen()->SetInputLock(IsLevelFinalized);
  UIManager::Instance()->GameScreen()->LetTimeRun();
  // Closing a screen over a running level ends here. With currentPlay 2 and shownPlay 1 the level
  // begins; the next call finds 2 and 2, and music, script and start event are not repeated.
  if (!begins) return true;
  if (auto music = LoadConfig<Configs::LevelMusicConfig>())
    AudioManager::Instance()->SetPlaceMusic(music->TuneOf(CurrentQuestionId, CurrentLevelNo, CurrentBonusCategory));
  if (auto script = level->Get<BaseCellManager>()) script->Begin();
  if (IsBonusLevelsActive) AnalyticsManager::OnBonusLevelStart(CurrentBonusCategory, CurrentLevelNo);
  else AnalyticsManager::OnLevelStart(CurrentLevelNo);
  return true;
}

void LevelManager::SetIsWaitingForLevel(bool on) {
  // A repeated request leaves the running timer alone, so the longest wait is counted from the
  // first one.
  if (on == waiting.IsActive()) return;
  if (on)
    waiting = Later(NoOwner, LongestWaitSeconds, [] {
      LogOf("LevelManager").Error("Level " + CurrentLevelKey + " does not come, returning to map");
      ReturnWithoutLevel();
    });
  else waiting.Stop();
}

void LevelManager::OnLevelLoaded(const std::string& levelKey) {
  // Stands before the check for waiting, because progress must follow a replacement level even
  // when no game screen waits for it.
  if (levelKey == CurrentLevelKey) MoveOnOverMissingLevels();
  if (!waiting.IsActive()) return;
  auto current = GetCurrentLevelKey(CurrentLevelNo);
  if (levelKey != current)
    return LogOf("LevelManager")
        .Error("Loaded level is not the same with current level, returned\n" + levelKey + " x " + current);
  // Stops the timer first, or it would send the player back to the map in the middle of the level.
  SetIsWaitingForLevel(false);
  if (TryActivate(levelKey)) return;
  LogOf("LevelManager").Error("Cannot activate level " + levelKey + ", returning to map");
  UIManager::Instance()->ReturnToMap();
}

// What cannot be loaded.

// The next question takes its place. The player's progress follows only when one has come: a damaged catalogue must not
// run it to the end.
void LevelManager::OnLevelLoadFail(int levelNo) {
  Instance()->pool->RemoveLevel(GetLevelKey(levelNo));
  // A level loaded ahead may fail while another is current; that must not move the player. On the
  // map the key is empty, and the failure counts.
  bool isOther = levelNo != CurrentLevelNo && !CurrentLevelKey.empty();
  if (isOther) return;
  if (levelNo >= ProfileManager::Instance()->LevelCount()) {
    LogOf("LevelManager").Error("Opening the last level failed.");
    return ReturnWithoutLevel();
  }
  LogOf("LevelManager").ErrorFormat("Loading {0} failed, skipping to next level.", levelNo);
  // If slots 7 to 10 fail, the count reaches 4 and slot 11 is tried; if that fails too, it would
  // be 5 and the search ends. The sum is kept aside because UpdateCurrentLevel clears the field.
  int missing = missingInARow + 1;
  if (missing == MostMissingInARow) return ReturnWithoutLevel();
  UpdateCurrentLevel(levelNo + 1);
  missingInARow = missing;
}

void LevelManager::MoveOnOverMissingLevels() {
  // Nothing to do unless slots were skipped. If 7 failed and 8 came, "LevelIndex" becomes 8, while
  // "OpenedLevel" is only ever raised, so replaying an old slot cannot lower it.
  if (std::exchange(missingInARow, 0) == 0) return;
  auto profile = ProfileManager::Instance();
  profile->Set("LevelIndex", CurrentLevelNo);
  if (profile->Get<int>("OpenedLevel") < CurrentLevelNo) profile->Set("OpenedLevel", CurrentLevelNo);
  // The game screen was prepared for the slot that failed and needs the new number.
  if (IsGamePlayActive) UIManager::Instance()->GameScreen()->PrepareForLevel(CurrentLevelNo);
}

void LevelManager::OnBonusLevelLoadFail(const std::string& levelKey) {
  Instance()->pool->RemoveLevel(levelKey);
  // Bonus levels have no replacement. A failure under another key only frees its entry.
  if (levelKey == CurrentLevelKey) ReturnWithoutLevel();
}

// On the map only the start panel of what is missing has to go.
void LevelManager::ReturnWithoutLevel() {
  missingInARow = 0;
  auto state = UIManager::CurrentState();
  bool isOnMap = UIManager::CurrentHeadState() == HeadGuiState::Main;
  // A failed load ahead on the map stays silent, as the player has not asked for that level.
  if (isOnMap && state != GuiState::LevelStart && state != GuiState::RazovuJourney) return;
  UIManager::Instance()->ReturnToMap();
  UIManager::Instance()->ShowLocalizedMessageBox("LevelNotAvailable");
}

// Releasing.

void LevelManager::OnHeadGuiStateChange(HeadGuiState headState) {
  if (headState != HeadGuiState::Main) return;
  AudioManager::Instance()->SetPlaceMusic("");
  // Makes the number differ from that of the level just left, so delayed steps holding the old one
  // can tell that their play is over.
  ++currentPlay;
  IsGamePlayActive = false;
  SetIsWaitingForLevel(false);
  auto profile = ProfileManager::Instance();
  // Loads the next main level ahead while the player is on the map.
  if (profile->IsReady() && !IsBonusLevelsActive) CacheLevel(profile->Get<int>("LevelIndex"));
  // Emptying the key lets OnLevelLoadFail treat a later failure of the level loaded ahead as its
  // own concern and move on.
  if (!CurrentLevelKey.empty()) pool->RemoveLevel(std::exchange(CurrentLevelKey, ""));
}

}  // namespace Core::Managers
