#pragma once
#include "game/foundation/Module.hpp"

namespace PellucorGames::VosselModule {

class VosselConfig : public Jorbitt::ModuleConfig {
 public:
  bool InternetRequired() const override { return true; }

  Ref<engine::SceneObject> promptPrefab;  // has a RatingPromptBase
  // Asks in the game first, and leads only those to the store who like the game.
  bool UseBiasedRequestAndroid = false;
  int MinimumStarsRequired = 4;

  COMPONENT(VosselConfig, Jorbitt::ModuleConfig)
};

class VosselDebugger;

// Asks players what they think of the game.
class Vossel : public Jorbitt::Module<Vossel, VosselConfig, VosselDebugger> {
 public:
  // The callback runs once when all is over, whatever came of it. May be asked before the module is ready.
  static void RequestJudgement(std::function<void()> onDismiss);
  static bool DontAskAgain();
  static void SetDontAskAgain(bool on);

 protected:
  void OnInitialize(Jorbitt::ResultCallback setResult) override;

 private:
  static void RequestBiasedJudgement(std::function<void()> onDismiss);
  static void RequestNonBiasedJudgement(std::function<void()> onDismiss);
  static Routine Review(std::function<void()> onDismiss);

  static inline bool isReviewing = false;  // nobody is asked while the store still thinks
};

class VosselDebugger : public Jorbitt::ModuleDebugger<VosselDebugger, Vossel, VosselConfig> {
 protected:
  void InitializeRequiredParameters() override;
  void InitializeOptionalParameters() override;
};

}  // namespace PellucorGames::VosselModule
