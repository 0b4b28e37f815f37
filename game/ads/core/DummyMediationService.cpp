/*
 * Plays a mediation service without real ads, so the module can run through loading, showing,
 * closing and failing at will. Inject registers it only if the game's configuration names "Dummy".
 * Each ad loads after a configured delay and then raises the events that the configured outcome
 * calls for. Views, which can be hidden again, and full screen ads differ in how they load and in
 * what a show leaves behind.
 */
#include "game/ads/core/DummyMediationService.hpp"

#include "game/config/GameConfig.hpp"
#include "game/foundation/InternetConnectionManager.hpp"
#include "game/foundation/MainThreadDispatcher.hpp"

namespace PellucorGames::ZandorModule {

FIELDS(MediationServiceConfig, ApplicationID, BannerID, InterstitialID, RewardedVideoID, AppOpenID, MrecID, IsChildApp)

namespace Services::Dummy {

FIELDS(DummyMediationServiceConfig, InitializeSuccessfully, LoadBannerSuccessfully, LoadInterstitialSuccessfully,
       LoadRewardedVideoSuccessfully, LoadAppOpenSuccessfully, LoadMrecSuccessfully, ShowBannerSuccessfully,
       ShowInterstitialSuccessfully, ShowRewardedVideoSuccessfully, ShowAppOpenSuccessfully, ShowMrecSuccessfully,
       GiveRewardAfterRewardedVideo, LoadBannerDelay, LoadInterstitialDelay, LoadRewardedVideoDelay, LoadAppOpenDelay,
       LoadMrecDelay)

using Config = DummyMediationServiceConfig;
using Jorbitt::InitializationResult;
using Jorbitt::InternetConnectionManager;

namespace {

// Pointers to the configuration's members let one DummyAd serve all formats: the kind picks the
// row, the row picks the settings.
struct Format {
  const char* name;
  bool Config::*loads;
  bool Config::*shows;
  int Config::*delay;
};
// By their kinds.
const Format Formats[] = {
    {"Banner", &Config::LoadBannerSuccessfully, &Config::ShowBannerSuccessfully, &Config::LoadBannerDelay},
    {"Interstitial", &Config::LoadInterstitialSuccessfully, &Config::ShowInterstitialSuccessfully,
     &Config::LoadInterstitialDelay},
    {"Rewarded Video", &Config::LoadRewardedVideoSuccessfully, &Config::ShowRewardedVideoSuccessfully,
     &Config::LoadRewardedVideoDelay},
    {"App Open", &Config::LoadAppOpenSuccessfully, &Config::ShowAppOpenSuccessfully, &Config::LoadAppOpenDelay},
    {"Mrec", &Config::LoadMrecSuccessfully, &Config::ShowMrecSuccessfully, &Config::LoadMrecDelay}};

// The kind's number is the index, so the rows must keep the order of AdKind, and a new kind needs
// a row of its own.
const Format& FormatOf(AdKind kind) { return Formats[static_cast<int>(kind)]; }

// Tells what happened, and gives back whether it went well.
bool Told(AdKind kind, bool isGood, const char* good, const char* bad) {
  auto line = std::string("Dummy ") + FormatOf(kind).name + " " + (isGood ? good : bad);
  isGood ? LogOf("Zandor-Dummy").Info(line) : LogOf("Zandor-Dummy").Error(line);
  return isGood;
}

}  // namespace

DummyMediationService::DummyMediationService() {
  for (int kind = 0; kind < 5; ++kind) ads.push_back(New<DummyAd>(static_cast<AdKind>(kind)));
}

void DummyMediationService::Inject() {
  auto config = Jorbitt::ConfigUtility::LoadConfig<Core::GameConfig>();
  if (config && config->MediationService == "Dummy") Instance().RegisterToModule();
}

// Loaded at the first call and kept for the run. If nothing can be loaded, one default
// configuration takes its place, so callers always get an object.
Config& DummyMediationService::ServiceConfig() {
  static auto config = Jorbitt::ConfigUtility::LoadConfig<Config>();
  if (!config) config = New<Config>();
  return *config;
}

void DummyMediationService::OnInitialize(Jorbitt::ResultCallback setResult) {
  // The ads come before the result, since whoever hears of success may want to load at once.
  for (auto& ad : ads) ad->Initialize();
  setResult(ServiceConfig().InitializeSuccessfully ? InitializationResult::Initialized
                                                   : InitializationResult::FailedToInitialize);
}

void DummyAd::LoadNow() { IsView() ? LoadView() : LoadFullscreen(); }

void DummyAd::LoadFullscreen() {
  // A second call is dropped without an event; the ad at hand or on its way stays.
  if (state.isLoaded || state.isLoading) return;
  // Made before the network is asked, so that listeners to a failure find records in the state,
  // too.
  state.ad = New<AdDTO>(), state.revenue = New<AdRevenueDTO>(), state.error = New<AdErrorDTO>();
  if (!InternetConnectionManager::IsReachable()) return FailedToLoad.RaiseGuarded();
  state.isLoading = true;
  Jorbitt::RoutineExtensions::Start(WaitAndLoad());
}

// Also while one is loaded or on its way.
void DummyAd::LoadView() {
  // Replaces the whole state: whatever is not named here, such as isLoaded and isShowing, goes
  // back to its default until the load has ended.
  state = {.isLoading = true, .ad = New<AdDTO>(), .revenue = New<AdRevenueDTO>(), .error = New<AdErrorDTO>()};
  LoadedStatusChanged.RaiseGuarded();
  if (InternetConnectionManager::IsReachable()) {
    Jorbitt::RoutineExtensions::Start(WaitAndLoad());
    return;
  }
  state.isLoading = false;
  LoadedStatusChanged.RaiseGuarded();
  FailedToLoad.RaiseGuarded();
}

Routine DummyAd::WaitAndLoad() {
  auto& config = DummyMediationService::ServiceConfig();
  co_await RealSeconds{static_cast<float>(config.*FormatOf(kind).delay)};
  // Both flags are settled before any event, as listeners read the state.
  state.isLoading = false;
  state.isLoaded = Told(kind, config.*FormatOf(kind).loads, "Loaded", "Load Failed");
  if (!state.isLoaded) co_return FailedToLoad.RaiseGuarded();
  Loaded.RaiseGuarded();
  LoadedStatusChanged.RaiseGuarded();
}

void DummyAd::Show(const std::string&) {
  auto& config = DummyMediationService::ServiceConfig();
  // A show uses up a full screen ad, even one that fails. A view stays loaded and can be shown
  // again after Hide.
  if (!IsView()) state.isLoaded = false;
  bool isShown = Told(kind, config.*FormatOf(kind).shows, IsView() ? "is shown" : "Shown", "is failed to be shown");
  if (IsView()) {
    // A view that fails to show leaves only the line in the log; no event is raised.
    if (!isShown) return;
    state.isShowing = true;
    return Shown.RaiseGuarded(state.ad);
  }
  if (isShown) {
    Shown.RaiseGuarded(state.ad);
    Told(kind, true, "Closed", "");
    // Raised before Show returns, right after Shown. The value is true for all formats but the
    // rewarded one, where the configuration decides: with GiveRewardAfterRewardedVideo off, the
    // video counts as left early.
    Closed.RaiseGuarded(kind != AdKind::Rewarded || config.GiveRewardAfterRewardedVideo);
  } else {
    FailedToShow.RaiseGuarded();
  }
  LoadedStatusChanged.RaiseGuarded();
}

void DummyAd::Hide() {
  // Clears the flag and asks for its old value in one step, so hiding twice raises Hidden once.
  if (!std::exchange(state.isShowing, false)) return;
  Told(kind, true, "is hidden", "");
  Hidden.RaiseGuarded();
}

void DummyAd::Destroy() {
  Told(kind, true, "is destroyed", "");
  state.isLoaded = state.isLoading = state.isShowing = false;
  state.isDestroyed = true;
  Destroyed.RaiseGuarded();
}

}  // namespace Services::Dummy

}  // namespace PellucorGames::ZandorModule
