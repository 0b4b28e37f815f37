#include "game/ads/mediation/AdUnit.hpp"

#include "engine/app/AppInfo.hpp"
#include "engine/data/Format.hpp"
#include "engine/data/Json.hpp"
#include "game/ads/mediation/ApplovinAdFactories.hpp"
#include "game/ads/mediation/ApplovinMediationService.hpp"
#include "game/foundation/DateTimeUtility.hpp"
#include "services/amazon/AmazonAds.hpp"

namespace PellucorGames::ZandorModule::Services::Applovin {

using Jorbitt::Utilities::DateTimeUtility::UtcNow;

namespace {
constexpr float ForgottenSeconds = 5, LongestBid = 10, LongestLoad = 120;
constexpr int NoAnswer = -1;

// How the log names the formats, and what happens to their ads.
constexpr const char *UnitNames[] = {"Banner", "Interstitial", "Rewarded Video", "App Open", "Mrec"},
                     *Events[] = {"[UNITBANNERAD] OnBannerAd", "[UNITINTERAD] OnInterstitial", "OnRewardedAd",
                                  "OnAppOpenAd", "OnMrecAd"},
                     *Signals[] = {"Loaded",  "LoadFailed",  "Displayed",      "FailedToDisplay",
                                   "Clicked", "RevenuePaid", "ReceivedReward", "Hidden"};
}  // namespace

AdUnit::AdUnit(AdKind kind, const std::string& id) : kind(kind), id(Trim(id)) {}

AdState AdUnit::State() const {
  return {!id.empty(), IsReady(), isLoading, isShowing, false, closing ? closing : ad, revenue, error};
}
bool AdUnit::IsReady() const { return !id.empty() && MaxSdk::Instance().IsReady(kind, id); }

void AdUnit::Initialize() {
  if (std::exchange(isInitialized, true)) return;
  MaxSdk::Instance().signalled.Add(this, [this](AdSignal signal, AdInfo info) {
    info.revenue = std::max(info.revenue, 0.0);  // below that it is unknown
    if (ad && info.kind == kind && Owns(info.unit)) Take(signal, info);
  });
}

// Loading.

Ref<AdDTO> AdUnit::NewRecord() const {
  constexpr const char* Formats[] = {"BANNER", "INTER", "REWARDED", "APPOPEN", "MREC"};
  auto record = New<AdDTO>(Formats[static_cast<int>(kind)], "");
  record->Id = id, record->MediationSource = "AppLovin", record->StartLoadingTime = UtcNow();
  return record;
}

bool AdUnit::BeginRecords() {
  if (id.empty()) {
    LogOf("Zandor-Applovin").ErrorFormat("{0} ID is invalid", UnitNames[static_cast<int>(kind)]);
    return false;
  }
  ad = NewRecord(), revenue = New<AdRevenueDTO>(), error = New<AdErrorDTO>();
  return true;
}

// Whoever hears of the change still finds it not loading.
void AdUnit::LoadNow() {
  if (isLoading || IsReady() || !BeginRecords()) return;
  bool isAsked = Guarded("load", [this] { Request(); });
  LoadedStatusChanged.RaiseGuarded();
  isLoading = !IsReady();  // where there are two, one may have been ready all the time
  LimitLoad(isAsked);
}

// If the answer is lost, nothing would be loaded any more in this run. An SDK that cannot be asked gives none.
void AdUnit::LimitLoad(bool isAsked) {
  unloaded.Stop();
  unloaded = Later(NoOwner, isAsked ? LongestLoad : 0, [self = Ref<AdUnit>(this)] {
    if (self->isLoading) self->Take(AdSignal::LoadFailed, {.kind = self->kind, .unit = self->id, .error = NoAnswer});
  });
}

// Only a unit's first load waits for a bid.
void AdUnit::Request() {
  auto& config = ApplovinMediationService::ServiceConfig();
  auto slot = ApplovinLoadPolicy::SuppressAmazonPreload ? nullptr : config.AmazonSlotOf(kind, id);
  auto load = [this] { MaxSdk::Instance().Load(kind, id); };
  if (!slot || std::exchange(hasAskedForBid, true)) return load();
  RequestAfterBid(*slot, config.AmazonVideoSize, load);
}

void AdUnit::RequestAfterBid(const std::string& slot, const List<int>& size, std::function<void()> load) {
  int width = size.empty() ? 0 : size.front(), height = size.empty() ? 0 : size.back();
  auto self = Ref<AdUnit>(this);
  unanswered = Later(NoOwner, LongestBid, [self, load] { load(); });
  auto take = [self, load](bool isBid, const Value& bid) {
    auto key = isBid ? "amazon_ad_response" : "amazon_ad_error";
    MaxSdk::Instance().SetLocalExtraParameter(self->kind, self->id, key, bid);
    if (!self->unanswered.IsActive()) return;  // it was loaded without
    self->unanswered.Stop();
    load();
  };
  Guarded("bid", [&] { AmazonAds::Instance().RequestBid(slot, width, height, take); });
}

// Showing.

void AdUnit::Show(const std::string& tag) {
  if (!ad) return FailedToShow.RaiseGuarded();  // nothing was ever loaded
  isWatched = false;
  ad->StartDisplayingTime = UtcNow();
  MaxSdk::Instance().Show(kind, id, tag, CustomData());
}

std::string AdUnit::CustomData() const {
  auto& facts = AppInfo::facts;
  return ToJsonText(OrderedMap<std::string, std::string>{
      {"app_version", facts.version}, {"device_model", facts.deviceModel}, {"os_version", facts.operatingSystem}});
}

// What the SDK tells.

// An ad that nobody had is no error: another load follows.
void AdUnit::LogSignal(AdSignal signal, const AdInfo& info) const {
  auto& log = LogOf("Zandor-Applovin");
  log.DebugFormat("{0}{1}: {2}", Events[static_cast<int>(kind)], Signals[static_cast<int>(signal)], info.unit);
  if (signal == AdSignal::Loaded) log.DebugFormat("{0}, {1} USD", info.network, info.revenue);
  if (info.error) log.DebugFormat("error {0}", info.error);
}

void AdUnit::Take(AdSignal signal, const AdInfo& info) {
  LogSignal(signal, info);
  switch (signal) {
    case AdSignal::Loaded:
      isLoading = false, price = info.revenue;
      Loaded.RaiseGuarded(), LoadedStatusChanged.RaiseGuarded();
      Fill(info);
      return AdDataObtained.RaiseGuarded(ad);
    case AdSignal::LoadFailed:
      isLoading = false;
      FailedToLoad.RaiseGuarded();
      // Who heard of it may have started the next load: then this belongs to that one.
      ad->EndLoadingTime = UtcNow();
      return Report(ad, AdOpError::Load, info.error);
    case AdSignal::Displayed:
      isShowing = true;
      if (!info.placement.empty()) ad->Tag = info.placement;  // nobody knew it when the ad was loaded
      // The game stands still under an ad. If it goes on that long, the SDK has forgotten to tell of the end, and no
      // other ad would be loaded or shown in this run.
      unended.Stop();
      unended =
          Later(NoOwner, ForgottenSeconds, [self = Ref<AdUnit>(this), info] { self->Take(AdSignal::Hidden, info); });
      return Shown.RaiseGuarded(ad);
    case AdSignal::DisplayFailed:
      closing = ad, ad->EndDisplayingTime = UtcNow();
      FailedToShow.RaiseGuarded();
      return Report(std::exchange(closing, nullptr), AdOpError::Display, info.error);
    case AdSignal::Clicked: return Clicked.RaiseGuarded();
    case AdSignal::Paid:
      revenue = New<AdRevenueDTO>(), revenue->SetRevenue(info.revenue);
      return RevenueDataObtained.RaiseGuarded(ad, revenue);
    case AdSignal::Rewarded: isWatched = true; return;
    case AdSignal::Hidden:
      unended.Stop();
      isShowing = false, closing = ad, ad->EndDisplayingTime = UtcNow();
      Closed.RaiseGuarded(kind != AdKind::Rewarded || std::exchange(isWatched, false));
      closing = nullptr;
  }
}

void AdUnit::Fill(const AdInfo& info) {
  ad->EndLoadingTime = UtcNow();
  ad->Id = info.unit, ad->Format = info.format, ad->Tag = info.placement;
  ad->Source = info.network, ad->NetworkPlacement = info.networkPlacement, ad->CreativeId = info.creative;
  ad->Country = MaxSdk::Instance().Configuration().country;
  ad->WaterfallLatency = info.latency;
  ad->SetEcpm(info.revenue);
}

void AdUnit::Report(const Ref<AdDTO>& record, AdOpError type, int code) {
  error = New<AdErrorDTO>();
  error->OpType = type, error->Reason = std::to_string(code);
  ErrorDataObtained.RaiseGuarded(record, error);
}

}  // namespace PellucorGames::ZandorModule::Services::Applovin
