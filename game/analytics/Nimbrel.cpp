/*
 * Starts the registered analytics services after the consent module, and builds the names under
 * which events are sent. StartServices initializes the services and counts their answers; the last
 * answer completes the module. The utility functions read the config anew at each call and use a
 * default one if there is none.
 */
#include "game/analytics/Nimbrel.hpp"

#include "game/consent/DataUsageConsentManager.hpp"

namespace PellucorGames::NimbrelModule {

ENUMERATION(VirtualResourceType, COINS, GEMS, ENERGY, HEARTS, XP, TOKENS, KEYS, MATERIALS, TICKETS, OTHER)
RECORD(AnalyticsEvent, token, adjustToken)
FIELDS(NimbrelConfig, enabled, events, DefaultECPMEventTag, DefaultECPMEventFormatter, DefaultCumulativeRevenueEventTag,
       DefaultCumulativeRevenueEventFormatter, DefaultCumulativeRevenueCountEventTag,
       DefaultCumulativeRevenueCountEventFormatter, DefaultLevelEventTag, DefaultLevelEventFormatter,
       DefaultAdImpressionEventTag)

using Jorbitt::InitializationResult;

void Nimbrel::RegisterService(IAnalyticsService& service) {
  // Compares addresses, so a second object of the same class is still added. The same object twice
  // would be initialized twice.
  if (Services.Contains(&service)) return LogOf("Nimbrel").Warn(service.ServiceName() + " is already added to Nimbrel");
  Services.push_back(&service);
  LogOf("Nimbrel").Debug(service.ServiceName() + " is registered to Nimbrel");
}

void Nimbrel::OnInitialize(Jorbitt::ResultCallback setResult) {
  setResultCallback = std::move(setResult);
  After(DataUsageConsentModule::DataUsageConsentManager::Instance(), [this] { StartServices(); });
}

void Nimbrel::StartServices() {
  if (Services.empty()) {
    LogOf(*this).Error("There is no service registered!");
    SetFailureReason(Jorbitt::FailureReason::NoService);
    return setResultCallback(InitializationResult::FailedToInitialize);
  }
  // Walks a copy, so that a service which changes Services while it starts cannot upset the loop.
  for (auto service : List<IAnalyticsService*>(Services)) {
    LogOf(*this).Info("Initializing " + service->ServiceName());
    service->Initialize();
    service->WhenReady([this, service](InitializationResult result) { OnServiceReady(*service, result); });
  }
}

void Nimbrel::OnServiceReady(const IAnalyticsService& service, InitializationResult result) {
  // The increment inside this log call is what counts the answer. Without it the module would
  // never become ready.
  LogOf(*this).InfoFormat("Service {0} / {1}: \"{2}\" initialization result: {3}", ++initializedServiceCount,
                          Services.Count(), service.ServiceName(), EnumName(result));
  // Failures count as well: with three services the third answer reports Initialized, even if one
  // of them failed.
  if (initializedServiceCount == Services.Count()) setResultCallback(InitializationResult::Initialized);
}

void NimbrelDebugger::InitializeRequiredParameters() {
  constexpr int AtTheTop = std::numeric_limits<int32_t>::min() + 5;
  ModuleDebugger::InitializeRequiredParameters();
  // Views are made for the services registered by now. The lambda asks Ready() whenever it is
  // read, so the view follows later changes.
  for (auto service : Nimbrel::Services)
    AddRequiredView(
        service->ServiceName(), [service]() -> Value { return service->Ready(); }, nullptr, AtTheTop);
}

namespace {

// Spares callers a null check. The default config lists no events, so GetToken then returns names
// unchanged.
Ref<NimbrelConfig> Settings() {
  static const auto standard = New<NimbrelConfig>();
  auto config = Nimbrel::Config();
  return config ? config : standard;
}

}  // namespace

// Only empty strings are dropped, numbers and flags stay: a level of 0 and a country of "" leave
// just the level.
EventParameters NimbrelUtility::Filled(const EventParameters& parameters) {
  EventParameters filled;
  for (auto& [key, value] : parameters)
    if (!value.Is<std::string>() || !value.Get<std::string>().empty()) filled.Set(key, value);
  return filled;
}

EventParameters NimbrelUtility::With(EventParameters parameters, const EventParameters& more) {
  for (auto& [key, value] : more) parameters.Set(key, value);
  return parameters;
}

// A listed event returns its token even if that text is empty; only an unlisted name stands in for
// itself.
std::string NimbrelUtility::GetToken(const std::string& eventName, bool isForAdjust) {
  if (eventName.empty()) return {};
  if (auto event = Settings()->events.Find(eventName)) return isForAdjust ? event->adjustToken : event->token;
  LogOf("Nimbrel").Warn("Event " + eventName + " not found in Nimbrel.Config.events. Returning " + eventName + ".");
  return eventName;
}

std::string NimbrelUtility::GetLevelEventName(const Value& level, const std::string& eventType) {
  auto config = Settings();
  return config->DefaultLevelEventTag + TextOf(level, config->DefaultLevelEventFormatter) + "_" + eventType;
}
// With the default config 50 gives "ecpmGreaterThan50". A change of tag or formatter also changes
// the key that GetToken looks up in events.
std::string NimbrelUtility::GetECPMEventName(int ecpm) {
  auto config = Settings();
  return config->DefaultECPMEventTag + TextOf(ecpm, config->DefaultECPMEventFormatter);
}
std::string NimbrelUtility::GetCumulativeRevenueEventName(int revenueInCents) {
  auto config = Settings();
  return config->DefaultCumulativeRevenueEventTag +
         TextOf(revenueInCents, config->DefaultCumulativeRevenueEventFormatter);
}
std::string NimbrelUtility::GetCumulativeRevenueCountEventName(int revenueInCents) {
  auto config = Settings();
  return config->DefaultCumulativeRevenueCountEventTag +
         TextOf(revenueInCents, config->DefaultCumulativeRevenueCountEventFormatter);
}
// Has no formatter, unlike the other names: by default 10 gives "adimpsx10".
std::string NimbrelUtility::GetAdImpressionCountEventName(int impressionCountThreshold) {
  return Settings()->DefaultAdImpressionEventTag + std::to_string(impressionCountThreshold);
}

}  // namespace PellucorGames::NimbrelModule
