/*
 * Gives the game lists, rewards and callbacks that depend on remote values, read through the
 * cached configurations of the header.
 */
#include "game/startup/RemoteConfigManager.hpp"

namespace Core::Managers {

FIELDS(RemoteConfigManager)

void RemoteConfigManager::Initialize(IBaseManagerService*) {
  crossPromoTestHelper = {}, gachaRemoteHelper = {};
  // The returned configuration is dropped; the call makes Load fetch and keep it once the values
  // are there.
  AwaitResult([](InitializationResult) { AdmostConfig(); });
}

void RemoteConfigManager::NowAndWhenReady(std::function<void()> callback) {
  if (!callback) return;
  // Read before the callback runs, so the number of calls depends on the state at entry: one if
  // ready, otherwise two.
  bool isReady = IsReady();
  callback();
  if (!isReady) WhenReady(std::move(callback));
}

List<std::string> RemoteConfigManager::GetLevelList() {
  List<std::string> ids;
  auto config = LevelConfig();
  // Levels count from 1 and include the last: a maximum of 3 gives three ids. Without the asset
  // the list is empty.
  for (int level = 1; config && level <= config->MaxLevelCount(); ++level)
    ids.push_back(config->GetQuestionId(level, true));
  return ids;
}

bool RemoteConfigManager::TryGetCrossPromoIndex(int levelIndex, Models::CrossPromo::OtherGame& game, int& gameIndex) {
  return crossPromoTestHelper.TryGetCrossPromoIndex(levelIndex, CrossPromoManager::Instance()->CrossPromo().Games, game,
                                                    gameIndex);
}

GachaVersion RemoteConfigManager::GetGachaConfig(int& baseGachaReward) {
  baseGachaReward = AdmostConfig()->winpageRVBaseReward;
  // The helper has to get the version before it is asked for it.
  gachaRemoteHelper.Update(AdmostConfig()->winpageRVVersion);
  return gachaRemoteHelper.Version();
}

}  // namespace Core::Managers
