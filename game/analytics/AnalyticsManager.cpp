#include "game/analytics/AnalyticsManager.hpp"

#include "engine/data/Format.hpp"

namespace Core::Models::Analytics::Variants {
ENUMERATION(CrossPromoPlace, none, map, endmap, endgame, winsmall, winbig, fakead)
}  // namespace Core::Models::Analytics::Variants

namespace Core::Managers {

FIELDS(AnalyticsManager)

using PellucorGames::NimbrelModule::Nimbrel;

void AnalyticsManager::Send(const std::string& eventName, const EventParameters& parameters) {
  Nimbrel::Send<PellucorGames::NimbrelModule::IFirebaseAnalyticsService>(
      eventName, [&](auto& firebase) { firebase.SendCustom(eventName, parameters); });
}

void AnalyticsManager::OnCustomModuleInitialization(const std::string& moduleName, double initializationDuration,
                                                    InitializationResult initializationResult) {
  auto result = EnumName(initializationResult);
  PellucorGames::Jorbitt::LogManager::GetLogger("AnalyticsManager")
      .InfoFormat("{0}: Initialization complete with result: {1}. It took {2} seconds.", moduleName, result,
                  initializationDuration);
  Send("InitializationCompleted",
       {{moduleName + "_Duration", initializationDuration}, {moduleName + "_Result", result}});
}

void AnalyticsManager::SendNotificationPermissionStatus(const std::string& status) {
  Send("NotificationPermissionGiven", {{"dim_value", status}});
}

void AnalyticsManager::OnRateClick(int rate) {
  if (rate < 1 || rate > 5) return Log::Error("AnalyticsManager", Format("{0} is not defined.", rate));
  Send("rate", {{"dim_value", rate}});
}

void AnalyticsManager::OnCrossPromoClick(Models::Analytics::Variants::CrossPromoPlace variant) {
  Send("cross_promo_click", {{"dim_from", EnumName(variant)}});
}

}  // namespace Core::Managers
