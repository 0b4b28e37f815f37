/*
 * Decides whether a skip may be had for a video; one variant offers it only to players who can pay
 * with neither coins nor a skip.
 */
#include "game/levels/gameplay/SkipVariantHelper.hpp"

#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/player/ProfileManager.hpp"

namespace Core {

bool SkipVariantHelper::IsSkipRvEnabled() const {
  if (_skipVersion != SkipButtonVersion::DEFAULT_RV_ACTIVE_WHEN_NO_COIN)
    return _skipVersion == SkipButtonVersion::RV_SKIP_HINT_NOT_NECESSARY ||
           _skipVersion == SkipButtonVersion::DEFAULT_RV_ACTIVE;
  auto profile = Managers::ProfileManager::Instance();
  auto prices = Managers::RemoteConfigManager::FirebaseConfig();
  // Until the profile is ready and the prices are there, no video is offered.
  return profile->IsReady() && prices && !profile->CheckCoin(prices->FinalSkipCost()) && !profile->CheckSkip(1);
}

}  // namespace Core
