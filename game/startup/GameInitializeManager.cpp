/*
 * Runs the start-up chain: it starts the modules in order of their dependencies, counts finished
 * steps into a progress value, and releases the game scene once everything else is done. After a
 * short wait Ploverd comes first, then the player's data while the scene loads alongside, then
 * several modules at once. The consent branch goes on through remote values, update gate and
 * notifications to the ads. Each step is marked through Finish, and custom processes report by
 * name, possibly before the chain begins. LoadingSceneRoutine looks at this shared state at
 * intervals and ends the chain.
 */
#include "game/startup/GameInitializeManager.hpp"

#include "engine/app/AppInfo.hpp"
#include "game/ads/core/Zandor.hpp"
#include "game/analytics/Nimbrel.hpp"
#include "game/config/Faldren.hpp"
#include "game/consent/DataUsageConsentManager.hpp"
#include "game/consent/PrivacyPolicy.hpp"
#include "game/features/appstore/Hestrum.hpp"
#include "game/features/appstore/Vossel.hpp"
#include "game/features/reminders/Marnet.hpp"
#include "game/foundation/GlobalEventsManager.hpp"
#include "game/foundation/dreskel/Dreskel.hpp"
#include "game/foundation/vibrator/Vibrator.hpp"
#include "game/player/PlayerData.hpp"
#include "game/player/Tolvink.hpp"
#include "game/startup/Ploverd.hpp"

namespace PellucorGames::Startup {

FIELDS(GameInitializeManager)

using PloverdModule::Ploverd;

namespace {

constexpr float OpeningWait = 0.25f, SecondsBetweenLooks = 0.1f, LoadedShare = 0.9f;
constexpr const char *PlayerDataProcess = "PlayerDataManager", *SceneProcess = "LoadingScene";

// The result is dropped on purpose of the chain: a module that reports failure moves it on just
// like one that succeeded. One that never reports holds back whatever follows it.
template <class M, class F>
void StartModule(M& module, F whenReady) {
  module.Initialize();
  module.WhenReady([whenReady](InitializationResult) { whenReady(); });
}

}  // namespace

Ref<Core::GameConfig> GameInitializeManager::Config() {
  // Built once and used whenever no config can be loaded, so callers may use the result without a
  // test for null.
  static const auto standard = New<Core::GameConfig>();
  auto config = Jorbitt::ConfigUtility::LoadConfig<Core::GameConfig>();
  return config ? config : standard;
}

void GameInitializeManager::OnCreated() { Scenes::KeepAcrossScenes(object); }
void GameInitializeManager::OnStarted() { Start(Begin()); }

Routine GameInitializeManager::Begin() {
  AppInfo::facts.waitsForDisplay = false;
  co_await RealSeconds{OpeningWait};
  Initialize();
}

void GameInitializeManager::OnInitialize(ResultCallback setResult) {
  SetResult = std::move(setResult);
  InitializationStarted.RaiseGuarded();
  // This copy shrinks as processes report; the config's list stays complete.
  customProcesses = Config()->CustomProcesses;
  // The extra 1 is the scene's own share, which SceneLoadingProgress fills in fractions. Two
  // custom processes thus give StepCount + 3.
  totalSteps = customProcesses.Count() + StepCount + 1;
  // TotalSteps must be set before this, as 0 means not begun and would put the names straight back
  // among the early ones. The exchange empties the set first and loops over its old content.
  for (auto& name : std::exchange(earlyReports, {})) OnCustomProcessInitializationCompleted(name);
  StartModule(Ploverd::Instance(), [this] { OnPloverdReady(); });
}

void GameInitializeManager::OnPloverdReady() {
  Finish(StartUpTiming);
  Start(LoadingSceneRoutine());
  Ploverd::StartTrackingCustomProcess(PlayerDataProcess);
  auto& playerData = PlayerDataManager::Instance();
  // If starting throws, the failure is set as the state by hand; otherwise WhenReady below might
  // wait for a result that nobody reports.
  if (!Guarded(PlayerDataProcess, [&] { playerData.Initialize(); }))
    playerData.SetState(InitializationResult::FailedToInitialize);
  playerData.WhenReady([this](InitializationResult result) { OnPlayerDataReady(result); });
}

void GameInitializeManager::OnPlayerDataReady(InitializationResult result) {
  Ploverd::StopTrackingCustomProcess(PlayerDataProcess, EnumName(result), "", -1);
  Finish(PlayerDataStep);
  // These modules don't wait for each other. Only the last one, the privacy policy, carries the
  // chain further.
  StartModule(DreskelModule::Dreskel::Instance(), [this] { Finish(Audio); });
  StartModule(TolvinkModule::Tolvink::Instance(), [this] { Finish(Inventory); });
  StartModule(VosselModule::Vossel::Instance(), [this] { Finish(Ratings); });
  StartModule(VibratorModule::Vibrator::Instance(), [this] { Finish(Haptics); });
  StartModule(PrivacyPolicyModule::PrivacyPolicy::Instance(), [this] { StartConsent(); });
  if (!Config()->CustomProcesses.empty()) AnnounceCustomProcesses();
}

void GameInitializeManager::AnnounceCustomProcesses() {
  HasStartedWaitingForCustomProcesses = true;
  StartedWaitingForCustomProcesses.RaiseGuarded();
  std::string status = "Custom Process Status:";
  // Goes through the full list from the config; a name no longer in customProcesses has already
  // reported.
  for (auto& name : Config()->CustomProcesses)
    status += "\n" + name + "-" + (customProcesses.Contains(name) ? "Waiting" : "Completed");
  LogOf(object).Warn(status);
}

void GameInitializeManager::StartConsent() {
  Finish(LegalPages);
  // Analytics and remote values are started only from the callback, so the consent module has
  // reported before either begins.
  StartModule(DataUsageConsentModule::DataUsageConsentManager::Instance(), [this] { StartRemoteConfig(); });
}

void GameInitializeManager::StartRemoteConfig() {
  Finish(Consent);
  StartModule(NimbrelModule::Nimbrel::Instance(), [this] { Finish(Analytics); });
  StartModule(FaldrenModule::Faldren::Instance(), [this] { StartUpdateGate(); });
}

void GameInitializeManager::StartUpdateGate() {
  Finish(RemoteValues);
  CheckAdIdAndOpenDebugMenu();
  StartModule(HestrumModule::Hestrum::Instance(), [this] { StartNotifications(); });
}

void GameInitializeManager::StartNotifications() {
  Finish(UpdateGate);
  auto marnet = MarnetModule::Marnet::Config();
  bool isOffline = Config()->IsInternetRequiredForMarnet && !Jorbitt::InternetConnectionManager::IsReachable();
  // With manual permission requests, or offline when the internet is required, the step counts as
  // done without starting the module, so the progress can still reach its end.
  if ((marnet && marnet->manualNotificationPermissionRequest) || isOffline) Finish(Notifications);
  else StartModule(MarnetModule::Marnet::Instance(), [this] { Finish(Notifications); });
  // The ads wait for analytics and not for the notifications, which may still be open at this
  // point.
  NimbrelModule::Nimbrel::Instance().WhenReady([this](InitializationResult) { StartAds(); });
}

void GameInitializeManager::StartAds() {
  // When the ads aren't essential their step is done at once and start-up doesn't wait for them.
  // The second Finish then finds the step marked and does nothing.
  if (!Config()->IsZandorInitializationEssential) Finish(Ads);
  StartModule(ZandorModule::Zandor::Instance(), [this] { Finish(Ads); });
}

void GameInitializeManager::Finish(Step step) {
  // Each step counts once, however often it is reported; a double count would push the progress
  // past its total.
  if (finishedSteps[step]) return;
  finishedSteps.set(step);
  IncrementProgress();
}
void GameInitializeManager::IncrementProgress() {
  ++InitializationProgress;
  TellProgress();
}
void GameInitializeManager::TellProgress() {
  // With 10 steps in all, 6 finished and the scene half loaded, this tells (0.5 + 6) / 10 = 0.65.
  InitializationProgressChanged.RaiseGuarded((SceneLoadingProgress + static_cast<float>(InitializationProgress)) /
                                             static_cast<float>(totalSteps));
}

void GameInitializeManager::OnCustomProcessInitializationCompleted(const std::string& name, InitializationResult,
                                                                   double) {
  OnCustomProcessInitializationCompleted(name);
}
void GameInitializeManager::OnCustomProcessInitializationCompleted(const std::string& name) {
  auto self = Instance();
  // Reports that come before the object exists or has begun are kept for OnInitialize. Later,
  // Remove is true only for a name still waited for, so repeated and unknown names add nothing.
  if (!self || self->totalSteps == 0) earlyReports.insert(name);
  else if (self->customProcesses.Remove(name)) self->IncrementProgress();
}

Routine GameInitializeManager::LoadingSceneRoutine() {
  int scene = Config()->sceneId;
  Ploverd::StartTrackingCustomProcess(SceneProcess);
  loadingSceneOperation = Scenes::Load(scene, LoadMode::Single, true);
  for (bool isReleased = false;;) {
    // The routine ends only after the release below, when the scene is fully loaded and allowed;
    // it then becomes the active one.
    if (loadingSceneOperation->IsDone() && loadingSceneOperation->isAllowed && IsAllButSceneDone())
      co_return Scenes::SetActive(scene);
    SceneLoadingProgress = loadingSceneOperation->progress;
    TellProgress();
    // The scene counts as loaded from 0.9 on, as the rest follows only when LoadGame allows it.
    // The flag makes the release happen once while the loop goes on looking.
    if (!isReleased && SceneLoadingProgress >= LoadedShare && IsAllButSceneDone()) {
      Ploverd::StopTrackingCustomProcess(SceneProcess, "Initialized", "", -1);
      InitializationFinished.RaiseGuarded();
      LoadGame();
      isReleased = true;
    }
    co_await RealSeconds{SecondsBetweenLooks};
  }
}

// AppManager calls this too, from its handler of InitializationFinished, just before the routine
// does. What is added here must therefore bear being run twice.
void GameInitializeManager::LoadGame() {
  AppInfo::facts.targetFrameRate = Config()->TargetFrameRate;
  if (loadingSceneOperation) loadingSceneOperation->Allow();
  if (SetResult) SetResult(InitializationResult::Initialized);
}

void GameInitializeManager::WhenFirstSessionDecided(std::function<void(bool, bool, const std::string&)> callback) {
  // An update counts as a first session in the first argument; the second tells the two apart.
  PlayerDataManager::Instance().WhenReady([callback](InitializationResult) {
    callback(PlayerData::FirstSession() || PlayerData::IsGameUpdated, PlayerData::IsGameUpdated,
             PlayerData::PreviousVersion);
  });
}

void GameInitializeManager::CheckAdIdAndOpenDebugMenu() {
  if (!Config()->OpenDebugMenuOnTestDevices || Config()->TestDeviceIds.empty()) return;
  // The id may arrive after this object is gone, hence the Ref. The flag is set only for an id
  // that is in the config's list.
  Jorbitt::AdIdUtility::FetchAndDo([self = Ref<GameInitializeManager>(this)](const std::string& id) {
    if (!self) return;
    if (id.empty()) LogOf(self->object).Debug("Ad ID is invalid.");
    else if (!Config()->TestDeviceIds.Contains(id)) LogOf(self->object).Debug("Ad Id isn't in the testers list.");
    else IsAdTestUser = true;
  });
}

void GameInitializeManager::OnAppQuit() {
  // Cleared at the end and not during start-up, where the version check and
  // WhenFirstSessionDecided still read it.
  PlayerData::SetFirstSession(false);
  AsyncSingletonBehaviour::OnAppQuit();
}

}  // namespace PellucorGames::Startup
