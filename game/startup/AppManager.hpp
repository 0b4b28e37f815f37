#pragma once
#include "game/ui/start/SplashController.hpp"

namespace Core::Managers {

// Brings the game up beside the start-up chain: shows its progress, starts the managers in their order, and keeps which
// version ran before.
class AppManager : public Component {
 public:
  static constexpr const char* APP_NAME = "Kelvora";

  static int SessionCounter();
  // Asked before the player's data is there it is a fault.
  static bool IsFirstInstall();
  static bool IsFirstSession();
  static bool IsOnline();
  static std::string CurrentVersion();
  static std::string PreviousVersion();
  static bool IsUpdated();

  void Initialize();
  void CheckVersioning(std::string& oldVersion);

  void OnCreated() override;
  void OnStarted() override;
  void OnDestroyed() override;

 private:
  static void OnRemoteConfigReady();
  void OnInitializationProgressChanged(float progress);
  void OnInitializationFinished();
  void Unsubscribe();

  Ref<UI::SplashController> splash;
  int lastPercentile = 0;
  std::string oldVersion;
  static inline bool isFirstInstall = false;

  COMPONENT(AppManager, Component)
};

// A label with the version that runs.
class VersionTextManager : public Component {
 public:
  void OnValidate() override;
  void OnCreated() override;

 private:
  Ref<TextGraphic> text;
  int commitHashSizeLimit = 7;

  COMPONENT(VersionTextManager, Component)
};

}  // namespace Core::Managers
