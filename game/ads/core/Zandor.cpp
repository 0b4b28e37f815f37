/*
 * Starts the ad module and keeps its ads loaded. Service and integrations register first.
 * OnInitialize then waits for two other modules, runs the integrations one after another and
 * starts the service, whose result becomes that of the module. When it is ready, the facades are
 * initialized and the first ads are loaded. From then on a timer replaces old ads, a returning
 * network fills gaps, and a closed rewarded video can put off the next interstitial.
 */
#include "game/ads/core/Zandor.hpp"

#include <algorithm>

#include "game/ads/core/ZandorFullscreenAdWrapper.hpp"
#include "game/config/Faldren.hpp"
#include "game/foundation/DateTimeUtility.hpp"
#include "game/foundation/GlobalEventsManager.hpp"
#include "game/foundation/MainThreadDispatcher.hpp"
#include "game/player/Tolvink.hpp"

namespace PellucorGames::ZandorModule {

using Jorbitt::FailureReason;
using Jorbitt::InitializationResult;
using Jorbitt::InternetConnectionManager;
using Jorbitt::Utilities::DateTimeUtility::UtcNow;

namespace {

constexpr float SecondsBetweenLooks = 60;  // for ads that have grown too old

// The rules point to members of the configuration instead of holding values, so these tables need
// no configuration to exist yet. A field that is left out keeps the default of FormatRules.
const FormatRules BannerRules{.kind = AdKind::Banner,
                              .className = "BannerAd",
                              .name = "Banner",
                              .ecpmThresholds = &ZandorConfig::BannerEcpmEventThresholds,
                              .cumulativeRevenueThresholds = &ZandorConfig::BannerCumulativeRevenueEventThresholds,
                              .customRevenueEvents = &ZandorConfig::CustomBannerRevenueEventsToFirebase,
                              .impressionCounter = "BannerImpressionCount",
                              .loadsAfterInit = &ZandorConfig::AutoLoadBannerAfterInit};
const FormatRules InterstitialRules{
    .kind = AdKind::Interstitial,
    .className = "InterstitialAd",
    .name = "Interstitial",
    .ecpmThresholds = &ZandorConfig::InterstitialEcpmEventThresholds,
    .cumulativeRevenueThresholds = &ZandorConfig::InterstitialCumulativeRevenueEventThresholds,
    .customRevenueEvents = &ZandorConfig::CustomInterstitialRevenueEventsToFirebase,
    .impressionCounter = "InterstitialImpressionCount",
    .loadsAfterInit = &ZandorConfig::AutoLoadInterstitialAfterInit,
    .loadsAfterClose = &ZandorConfig::AutoLoadInterstitialAfterClose,
    .movesBannerAside = true,
    .firstShowCap = &ZandorConfig::FirstInterstitialShowCap,
    .showCap = &ZandorConfig::InterstitialShowCap};
// There are no show caps here, in contrast to interstitials and app open ads.
const FormatRules RewardedVideoRules{
    .kind = AdKind::Rewarded,
    .className = "RewardedVideoAd",
    .name = "Rewarded Video",
    .ecpmThresholds = &ZandorConfig::RewardedVideoEcpmEventThresholds,
    .cumulativeRevenueThresholds = &ZandorConfig::RewardedVideoCumulativeRevenueEventThresholds,
    .customRevenueEvents = &ZandorConfig::CustomRewardedVideoRevenueEventsToFirebase,
    .impressionCounter = "RewardedImpressionCount",
    .loadsAfterInit = &ZandorConfig::AutoLoadRewardedVideoAfterInit,
    .loadsAfterClose = &ZandorConfig::AutoLoadRewardedVideoAfterClose,
    .movesBannerAside = true};
const FormatRules AppOpenRules{.kind = AdKind::AppOpen,
                               .className = "AppOpenAd",
                               .name = "App open",
                               .ecpmThresholds = &ZandorConfig::AppOpenEcpmEventThresholds,
                               .cumulativeRevenueThresholds = &ZandorConfig::AppOpenCumulativeRevenueEventThresholds,
                               .customRevenueEvents = &ZandorConfig::CustomAppOpenRevenueEventsToFirebase,
                               .loadsAfterInit = &ZandorConfig::AutoLoadAppOpenAfterInit,
                               .loadsAfterClose = &ZandorConfig::AutoLoadAppOpenAfterClose,
                               .firstShowCap = &ZandorConfig::FirstAppOpenShowCap,
                               .showCap = &ZandorConfig::AppOpenShowCap};
// It names no setting for automatic loading, and LoadFirstAds leaves this format out too.
const FormatRules MrecRules{.kind = AdKind::Mrec,
                            .className = "MrecAd",
                            .name = "Mrec",
                            .ecpmThresholds = &ZandorConfig::MrecEcpmEventThresholds,
                            .cumulativeRevenueThresholds = &ZandorConfig::MrecCumulativeRevenueEventThresholds,
                            .customRevenueEvents = &ZandorConfig::CustomMrecRevenueEventsToFirebase};

// The typeid of a reference gives the class of the actual service, not MediationService.
std::string NameOfService(const MediationService& service) { return NameOf(typeid(service)); }

}  // namespace

// Like the other facades it is made at first use and stays the same object, so others can
// subscribe to it before the module has started.
BannerAd& Zandor::Banner() {
  static const auto ad = New<BannerAd>(BannerRules);
  return *ad;
}
InterstitialAd& Zandor::Interstitial() {
  static const auto ad = New<InterstitialAd>(InterstitialRules);
  return *ad;
}
RewardedVideoAd& Zandor::RewardedVideo() {
  static const auto ad = New<RewardedVideoAd>(RewardedVideoRules);
  return *ad;
}
AppOpenAd& Zandor::AppOpen() {
  static const auto ad = New<AppOpenAd>(AppOpenRules);
  return *ad;
}
MrecAd& Zandor::Mrec() {
  static const auto ad = New<MrecAd>(MrecRules);
  return *ad;
}

ZandorConfig& Zandor::Settings() {
  static const auto standard = New<ZandorConfig>();
  // Looked up on every call, so a configuration that turns up later replaces the defaults. Callers
  // get a valid object either way.
  auto config = Config();
  return config ? *config : *standard;
}

CrodleModule::Crodle& Zandor::Store() {
  static const auto store = CrodleModule::Crodle::Prefs("Zandor", nullptr, false);
  return *store;
}
void Zandor::SaveCrodle() {
  SetFirstSession(false);
  Store().Save();
}

// What registers before the start.

void Zandor::Inject() {
  if (auto config = Config()) FaldrenModule::Faldren::RegisterConfig(config);
  Module::Inject();
}

void Zandor::RegisterService(MediationService& newService) {
  // The first service stays. A later one is ignored, and the log then names the one in use.
  if (!service) service = &newService;
  LogOf("Zandor").Debug("Registering Service: " + NameOfService(*service));
}

void Zandor::RegisterIntegration(IZandorIntegration* integration) {
  if (!integration) return LogOf("Zandor").Error("Attempted to register a null integration. Ignoring.");
  auto name = "Integration " + integration->Name();
  // StartIntegrations works on a copy of the list, so a late one wouldn't be started.
  if (haveIntegrationsStarted)
    return LogOf("Zandor").Error(
        name +
        " was registered after integration initialization started and will be ignored. Register it from "
        "a start-up hook that runs before the first scene.");
  // Compares the actual classes: a second object of the same class counts as a duplicate, whatever
  // its name.
  for (auto other : integrations)
    if (typeid(*other) == typeid(*integration))
      return LogOf("Zandor").Warn(name + " is already registered. Ignoring duplicate registration.");
  integrations.push_back(integration);
  LogOf("Zandor").Debug("Registering Integration: " + integration->Name());
}

void Zandor::OpenDebugMenu() {
  if (service) service->OpenDebugMenu();
}

// Start.

void Zandor::OnInitialize(Jorbitt::ResultCallback report) {
  // Kept because the result is known only after the integrations and the service have finished.
  setResult = std::move(report);
  if (!service) {
    // The reason is set before the result, so that whoever hears of the failure can already read
    // it.
    SetFailureReason(FailureReason::NoService);
    setResult(InitializationResult::FailedToInitialize);
    return LogOf(*this).Error("There isn't any zandor service registered. Please import a zandor service");
  }
  // The waits are nested, so the integrations start after both modules, and Tolvink is awaited
  // after Faldren.
  After(FaldrenModule::Faldren::Instance(), [this] {
    After(TolvinkModule::Tolvink::Instance(), [this] {
      CheckTesterDevice();
      Jorbitt::RoutineExtensions::Start(StartIntegrations());
    });
  });
}

void Zandor::CheckTesterDevice() {
  // Nothing waits for the answer, so an integration can't count on IsTesterDevice being settled
  // when it starts.
  Jorbitt::AdIdUtility::FetchAndDo([](const std::string& id) {
    // An empty ID is no tester, even if the list has an empty entry.
    IsTesterDevice = !id.empty() && Settings().TestDeviceIds.Contains(id);
    LogOf("Zandor").Debug(id.empty()
                              ? "Ad ID is invalid."
                              : std::string("Ad ID ") + (IsTesterDevice ? "is" : "isn't") + " in the testers list.");
  });
}

Routine Zandor::StartIntegrations() {
  // From here on RegisterIntegration refuses newcomers.
  haveIntegrationsStarted = true;
  auto ordered = integrations;
  // Stable, so integrations of equal order start in the order in which they registered.
  std::stable_sort(ordered.begin(), ordered.end(), [](auto a, auto b) { return a->Order() < b->Order(); });
  for (auto integration : ordered) {
    LogOf(*this).Debug("Initializing integration: " + integration->Name());
    Task<ZandorIntegrationResult> task;
    // An integration may throw before it returns a task. Its exception is put into the task, so
    // Conclude treats it like a failure that came later.
    try {
      task = integration->InitializeAsync();
    } catch (...) {
      task.Fail(std::current_exception());
    }
    // A limit of 0 or less means waiting without end. As they run one by one, the limits add up:
    // two integrations of 10 seconds each can hold back the service for 20.
    int limit = integration->TimeoutSeconds();
    double end = Clock::SinceStart() + limit;
    co_await Until{[task, limit, end] { return task.IsDone() || (limit > 0 && Clock::SinceStart() >= end); }};
    Conclude(*integration, task);
  }
  // If starting the service throws, the module still reports a result, and those who wait for it
  // aren't left hanging.
  if (Guarded("Error occured while initializing service", [this] { StartService(); })) co_return;
  SetFailureReason(FailureReason::ThirdParty);
  setResult(InitializationResult::FailedToInitialize);
}

// Whatever became of it, the module goes on.
void Zandor::Conclude(IZandorIntegration& integration, const Task<ZandorIntegrationResult>& task) {
  auto name = integration.Name();
  // The wait ended by its limit. The task isn't cancelled here, and what it brings later is not
  // looked at.
  if (!task.IsDone()) {
    LogOf(*this).ErrorFormat("{0} integration initialization timed out after {1} seconds. Continuing without it.", name,
                             integration.TimeoutSeconds());
    return SetFailureReason(FailureReason::ThirdParty);
  }
  try {
    // Result throws what the task failed with. An integration that merely reports no success is
    // logged and leaves the failure reason alone.
    auto result = task.Result();
    LogOf(*this).Info(result.Success ? name + " integration initialized successfully."
                                     : name + " integration is not active: " + result.ErrorMessage);
  } catch (const std::exception& fault) {
    LogOf(*this).Error(name + " integration initialization failed. Continuing without it. ", fault);
    SetFailureReason(FailureReason::ThirdParty);
  }
}

void Zandor::StartService() {
  LogOf(*this).Debug("Initializing Service: " + NameOfService(*service));
  // Subscribed before the service is ready: OnNetworkChanged ignores what comes until then.
  InternetConnectionManager::NetworkReachability.Subscribe(this, &Zandor::OnNetworkChanged);
  service->Initialize();
  service->WhenReady([this](InitializationResult result) { OnServiceReady(result); });
}

void Zandor::OnServiceReady(InitializationResult result) {
  // After a failure the facades aren't initialized, nothing is loaded and the timer doesn't start.
  if (result == InitializationResult::FailedToInitialize) {
    LogOf(*this).Error(NameOfService(*service) + " Service initialization failed.");
    SetFailureReason(FailureReason::ThirdParty);
    return setResult(InitializationResult::FailedToInitialize);
  }
  Jorbitt::GlobalEventsManager::Save.Subscribe(this, &Zandor::SaveCrodle);
  // Before the facades: each looks whether the module is ready, and stays deaf if it isn't.
  setResult(result);
  InitializeAds();
  // The start of the interstitial has brought back what an earlier run has set.
  if (Settings().RewardedVideoInterstitialCap > 0) RewardedVideo().Closed.Add(this, &Zandor::CapInterstitialAfterVideo);
  LoadFirstAds();
}

void Zandor::InitializeAds() {
  LogOf(*this).Debug("Initializing ads...");
  Banner().Initialize();
  Interstitial().Initialize();
  RewardedVideo().Initialize();
  AppOpen().Initialize();
  Mrec().Initialize();
  ZandorFullscreenAdWrapper::Initialize();
}

void Zandor::LoadFirstAds() {
  // The Mrec is left out, though OnNetworkChanged does load a missing one.
  for (AdFacade* ad : List<AdFacade*>{&Banner(), &Interstitial(), &AppOpen(), &RewardedVideo()}) ad->LoadAfterInit();
  Jorbitt::RoutineExtensions::Start(ReplaceExpired());
}

// Ads grow old in real time, whatever the game's does.
Routine Zandor::ReplaceExpired() {
  for (;;) {
    // An ad can be about a minute past its age before this notices. The loop has no end, so it
    // must be started once. Banner and Mrec aren't looked at.
    co_await RealSeconds{SecondsBetweenLooks};
    for (AdFacade* ad : List<AdFacade*>{&Interstitial(), &AppOpen(), &RewardedVideo()}) ad->ReplaceExpired();
  }
}

// In play.

void Zandor::OnNetworkChanged(bool init, Reachability reachability) {
  // The first report gives the present state and is no change.
  if (init) return;
  bool isOnline = reachability != Reachability::NotReachable;
  LogOf(*this).Debug(std::string("Game is ") + (isOnline ? "ONLINE" : "OFFLINE"));
  // Before the service is ready there is nothing to fill, as LoadFirstAds will follow. The service
  // is set here, since StartService subscribes this method.
  if (!isOnline || !service->Ready()) return;
  for (AdFacade* ad : List<AdFacade*>{&Banner(), &Interstitial(), &AppOpen(), &Mrec(), &RewardedVideo()})
    ad->LoadMissing();
}

// Nobody who has just watched a video by choice gets another ad.
void Zandor::CapInterstitialAfterVideo() {
  auto now = UtcNow();
  RewardedVideo().SetLastShowTime(now);
  // The cap is read at each closing, not remembered from the start.
  auto next = now + TimeSpan::FromSeconds(Settings().RewardedVideoInterstitialCap);
  // It can move the time back but not forward. With a cap of 30 a video closed at 12:00:00 asks
  // for 12:00:30. An interstitial due at 12:00:10 is put off until then, one due at 12:01:00 keeps
  // its time.
  if (next > Interstitial().NextShowTime()) Interstitial().SetNextShowTime(next);
}

}  // namespace PellucorGames::ZandorModule
