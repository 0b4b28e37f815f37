/*
 * Connects Nimbrel with the Adjust SDK: it starts the SDK from the config, passes on consent,
 * events and ad revenue, and finds out where the installation came from. Events wait until the
 * service is initialized. Answers of the SDK that change state here are posted to the main thread,
 * where the attribution routine waits for them. An attribution once fetched is stored, and later
 * starts use it without asking again.
 */
#include "game/analytics/services/AdjustAnalyticsService.hpp"

#include "engine/app/App.hpp"
#include "engine/app/AppInfo.hpp"
#include "engine/data/Preferences.hpp"
#include "game/consent/DataUsageConsentManager.hpp"
#include "game/features/reminders/Marnet.hpp"
#include "game/foundation/GlobalEventsManager.hpp"
#include "game/foundation/StringExtensions.hpp"
#include "services/facebook/Facebook.hpp"

namespace PellucorGames::NimbrelModule::Services {

FIELDS(AdjustAnalyticsServiceConfig, androidAppToken, deeplink, AdjustLogLevel, Environment, sendInBackground,
       launchDeferredDeeplink, needsCost, coppaCompliant, linkMe, defaultTracker, retryAttributionFetchCycle,
       waitAttributionCapToRetryInSeconds, attributionFetchAttemptLimit, preinstallTracking, preinstallFilePath,
       playStoreKidsApp, adServicesInfoReading, idfaInfoReading, skAdNetworkHandling, attConsentWaitingInterval,
       partnerSharingDictonary)

using DataUsageConsentModule::DataUsageConsentManager;
using DataUsageConsentModule::UserResponse;

namespace {

constexpr const char *AttributionKey = "AttributionInfo", *TrackerNameKey = "__trackerName__",
                     *TrackerTokenKey = "__trackerToken__";

Adjust& Sdk() { return Adjust::Instance(); }
// Unknown would become "0" as well, the same as a refusal, so callers must rule it out first.
std::string Flag(UserResponse answer) { return answer == UserResponse::Yes ? "1" : "0"; }

// How the service calls the mediation through which an ad came. Empty: it does not know it.
std::string RevenueSource(const std::string& sdkSource) {
  // Looks for a part of the name in lower case, so "AppLovinMax" gives "applovin_max_sdk". The
  // first match wins.
  auto name = Core::Utility::StringExtensions::ToLower(sdkSource);
  for (auto& [part, source] : {std::pair{"applovin", "applovin_max_sdk"},
                               {"admost", "admost_sdk"},
                               {"admob", "admob_sdk"},
                               {"ironsource", "ironsource_sdk"}})
    if (name.find(part) != std::string::npos) return source;
  return {};
}

}  // namespace

// Loaded anew at each call; the shared default stands in if there is none. Its app token decides
// whether OnInitialize goes on.
Ref<AdjustAnalyticsServiceConfig> AdjustAnalyticsService::Config() {
  static const auto standard = New<AdjustAnalyticsServiceConfig>();
  auto config = Jorbitt::ConfigUtility::LoadConfig<AdjustAnalyticsServiceConfig>();
  return config ? config : standard;
}
CrodleModule::Crodle& AdjustAnalyticsService::Store() {
  static const auto store = CrodleModule::Crodle::Prefs("AdjustAnalyticsService", nullptr, false);
  return *store;
}

// Start.

void AdjustAnalyticsService::OnInitialize(ResultCallback setResult) {
  auto config = Config();
  // Checked before any handler is added, so a failed start leaves nothing subscribed.
  if (config->androidAppToken.empty()) {
    LogOf(*this).Error("App Token is invalid.");
    SetFailureReason(Jorbitt::FailureReason::InvalidConfig);
    return setResult(InitializationResult::FailedToInitialize);
  }
  App::linkOpened.Add(this, [](const std::string& url) { Sdk().ProcessDeeplink(url); });
  // The link that opened the application is kept in AppInfo and handed over once here; the handler
  // above serves links announced while it runs.
  if (!AppInfo::facts.openedWith.empty()) Sdk().ProcessDeeplink(AppInfo::facts.openedWith);
  StartSdk(*config);
  // The push token may come later than this start, so it is passed on when Marnet is ready. The
  // rest of the start does not wait for it.
  MarnetModule::Marnet::Instance().WhenInitialized([this] {
    if (MarnetModule::Marnet::DeviceToken.empty()) return;
    Sdk().SetPushToken(MarnetModule::Marnet::DeviceToken);
    LogOf(*this).Debug("SendTokenForUninstallTrack: " +
                       Core::Utility::StringExtensions::ShortId(MarnetModule::Marnet::DeviceToken));
  });
  // Passes on the answers the player has already given; the handler added to ConsentUpdated below
  // repeats this when they change.
  ApplyConsent();
  FollowPhone();
  setResult(InitializationResult::Initialized);
  DataUsageConsentManager::ConsentUpdated.Add(this, &AdjustAnalyticsService::ApplyConsent);
  // Tells Firebase the tracker saved by an earlier run, as OnAttributionChanged may not come in
  // this one.
  TellFirebaseTracker();
  // Only a real attribution is ever stored, so a start after a fruitless search asks the SDK
  // again.
  if (Store().Has(AttributionKey)) {
    LogOf(*this).Info("Attribution info is ready");
    SetAttributionReady(Store().Get<AdjustAttribution>(AttributionKey));
  } else {
    Routines::Start(FetchAttribution());
  }
}

void AdjustAnalyticsService::StartSdk(const AdjustAnalyticsServiceConfig& config) {
  AdjustSettings settings;
  settings.appToken = config.androidAppToken;
  settings.environment = config.Environment;
  settings.logLevel = config.AdjustLogLevel;
  // The leading :: names the enum type, not the config field of the same name. Suppress needs both
  // settings, the level and this permission.
  settings.allowSuppressLogLevel = config.AdjustLogLevel == ::AdjustLogLevel::Suppress;
  settings.sendInBackground = config.sendInBackground;
  settings.launchDeferredDeeplink = config.launchDeferredDeeplink;
  settings.needsCost = config.needsCost;
  settings.coppaCompliant = config.coppaCompliant;
  settings.linkMe = config.linkMe;
  settings.defaultTracker = config.defaultTracker;
  settings.preinstallTracking = config.preinstallTracking;
  settings.preinstallFilePath = config.preinstallFilePath;
  settings.playStoreKidsApp = config.playStoreKidsApp;
  settings.adServicesInfoReading = config.adServicesInfoReading;
  settings.idfaInfoReading = config.idfaInfoReading;
  settings.skAdNetworkHandling = config.skAdNetworkHandling;
  // Keeps the interval within 0 to 360: 500 becomes 360 and -5 becomes 0.
  settings.attConsentWaitingInterval = std::clamp(config.attConsentWaitingInterval, 0, 360);
  // An id of nothing but blanks counts as none and leaves fbAppId unset.
  if (auto& appId = Facebook::Instance().appId; !Trim(appId).empty()) {
    LogOf(*this).Debug("Setting Facebook App Id: " + appId);
    settings.fbAppId = appId;
  }
  // They may come on a thread of the SDK.
  settings.reported = [this](const AdjustReport& report) { Report(report); };
  // Copies the url, since the posted work runs after this call has returned and the reference may
  // be gone.
  settings.deferredDeeplink = [this](const std::string& url) {
    MainThread::Post([this, url] { OnDeferredDeeplink(url); });
  };
  // Posted because OnAttributionChanged writes latestAnswer, which FetchAttribution reads on the
  // main thread.
  settings.attributionChanged = [this](const AdjustAttribution& changed) {
    MainThread::Post([this, changed] { OnAttributionChanged(changed); });
  };
  Sdk().Start(settings);
}

void AdjustAnalyticsService::FollowPhone() {
  Jorbitt::PauseStateManager::Paused.Subscribe(this, [](bool init, bool isPaused) {
    if (!init) Sdk().SetPaused(isPaused);
  });
  // The subscription below skips its initial call, so a start without a connection has to be told
  // here.
  if (!Jorbitt::InternetConnectionManager::IsReachable()) Sdk().SetOffline(true);
  Jorbitt::InternetConnectionManager::NetworkReachability.Subscribe(this, [](bool init, Reachability reachability) {
    if (!init) Sdk().SetOffline(reachability == Reachability::NotReachable);
  });
}

// Consent.

void AdjustAnalyticsService::ApplyConsent() {
  // Runs at the start and at each change of consent, so it must bear repetition. Without an answer
  // nothing is said about measurement, rather than reporting a refusal.
  auto measurement = DataUsageConsentManager::GetConsent(ADJUST_TEMPLATE_ID);
  if (measurement != UserResponse::Unknown) {
    Sdk().TrackMeasurementConsent(measurement == UserResponse::Yes);
    LogOf(*this).DebugFormat("Track Measurement Consent: {0}", EnumName(measurement));
  }
  ShareWithGoogle();
  ShareWithPartners();
}

// The region is sent in any case, the two consents only when they are known. A player outside the
// area who has answered nothing yields just eea = "0".
void AdjustAnalyticsService::ShareWithGoogle() {
  constexpr int GoogleVendor = 755;
  auto personalization = DataUsageConsentManager::GetConsent(GoogleVendor, {3, 4}),
       userData = DataUsageConsentManager::GetConsent(GoogleVendor, {1, 7});
  bool isInEurope = DataUsageConsentManager::CurrentArea() == Core::Area::EuropeEconomicArea;
  AdjustSharing sharing{.partner = "google_dma"};
  sharing.options.Set("eea", isInEurope ? "1" : "0");
  if (personalization != UserResponse::Unknown) sharing.options.Set("ad_personalization", Flag(personalization));
  if (userData != UserResponse::Unknown) sharing.options.Set("ad_user_data", Flag(userData));
  Sdk().TrackThirdPartySharing(sharing);
  LogOf(*this).DebugFormat(
      "Third Party Sharing Settings has set for Google. Ad Personalization Consent = {0}; Ad User Data Consent = {1}; "
      "Is EEA User = {2}",
      EnumName(personalization), EnumName(userData), isInEurope);
}

void AdjustAnalyticsService::ShareWithPartners() {
  for (auto& [partner, templateId] : Config()->partnerSharingDictonary) {
    auto answer = DataUsageConsentManager::GetConsent(templateId);
    // A partner without an answer is left out, so what the SDK holds for it is not changed by this
    // call.
    if (answer == UserResponse::Unknown) continue;
    bool isGranted = answer == UserResponse::Yes;
    AdjustSharing sharing{.partner = partner};
    // One answer governs all three kinds of data: a Yes sets install, events and sessions to true,
    // any other known answer sets them to false.
    for (auto what : {"install", "events", "sessions"}) sharing.settings.Set(what, isGranted);
    Sdk().TrackThirdPartySharing(sharing);
    LogOf(*this).DebugFormat("Third Party Sharing Settings has set for {0} ({1}). Consent = {2}", partner, templateId,
                             EnumName(answer));
  }
}

// Events.

void AdjustAnalyticsService::SendCustom(const std::string& eventName, const EventParameters& parameters) {
  // The lambda copies its arguments, because it may run long after the caller's texts are gone.
  // The other senders rely on the same.
  WhenInitialized(
      [=, this] {
        if (eventName.empty()) return LogOf(*this).Error("eventName is invalid!");
        // The template argument picks adjustToken instead of token. An event missing from the
        // config goes out with its own name as token.
        AdjustEvent event{.token = NimbrelUtility::GetToken<IAdjustAnalyticsService>(eventName)};
        std::string text = "Parameters:\n";
        for (auto& [key, value] : parameters) {
          // Callback parameters are texts, so numbers and flags are converted here.
          event.callbackParameters.Set(key, value.ToText());
          text += key + ": " + value.ToText() + "\n";
        }
        LogOf(*this).DebugFormat("Send custom event: {0} ({1})", eventName, event.token);
        if (parameters.Count() > 0) LogOf(*this).Debug(text);
        Sdk().TrackEvent(event);
      },
      "SendCustom");
}

void AdjustAnalyticsService::SendAdRevenue(double revenue, const std::string& networkName, const std::string& adUnitId,
                                           const std::string& placement, const std::string& sdkSource,
                                           const std::string& currency) {
  WhenInitialized(
      [=, this] {
        auto source = RevenueSource(sdkSource);
        // Written as a negation so that NaN is refused together with zero and negative values;
        // revenue <= 0 would let NaN through.
        if (!(revenue > 0)) return LogOf(*this).Error("Revenue value is invalid.");
        // Revenue from a mediation that RevenueSource does not know is logged and dropped, not
        // sent under a made-up source.
        if (source.empty()) return LogOf(*this).Error("source is invalid!");
        Sdk().TrackAdRevenue({source, revenue, currency, networkName, adUnitId, placement});
        LogOf(*this).DebugFormat("Send ad revenue event: {0} ({1}): {2} {3}; {4}; {5}", source, networkName, revenue,
                                 currency, adUnitId, placement);
      },
      "SendAdRevenue");
}

void AdjustAnalyticsService::SendECPMEvent(const std::string& eventName, double revenue, const std::string& currency) {
  WhenInitialized(
      [=, this] {
        if (eventName.empty()) return LogOf(*this).Error("eventName is invalid!");
        auto token = NimbrelUtility::GetToken<IAdjustAnalyticsService>(eventName);
        // The revenue travels with the event itself, so the SDK can sum it under this token. It is
        // separate from the revenue told by SendAdRevenue.
        Sdk().TrackEvent({.token = token, .callbackParameters = {}, .revenue = revenue, .currency = currency});
        LogOf(*this).DebugFormat("Send ECPM event: {0} ({1})", eventName, token);
      },
      "SendECPMEvent");
}

void AdjustAnalyticsService::OnDeferredDeeplink(const std::string& url) {
  if (url.empty()) return;
  // This switch governs only the event; the link is logged either way.
  if (Config()->deeplink)
    WhenInitialized(
        [url] {
          Sdk().TrackEvent({.token = NimbrelUtility::GetToken<IAdjustAnalyticsService>("onDeeplink"),
                            .callbackParameters = {{"deeplink", url}},
                            .revenue = {},
                            .currency = {}});
        },
        "OnDeeplink");
  LogOf(*this).Debug("Deeplink URL: " + url);
}

// Where the player came from.

void AdjustAnalyticsService::GetAttributionWhenReady(std::function<void(const AdjustAttribution&)> callback) {
  // Once ready, the callback runs before this returns; until then it is kept for
  // SetAttributionReady. Callers must cope with both.
  if (isAttributionReady) callback(Store().Get<AdjustAttribution>(AttributionKey));
  else attributionCallbacks.push_back(std::move(callback));
}

// Asks the SDK until it names an attribution or the attempts run out, sleeping between them
// without blocking the game. It keeps hold of the config read at its start, so a later change does
// not affect a running search.
Routine AdjustAnalyticsService::FetchAttribution() {
  auto config = Config();
  for (int attempt = 1;; ++attempt) {
    // An earlier answer must not count for this attempt.
    latestAnswer.reset();
    try {
      Sdk().GetAttribution([this](const std::optional<AdjustAttribution>& attribution) {
        MainThread::Post([this, attribution] { latestAnswer = Answer{attribution}; });
      });
    } catch (const std::exception& fault) {
      LogOf(*this).Error("Error while acquiring attribution info:\n" + std::string(fault.what()));
      co_return;
    }
    // latestAnswer has two levels: the outer optional tells that an answer came, the inner one
    // whether it holds an attribution. OnAttributionChanged fills it too and may end this wait
    // first.
    co_await Until{[this] { return latestAnswer.has_value(); }};
    if (auto& attribution = latestAnswer->attribution) {
      // Stored before the callers are told, because GetAttributionWhenReady reads from the store
      // as soon as the flag is set.
      Store().Set(AttributionKey, *attribution);
      Store().Save();
      LogOf(*this).InfoFormat("Attribution Info is set. Attempt count: {0}", attempt);
      co_return SetAttributionReady(*attribution);
    }
    LogOf(*this).Warn("Attribution Info is set to null.");
    if (!config->retryAttributionFetchCycle) break;
    // Checked before the wait, so the last failure ends at once: a limit of 3 means three
    // questions and two waits. A limit of 0 still allows one question.
    if (attempt >= config->attributionFetchAttemptLimit) {
      LogOf(*this).WarnFormat("Failed getting the attribution info after {0} number of attempts.", attempt);
      break;
    }
    co_await RealSeconds{config->waitAttributionCapToRetryInSeconds};
  }
  // Callers who wait get an empty attribution instead of waiting on. It is not stored, which
  // leaves the search open for the next start.
  SetAttributionReady({});
}

void AdjustAnalyticsService::SetAttributionReady(const AdjustAttribution& attribution) {
  // Set before the callbacks run, so that one which asks again is answered directly and not
  // queued.
  isAttributionReady = true;
  // The exchange empties the list first: each callback runs once, and the loop is not disturbed by
  // changes to the member. Guarded keeps a fault in one from stopping the rest.
  for (auto& callback : std::exchange(attributionCallbacks, {})) Guarded("attribution", [&] { callback(attribution); });
}

void AdjustAnalyticsService::OnAttributionChanged(const AdjustAttribution& changed) {
  // Wakes FetchAttribution if it is waiting, which then stores this attribution and tells the
  // callers.
  latestAnswer = Answer{changed};
  Preferences::SetText(TrackerNameKey, changed.trackerName);
  Preferences::SetText(TrackerTokenKey, changed.trackerToken);
  TellFirebaseTracker();
}

void AdjustAnalyticsService::TellFirebaseTracker() {
  auto firebase = Nimbrel::Service<IFirebaseAnalyticsService>();
  if (!firebase) return;
  // Firebase may start later than Adjust, so the properties wait for it; if it fails, they are not
  // set.
  firebase->WhenReady([firebase](InitializationResult result) {
    if (result != InitializationResult::Initialized) return;
    // The texts are read only now, so a tracker that changed during the wait is told in its latest
    // form. A key never written is skipped.
    for (auto& [key, property] : {std::pair{TrackerNameKey, "trackerName"}, {TrackerTokenKey, "trackerToken"}})
      if (Preferences::Has(key)) firebase->SetUserProperty(property, Preferences::GetText(key));
  });
}

// On any thread.
void AdjustAnalyticsService::Report(const AdjustReport& report) {
  // Leaves out fields the SDK did not fill, so the log shows only what the report holds. Report
  // changes no state of the service and is called without a post to the main thread; code added
  // here must keep to that.
  auto tell = [this](const std::string& what, const std::string& value) {
    if (!value.empty()) LogOf(*this).Debug(what + value);
  };
  LogOf(*this).Debug(std::string(report.isEvent ? "Event" : "Session") +
                     (report.success ? " tracked successfully!" : " tracking failed!"));
  tell("Message: ", report.message);
  tell("Timestamp: ", report.timestamp);
  tell("Adid: ", report.adid);
  tell("EventToken: ", report.eventToken);
  tell("CallbackId: ", report.callbackId);
  // Told only after a failure, as a successful report has nothing to retry.
  if (!report.success) LogOf(*this).DebugFormat("WillRetry: {0}", report.willRetry);
  tell("JsonResponse: ", report.jsonResponse);
}

}  // namespace PellucorGames::NimbrelModule::Services
