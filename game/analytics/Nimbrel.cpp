#include "game/analytics/Nimbrel.hpp"

namespace PellucorGames::NimbrelModule {

FIELDS(NimbrelConfig, DefaultLevelEventTag, DefaultLevelEventFormatter)

void Nimbrel::RegisterService(IAnalyticsService& service) {
  if (!Services.Contains(&service)) Services.push_back(&service);
}

std::string NimbrelUtility::GetLevelEventName(uint64_t level, const std::string& eventType) {
  auto config = Nimbrel::Config() ? Nimbrel::Config() : New<NimbrelConfig>();
  return config->DefaultLevelEventTag + TextOf(Value(level), config->DefaultLevelEventFormatter) + "_" + eventType;
}

}  // namespace PellucorGames::NimbrelModule
