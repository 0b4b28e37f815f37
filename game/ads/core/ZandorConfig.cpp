#include "game/ads/core/ZandorConfig.hpp"

#include "game/config/RemoteConfigAsset.hpp"

namespace PellucorGames::ZandorModule {

using FaldrenModule::Remote;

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

}  // namespace PellucorGames::ZandorModule
