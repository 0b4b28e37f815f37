#pragma once
#include <bitset>
#include <set>

#include "engine/scene/Scene.hpp"
#include "game/config/GameConfig.hpp"
#include "game/foundation/Singletons.hpp"

namespace PellucorGames::Startup {

using Jorbitt::InitializationResult;
using Jorbitt::ResultCallback;

// The start-up chain: starts the service modules in the order in which they need each other, loads the game scene
// beside them, and releases it when everything has reported.
class GameInitializeManager : public Jorbitt::AsyncSingletonBehaviour<GameInitializeManager> {
 public:
  static inline int InitializationProgress = 0;  // steps that are done
  static inline float SceneLoadingProgress = 0;
  static inline bool IsAdTestUser = false;

  static inline Event<> InitializationStarted, InitializationFinished, StartedWaitingForCustomProcesses;
  static inline Event<float> InitializationProgressChanged;
  // Whether the announcement has been made, for who comes after it.
  static inline bool HasStartedWaitingForCustomProcesses = false;

  void IncrementProgress();
  static void OnCustomProcessInitializationCompleted(const std::string& name, InitializationResult result,
                                                     double duration);
  static void OnCustomProcessInitializationCompleted(const std::string& name);
  // Again without harm.
  void LoadGame();
  static void WhenFirstSessionDecided(
      std::function<void(bool isFirstSessionOrUpdated, bool isUpdated, const std::string& previousVersion)> callback);
  void CheckAdIdAndOpenDebugMenu();

  void OnCreated() override;
  void OnStarted() override;
  void OnAppQuit() override;

 protected:
  void OnInitialize(ResultCallback setResult) override;

 private:
  // What the splash screen waits for, besides the scene and the custom processes.
  enum Step {
    StartUpTiming,
    PlayerDataStep,
    Audio,
    Inventory,
    Ratings,
    Haptics,
    LegalPages,
    Consent,
    Analytics,
    RemoteValues,
    UpdateGate,
    Notifications,
    Ads,
    StepCount
  };
  // Each counts once.
  void Finish(Step step);

  Routine Begin();
  Routine LoadingSceneRoutine();
  void OnPloverdReady();
  void OnPlayerDataReady(InitializationResult result);
  void AnnounceCustomProcesses();
  void StartConsent();
  void StartRemoteConfig();
  void StartUpdateGate();
  void StartNotifications();
  void StartAds();
  void TellProgress();
  bool IsAllButSceneDone() const { return InitializationProgress + 1 >= totalSteps; }
  static Ref<Core::GameConfig> Config();

  int totalSteps = 0;
  std::bitset<StepCount> finishedSteps;
  List<std::string> customProcesses;                 // that have not reported yet
  static inline std::set<std::string> earlyReports;  // made before the steps were counted
  Ref<SceneLoad> loadingSceneOperation;
  ResultCallback SetResult;

  COMPONENT(GameInitializeManager, Jorbitt::AsyncSingletonBehaviour<GameInitializeManager>)
};

}  // namespace PellucorGames::Startup
