#pragma once

namespace PellucorGames::DataUsageConsentModule {

// The attribution id is made for advertising. It goes out once the player allows it, which may be much later.
void HandOnId(Logger& log, const std::string& templateId, const std::string& what,
              std::function<void(const std::string&)> give);

}  // namespace PellucorGames::DataUsageConsentModule
