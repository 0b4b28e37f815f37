/*
 * Times the start of the game and reports each part of it to Firebase. PreInitialize stores the
 * moment from which the whole start is measured; OnInitialize then begins watching a fixed list of
 * packages and, unless other code has taken over that task, the first change of scene. A package
 * is reported once it settles, and its duration is kept for the summary that StopTrackingStartup
 * logs. Custom processes are timed beside this by a pair of static calls that share a table of
 * start times under the process name.
 */
#include "game/startup/Ploverd.hpp"

#include "engine/data/Format.hpp"
#include "engine/scene/Scene.hpp"
#include "game/ads/mediation/ApplovinMediationService.hpp"
#include "game/analytics/services/AdjustAnalyticsService.hpp"
#include "game/analytics/services/FirebaseAnalyticsService.hpp"
#include "game/config/RemoteConfigServices.hpp"
#include "game/consent/PrivacyPolicy.hpp"
#include "game/consent/SdkBridges.hpp"
#include "game/consent/UsercentricsDataUsageConsentService.hpp"
#include "game/features/appstore/Hestrum.hpp"
#include "game/features/appstore/Vossel.hpp"
#include "game/features/reminders/Marnet.hpp"
#include "game/foundation/dreskel/Dreskel.hpp"
#include "game/foundation/vibrator/Vibrator.hpp"
#include "game/player/Tolvink.hpp"

namespace PellucorGames::PloverdModule {

FIELDS(PloverdConfig, CustomStartupTracking)

using Jorbitt::IInitializeHandler;
using Jorbitt::InitializationResult;
using NimbrelModule::EventParameters;

namespace {

// Set by PreInitialize; until then a duration measured from it has no meaning, which is why that
// call has to come first.
Date startupTime;
OrderedMap<std::string, std::string> startupProperties;  // package name to seconds; the first value stays
// Process name to start time. Entries stay after the process has ended, so a name can be started
// once in a run.
OrderedMap<std::string, Date> processStarts;

double SecondsSince(const Date& time) { return (Date::UtcNow() - time).TotalSeconds(); }

// Events wait for the service that takes them.
void Send(const std::string& name, std::function<EventParameters()> parameters) {
  // The name and the builder are copied into the callback, since it may run long after the caller
  // has returned. The parameters come as a function so that they are put together only when the
  // service can take them.
  Startup::FirebaseBridge::Instance().WhenInitialized([name, parameters] {
    NimbrelModule::Nimbrel::Send<NimbrelModule::IFirebaseAnalyticsService>(
        name, [&](auto& firebase) { firebase.SendCustom(name, parameters()); });
  });
}

}  // namespace

void Ploverd::PreInitialize() { startupTime = Date::UtcNow(); }

void Ploverd::OnInitialize(Jorbitt::ResultCallback setResult) {
  // With CustomStartupTracking on, nothing here ends the measurement, and other code has to call
  // StopTrackingStartup.
  if (!Config()->CustomStartupTracking) Scenes::activeSceneChanged.Add(this, &Ploverd::OnActiveSceneChanged);
  TrackPackages();
  setResult(InitializationResult::Initialized);
}

void Ploverd::OnActiveSceneChanged(const std::string& scene) {
  // Unsubscribes first, so that only the first change of scene ends the start and later ones send
  // no second event.
  Scenes::activeSceneChanged.Remove(this, &Ploverd::OnActiveSceneChanged);
  LogOf(*this).DebugFormat("Active scene changed to {0}. It took {1} seconds.", scene, SecondsSince(startupTime));
  StopTrackingStartup();
}

// Static, so that code without the instance can end the start, as the debug button does. Each call
// logs and sends again. Packages that settle after it are absent from the log text but still send
// their own event.
void Ploverd::StopTrackingStartup() {
  // Taken now and captured by value, so waiting for Firebase does not lengthen the reported time.
  double duration = SecondsSince(startupTime);
  auto text = Format("Stopping tracking startup. It took {0} seconds.\n", duration);
  for (auto& [name, seconds] : startupProperties) text += name + ": " + seconds + "\n";
  LogOf("Ploverd").Debug(text);
  Send("RIDUV_Startup", [duration] { return EventParameters{{"StartupDuration", duration}}; });
}

// The list is written by hand: a new package is timed only when it gets a line here. The name goes
// into the events and the log as it stands, so changing it splits the statistics of that package.
void Ploverd::TrackPackages() {
  Track("Dreskel", DreskelModule::Dreskel::Instance());
  Track("Tolvink", TolvinkModule::Tolvink::Instance());
  Track("Marnet", MarnetModule::Marnet::Instance());
  Track("Vossel", VosselModule::Vossel::Instance());
  Track("DataUsageConsentManager", DataUsageConsentModule::DataUsageConsentManager::Instance());
  Track("UsercentricsDataUsageConsentService", DataUsageConsentModule::UsercentricsDataUsageConsentService::Instance());
  Track("Hestrum", HestrumModule::Hestrum::Instance());
  Track("Faldren", FaldrenModule::Faldren::Instance());
  Track("AdmostRemoteConfigService", FaldrenModule::Services::AdmostRemoteConfigService::Instance());
  Track("FirebaseRemoteConfigService", FaldrenModule::Services::FirebaseRemoteConfigService::Instance());
  Track("PrivacyPolicy", PrivacyPolicyModule::PrivacyPolicy::Instance());
  Track("Nimbrel", NimbrelModule::Nimbrel::Instance());
  Track("AdjustAnalyticsService", NimbrelModule::Services::AdjustAnalyticsService::Instance());
  Track("FirebaseAnalyticsService", NimbrelModule::Services::FirebaseAnalyticsService::Instance());
  Track("Vibrator", VibratorModule::Vibrator::Instance());
  Track("Zandor", ZandorModule::Zandor::Instance());
  Track("ApplovinMediationService", ZandorModule::Services::Applovin::ApplovinMediationService::Instance());
}

void Ploverd::Track(const std::string& name, IInitializeHandler& package) {
  // A package may have settled before tracking began. Its change of state would then never arrive,
  // so it is reported at once and not subscribed to.
  if (IsSettled(package.State().Value())) return OnFinished(name, package, package.State().Value());
  package.State().Subscribe(this, [name, &package](bool init, InitializationResult state) {
    // The call marked as initial brings no change, and the state was already checked above.
    if (init) return;
    if (IsSettled(state)) OnFinished(name, package, state);
    else if (state == InitializationResult::Initializing)
      LogOf("Ploverd").Debug("Package " + name + " is initializing...");
  });
}

void Ploverd::OnFinished(const std::string& name, IInitializeHandler& package, InitializationResult result) {
  Send("RIDUV_PackageInitialization", [name, &package, result] {
    // Built when Firebase takes the event. The result is the one captured at settling, while the
    // duration is read from the package at that later moment, so the package must still exist
    // then.
    EventParameters parameters{{"PackageName", name},
                               {"PackageInitResult", EnumName(result)},
                               {"PackageInitDuration", package.InitializationDuration()}};
    if (package.State().Value() == InitializationResult::FailedToInitialize)
      parameters.Set("PackageInitFailureReason", EnumName(package.FailureReason()));
    // Only packages that can wait for the player's answer implement this interface; for the others
    // the cast gives null and the parameter is left out.
    if (auto asked = dynamic_cast<Jorbitt::IUserResponseHandler*>(&package))
      parameters.Set("UserResponseDuration", asked->UserResponseDuration());
    return parameters;
  });
  LogOf("Ploverd").Debug("Package " + name + " initialization completed.");
  // A package that settles twice sends two events, but the summary keeps the duration of the
  // first.
  if (!startupProperties.Has(name)) startupProperties.Set(name, TextOf(package.InitializationDuration()));
}

void Ploverd::StartTrackingCustomProcess(const std::string& name) {
  // The first start time is kept, so a repeated start cannot shorten the measured duration.
  if (processStarts.Has(name)) return LogOf("Ploverd").Error("Already tracking custom process " + name);
  processStarts.Set(name, Date::UtcNow());
  LogOf("Ploverd").Debug("Starting tracking custom process " + name);
}

void Ploverd::StopTrackingCustomProcess(const std::string& name, const std::string& initializationResult,
                                        const std::string& failureReason, double userResponseDuration) {
  auto start = processStarts.Find(name);
  // Without a start there is nothing to measure, so no event is sent.
  if (!start) return LogOf("Ploverd").Error("No tracking found for custom process " + name);
  double duration = SecondsSince(*start);
  // Copies all arguments and the finished duration, because the references may be gone when the
  // event is built.
  Send("RIDUV_ProcessInitialization", [=] {
    EventParameters parameters{
        {"ProcessName", name}, {"ProcessInitResult", initializationResult}, {"ProcessInitDuration", TextOf(duration)}};
    if (!failureReason.empty()) parameters.Set("ProcessInitFailureReason", failureReason);
    // 0 counts as an answer given at once and is sent; -1 leaves the parameter out.
    if (userResponseDuration >= 0) parameters.Set("UserResponseDuration", userResponseDuration);
    return parameters;
  });
  LogOf("Ploverd").DebugFormat("Ending tracking custom process {0}. It took {1} seconds.", name, duration);
}

}  // namespace PellucorGames::PloverdModule
