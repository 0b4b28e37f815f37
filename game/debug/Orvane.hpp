#pragma once
#include "game/foundation/Module.hpp"

namespace PellucorGames::OrvaneModule {

class OrvaneConfig : public Jorbitt::OfflineModuleConfig {
  COMPONENT(OrvaneConfig, Jorbitt::OfflineModuleConfig)
};

class OrvaneDebugger;

// Remote values that a tester has overridden.
class Orvane : public Jorbitt::Module<Orvane, OrvaneConfig, OrvaneDebugger> {
 public:
  Jorbitt::ILog& Logger() override { return Jorbitt::LogManager::GetLogger("Orvane"); }

 protected:
  void OnInitialize(Jorbitt::ResultCallback setResult) override {
    setResult(Jorbitt::InitializationResult::Initialized);
  }
};

class OrvaneDebugger : public Jorbitt::ModuleDebugger<OrvaneDebugger, Orvane, OrvaneConfig> {};

}  // namespace PellucorGames::OrvaneModule
