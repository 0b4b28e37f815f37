/*
 * Runs the Usercentrics SDK and turns its answers into the consent map, the area and the strings
 * that the getters return. OnInitialize checks the network and the config, starts a time limit and
 * then the SDK; OnSdkReady copies the status, waits for the TCF string and reports success. Later
 * decisions arrive through the SDK's update event, which refreshes the map and the strings and
 * raises ConsentUpdated.
 */
#include "game/consent/UsercentricsDataUsageConsentService.hpp"

#include "engine/data/Json.hpp"

namespace PellucorGames::DataUsageConsentModule {

FIELDS(UsercentricsDataUsageConsentServiceConfig, _settingsIdAndroid, _settingsIdIos, _rulesetIdAndroid, _rulesetIdIos,
       Options)

namespace {

// Its own limit: others that wait for consent share the common one, which fires only once.
constexpr const char* TimeoutContext = "DataUsageConsentService";
// The wait loop in OnSdkReady looks about six times a second (1 / 0.167).
constexpr float SecondsBetweenLooks = 0.167f;

Usercentrics& Sdk() { return Usercentrics::Instance(); }
std::string OrNull(const std::string& text) { return text.empty() ? "null" : text; }

}  // namespace

// May come back null, and both callers in this file test for it: OnInitialize fails,
// ShowAdvancedConsentForm goes on with default Android settings.
Ref<UsercentricsDataUsageConsentServiceConfig> UsercentricsDataUsageConsentService::ServiceConfig() {
  return Jorbitt::ConfigUtility::LoadConfig<UsercentricsDataUsageConsentServiceConfig>();
}

// The limit is stopped before the result goes out. Early failures, such as no network, come
// through here before any limit was started.
void UsercentricsDataUsageConsentService::Report(InitializationResult result) {
  StopTimeout(TimeoutContext);
  setResult(result);
}

void UsercentricsDataUsageConsentService::FailWith(Jorbitt::FailureReason reason) {
  SetFailureReason(reason);
  Report(InitializationResult::FailedToInitialize);
}

void UsercentricsDataUsageConsentService::OnInitialize(ResultCallback report) {
  setResult = std::move(report);
  // These two checks come before the limit and the SDK, so their failures are reported at once
  // with their own reason.
  if (!Jorbitt::InternetConnectionManager::IsReachable()) return FailWith(Jorbitt::FailureReason::NoInternet);
  auto config = ServiceConfig();
  if (!config) return FailWith(Jorbitt::FailureReason::InvalidConfig);
  StartTimeout(TimeoutContext, true);
  // Initialize takes only callbacks, so ids and options must be in place before it is called.
  Sdk().RulesetID = config->RulesetID();
  Sdk().SettingsID = config->SettingsID();
  Sdk().Options = config->Options;
  try {
    Sdk().Initialize([this](const UsercentricsReadyStatus& status) { Routines::Start(OnSdkReady(status)); },
                     [this](const std::string& error) {
                       LogOf(*this).Error(error);
                       FailWith(Jorbitt::FailureReason::ThirdParty);
                     });
  } catch (const std::exception& fault) {
    LogOf(*this).Fatal("Error occurred while initializing Usercentrics", fault);
    FailWith(Jorbitt::FailureReason::ThirdParty);
  }
}

Routine UsercentricsDataUsageConsentService::OnSdkReady(UsercentricsReadyStatus status) {
  shouldCollectConsent = status.shouldCollectConsent;
  countryCode = status.countryCode, regionCode = status.regionCode;
  isConsentRequired = status.bannerRequiredAtLocation;
  LogOf(*this).DebugFormat("Consent required: {0}", shouldCollectConsent);
  LogOf(*this).DebugFormat("Consent required in this location: {0}", isConsentRequired);
  LogOf(*this).Debug("Country code: " + countryCode);
  LogOf(*this).Debug("Region code: " + regionCode);
  ReadArea();

  // The flag is shared so that it lives as long as the callback. The loop has no end of its own;
  // the limit from OnInitialize is still running while it waits.
  auto isObtained = std::make_shared<bool>(false);
  Sdk().GetTCFData([this, isObtained](const std::string& text) { tcString = text, *isObtained = true; });
  while (!*isObtained) co_await RealSeconds{SecondsBetweenLooks};
  // Where the SDK has no value, the field keeps what it held, which is empty on a first start.
  acString = Sdk().GetAdditionalConsentModeData().value_or(acString);
  uspString = Sdk().GetUSPData().value_or(uspString);

  // Earlier decisions are known at once.
  if (!shouldCollectConsent && isConsentRequired) Apply(status.consents);
  // Subscribed after the strings and earlier decisions are stored, so the older values read above
  // cannot overwrite an update.
  Sdk().SubscribeOnConsentUpdated([this](const UsercentricsUpdatedConsentEvent& event) { OnSdkConsentUpdated(event); });
  Sdk().SubscribeOnConsentMediation([this](const UsercentricsConsentMediation& event) {
    if (!event.applied.empty()) LogOf(*this).Debug("Consent mediation event: " + ToJsonText(event, true));
  });
  // Comes last, so those who wait for the service find its fields filled.
  Report(InitializationResult::Initialized);
}

// Without data currentArea is left alone, empty at first; callers must take that as unknown and
// not as Safe.
void UsercentricsDataUsageConsentService::ReadArea() {
  auto variant = Sdk().GetCmpData();
  if (!variant) LogOf(*this).Warn("CMP Data is null");
  else if (*variant == CmpVariant::CCPA) currentArea = Area::California;
  else if (*variant == CmpVariant::TCF) currentArea = Area::EuropeEconomicArea;
  else currentArea = Area::Safe;
  LogOf(*this).Debug("Current area: " + (currentArea ? EnumName(*currentArea) : "Unknown"));
}

// Replaces the whole map, so a service missing from the new list loses its earlier answer. The map
// is filled before the event, so a listener that reads it at once gets the new state. An empty
// list still clears and raises.
void UsercentricsDataUsageConsentService::Apply(const List<UsercentricsServiceConsent>& consents) {
  consentMap.Clear();
  for (auto& consent : consents) consentMap.Set(consent.templateId, consent.status);
  ConsentUpdated.RaiseGuarded();
  if (consents.empty()) return LogOf(*this).Debug("Consents are empty");
  LogOf(*this).DebugFormat("Consents ({0}):", consents.Count());
  for (auto& consent : consents) LogOf(*this).Debug(ToJsonText(consent, true));
}

void UsercentricsDataUsageConsentService::OnSdkConsentUpdated(const UsercentricsUpdatedConsentEvent& event) {
  LogOf(*this).Debug("Controller ID: " + event.controllerId);
  LogOf(*this).Debug("TC String: " + OrNull(event.tcString));
  LogOf(*this).Debug("AC String: " + OrNull(event.acString));
  LogOf(*this).Debug("USP String: " + OrNull(event.uspString));
  // Stored before Apply, whose event may lead listeners to read them. Unlike at start, an empty
  // string replaces the old one.
  tcString = event.tcString, acString = event.acString, uspString = event.uspString;
  Apply(event.consents);
}

void UsercentricsDataUsageConsentService::ShowBasicConsentForm() {
  LogOf(*this).Debug("Showing first layer...");
  Sdk().ShowFirstLayer([this] {
    LogOf(*this).Debug("First layer closed.");
    BasicConsentFormClosed.RaiseGuarded();
  });
}

void UsercentricsDataUsageConsentService::ShowAdvancedConsentForm() {
  LogOf(*this).Debug("Showing second layer...");
  UsercentricsBannerSettings settings;
  if (auto config = ServiceConfig()) settings.android = config->Options.android;
  // Set after the copy from the config, which would otherwise overwrite it.
  settings.android.windowFullscreen = true;
  settings.showCloseButton = true;
  Sdk().ShowSecondLayer(settings, [this] {
    LogOf(*this).Debug("Second layer closed.");
    AdvancedConsentFormClosed.RaiseGuarded();
  });
}

// Asks the SDK afresh and leaves the stored tcString as it is.
void UsercentricsDataUsageConsentService::LogTCFData() {
  Sdk().GetTCFData([this](const std::string& text) {
    LogOf(*this).Debug("TCF Data:\n" + Json{{"tcString", text}}.dump(2));
  });
}
void UsercentricsDataUsageConsentService::LogACData() {
  if (auto data = Sdk().GetAdditionalConsentModeData())
    LogOf(*this).Debug("AC Data:\n" + Json{{"acString", *data}}.dump(2));
}
void UsercentricsDataUsageConsentService::LogUSPData() {
  if (auto data = Sdk().GetUSPData()) LogOf(*this).Debug("USP Data:\n" + Json{{"uspString", *data}}.dump(2));
}

}  // namespace PellucorGames::DataUsageConsentModule
