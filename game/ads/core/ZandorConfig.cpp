/*
 * Ties the fields of the ad configuration to their remote keys and checks lists of thresholds
 * against the events the analytics module knows. The public checks share one helper and differ in
 * the function that turns a threshold into an event name. They change nothing and hand back a text
 * with its severity, which is empty when there is nothing to report.
 */
#include "game/ads/core/ZandorConfig.hpp"

#include "game/analytics/Nimbrel.hpp"
#include "game/config/RemoteConfigAsset.hpp"

namespace PellucorGames::ZandorModule {

using FaldrenModule::Remote;

// A remote key need not match its field: enabled goes by adsEnabled, and TestDeviceIds, a list
// read as JSON, by adsTestDevices. Renaming a field can leave its key alone, but ZandorDebugger
// looks fields up by their names as text, so its strings must follow. A field listed without a
// pair has no remote key.
FIELDS(ZandorConfig, (enabled, Remote("adsEnabled")), (AutoLoadBannerAfterInit, Remote("autoLoadBannerAfterInit")),
       (AutoShowBannerAfterLoad, Remote("autoShowBannerAfterLoad")), BannerEcpmEventThresholds,
       BannerCumulativeRevenueEventThresholds, CustomBannerRevenueEventsToFirebase,
       (AutoLoadInterstitialAfterInit, Remote("autoLoadInterstitialAfterInit")),
       (AutoLoadInterstitialAfterClose, Remote("autoLoadInterstitialAfterClose")),
       (FirstInterstitialShowCap, Remote("firstInterstitialShowCap")),
       (RewardedVideoInterstitialCap, Remote("rewardedVideoInterstitialCap")),
       (InterstitialShowCap, Remote("interstitialShowCap")), InterstitialEcpmEventThresholds,
       InterstitialCumulativeRevenueEventThresholds, CustomInterstitialRevenueEventsToFirebase,
       (AutoLoadRewardedVideoAfterInit, Remote("autoLoadRewardedVideoAfterInit")),
       (AutoLoadRewardedVideoAfterClose, Remote("autoLoadRewardedVideoAfterClose")), RewardedVideoEcpmEventThresholds,
       RewardedVideoCumulativeRevenueEventThresholds, CustomRewardedVideoRevenueEventsToFirebase,
       (AutoLoadAppOpenAfterInit, Remote("autoLoadAppOpenAfterInit")),
       (AutoLoadAppOpenAfterClose, Remote("autoLoadAppOpenAfterClose")),
       (FirstAppOpenShowCap, Remote("firstAppOpenShowCap")), (AppOpenShowCap, Remote("appOpenShowCap")),
       AppOpenEcpmEventThresholds, AppOpenCumulativeRevenueEventThresholds, CustomAppOpenRevenueEventsToFirebase,
       (AutoLoadMrecAfterInit, Remote("autoLoadMrecAfterInit")), MrecEcpmEventThresholds,
       MrecCumulativeRevenueEventThresholds, CustomMrecRevenueEventsToFirebase,
       (FullscreenAdWrapperEnabled, Remote("fullscreenAdWrapperEnabled")),
       (FullscreenAdWrapperIntersBeforeForcedRewarded, Remote("fullscreenAdWrapperIntersBeforeForcedRewarded")),
       CumulativeEcpmEvents, MaxEcpmThreshold, (SendEcpmEventsToAdjust, Remote("sendEcpmEventsToAdjust")),
       (SendAdRevenueEventsToAdjust, Remote("sendAdRevenueEventsToAdjust")),
       (SendCumulativeRevenueEventsToAdjust, Remote("sendCumulativeRevenueEventsToAdjust")),
       (SendEcpmEventsToFirebase, Remote("sendEcpmEventsToFirebase")),
       (SendAdRevenueEventsToFirebase, Remote("sendAdRevenueEventsToFirebase")),
       (SendCumulativeRevenueEventsToFirebase, Remote("sendCumulativeRevenueEventsToFirebase")),
       (SendAdRevenueEventsToFacebook, Remote("sendAdRevenueEventsToFacebook")),
       (SendBannerAdRevenueEventsToFacebook, Remote("sendBannerAdRevenueEventsToFacebook")),
       (OpenMediationDebuggerOnTestDevices, Remote("openMediationDebuggerOnTestDevices")),
       (TestDeviceIds, FaldrenModule::RemoteJson("adsTestDevices")), AdImpressionCountEventThresholds)

namespace {

// An empty list leaves isError false and so is a warning, while a single missing event makes the
// result an error.
ConfigProblem Validate(const List<int>& thresholds, std::string (*nameOf)(int), const std::string& kind) {
  if (thresholds.empty()) return {"The list is empty. Thus, " + kind + " events will not be sent for this ad type."};
  // Without an analytics configuration every threshold counts as missing, so the result is an
  // error that names them all.
  auto config = NimbrelModule::Nimbrel::Config();
  std::string missing;
  // With 50 and 100 listed and only the event of 100 known, the text gains one line, the name for
  // 50. A threshold listed twice is named twice.
  for (int threshold : thresholds)
    if (auto name = nameOf(threshold); !config || !config->events.Has(name)) missing += "\n" + name;
  if (missing.empty()) return {};
  return {"These events are missing in Nimbrel.Events:" + missing, true};
}

}  // namespace

ConfigProblem ZandorConfig::ValidateEcpmEvents(const List<int>& thresholds) {
  return Validate(thresholds, NimbrelModule::NimbrelUtility::GetECPMEventName, "eCPM");
}
ConfigProblem ZandorConfig::ValidateCumulativeRevenueEvents(const List<int>& thresholds) {
  // Each threshold stands for two events, one for the sum and one for the count, so the same list
  // is checked twice.
  auto sums = Validate(thresholds, NimbrelModule::NimbrelUtility::GetCumulativeRevenueEventName, "Cumulative Revenue");
  auto counts = Validate(thresholds, NimbrelModule::NimbrelUtility::GetCumulativeRevenueCountEventName,
                         "Cumulative Revenue Count");
  // The blank line is needed only between two texts. An empty list gives two, one for each kind of
  // event.
  auto gap = sums.text.empty() || counts.text.empty() ? "" : "\n\n";
  return {sums.text + gap + counts.text, sums.isError};
}
ConfigProblem ZandorConfig::ValidateAdImpressionCountEventThresholds(const List<int>& thresholds) {
  return Validate(thresholds, NimbrelModule::NimbrelUtility::GetAdImpressionCountEventName, "Ad Impression Count");
}

}  // namespace PellucorGames::ZandorModule
