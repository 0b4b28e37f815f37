/*
 * Single access point to the configurations that remote values can change. Each getter goes
 * through Load, which keeps one reference for each configuration type, so callers share the same
 * object. Readiness and waiting are passed on to Faldren, while the getters can be called at any
 * time. NowAndWhenReady joins the two for code that must show something at once and correct it
 * later.
 */
#pragma once
#include "game/features/TraumaRemoteConfig.hpp"
#include "game/foundation/Singletons.hpp"
#include "game/levels/framework/GachaRemoteHelper.hpp"
#include "game/startup/CrossPromoManager.hpp"
#include "game/startup/GameConfig.hpp"
#include "game/startup/config/GameConfigs.hpp"
#include "game/startup/config/RemoteConfigModels.hpp"

namespace Core::Managers {

// The game's way to its remotely tunable values.
class RemoteConfigManager : public SingletonWrapper<RemoteConfigManager> {
 public:
  // None if the asset is missing. Before the remote values have come they give the last known ones.
  static Ref<GameConfig> Config() { return Load<GameConfig>(); }
  // Callers in this class use the result without a null check, so the asset has to be present.
  static Ref<PellucorGames::GameUtilities::Models::AdmostRemoteConfig> AdmostConfig() {
    return Load<PellucorGames::GameUtilities::Models::AdmostRemoteConfig>();
  }
  static Ref<PellucorGames::GameUtilities::Models::FirebaseRemoteConfig> FirebaseConfig() {
    return Load<PellucorGames::GameUtilities::Models::FirebaseRemoteConfig>();
  }
  // GetLevelList checks this for null, but GetQuestionId does not and needs the asset.
  static Ref<PellucorGames::GameUtilities::Models::LevelRemoteConfig> LevelConfig() {
    return Load<PellucorGames::GameUtilities::Models::LevelRemoteConfig>();
  }
  static Ref<PellucorGames::GameUtilities::Models::NightmareLevelRemoteConfig> NightmareLevelConfig() {
    return Load<PellucorGames::GameUtilities::Models::NightmareLevelRemoteConfig>();
  }
  static Ref<PellucorGames::GameUtilities::Models::ChallengeLevelRemoteConfig> ChallengeLevelConfig() {
    return Load<PellucorGames::GameUtilities::Models::ChallengeLevelRemoteConfig>();
  }
  static Ref<PellucorGames::GameUtilities::Models::TraumaRemoteConfig> TraumaTestConfig() {
    return Load<PellucorGames::GameUtilities::Models::TraumaRemoteConfig>();
  }
  static Ref<Configs::FakeAdConfig> OfflineAdConfig() { return Load<Configs::FakeAdConfig>(); }

  void Initialize(IBaseManagerService* managerService) override;
  // Asks Faldren on each call and stores nothing here, so the answer can change between two calls.
  static bool IsReady() { return PellucorGames::FaldrenModule::Faldren::Instance().Ready(); }
  // At once, and again when remote values have come.
  void NowAndWhenReady(std::function<void()> callback);

  static bool IsRevisedUI() { return true; }
  // Level numbers start at 1, as in GetLevelList.
  static std::string GetQuestionId(int levelNo) { return LevelConfig()->GetQuestionId(levelNo, true); }
  // Looks the id up by the name of the category, not its number, and needs no loaded
  // LevelRemoteConfig, because the function it calls is static.
  static std::string GetBonusQuestionId(BonusCategory category, int levelNo) {
    return PellucorGames::GameUtilities::Models::LevelRemoteConfig::GetQuestionId(EnumName(category), levelNo);
  }
  static List<std::string> GetLevelList();
  bool TryGetCrossPromoIndex(int levelIndex, Models::CrossPromo::OtherGame& game, int& gameIndex);
  GachaVersion GetGachaConfig(int& baseGachaReward);

 protected:
  // Connects the waiting of the base class to Faldren; Initialize relies on it.
  void AwaitResult(ResultCallback callback) override {
    PellucorGames::FaldrenModule::Faldren::Instance().WhenReady(std::move(callback));
  }

 private:
  template <class C>
  static Ref<C> Load() {
    // One static for each type C, shared by all callers and kept until the program ends. A failed
    // load leaves it empty, so the next call tries again, while a successful one is never
    // repeated.
    static Ref<C> config;
    if (!config) config = PellucorGames::Jorbitt::ConfigUtility::LoadConfig<C>();
    return config;
  }

  // Both helpers are set back to their default state by Initialize.
  CrossPromoTest crossPromoTestHelper;
  GachaRemoteHelper gachaRemoteHelper;

  COMPONENT(RemoteConfigManager, SingletonWrapper<RemoteConfigManager>)
};

}  // namespace Core::Managers
