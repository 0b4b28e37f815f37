/*
 * On a start without the stored flag, opens a level at once, or a special chapter if the remote
 * config permits it and level 0 has a bonus. GameManager::OnStarted asks for the flag and then
 * calls the phase, which stores the flag before opening anything, so later starts take the usual
 * way over the map.
 */
#include "game/meta/phases/FirstTimePlayHelper.hpp"

#include "game/analytics/AnalyticsManager.hpp"
#include "game/config/Chapters.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/foundation/PrefsExt.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/player/ProfileManager.hpp"

namespace Core {

using Managers::LevelManager;
using Managers::ProfileManager;

namespace {

constexpr const char* PlayerPrefKeyIsFirstLevelPlayed = "PlayerPrefKeyIsFirstLevelPlayed";

// Not the first one for a player whose profile came from the cloud.
int StartLevel() {
  auto profile = ProfileManager::Instance();
  // LevelIndex is raised to at least 1: a ready profile holding 0 starts at level 1, one holding
  // 25 at level 25.
  return profile->IsReady() ? std::max(1, profile->Get<int>("LevelIndex")) : 1;
}

}  // namespace

bool FirstTimePlayHelper::IsFirstLevelPlayed() { return Utility::PrefsExt::GetBool(PlayerPrefKeyIsFirstLevelPlayed); }

void FirstTimePlayHelper::InitiatePhase() {
  Utility::PrefsExt::SetBool(PlayerPrefKeyIsFirstLevelPlayed, true);
  auto category = BonusCategory::None;
  bool mayBeSpecial = Managers::RemoteConfigManager::LevelConfig()->checkForLevelZeroSpecials;
  if (!mayBeSpecial || !LevelManager::PeekForBonusAtLevel(0, category)) return LevelManager::PlayLevel(StartLevel());
  LevelManager::PlaySpecialChapter(category, 1);
  Managers::AnalyticsManager::OnFeatureDisplay(FeatureType::SpecialLevelAtFirstSession);
}

}  // namespace Core
