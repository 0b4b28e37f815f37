#pragma once
#include "game/ads/core/MediationService.hpp"

namespace PellucorGames::ZandorModule::Services::Applovin {

// The units of the mediation SDK, how several of them share a format, and what may bid for them. Times are seconds;
// where none of them is positive the rule is off.
class ApplovinMediationServiceConfig : public MediationServiceConfig {
 public:
  // A second unit that fills quickly, and whether it may be used.
  bool _enableAndroidExtraBannerFeatures = true, _enableAndroidExtraInterstitialFeatures = true,
       _enableAndroidExtraRewardedVideoFeatures = true;
  std::string androidFastBannerAdUnitId, _androidFastInterstitialAdUnitId, _androidFastRewardedVideoAdUnitId;

  // How long the others wait for the first unit, and after which time the one that was shown gives way.
  float androidFastBannerTimeout = 5, _androidFirstInterstitialTimeout = 10, _androidFirstRewardedVideoTimeout = 10;
  float _androidInterstitialForceSwitchInterval = 60, _androidRewardedVideoForceSwitchInterval = 120,
        bannerForceSwitchInterval = 20;
  float bannerInitialPollDelay = 5, bannerRevenuePollInterval = 10;

  AdPosition androidBannerPlacement = AdPosition::BottomCenter;
  int androidBannerVerticalOffset = 0;  // pixels
  bool AdaptiveBanner = true;
  Color BannerBackgroundColor{1, 1, 1, 1};

  bool MuteAudio = true, VerboseLogging = false;

  bool AmazonAdapterEnabled = true, AmazonBannerEnabled = true, AmazonInterstitialEnabled = true,
       AmazonRewardedVideoEnabled = true;
  std::string _amazonAndroidAppId, _amazonAndroidBannerId, _amazonAndroidInterstitialId, _amazonAndroidRewardedVideoId;
  List<int> AmazonBannerSize{320, 50}, AmazonVideoSize{320, 480};
  bool AmazonVerboseLogs = false, AmazonCanUseGeoLocation = false;
  std::string AmazonMraidPolicy = "CUSTOM";
  List<std::string> AmazonMraidSupportedVersions{"1.0", "2.0", "3.0"};

  // The format's units, the fast one first; each once, or it would count twice. One that is empty is disabled.
  List<std::string> UnitsOf(AdKind kind) const;
  bool UsesFastUnit(AdKind kind) const { return !FastUnitOf(kind).empty(); }
  AdPosition BannerPlacement() const;
  // Where a bid is asked for before the unit loads, or none.
  const std::string* AmazonSlotOf(AdKind kind, const std::string& unit) const;

 private:
  std::string UnitOf(AdKind kind) const;
  std::string FastUnitOf(AdKind kind) const;

  COMPONENT(ApplovinMediationServiceConfig, MediationServiceConfig)
};

}  // namespace PellucorGames::ZandorModule::Services::Applovin
