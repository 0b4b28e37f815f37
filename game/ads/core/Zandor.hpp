#pragma once
#include "game/foundation/Module.hpp"

namespace PellucorGames::ZandorModule {

class ZandorConfig : public Jorbitt::OfflineModuleConfig {
 public:
  // Seconds without an interstitial, from the start and between two.
  int FirstInterstitialShowCap = 0, InterstitialShowCap = 0;

  COMPONENT(ZandorConfig, Jorbitt::OfflineModuleConfig)
};

class ZandorDebugger;

// The ad module.
class Zandor : public Jorbitt::Module<Zandor, ZandorConfig, ZandorDebugger> {
 public:
  Jorbitt::ILog& Logger() override { return Jorbitt::LogManager::GetLogger("Zandor"); }

 protected:
  void OnInitialize(Jorbitt::ResultCallback setResult) override {
    setResult(Jorbitt::InitializationResult::Initialized);
  }
};

class ZandorDebugger : public Jorbitt::ModuleDebugger<ZandorDebugger, Zandor, ZandorConfig> {};

}  // namespace PellucorGames::ZandorModule
