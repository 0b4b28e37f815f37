/*
 * Brings a second bidder into the mediation and lets it supply interstitials and rewarded videos.
 * Register hands over two objects: the integration, which the mediation starts, and a factory that
 * builds a BidPair for a format. Begin waits for Faldren, then for consent, and only then may
 * StartSdk run and set isActive. The factory reads that flag, so until it is set, or if the bidder
 * stays off, it declines and the default ads are used. ReportFloor and ReportOutcome build their
 * events from the same helpers, so that the two can be matched by their ids.
 */
#include "game/ads/mediation/NeftaIntegration.hpp"

#include "engine/app/AppInfo.hpp"
#include "engine/app/Screen.hpp"
#include "engine/data/Format.hpp"
#include "game/ads/mediation/ApplovinAdFactories.hpp"
#include "game/ads/mediation/BidPair.hpp"
#include "game/config/Faldren.hpp"
#include "game/consent/DataUsageConsentManager.hpp"
#include "game/foundation/InternetConnectionManager.hpp"
#include "game/foundation/MainThreadDispatcher.hpp"

namespace PellucorGames::ZandorModule::Services::Applovin {

using DataUsageConsentModule::DataUsageConsentManager;
using FaldrenModule::Faldren;
using FaldrenModule::Remote;
using NimbrelModule::EventParameters;

// Only the two switches are marked Remote(), which is why Begin waits for Faldren before it acts
// on neftaEnabled.
FIELDS(NeftaConfig, (neftaEnabled, Remote()), (neftaDebugEnabled, Remote()), androidAppID, androidInterstitialAdUnitIdA,
       androidInterstitialAdUnitIdB, androidRewardedAdUnitIdA, androidRewardedAdUnitIdB)

namespace {

// Turns a module's ready callback into a task that a routine can await. The result is dropped: a
// module that reports a failure ends the wait just as a success does.
template <class M>
Task<Nothing> ReadinessOf(M& module) {
  Task<Nothing> task;
  // The callback holds its own copy of the task, since the local one is gone by the time a slow
  // module answers.
  module.WhenReady([task](Jorbitt::InitializationResult) mutable { task.Succeed({}); });
  return task;
}

// What both reports begin and end with.
EventParameters Facts(AdKind kind, const std::string& unit, const std::optional<NeftaInsight>& insight) {
  // Without an insight the keys are still there, with "" as the recommended unit, "False" and a
  // floor of -1.0, so a listener can tell "no advice" from a floor of 0.
  return {{"ad_format", kind == AdKind::Rewarded ? "rewarded" : "interstitial"},
          {"nuid", Nefta::Instance().Nuid()},
          {"requested_ad_unit_id", unit},
          {"recommended_ad_unit_id", insight ? insight->adUnitId : ""},
          {"is_optimized", insight ? "True" : "False"},
          {"bid_floor", insight ? insight->floorPrice : -1.0}};
}
void AddRequest(EventParameters& report, const std::optional<NeftaInsight>& insight) {
  // Here too -1 stands for "no insight".
  report.Set("request_id", insight ? insight->requestId : -1);
  report.Set("ad_opportunity_id", insight ? insight->adOpportunityId : -1);
  report.Set("auction_id", insight ? insight->auctionId : -1);
}
void AddSurroundings(EventParameters& report) {
  auto& facts = AppInfo::facts;
  report.Set("battery_level_status", Format("{0}-{1}", facts.batteryLevel, EnumName(facts.batteryStatus)));
  // The fourth number is width divided by dpi: 1080 pixels at 432 dpi give 2.5. A dpi of 0 gives 0
  // instead of a division by zero.
  report.Set("screen_width_height_dpi_pxRatio",
             Format("{0}-{1}-{2}-{3}", Screen::width, Screen::height, Screen::dpi,
                    Screen::dpi > 0 ? static_cast<float>(Screen::width) / Screen::dpi : 0.0f));
  report.Set("session_uptime_seconds", static_cast<float>(Clock::SinceStart()));
  report.Set("connection_type", EnumName(Jorbitt::InternetConnectionManager::NetworkReachability.Value()));
}

// Asked when the bidder's start is over.
class NeftaFullScreenAdFactory : public IApplovinFullScreenAdFactory {
 public:
  int Priority() const override { return 100; }
  // Both units must be set, as a pair loads two. With one missing the whole format goes back to
  // the default ads, while the other format may still get its pair.
  bool CanCreate(AdKind kind) override {
    auto config = Jorbitt::ConfigUtility::LoadConfig<NeftaConfig>();
    if (!NeftaIntegration::IsActive() || !config) return false;
    auto [a, b] = config->UnitsOf(kind);
    if (!a.empty() && !b.empty()) return true;
    LogOf("Nefta").ErrorFormat(
        "[Applovin] Active but {0} ad unit ids are not configured in NeftaConfig. Falling back to default ads.", kind);
    return false;
  }
  // Precondition: CanCreate has said yes for this kind, because the configuration is used here
  // without a test for null.
  Ref<Ad> Create(AdKind kind) override {
    LogOf("Nefta").InfoFormat("[Applovin] Providing Nefta {0} ad.", kind);
    auto [a, b] = Jorbitt::ConfigUtility::LoadConfig<NeftaConfig>()->UnitsOf(kind);
    return New<BidPair>(kind, a, b);
  }
};

}  // namespace

// Any kind other than Rewarded gets the interstitial units. Trimming happens here, so an id of
// nothing but spaces counts as not configured in CanCreate.
std::pair<std::string, std::string> NeftaConfig::UnitsOf(AdKind kind) const {
  if (kind == AdKind::Rewarded) return {Trim(androidRewardedAdUnitIdA), Trim(androidRewardedAdUnitIdB)};
  return {Trim(androidInterstitialAdUnitIdA), Trim(androidInterstitialAdUnitIdB)};
}

// Keeps the order of the fields, interstitials first. With the ids "a", " b", "a" and "" the list
// is "a", "b": duplicates are looked for after trimming.
List<std::string> NeftaConfig::DynamicAdIDs() const {
  List<std::string> ids;
  for (auto id : {&androidInterstitialAdUnitIdA, &androidInterstitialAdUnitIdB, &androidRewardedAdUnitIdA,
                  &androidRewardedAdUnitIdB})
    if (auto trimmed = Trim(*id); !trimmed.empty() && !ids.Contains(trimmed)) ids.push_back(trimmed);
  return ids;
}

void NeftaIntegration::Register() {
  // Static, because the registries are given bare pointers that must outlive this call.
  static NeftaIntegration integration;
  Zandor::RegisterIntegration(&integration);
  static NeftaFullScreenAdFactory factory;
  ApplovinAdFactories::Register(&factory);
  LogOf("Nefta").Info("[Applovin] Ad factory registered with the mediation service.");
}

// Returns at once with a task still open. The routine has a copy of it and settles it later.
Task<ZandorIntegrationResult> NeftaIntegration::InitializeAsync() {
  Task<ZandorIntegrationResult> task;
  Jorbitt::RoutineExtensions::Start(Begin(task));
  return task;
}

// Remote values may switch it on, and nothing starts before the player was asked.
Routine NeftaIntegration::Begin(Task<ZandorIntegrationResult> task) {
  auto config = Jorbitt::ConfigUtility::LoadConfig<NeftaConfig>();
  // Settles the task before leaving; otherwise whoever awaits the start would wait on.
  if (!config) co_return task.Fail(std::make_exception_ptr(Fault("there is no configuration")));
  auto& log = LogOf("Nefta");
  log.InfoFormat("1/6 Initialize started (neftaEnabled={0}, debug={1}).", config->neftaEnabled,
                 config->neftaDebugEnabled);
  log.Info("2/6 Waiting for Faldren...");
  co_await ReadinessOf(Faldren::Instance());
  log.Info("2/6 Faldren ready.");
  log.Info("3/6 Waiting for data usage consent...");
  co_await ReadinessOf(DataUsageConsentManager::Instance());
  log.Info("3/6 Consent ready.");
  // All ads wait for the outcome, also if the SDK cannot be called.
  task.RunWith([&] {
    if (config->neftaEnabled) StartSdk(*config);
    else log.Info("4/6 Disabled by config (neftaEnabled=false). Default ads will be used.");
    // Being switched off is told as a failed result. It asks isActive and not the configuration,
    // so the answer agrees with what the factory will see.
    return isActive ? ZandorIntegrationResult::Succeeded()
                    : ZandorIntegrationResult::Failed("Nefta integration is disabled.");
  });
}

void NeftaIntegration::StartSdk(const NeftaConfig& config) {
  // The comma puts both calls under the one condition. Logging goes on before Start so that the
  // start itself is covered.
  if (config.neftaDebugEnabled) Nefta::Instance().EnableLogging(true), MaxSdk::Instance().SetVerboseLogging(true);
  LogOf("Nefta").InfoFormat("4/6 Initializing Nefta adapter (appId={0}).", config.androidAppID);
  // The answer is only logged. Nothing below waits for it, so "5/6" can appear before "6/6".
  Nefta::Instance().Start(config.androidAppID, [](std::optional<NeftaConfiguration> started) {
    LogOf("Nefta").InfoFormat("6/6 Adapter ready. NUID: {0}, skipOptimization: {1}", started ? started->nuid : "",
                              started ? TextOf(started->skipOptimization) : "");
  });
  MaxSdk::Instance().SetExtraParameter("disable_b2b_ad_unit_ids", Join(config.DynamicAdIDs(), ","));
  // Set after the SDK calls: if one of them throws, the flag stays false and the factory keeps
  // declining.
  isActive = true;
  ApplovinLoadPolicy::SuppressAmazonPreload = true;
  LogOf("Nefta").Info("[Applovin] External bidder active: Amazon preload suppressed.");
  LogOf("Nefta").Info("5/6 Active. Nefta will provide interstitial & rewarded ads.");
}

// The report carries the floor twice: bid_floor is the number from the insight, bid_floor_param
// the text the caller passes. Without listeners nothing is gathered.
void NeftaIntegration::ReportFloor(AdKind kind, const std::string& unit, const std::optional<NeftaInsight>& insight,
                                   const std::string& floor) {
  if (!BidFloorReported.HasListeners()) return;
  auto report = Facts(kind, unit, insight);
  report.Set("bid_floor_param", floor);
  AddRequest(report, insight);
  AddSurroundings(report);
  BidFloorReported.RaiseGuarded(report);
}

// A null ad means that the load failed: is_success is then "False", and network and placement are
// empty.
void NeftaIntegration::ReportOutcome(AdKind kind, const std::string& unit, const std::optional<NeftaInsight>& insight,
                                     const AdInfo* ad) {
  if (!BidFloorSucceeded.HasListeners()) return;
  auto report = Facts(kind, unit, insight);
  AddRequest(report, insight);
  report.Set("is_success", ad ? "True" : "False");
  AddSurroundings(report);
  report.Set("network_name", ad ? ad->network : "");
  report.Set("placement", ad ? ad->placement : "");
  BidFloorSucceeded.RaiseGuarded(report);
}

}  // namespace PellucorGames::ZandorModule::Services::Applovin
