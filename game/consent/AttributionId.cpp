/*
 * Passes the Adjust id to a receiver once the player's consent for a template is Yes. The check
 * runs when the consent manager is ready and again after each update, so a later Yes still counts.
 */
#include "game/consent/AttributionId.hpp"

#include "game/consent/DataUsageConsentManager.hpp"
#include "game/foundation/StringExtensions.hpp"
#include "services/adjust/Adjust.hpp"

namespace PellucorGames::DataUsageConsentModule {

void HandOnId(Logger& log, const std::string& templateId, const std::string& what,
              std::function<void(const std::string&)> give) {
  // Shared by both registered copies of tryIt. It is set before the id is requested, so an update
  // during the wait doesn't request it again.
  auto isDone = std::make_shared<bool>(false);
  auto tryIt = [=, &log] {
    if (*isDone || DataUsageConsentManager::GetConsent(templateId) != UserResponse::Yes) return;
    *isDone = true;
    Guarded(what, [&] {
      Adjust::Instance().GetAdid([=, &log](const std::string& id) {
        give(id);
        log.Debug(what + ": " + Core::Utility::StringExtensions::ShortId(id));
      });
    });
  };
  DataUsageConsentManager::Instance().WhenReady([tryIt](Jorbitt::InitializationResult) { tryIt(); });
  DataUsageConsentManager::ConsentUpdated.Add(NoOwner, tryIt);
}

}  // namespace PellucorGames::DataUsageConsentModule
