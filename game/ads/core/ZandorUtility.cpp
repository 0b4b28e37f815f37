/*
 * Turns ad records into events for Firebase, Adjust and Facebook. A paid impression runs through
 * ProcessAndSendRevenueData: it is compared with the unit's last one, then tried against the eCPM
 * thresholds, sent as revenue and added to the cumulative total, before the custom events and the
 * impression count. Zandor::Settings() switches the eCPM, revenue and cumulative events on or off
 * by service, while the other events have no switch here. The last impressions are kept in memory
 * for this run only; the cumulative total is held by Zandor. The remaining entry points send at
 * most one event per call.
 */
#include "game/ads/core/ZandorUtility.hpp"

#include <algorithm>

#include "engine/data/Format.hpp"
#include "game/ads/core/Zandor.hpp"
#include "game/analytics/Nimbrel.hpp"
#include "game/foundation/DateTimeUtility.hpp"
#include "game/foundation/StringExtensions.hpp"

namespace PellucorGames::ZandorModule {

using namespace NimbrelModule;
using Core::Utility::StringExtensions::ToLower;
using Jorbitt::Utilities::DateTimeUtility::UtcNow;

namespace {

constexpr const char* Currency = "USD";

// The last impression of a unit. The records may be filled anew meanwhile: a banner has one for all its ads.
struct Report {
  std::string format, source;
  double revenue;
  Date time;
};
// By unit ID, so a unit's entry is replaced and the map does not grow with the impressions.
OrderedMap<std::string, Report>& Reports() {
  static OrderedMap<std::string, Report> reports;
  return reports;
}

EventParameters AdParameters(const AdDTO& ad) {
  return {{"ad_platform", ad.MediationSource},
          {"ad_source", ad.Source},
          {"ad_unit_name", ad.Id},
          {"ad_format", ad.Format},
          {"ad_tag", ad.Tag}};
}
EventParameters RevenueParameters(const AdDTO& ad, double revenue) {
  auto parameters = AdParameters(ad);
  parameters.Set("value", revenue), parameters.Set("currency", std::string(Currency));
  return parameters;
}

void SendToFirebase(const std::string& name, const EventParameters& parameters) {
  Nimbrel::SendCustom<IFirebaseAnalyticsService>(name, NimbrelUtility::Filled(parameters));
}
void SendToAdjust(const std::string& name, double revenue) {
  Nimbrel::Send<IAdjustAnalyticsService>(name, [&](auto& service) { service.SendECPMEvent(name, revenue, Currency); });
}

// Whether events of that kind are wanted.
bool IsOn(bool isWanted, const char* what) {
  if (!isWanted) LogOf("Zandor").Info(std::string("Sending ") + what + " is disabled.");
  return isWanted;
}

void CheckDuplicate(const AdDTO& ad, double revenue) {
  auto now = UtcNow();
  auto last = Reports().Find(ad.Id);
  // Revenue must be exactly equal, and the time between does not matter: it is only told, in
  // seconds, as ad_timestamp. Two payments of 0.012 dollars from one unit and source, 30 seconds
  // apart, are reported, but the second is still sent and added up like the first.
  if (last && last->format == ad.Format && last->source == ad.Source && last->revenue == revenue) {
    auto parameters = RevenueParameters(ad, revenue);
    parameters.Set("ad_timestamp", TextOf((now - last->time).TotalSeconds()));
    SendToFirebase("ad_revenue_duplicate", parameters);
  }
  // Must follow the comparison, or the impression would be compared with itself. A duplicate is
  // stored too, so the time for a third counts from the second.
  Reports().Set(ad.Id, {ad.Format, ad.Source, revenue, now});
}

void SendEcpmToAdjust(const AdRevenueDTO& revenue, const std::string& name) {
  if (!IsOn(Zandor::Settings().SendEcpmEventsToAdjust, "ECPM events to Adjust")) return;
  SendToAdjust(name, revenue.Revenue());
  LogOf("Zandor").DebugFormat("Sent ECPM Event to Adjust: {0}; {1}", name, revenue.Revenue());
}
void SendEcpmToFirebase(const AdRevenueDTO& revenue, const std::string& name) {
  if (!IsOn(Zandor::Settings().SendEcpmEventsToFirebase, "ECPM events to Firebase")) return;
  // The cast cuts off the fraction: 1234.9 becomes "1234".
  auto ecpm = Format("{0}", static_cast<int64_t>(revenue.Ecpm()));
  SendToFirebase(name, {{"currency", std::string(Currency)},
                        {"value", revenue.Revenue()},
                        {"ecpm", ecpm},
                        {"ecpm_cumulative", revenue.Revenue()}});
  LogOf("Zandor").DebugFormat("Sent ECPM Event to Firebase: {0}; {1} USD; ecpm = {2}", name, revenue.Revenue(), ecpm);
}

// The list is taken by value because it is sorted here; the caller's order stays as it was.
void SendEcpm(const AdRevenueDTO& revenue, List<int> thresholds) {
  auto& settings = Zandor::Settings();
  double ecpm = revenue.EcpmInDollar();
  LogOf("Zandor").DebugFormat("Revenue in dollars: {0}", revenue.Revenue());
  // A value right at the limit is held back too. Only the eCPM events are dropped: the caller goes
  // on with the revenue and the total.
  if (ecpm >= settings.MaxEcpmThreshold)
    return LogOf("Zandor").WarnFormat(
        "ecpmInDollar ({0}) is higher than maxEcpmThreshold ({1}). Not sending this event.", ecpm,
        settings.MaxEcpmThreshold);
  // Highest first, so the first threshold reached is the top one. With 10, 50 and 100 and an eCPM
  // of 60 dollars, 100 is skipped and 50 is sent; 10 follows only if CumulativeEcpmEvents is set.
  std::sort(thresholds.begin(), thresholds.end(), std::greater<>());
  for (int threshold : thresholds) {
    LogOf("Zandor").DebugFormat("ecpmInDollar: {0} < ecpmEventThreshold: {1} = {2}", ecpm, threshold, ecpm < threshold);
    if (ecpm < threshold) continue;
    auto name = NimbrelUtility::GetECPMEventName(threshold);
    SendEcpmToAdjust(revenue, name);
    SendEcpmToFirebase(revenue, name);
    if (!settings.CumulativeEcpmEvents) return;
  }
}

void SendRevenue(const AdDTO& ad, double revenue) {
  auto& settings = Zandor::Settings();
  if (IsOn(settings.SendAdRevenueEventsToAdjust, "ad revenue events to Adjust"))
    Nimbrel::Send<IAdjustAnalyticsService>("ad revenue", [&](auto& service) {
      service.SendAdRevenue(revenue, ad.Source, ad.Id, ad.Tag, ad.MediationSource, Currency);
      LogOf("Zandor").DebugFormat("Sent ad revenue event to Adjust: {0}; {1}; {2}; {3}; {4}", revenue, ad.Source, ad.Id,
                                  ad.Tag, ad.MediationSource);
    });
  if (IsOn(settings.SendAdRevenueEventsToFirebase, "ad revenue events to Firebase"))
    Nimbrel::Send<IFirebaseAnalyticsService>("ad revenue", [&](auto& service) {
      service.SendAdImpression(
          revenue, ad.Source, ad.Id, ad.Format, ad.MediationSource, Currency,
          NimbrelUtility::Filled(
              {{"ad_tag", ad.Tag}, {"ad_creative_id", ad.CreativeId}, {"ad_network_placement", ad.NetworkPlacement}}));
      LogOf("Zandor").DebugFormat("Sent ad revenue event to Firebase: {0}; {1}; {2}; {3}; {4}; {5}; {6}", revenue,
                                  ad.Source, ad.Id, ad.Format, ad.MediationSource, ad.NetworkPlacement, ad.Tag);
    });
  // This switch ends the matter without a log line, unlike IsOn.
  if (!settings.SendAdRevenueEventsToFacebook) return;
  // Banners need a second switch. It is asked only for them, so other formats don't log that
  // banners are disabled. Lower case makes BANNER and Banner alike.
  if (ToLower(ad.Format) != "banner" ||
      IsOn(settings.SendBannerAdRevenueEventsToFacebook, "banner ad revenue events to Facebook"))
    Nimbrel::Send<IFacebookAnalyticsService>("ad revenue", [&](auto& service) {
      service.SendAdImpression(static_cast<float>(revenue), Currency);
      LogOf("Zandor").Info("Sending ad data events to Facebook...");
    });
}

// The threshold in cents only names the events; the amount sent is the whole total.
void SendCumulative(double total, int threshold) {
  auto& settings = Zandor::Settings();
  auto name = NimbrelUtility::GetCumulativeRevenueEventName(threshold);
  LogOf("Zandor").DebugFormat("Sending the cumulative revenue events after passing threshold: {0} cents", threshold);
  if (IsOn(settings.SendCumulativeRevenueEventsToFirebase, "Cumulative Revenue Events to Firebase")) {
    SendToFirebase(name, {{"currency", std::string(Currency)}, {"value", total}});
    LogOf("Zandor").DebugFormat("Sent Cumulative Revenue Event to Firebase: {0}; {1} USD;", name, total);
  }
  if (!IsOn(settings.SendCumulativeRevenueEventsToAdjust, "Cumulative Revenue Events to Adjust")) return;
  SendToAdjust(name, total);
  // A second event without an amount, behind the same switch as the first.
  Nimbrel::SendCustom<IAdjustAnalyticsService>(NimbrelUtility::GetCumulativeRevenueCountEventName(threshold));
  LogOf("Zandor").DebugFormat("Sent Cumulative Revenue Event to Adjust: {0}; {1}", name, total);
}

void AddUp(double revenue, const List<int>& thresholds) {
  double before = Zandor::CumulativeRevenue(), total = before + revenue;
  // Stored before the events go out, so the next impression starts from the new total even if
  // sending fails.
  Zandor::SetCumulativeRevenue(total);
  LogOf("Zandor").DebugFormat("Cumulative Revenue in dollars is now: {0}", total);
  for (int threshold : thresholds) {
    // 100.0 keeps the fraction: in whole numbers, 50 / 100 would give 0.
    double dollars = threshold / 100.0;
    // A threshold belongs to the impression that reaches it. From 0.40 to 1.10 dollars, both 50
    // and 100 cents are passed; the next impression starts at 1.10 and passes neither. With a
    // revenue of 0 both sums are equal and nothing is passed.
    bool isPassed = before < dollars && dollars <= total;
    LogOf("Zandor").DebugFormat(
        "cumulativeRevenue: {0} >= thresholdInDollars: {1} > previousCumulativeRevenue: {2} = {3}", total, dollars,
        before, isPassed);
    if (isPassed) SendCumulative(total, threshold);
  }
}

void SendCustomEvents(const AdDTO& ad, double revenue, const List<std::string>& names) {
  auto parameters = RevenueParameters(ad, revenue);
  parameters.Set("ad_creative_id", ad.CreativeId), parameters.Set("ad_network_placement", ad.NetworkPlacement);
  // The names share the same parameters, and an empty list sends nothing.
  for (auto& name : names) SendToFirebase(name, parameters);
}

void SendImpressionCount() {
  int count = Zandor::InterstitialImpressionCount() + Zandor::RewardedImpressionCount();
  for (int threshold : Zandor::Settings().AdImpressionCountEventThresholds) {
    // Equal, not at least: with thresholds 10 and 20 a count of 10 matches and 11 does not.
    // Banners are not in the sum.
    if (threshold != count) continue;
    auto name = NimbrelUtility::GetAdImpressionCountEventName(count);
    SendToFirebase(name, {});
    Nimbrel::SendCustom<IAdjustAnalyticsService>(name);
  }
}

}  // namespace

void ZandorUtility::ProcessAndSendRevenueData(const Ref<AdDTO>& ad, const Ref<AdRevenueDTO>& revenue,
                                              const List<int>& ecpmThresholds,
                                              const List<int>& cumulativeRevenueThresholds,
                                              const List<std::string>& customRevenueEvents) {
  if (!ad || !revenue) return;
  Guarded("Error occured while validating revenue data", [&] { CheckDuplicate(*ad, revenue->Revenue()); });
  SendEcpm(*revenue, ecpmThresholds);
  SendRevenue(*ad, revenue->Revenue());
  AddUp(revenue->Revenue(), cumulativeRevenueThresholds);
  SendCustomEvents(*ad, revenue->Revenue(), customRevenueEvents);
  SendImpressionCount();
}

void ZandorUtility::SendAdData(const Ref<AdDTO>& ad) {
  if (!ad) return;
  auto parameters = AdParameters(*ad);
  parameters.Set("ad_creative_id", ad->CreativeId);
  parameters.Set("ad_loading_duration", ad->LoadingDuration());
  parameters.Set("ad_waterfall_latency", ad->WaterfallLatency);
  // The format becomes part of the event name: INTER gives inter_loaded.
  SendToFirebase(ToLower(ad->Format) + "_loaded", parameters);
  LogOf("Zandor").Info("Sending ad data events to Firebase...");
}

void ZandorUtility::SendAdErrorData(const Ref<AdDTO>& ad, const Ref<AdErrorDTO>& error) {
  if (!ad || !error) return;
  auto parameters = AdParameters(*ad);
  parameters.Set("ad_creative_id", ad->CreativeId);
  parameters.Set("ad_error_type", EnumName(error->OpType));
  parameters.Set("ad_error_reason", error->Reason);
  SendToFirebase("ad_error_data", parameters);
}

void ZandorUtility::SendAdAction(AdAction action, const Ref<AdDTO>& ad) {
  if (!ad) return;
  auto parameters = AdParameters(*ad);
  parameters.Set("ad_creative_id", ad->CreativeId);
  parameters.Set("ad_loading_duration", ad->LoadingDuration());
  // Only an ad that was watched has its time on screen told; the event is then ad_watched.
  if (action == AdAction::Watched) parameters.Set("ad_display_duration", ad->DisplayDuration());
  SendToFirebase("ad_" + ToLower(EnumName(action)), parameters);
}

void ZandorUtility::CheckAndSendEcpmAdjustEvent(const Ref<AdRevenueDTO>& revenue, int threshold,
                                                const std::string& eventName) {
  // Reaching the threshold exactly is enough. MaxEcpmThreshold is not looked at here, but the
  // settings switch in SendEcpmToAdjust still applies.
  if (revenue && revenue->EcpmInDollar() >= threshold) SendEcpmToAdjust(*revenue, eventName);
}
void ZandorUtility::CheckAndSendEcpmFirebaseEvent(const Ref<AdRevenueDTO>& revenue, int threshold,
                                                  const std::string& eventName) {
  if (revenue && revenue->EcpmInDollar() >= threshold) SendEcpmToFirebase(*revenue, eventName);
}

}  // namespace PellucorGames::ZandorModule
