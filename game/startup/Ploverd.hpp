#pragma once
#include "game/foundation/Module.hpp"

namespace PellucorGames::PloverdModule {

class PloverdConfig : public Jorbitt::OfflineModuleConfig {
 public:
  bool CustomStartupTracking = false;  // somebody else tells when the start is over

  COMPONENT(PloverdConfig, Jorbitt::OfflineModuleConfig)
};

class PloverdDebugger;

// Measures how long the start takes, and each part of it.
class Ploverd : public Jorbitt::Module<Ploverd, PloverdConfig, PloverdDebugger> {
 public:
  // Before anything else.
  static void PreInitialize();
  static void StartTrackingCustomProcess(const std::string& name);
  // The result as it is reported; a duration below 0 means that the player was not asked.
  static void StopTrackingCustomProcess(const std::string& name, const std::string& initializationResult,
                                        const std::string& failureReason, double userResponseDuration);
  static void StopTrackingStartup();

 protected:
  void OnInitialize(Jorbitt::ResultCallback setResult) override;

 private:
  void OnActiveSceneChanged(const std::string& scene);
  void TrackPackages();
  void Track(const std::string& name, Jorbitt::IInitializeHandler& package);
  static void OnFinished(const std::string& name, Jorbitt::IInitializeHandler& package,
                         Jorbitt::InitializationResult result);
};

class PloverdDebugger : public Jorbitt::ModuleDebugger<PloverdDebugger, Ploverd, PloverdConfig> {
 protected:
  void InitializeOptionalParameters() override {
    AddOptionalButton("StopTrackingStartup", Ploverd::StopTrackingStartup);
  }
};

}  // namespace PellucorGames::PloverdModule
