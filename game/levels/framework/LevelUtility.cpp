/*
 * Carries a level from loading to unloading, sends its analytics events and times it. LoadLevel
 * makes a level current and starts it; a template level reports back when its copied object's
 * behaviour is created or destroyed, a scene level when its polled operation is done. Both reports
 * go through the Loaded and UnLoaded callbacks kept in the level, and unloading ends by clearing
 * CurrentLevel. The timer keeps shared state that the pause listener adds to between
 * StartLevelTimer and StopLevelTimer.
 */
#include "game/levels/framework/LevelUtility.hpp"

#include "game/foundation/GlobalEventsManager.hpp"
#include "game/foundation/MainThreadDispatcher.hpp"
#include "game/player/PlayerData.hpp"

namespace PellucorGames::Startup {

FIELDS(LevelBase)
FIELDS(TemplateLevelBase, levelTemplate)
FIELDS(SceneLevelBase, buildIndex, setAsActiveScene)
FIELDS(TemplateLevelBaseAsset)
FIELDS(SceneLevelBaseAsset)
FIELDS(LevelBehaviourBase)

using NimbrelModule::IAdjustAnalyticsService, NimbrelModule::IFirebaseAnalyticsService;
using NimbrelModule::Nimbrel;
using NimbrelModule::NimbrelUtility::GetLevelEventName;

namespace {

constexpr float SecondsBetweenLooks = 0.1f, LoadedShare = 0.9f;

void Call(const Action& action) {
  if (action) action();
}

}  // namespace

// Stores the callback for the end and runs the one for the beginning. Overrides call this first,
// so onLoading runs before their work starts.
void LevelBase::Load(Action onLoaded, Action onLoading) { Loaded = std::move(onLoaded), Call(onLoading); }
void LevelBase::Unload(Action onUnloaded, Action onUnloading) { UnLoaded = std::move(onUnloaded), Call(onUnloading); }

void TemplateLevelBase::Load(Action onLoaded, Action onLoading) {
  LevelBase::Load(std::move(onLoaded), std::move(onLoading));
  // The copy's LevelBehaviourBase finds this level through CurrentLevel and calls Loaded by way of
  // SetBehaviourBase. A level loaded without being current would not hear from it.
  Copy(levelTemplate, nullptr);
}
void TemplateLevelBase::Unload(Action onUnloaded, Action onUnloading) {
  LevelBase::Unload(std::move(onUnloaded), std::move(onUnloading));
  // An instance that is gone already will not report any more.
  if (behaviour) Destroy(behaviour->object);
  else Call(UnLoaded);
}
void TemplateLevelBase::SetBehaviourBase(Ref<LevelBehaviourBase> value) {
  behaviour = value;
  Call(value ? Loaded : UnLoaded);
}

void LevelBehaviourBase::OnCreated() {
  // Registers before Initialize, so the Loaded callback has already run when Initialize begins.
  if (auto level = LevelUtility::CurrentLevel.As<TemplateLevelBase>()) level->SetBehaviourBase(this);
  Initialize();
}
void LevelBehaviourBase::OnDestroyed() {
  // Must come before the report below, since UnLoaded clears CurrentLevel and may load the next
  // level.
  Dispose();
  if (auto level = LevelUtility::CurrentLevel.As<TemplateLevelBase>()) level->SetBehaviourBase(nullptr);
}

void SceneLevelBase::Load(Action onLoaded, Action onLoading) {
  LevelBase::Load(std::move(onLoaded), std::move(onLoading));
  Jorbitt::RoutineExtensions::Start(Follow(Scenes::Load(buildIndex, LoadMode::Additive, true), true));
}
void SceneLevelBase::Unload(Action onUnloaded, Action onUnloading) {
  LevelBase::Unload(std::move(onUnloaded), std::move(onUnloading));
  Jorbitt::RoutineExtensions::Start(Follow(Scenes::Unload(buildIndex), false));
}
Routine SceneLevelBase::Follow(Ref<SceneLoad> operation, bool isLoading) {
  while (!operation->IsDone()) {
    (isLoading ? LevelLoadingProgress : LevelUnloadingProgress).Raise(operation->progress);
    // Lets the operation finish once it has come to 0.9; the loop then goes on until it is done.
    if (operation->progress >= LoadedShare) operation->Allow();
    co_await RealSeconds{SecondsBetweenLooks};
  }
  // Comes before the callback, so Loaded finds the scene active.
  if (isLoading && setAsActiveScene) Scenes::SetActive(buildIndex);
  Call(isLoading ? Loaded : UnLoaded);
}

// Zero for a level that has not both begun and ended. Example: 100 seconds from start to end with
// pauses of 10 and 20 give 70.
double LevelTimeStat::Duration() const {
  if (!StartTime || !EndTime) return 0;
  double seconds = (*EndTime - *StartTime).TotalSeconds();
  for (auto& [begin, end] : PauseIntervals) seconds -= (end - begin).TotalSeconds();
  return seconds;
}

namespace LevelUtility {

void LoadLevel(Ref<LevelBase> level, Action onLoaded, Action onLoading) {
  if (CurrentLevel) return LogOf("LevelUtility").Error("Current Level is not unloaded!");
  // Set before Load, because a behaviour created during the copy looks for its level here.
  CurrentLevel = level;
  level->Load(std::move(onLoaded), std::move(onLoading));
}

void UnloadCurrentLevel(Action onUnloaded, Action onUnloading) {
  if (!CurrentLevel) return LogOf("LevelUtility").Error("CurrentLevel is already null");
  // CurrentLevel is cleared before onUnloaded runs, so that callback can call LoadLevel without
  // being refused.
  CurrentLevel->Unload([onUnloaded] { CurrentLevel = nullptr, Call(onUnloaded); }, std::move(onUnloading));
}

void LevelUp(bool sendEvent, bool autoSave) {
  uint64_t level = PlayerData::Level() + 1;
  PlayerData::SetLevel(level);
  LogOf("LevelUtility").InfoFormat("Level is now {0}", level);
  if (autoSave) PlayerData::SaveManually();
  if (sendEvent) {
    Nimbrel::SendCustom<IAdjustAnalyticsService>(GetLevelEventName(level, "up"));
    Nimbrel::Send<IFirebaseAnalyticsService>(
        "level_up", [&](auto& firebase) { firebase.SendLevelUp(static_cast<int64_t>(level), LevelUpExtraParameters); });
  }
  // Cleared even when no event was sent, so the parameters do not slip into a later level's event.
  LevelUpExtraParameters.Clear();
}

namespace {

void SendLevelEvents(uint64_t level, const char* type, NimbrelModule::EventParameters& extra) {
  Nimbrel::SendCustom<IAdjustAnalyticsService>(GetLevelEventName(level, type));
  auto name = "level" + std::to_string(level);
  std::string kind = type;
  Nimbrel::Send<IFirebaseAnalyticsService>(name, [&](auto& firebase) {
    // Complete and fail share SendLevelEnd and differ in its flag, which is true for complete.
    if (kind == "start") firebase.SendLevelStart(name, extra);
    else firebase.SendLevelEnd(name, kind == "complete", extra);
  });
  extra.Clear();
}

LevelTimeStat timeStat;
std::optional<Date> pauseStart;
bool isTimerSetUp = false;

void OnPaused(bool init, bool isPaused) {
  if (init || !timeStat.StartTime) return;
  if (isPaused) {
    pauseStart = Date::UtcNow();
  } else if (pauseStart) {
    timeStat.PauseIntervals.push_back({*pauseStart, Date::UtcNow()});
    LogOf("LevelUtility")
        .InfoFormat("Level had been paused for {0} seconds.", (Date::UtcNow() - *pauseStart).TotalSeconds());
    pauseStart.reset();
  }
}

}  // namespace

void SendLevelStartEvents(uint64_t level) { SendLevelEvents(level, "start", LevelStartExtraParameters); }
void SendLevelCompleteEvents(uint64_t level) { SendLevelEvents(level, "complete", LevelCompleteExtraParameters); }
void SendLevelFailEvents(uint64_t level) { SendLevelEvents(level, "fail", LevelFailExtraParameters); }

void StartLevelTimer() {
  if (!std::exchange(isTimerSetUp, true)) Jorbitt::PauseStateManager::Paused.Subscribe(NoOwner, OnPaused);
  timeStat = {Date::UtcNow(), std::nullopt, {}};
  // A pause begun before this start is dropped, so its end adds no interval to the new level.
  pauseStart.reset();
  LogOf("LevelUtility").InfoFormat("Timer has started at {0:G}.", Date::UtcNow());
}

double StopLevelTimer() {
  // Tells whether the timer was ever started, not whether it runs now. A second stop passes, finds
  // no start time and returns 0.
  if (!isTimerSetUp) return LogOf("LevelUtility").Error("Timer has not been started."), 0;
  timeStat.EndTime = Date::UtcNow();
  double duration = timeStat.Duration();
  LogOf("LevelUtility").InfoFormat("Timer has stopped at {0:G}. Duration: {1}", *timeStat.EndTime, duration);
  // Empties the start time, which makes OnPaused ignore pauses until the next start.
  timeStat = {};
  return duration;
}

}  // namespace LevelUtility

}  // namespace PellucorGames::Startup
