/*
 * Starts Firebase, keeps its consent signals in step with the player's answers and sends the
 * game's events. Starting has two stages: the bridge must come up, then the user id, install
 * source and consents are set before success is reported. The event methods build their parameters
 * and go through Send, which calls SendNow for validation and logging and arranges a second
 * attempt if that throws. User ids and properties are validated too, but are not tried again.
 */
#include "game/analytics/services/FirebaseAnalyticsService.hpp"

#include "game/analytics/services/AndroidUtility.hpp"
#include "game/analytics/services/FirebaseAnalyticsValidator.hpp"
#include "game/consent/AttributionId.hpp"
#include "game/consent/DataUsageConsentManager.hpp"
#include "game/consent/SdkBridges.hpp"
#include "services/firebase/Crashlytics.hpp"
#include "services/firebase/FirebaseAnalytics.hpp"

namespace PellucorGames::NimbrelModule::Services {

using DataUsageConsentModule::DataUsageConsentManager;
using DataUsageConsentModule::UserResponse;
using NimbrelUtility::With;

namespace {

// Used twice: when the user id is handed on, and to decide whether collection is enabled.
constexpr const char* CollectionTemplate = "diWdt4yLB";
constexpr int GoogleVendor = 755;

// The purposes to which a player must agree before a signal is granted.
struct SignalRow {
  FirebaseAnalytics::Signal signal;
  const char* name;
  // Passed to the consent manager together with GoogleVendor, so one answer covers the whole list.
  // Ad user data, for example, depends on 1 and 7.
  List<int> purposes;
};
// Built on first use and kept for the whole run, so the returned reference stays valid.
const List<SignalRow>& Signals() {
  using enum FirebaseAnalytics::Signal;
  static const List<SignalRow> rows{{AnalyticsStorage, "analytics storage", {9, 10}},
                                    {AdStorage, "ad storage", {1}},
                                    {AdUserData, "ad user data", {1, 7}},
                                    {AdPersonalization, "ad personalization", {3, 4}}};
  return rows;
}

}  // namespace

void FirebaseAnalyticsService::OnInitialize(ResultCallback setResult) {
  auto& bridge = Startup::FirebaseBridge::Instance();
  // Shows in the log whether the bridge was up already or the start still had to wait for it.
  LogOf(*this).DebugFormat("Firebase ready: {0}", bridge.Ready());
  // The callback is wrapped because a running bridge is only half the start. Success leads to
  // StartInternally, which reports the final result, while a failure is passed on unchanged.
  StartWith(bridge, [this, setResult](InitializationResult result) {
    if (result == InitializationResult::Initialized) StartInternally(setResult);
    else setResult(result);
  });
}

void FirebaseAnalyticsService::StartInternally(const ResultCallback& setResult) {
  try {
    // Goes through SetUserId, so this id is validated like one that the game sets itself.
    DataUsageConsentModule::HandOnId(LogOf(*this), CollectionTemplate, "Firebase user id set to",
                                     [this](const std::string& id) { SetUserId(id); });
    TellInstallSource();
    // Inside the try: if the consents can't be applied, the service counts as failed and does not
    // run without them.
    SetConsents();
  } catch (const std::exception& fault) {
    LogOf(*this).Fatal("Error occurred while initializing firebase", fault);
    // Set before the result is reported, so that a listener called by setResult finds the reason
    // in place.
    SetFailureReason(Jorbitt::FailureReason::ThirdParty);
    return setResult(InitializationResult::FailedToInitialize);
  }
  // Outside the try, so an exception thrown by a listener is not mistaken for a failure of
  // Firebase.
  setResult(InitializationResult::Initialized);
  // Subscribed only after a successful start. The answers known so far have been applied above,
  // and later changes run the same method again.
  DataUsageConsentManager::ConsentUpdated.Add(this, &FirebaseAnalyticsService::SetConsents);
}

void FirebaseAnalyticsService::TellInstallSource() {
  // Has its own try because the install source is a mere extra: not knowing it must not fail the
  // start.
  try {
    auto info = AndroidUtility::GetInstallSourceInformation();
    // Below API level 33 this is the name of the unspecified source, and the property is sent with
    // that text.
    auto source = EnumName(info.PackageSource);
    LogOf(*this).Info("Install Source Information:\nInitiating Package Name: " + info.InitiatingPackageName +
                      "\nInstalling Package Name: " + info.InstallingPackageName +
                      "\nOriginating Package Name: " + info.OriginatingPackageName + "\nPackage Source: " + source);
    // Only the installer and the source become user properties. The other two names are just
    // logged. If this call throws, the next property is skipped as well.
    SetUserProperty("InstallingPackageName", info.InstallingPackageName);
    SetUserProperty("PackageSource", source);
  } catch (const std::exception& fault) {
    LogOf(*this).Error("The install source is unknown", fault);
  }
}

// Reads all answers afresh on every run, so a withdrawn consent takes effect in the same way as a
// new one.
void FirebaseAnalyticsService::SetConsents() {
  auto collection = DataUsageConsentManager::GetConsent(CollectionTemplate);
  OrderedMap<FirebaseAnalytics::Signal, bool> granted;
  for (auto& [signal, name, purposes] : Signals()) {
    auto answer = DataUsageConsentManager::GetConsent(GoogleVendor, purposes);
    // Anything but a clear Yes counts as a refusal. The signal is still entered, as false, so that
    // an earlier grant does not linger.
    granted.Set(signal, answer == UserResponse::Yes);
    LogOf(*this).Debug("Firebase consent for " + std::string(name) + ": " + EnumName(answer));
  }
  // The signals come before the switch, so that collection is not turned on under outdated ones.
  // The two are independent: collection may be on while ad storage is denied.
  FirebaseAnalytics::Instance().SetConsent(granted);
  FirebaseAnalytics::Instance().SetCollectionEnabled(collection == UserResponse::Yes);
  LogOf(*this).Debug("Firebase analytics collection enabled: " + EnumName(collection));
}

void FirebaseAnalyticsService::SetUserId(const std::string& userId) {
  auto checked = FirebaseAnalyticsValidator::ValidateUserId(userId);
  // An invalid id is logged and dropped, and Firebase keeps what it had.
  if (!checked.isValid) return LogOf(*this).Warn(checked.error);
  // What the validator returned is sent, not the caller's text.
  FirebaseAnalytics::Instance().SetUserId(checked.value);
}
void FirebaseAnalyticsService::SetUserProperty(const std::string& property, const std::string& value) {
  auto checked = FirebaseAnalyticsValidator::ValidateUserProperty(property, value);
  if (!checked.isValid) return LogOf(*this).Warn(checked.error);
  // Not guarded, unlike the crash report key below: an exception here reaches the caller, and the
  // key is then not set.
  FirebaseAnalytics::Instance().SetUserProperty(checked.name, checked.value);
  // Crash reports are a help, no reason to lose what follows.
  Guarded("crash report key", [&] { Crashlytics::Instance().SetCustomKey(checked.name, checked.value); });
}

// Sending.

void FirebaseAnalyticsService::Send(const std::string& operation, const std::string& eventName,
                                    const EventParameters& parameters) {
  // The first attempt does not ask whether the service is ready. An event sent too early is caught
  // only if the attempt throws.
  try {
    SendNow(operation, eventName, parameters);
  } catch (const std::exception& fault) {
    LogOf(*this).Warn(operation + " (" + eventName + ") produced an exception, sending WhenInitialized", fault);
    // Once: an event that can't be sent must not stop the level that it tells of.
    WhenInitialized(
        [=, this] {
          // The second attempt runs from the captured copies, after Send may have returned, so
          // nobody is left to catch its exception. It is logged here and the event is given up.
          try {
            SendNow(operation, eventName, parameters);
          } catch (const std::exception& last) {
            LogOf(*this).Warn(operation + " (" + eventName + ") failed again and is dropped", last);
          }
        },
        operation);
  }
}

void FirebaseAnalyticsService::SendNow(const std::string& operation, const std::string& eventName,
                                       const EventParameters& parameters) {
  auto checked = FirebaseAnalyticsValidator::ValidateEvent(eventName, parameters);
  // The validated name and parameters are sent even if the validator found errors. Those are
  // reported below, but don't hold the event back.
  FirebaseAnalytics::Instance().LogEvent(checked.ValidatedEventName, checked.ValidatedParameters);
  LogOf(*this).Debug(operation + " (" + checked.ValidatedEventName + "\n" + checked.ValidParametersString + ")");
  if (checked.HasErrors())
    LogOf(*this).Warn(operation + " - " + checked.ValidatedEventName + " Errors:\n" + Join(checked.Errors, "\n"));
}

void FirebaseAnalyticsService::SendCustom(const std::string& eventName, const EventParameters& parameters) {
  // The only event method whose name comes from the caller. It goes through GetToken first,
  // whereas the others use fixed names.
  Send("SendCustom", NimbrelUtility::GetToken<IFirebaseAnalyticsService>(eventName), parameters);
}
void FirebaseAnalyticsService::SendAppOpen(const EventParameters& extra) { Send("SendAppOpen", "app_open", extra); }
void FirebaseAnalyticsService::SendAdImpression(double revenue, const std::string& networkName,
                                                const std::string& adUnitId, const std::string& adFormat,
                                                const std::string& sdkSource, const std::string& currency,
                                                const EventParameters& extra) {
  // The keys differ from the argument names: the SDK becomes the platform, the network the source,
  // and the unit's id its name.
  Send("SendAdImpression", "ad_impression",
       With(extra, {{"ad_platform", sdkSource},
                    {"ad_source", networkName},
                    {"ad_unit_name", adUnitId},
                    {"ad_format", adFormat},
                    {"value", revenue},
                    {"currency", currency}}));
}
void FirebaseAnalyticsService::SendEarnVirtualCurrency(const std::string& currency, const Value& amount,
                                                       const EventParameters& extra) {
  Send("SendEarnVirtualCurrency", "earn_virtual_currency",
       With(extra, {{"virtual_currency_name", currency}, {"value", amount}}));
}
void FirebaseAnalyticsService::SendLevelStart(const std::string& levelName, EventParameters& parameters) {
  // Written into the caller's own parameters, which hold the level name after the call.
  parameters.Set("level_name", levelName);
  Send("SendLevelStart", "level_start", parameters);
}
void FirebaseAnalyticsService::SendLevelEnd(const std::string& levelName, bool success, EventParameters& parameters) {
  parameters.Set("level_name", levelName);
  // Sent as text, not as a boolean: a lost level carries "False".
  parameters.Set("success", success ? "True" : "False");
  Send("SendLevelEnd", "level_end", parameters);
}
void FirebaseAnalyticsService::SendLevelUp(int64_t level, const EventParameters& parameters) {
  Send("SendLevelUp", "level_up", With(parameters, {{"level", level}}));
}
void FirebaseAnalyticsService::SendLevelUp(int64_t level, const std::string& character, const EventParameters& extra) {
  // The same event as the overload above, with the character as an additional parameter.
  Send("SendLevelUp", "level_up", With(extra, {{"level", level}, {"character", character}}));
}
void FirebaseAnalyticsService::SendScreenView(const std::string& screenClass, const std::string& screenName,
                                              const EventParameters& extra) {
  // The class comes first in the signature, but the name comes first here. Both are texts, so a
  // swap would go unnoticed.
  Send("SendScreenView", "screen_view", With(extra, {{"screen_name", screenName}, {"screen_class", screenClass}}));
}
void FirebaseAnalyticsService::SendSpendVirtualCurrency(const std::string& currency, const std::string& itemName,
                                                        const Value& amount, const EventParameters& extra) {
  Send("SendSpendVirtualCurrency", "spend_virtual_currency",
       With(extra, {{"item_name", itemName}, {"virtual_currency_name", currency}, {"value", amount}}));
}
void FirebaseAnalyticsService::SendTutorialBegin(const EventParameters& extra) {
  Send("SendTutorialBegin", "tutorial_begin", extra);
}
void FirebaseAnalyticsService::SendTutorialEnd(const EventParameters& extra) {
  // The operation, which appears in the log, and the event name differ here. Search Firebase for
  // tutorial_complete.
  Send("SendTutorialEnd", "tutorial_complete", extra);
}
Task<std::string> FirebaseAnalyticsService::GetFirebaseAnalyticsInstanceIdAsync() {
  // Neither waits for the start nor catches anything, so an exception goes to the caller.
  return FirebaseAnalytics::Instance().GetInstanceIdAsync();
}

}  // namespace PellucorGames::NimbrelModule::Services
