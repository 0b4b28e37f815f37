/*
 * Hands an attribution id on to a receiver at most once per call, as soon as the player's consent
 * for the given template is there.
 */
#include "game/player/consent/AttributionId.hpp"

#include "game/player/UserModel.hpp"
#include "game/player/consent/DataUsageConsentManager.hpp"
#include "services/adjust/Adjust.hpp"

namespace PellucorGames::DataUsageConsentModule {

void HandOnId(Logger& log, const std::string& templateId, const std::string& what,
              std::function<void(const std::string&)> give) {
  // Shared because tryIt is copied into both registrations below. It is set before the id is asked
  // for, so a consent update in between doesn't ask twice.
  auto isDone = std::make_shared<bool>(false);
  auto tryIt = [=, &log] {
    if (*isDone || DataUsageConsentManager::GetConsent(templateId) != UserResponse::Yes) return;
    *isDone = true;
    Adjust::Instance().GetAdid([=, &log](const std::string& id) {
      give(id);
      log.Debug(what + ": " + Core::Models::UserModel::ShortId(id));
    });
  };
  DataUsageConsentManager::Instance().WhenReady([tryIt](Jorbitt::InitializationResult) { tryIt(); });
  DataUsageConsentManager::ConsentUpdated.Add(NoOwner, tryIt);
}

}  // namespace PellucorGames::DataUsageConsentModule
