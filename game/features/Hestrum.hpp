/*
 * An offline form of the update gate: it compares no versions and shows no popup. OnInitialize
 * reports Initialized at once, so whoever waits for its result goes straight on. The config adds
 * no settings to its base.
 */
#pragma once
#include "game/foundation/Module.hpp"

namespace PellucorGames::HestrumModule {

class HestrumConfig : public Jorbitt::OfflineModuleConfig {
  COMPONENT(HestrumConfig, Jorbitt::OfflineModuleConfig)
};

class HestrumDebugger;

// The update gate: whether this version may still be played.
class Hestrum : public Jorbitt::Module<Hestrum, HestrumConfig, HestrumDebugger> {
 public:
  Jorbitt::ILog& Logger() override { return Jorbitt::LogManager::GetLogger("Hestrum"); }

 protected:
  void OnInitialize(Jorbitt::ResultCallback setResult) override {
    setResult(Jorbitt::InitializationResult::Initialized);
  }
};

class HestrumDebugger : public Jorbitt::ModuleDebugger<HestrumDebugger, Hestrum, HestrumConfig> {};

}  // namespace PellucorGames::HestrumModule
