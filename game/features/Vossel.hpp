#pragma once
#include "game/foundation/Module.hpp"

namespace PellucorGames::VosselModule {

class VosselConfig : public Jorbitt::OfflineModuleConfig {
  COMPONENT(VosselConfig, Jorbitt::OfflineModuleConfig)
};

class VosselDebugger;

// Asks players what they think of the game.
class Vossel : public Jorbitt::Module<Vossel, VosselConfig, VosselDebugger> {
 public:
  Jorbitt::ILog& Logger() override { return Jorbitt::LogManager::GetLogger("Vossel"); }

  // The callback runs when the prompt is over, or at once when there is none to show.
  static void RequestJudgement(std::function<void()> onDismiss) {
    if (onDismiss) onDismiss();
  }

 protected:
  void OnInitialize(Jorbitt::ResultCallback setResult) override {
    setResult(Jorbitt::InitializationResult::Initialized);
  }
};

class VosselDebugger : public Jorbitt::ModuleDebugger<VosselDebugger, Vossel, VosselConfig> {};

}  // namespace PellucorGames::VosselModule
