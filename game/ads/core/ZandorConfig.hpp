#pragma once
#include "game/foundation/Module.hpp"

namespace PellucorGames::ZandorModule {

// What is wrong with a list of thresholds; nothing if all its events are known to the analytics module.
struct ConfigProblem {
  std::string text;
  bool isError = false;  // else a warning
};

// Which formats load by themselves, how often they may be shown, and what their revenue is told to whom. Caps are whole
// seconds, eCPM thresholds dollars per thousand impressions, thresholds of the cumulative revenue cents.
class ZandorConfig : public Jorbitt::ModuleConfig {
 public:
  bool InternetRequired() const override { return true; }

  static ConfigProblem ValidateEcpmEvents(const List<int>& thresholds);
  static ConfigProblem ValidateCumulativeRevenueEvents(const List<int>& thresholds);
  static ConfigProblem ValidateAdImpressionCountEventThresholds(const List<int>& thresholds);

  bool AutoLoadBannerAfterInit = true, AutoShowBannerAfterLoad = true;
  List<int> BannerEcpmEventThresholds{100, 500, 1000}, BannerCumulativeRevenueEventThresholds{50, 100, 200, 300, 500};
  List<std::string> CustomBannerRevenueEventsToFirebase;

  bool AutoLoadInterstitialAfterInit = true, AutoLoadInterstitialAfterClose = true;
  int FirstInterstitialShowCap = 0, RewardedVideoInterstitialCap = 0, InterstitialShowCap = 0;
  List<int> InterstitialEcpmEventThresholds{100, 500, 1000},
      InterstitialCumulativeRevenueEventThresholds{50, 100, 200, 300, 500};
  List<std::string> CustomInterstitialRevenueEventsToFirebase{"ad_revenue_total"};

  bool AutoLoadRewardedVideoAfterInit = true, AutoLoadRewardedVideoAfterClose = true;
  List<int> RewardedVideoEcpmEventThresholds{100, 500, 1000},
      RewardedVideoCumulativeRevenueEventThresholds{50, 100, 200, 300, 500};
  List<std::string> CustomRewardedVideoRevenueEventsToFirebase{"ad_revenue_total"};

  bool AutoLoadAppOpenAfterInit = false, AutoLoadAppOpenAfterClose = true;
  int FirstAppOpenShowCap = 0, AppOpenShowCap = 0;
  List<int> AppOpenEcpmEventThresholds{100, 500, 1000}, AppOpenCumulativeRevenueEventThresholds{50, 100, 200, 300, 500};
  List<std::string> CustomAppOpenRevenueEventsToFirebase{"ad_revenue_total"};

  bool AutoLoadMrecAfterInit = true;  // only shown to testers
  List<int> MrecEcpmEventThresholds{100, 500, 1000}, MrecCumulativeRevenueEventThresholds{50, 100, 200, 300, 500};
  List<std::string> CustomMrecRevenueEventsToFirebase;

  bool FullscreenAdWrapperEnabled = true;
  int FullscreenAdWrapperIntersBeforeForcedRewarded = 2;

  bool CumulativeEcpmEvents = true;
  int MaxEcpmThreshold = 2500;
  bool SendEcpmEventsToAdjust = true, SendAdRevenueEventsToAdjust = true, SendCumulativeRevenueEventsToAdjust = true,
       SendEcpmEventsToFirebase = true, SendAdRevenueEventsToFirebase = true,
       SendCumulativeRevenueEventsToFirebase = true, SendAdRevenueEventsToFacebook = false,
       SendBannerAdRevenueEventsToFacebook = false;

  bool OpenMediationDebuggerOnTestDevices = false;
  List<std::string> TestDeviceIds;
  List<int> AdImpressionCountEventThresholds{30, 50};

  COMPONENT(ZandorConfig, Jorbitt::ModuleConfig)
};

}  // namespace PellucorGames::ZandorModule
