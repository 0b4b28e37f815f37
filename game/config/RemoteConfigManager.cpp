/*
 * Hands out the remotely tuned assets and answers small questions from them. The static getters go
 * through Load, which keeps an asset after its first successful load, while readiness is passed on
 * from the Faldren module. Main questions come from LevelConfig, bonus questions from the chapter
 * lookup of LevelRemoteConfig, and the wheel's settings from AdmostConfig.
 */
#include "game/config/RemoteConfigManager.hpp"

#include "game/config/ContentConfigs.hpp"
#include "game/config/GameConfig.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/config/TraumaRemoteConfig.hpp"
#include "game/features/promotion/CrossPromoManager.hpp"

namespace Core::Managers {

FIELDS(RemoteConfigManager)

using namespace PellucorGames::GameUtilities::Models;
using PellucorGames::FaldrenModule::Faldren;

namespace {

template <class C>
Ref<C> Load() {
  // Each type C has a static of its own. A failed load leaves it empty, so the next call tries
  // again.
  static Ref<C> config;
  if (!config) config = PellucorGames::Jorbitt::ConfigUtility::LoadConfig<C>();
  return config;
}

}  // namespace

Ref<GameConfig> RemoteConfigManager::Config() { return Load<GameConfig>(); }
Ref<AdmostRemoteConfig> RemoteConfigManager::AdmostConfig() { return Load<AdmostRemoteConfig>(); }
Ref<FirebaseRemoteConfig> RemoteConfigManager::FirebaseConfig() { return Load<FirebaseRemoteConfig>(); }
Ref<LevelRemoteConfig> RemoteConfigManager::LevelConfig() { return Load<LevelRemoteConfig>(); }
Ref<NightmareLevelRemoteConfig> RemoteConfigManager::NightmareLevelConfig() {
  return Load<NightmareLevelRemoteConfig>();
}
Ref<ChallengeLevelRemoteConfig> RemoteConfigManager::ChallengeLevelConfig() {
  return Load<ChallengeLevelRemoteConfig>();
}
Ref<TraumaRemoteConfig> RemoteConfigManager::TraumaTestConfig() { return Load<TraumaRemoteConfig>(); }
Ref<Configs::FakeAdConfig> RemoteConfigManager::OfflineAdConfig() { return Load<Configs::FakeAdConfig>(); }

bool RemoteConfigManager::IsReady() { return Faldren::Instance().Ready(); }
void RemoteConfigManager::AwaitResult(ResultCallback callback) { Faldren::Instance().WhenReady(std::move(callback)); }

std::string RemoteConfigManager::GetQuestionId(int levelNo) { return LevelConfig()->GetQuestionId(levelNo, true); }
std::string RemoteConfigManager::GetBonusQuestionId(BonusCategory category, int levelNo) {
  return LevelRemoteConfig::GetQuestionId(EnumName(category), levelNo);
}

void RemoteConfigManager::Initialize(IBaseManagerService*) {
  gachaRemoteHelper = {};
  // The result is ignored: whatever it is, the Admost asset is then loaded and kept by Load.
  AwaitResult([](InitializationResult) { AdmostConfig(); });
}

void RemoteConfigManager::NowAndWhenReady(std::function<void()> callback) {
  if (!callback) return;
  // Read before the callback runs, so that readiness reached during that first call does not
  // cancel the second one.
  bool isReady = IsReady();
  callback();
  if (!isReady) WhenReady(std::move(callback));
}

List<std::string> RemoteConfigManager::GetLevelList() {
  List<std::string> ids;
  auto config = LevelConfig();
  // Levels count from 1 and may be demo levels, as in GetQuestionId above. Without the asset the
  // loop does not start and the list is empty.
  for (int level = 1; config && level <= config->MaxLevelCount(); ++level)
    ids.push_back(config->GetQuestionId(level, true));
  return ids;
}

bool RemoteConfigManager::TryGetCrossPromoIndex(int levelIndex, Models::CrossPromo::OtherGame& game, int& gameIndex) {
  return CrossPromoTest().TryGetCrossPromoIndex(levelIndex, CrossPromoManager::Instance()->CrossPromo().Games, game,
                                                gameIndex);
}

GachaVersion RemoteConfigManager::GetGachaConfig(int& baseGachaReward) {
  baseGachaReward = AdmostConfig()->winpageRVBaseReward;
  // The helper ignores numbers outside 0 to 2: a 7 that follows a 1 still gives ONE_GACHA.
  gachaRemoteHelper.Update(AdmostConfig()->winpageRVVersion);
  return gachaRemoteHelper.Version();
}

}  // namespace Core::Managers
