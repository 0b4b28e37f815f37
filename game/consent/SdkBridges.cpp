/*
 * Starts four outside SDKs and tells the caller of each whether it came up. Every bridge keeps its
 * callback in setResult and calls it when the SDK has answered, with a failure reason set
 * beforehand if the answer is bad. Admost and Facebook begin only through After on the consent
 * manager, while Firebase and the online services do not wait for consent and take it, or a user
 * id, afterwards. Facebook and Firebase also subscribe to ConsentUpdated, so their ApplyConsent
 * runs again on later changes; Admost gets its consent once, in the start configuration.
 */
#include "game/consent/SdkBridges.hpp"

#include "game/consent/AttributionId.hpp"
#include "game/foundation/MainThreadDispatcher.hpp"
#include "services/admost/Admost.hpp"
#include "services/facebook/Facebook.hpp"
#include "services/firebase/Crashlytics.hpp"
#include "services/firebase/FirebaseApp.hpp"
#include "services/online/OnlineServices.hpp"

namespace PellucorGames::Startup {

FIELDS(AdmostConfig, IosAppId, AndroidAppId, IsHuaweiApp, IsApiHttps, ConsentTemplateId)

using DataUsageConsentModule::DataUsageConsentManager;
using DataUsageConsentModule::HandOnId;
using DataUsageConsentModule::UserResponse;
using Jorbitt::FailureReason;
using Jorbitt::MainThreadDispatcher;

namespace {

// Template ids under which these two services ask for their consent; Admost takes its own from
// AdmostConfig.
constexpr const char *FacebookTemplate = "ocv9HNX_g", *CrashlyticsTemplate = "cE0B0wy4Z";

std::string Flag(bool on) { return on ? "1" : "0"; }

}  // namespace

void AdmostBridge::OnInitialize(ResultCallback report) {
  setResult = std::move(report);
  After(DataUsageConsentManager::Instance(), [this] { StartSdk(); });  // no SDK may see who has not been asked
}

// The reason is set before the callback, so whoever handles the result can already read it.
void AdmostBridge::FailWith(Jorbitt::FailureReason reason) {
  SetFailureReason(reason);
  setResult(InitializationResult::FailedToInitialize);
}

void AdmostBridge::StartSdk() {
  auto config = Jorbitt::ConfigUtility::LoadConfig<AdmostConfig>();
  // A missing config and an empty Android id both end as InvalidConfig, but only the empty id is
  // logged here.
  if (config && config->AndroidAppId.empty()) LogOf(*this).Error("Application ID is invalid!");
  if (!config || config->AndroidAppId.empty()) return FailWith(FailureReason::InvalidConfig);

  AdmostStartConfiguration start;
  start.androidAppId = start.editorAppId = config->AndroidAppId;
  start.userIsChild = Flag(IsChildApp);
  start.isHuaweiApp = config->IsHuaweiApp, start.isApiHttps = config->IsApiHttps;
  auto consent = DataUsageConsentManager::GetConsent(config->ConsentTemplateId);
  // Unknown assigns nothing, so an open question is not turned into a refusal: Yes gives "1", any
  // other known answer "0".
  if (consent != UserResponse::Unknown) start.userConsent = Flag(consent == UserResponse::Yes);
  LogOf(*this).Info("Admost consent: " + EnumName(consent));
  // A known area sets both flags: EuropeEconomicArea gives GDPR "1" and CCPA "0", California the
  // reverse, any other area "0" twice. Without a known area neither is assigned.
  if (auto area = DataUsageConsentManager::KnownArea()) {
    start.subjectToGdpr = Flag(area == Core::Area::EuropeEconomicArea);
    start.subjectToCcpa = Flag(area == Core::Area::California);
  }

  // The config is captured by value because its template id is still needed when the callback
  // runs, which may be after StartSdk has returned.
  Admost::Instance().Start(start, [this, config](bool success, const std::string& error) {
    if (!success) {
      LogOf(*this).Error("OnInitialized: " + error);
      return FailWith(FailureReason::ThirdParty);
    }
    LogOf(*this).Info("OnInitialized");
    setResult(InitializationResult::Initialized);
    HandOnId(LogOf(*this), config->ConsentTemplateId, "Admost SDK adjust user id",
             [](const std::string& id) { Admost::Instance().SetAdjustUserId(id); });
  });
}

void FacebookBridge::OnInitialize(ResultCallback report) {
  setResult = std::move(report);
  After(DataUsageConsentManager::Instance(), [this] { StartSdk(); });
}

void FacebookBridge::StartSdk() {
  auto& sdk = Facebook::Instance();
  if (sdk.IsInitialized()) {
    ApplyConsent();
    return Report(true);
  }
  // The answer comes on a thread of the SDK, which must touch no object of the scene.
  sdk.Init([this] {
    // Init's callback carries no result, so success is read back from IsInitialized, and the &&
    // tries consent only on an SDK that is up.
    MainThread::Post([this] {
      // One that cannot be told what the player allows is not used.
      Report(Facebook::Instance().IsInitialized() && Guarded("Facebook consent", [this] { ApplyConsent(); }));
    });
  });
}

void FacebookBridge::Report(bool success) {
  MainThreadDispatcher::Instance()->Enqueue([this, success] {
    if (success) {
      setResult(InitializationResult::Initialized);
      // Added only after success, so an update finds an initialized SDK. The first ApplyConsent
      // has already been made by StartSdk.
      DataUsageConsentManager::ConsentUpdated.Add(this, &FacebookBridge::ApplyConsent);
    } else {
      SetFailureReason(FailureReason::ThirdParty);
      setResult(InitializationResult::FailedToInitialize);
    }
  });
}

// The member consent holds the last definite answer: an Unknown after a Yes leaves it true, a No
// makes it false. While it is empty, no tracking flag is sent.
void FacebookBridge::ApplyConsent() {
  auto response = DataUsageConsentManager::GetConsent(FacebookTemplate);
  if (response != UserResponse::Unknown) consent = response == UserResponse::Yes;
  // Sent again with each update, while ActivateApp below runs once per bridge: after Yes, No, Yes
  // the flag has gone out three times, the activation at the first Yes only.
  if (consent) Facebook::Instance().SetAdvertiserTrackingEnabled(*consent);
  // The first event it gets, so not before the answer.
  if (consent.value_or(false) && !std::exchange(isActivated, true)) Facebook::Instance().ActivateApp();
  LogOf(*this).Info("Facebook consent: " + (consent ? TextOf(*consent) : "Unknown"));
}

void FirebaseBridge::OnInitialize(ResultCallback report) {
  setResult = std::move(report);
  Routines::Start(Check());
}

// The dependency check settles the result; crash reports come after it and can only log, since
// setResult has already been called.
Routine FirebaseBridge::Check() {
  try {
    auto status = co_await FirebaseApp::Instance().CheckAndFixDependenciesAsync();
    if (status == DependencyStatus::Available) {
      LogOf(*this).Info("Firebase app initialization completed.");
      setResult(InitializationResult::Initialized);
    } else {
      LogOf(*this).Error("Firebase app init result: " + EnumName(status));
      SetFailureReason(FailureReason::ThirdParty);
      setResult(InitializationResult::FailedToInitialize);
    }
  } catch (const std::exception& fault) {
    LogOf(*this).Fatal("Failed to initialize Firebase SDK.", fault);
    SetFailureReason(FailureReason::ThirdParty);
    // Leaves the coroutine, so after an exception crash reports are not set up.
    co_return setResult(InitializationResult::FailedToInitialize);
  }
  // Crash reports are a help, no reason to fail.
  try {
    SetUpCrashReports();
  } catch (const std::exception& fault) {
    LogOf(*this).Fatal("Failed to initialize Crashlytics.", fault);
  }
}

void FirebaseBridge::SetUpCrashReports() {
  DataUsageConsentManager::Instance().WhenReady([this](InitializationResult) {
    ApplyConsent();
    DataUsageConsentManager::ConsentUpdated.Add(this, &FirebaseBridge::ApplyConsent);
  });
  HandOnId(LogOf(*this), CrashlyticsTemplate, "Crashlytics user ID",
           [](const std::string& id) { Crashlytics::Instance().SetUserId(id); });
  LogOf(*this).Info("Crashlytics initialization completed.");
}

void FirebaseBridge::ApplyConsent() {
  auto response = DataUsageConsentManager::GetConsent(CrashlyticsTemplate);
  // Only a clear Yes turns collection on; No and Unknown both turn it off, and no earlier answer
  // is remembered.
  Crashlytics::Instance().collects = response == UserResponse::Yes;
  LogOf(*this).Debug("Crashlytics collection enabled: " + EnumName(response));
}

void EngineServicesBridge::OnInitialize(ResultCallback report) {
  setResult = std::move(report);
  MainThreadDispatcher::Instance()->Enqueue([this] { Routines::Start(StartServices()); });
}

// An exception and any state but Initialized both leave success false, so they share one failure
// exit.
Routine EngineServicesBridge::StartServices() {
  bool success = false;
  try {
    auto state = co_await OnlineServices::Instance().InitializeAsync("production");
    success = state == OnlineServicesState::Initialized;
    if (success) LogOf(*this).Info("Online services initialization is completed.");
    else LogOf(*this).Error(EnumName(state));
  } catch (const std::exception& fault) {
    LogOf(*this).Error("Online services initialization has failed.", fault);
  }
  if (!success) {
    SetFailureReason(FailureReason::ThirdParty);
    co_return setResult(InitializationResult::FailedToInitialize);
  }
  // Reported before the user id is handed on, so a missing Admost config costs only the id and not
  // the start.
  setResult(InitializationResult::Initialized);
  // They have no entry of their own at the consent platform: what the player says of the ad network holds.
  if (auto network = Jorbitt::ConfigUtility::LoadConfig<AdmostConfig>())
    HandOnId(LogOf(*this), network->ConsentTemplateId, "Online services external user id",
             [](const std::string& id) { OnlineServices::Instance().SetExternalUserId(id); });
}

}  // namespace PellucorGames::Startup
