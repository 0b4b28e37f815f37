/*
 * Decides which units serve a format, where the banner lies and which units ask Amazon for a bid.
 * UnitOf and FastUnitOf give trimmed ids, and UnitsOf joins them into the list from which the
 * service builds its ads. BannerPlacement and AmazonSlotOf are asked anew when a banner loads, so
 * they go by the values of that moment.
 */
#include "game/ads/mediation/ApplovinMediationServiceConfig.hpp"

#include "engine/data/Format.hpp"
#include "game/config/RemoteConfigAsset.hpp"

namespace PellucorGames::ZandorModule::Services::Applovin {

using FaldrenModule::Remote;

// Where Remote carries a string, that is the remote key, and it need not match the member:
// AdaptiveBanner listens to adaptiveBannerEnabled. A changed string would cut the field off from
// values sent under the old one.
FIELDS(ApplovinMediationServiceConfig, (_enableAndroidExtraBannerFeatures, Remote("enableAndroidExtraBannerFeatures")),
       (_enableAndroidExtraInterstitialFeatures, Remote("enableAndroidExtraInterstitialFeatures")),
       (_enableAndroidExtraRewardedVideoFeatures, Remote("enableAndroidExtraRewardedVideoFeatures")),
       androidFastBannerAdUnitId, _androidFastInterstitialAdUnitId, _androidFastRewardedVideoAdUnitId,
       (androidFastBannerTimeout, Remote()),
       (_androidFirstInterstitialTimeout, Remote("androidFirstInterstitialTimeout")),
       (_androidFirstRewardedVideoTimeout, Remote("androidFirstRewardedVideoTimeout")),
       (_androidInterstitialForceSwitchInterval, Remote("androidInterstitialForceSwitchInterval")),
       (_androidRewardedVideoForceSwitchInterval, Remote("androidRewardedVideoForceSwitchInterval")),
       (bannerForceSwitchInterval, Remote()), (bannerInitialPollDelay, Remote()), (bannerRevenuePollInterval, Remote()),
       (androidBannerPlacement, Remote()), (androidBannerVerticalOffset, Remote()),
       (AdaptiveBanner, Remote("adaptiveBannerEnabled")), BannerBackgroundColor, MuteAudio, VerboseLogging,
       (AmazonAdapterEnabled, Remote("applovinAmazonAdapterEnabled")),
       (AmazonBannerEnabled, Remote("applovinAmazonBannerEnabled")),
       (AmazonInterstitialEnabled, Remote("applovinAmazonInterstitialEnabled")),
       (AmazonRewardedVideoEnabled, Remote("applovinAmazonRewardedVideoEnabled")), _amazonAndroidAppId,
       _amazonAndroidBannerId, _amazonAndroidInterstitialId, _amazonAndroidRewardedVideoId, AmazonBannerSize,
       AmazonVideoSize, AmazonVerboseLogs, AmazonCanUseGeoLocation, AmazonMraidPolicy, AmazonMraidSupportedVersions)

std::string ApplovinMediationServiceConfig::UnitOf(AdKind kind) const {
  // Indexed by AdKind, so the order must be that of the enum, as in the service's list of ads.
  const std::string* units[] = {&BannerID, &InterstitialID, &RewardedVideoID, &AppOpenID, &MrecID};
  return Trim(*units[static_cast<int>(kind)]);
}

// An empty result means no fast unit: the format is switched off, has no id, or is one of the
// kinds without a fast unit, app-open and rectangle. UsesFastUnit rests on this.
std::string ApplovinMediationServiceConfig::FastUnitOf(AdKind kind) const {
  if (kind == AdKind::Banner && _enableAndroidExtraBannerFeatures) return Trim(androidFastBannerAdUnitId);
  if (kind == AdKind::Interstitial && _enableAndroidExtraInterstitialFeatures)
    return Trim(_androidFastInterstitialAdUnitId);
  if (kind == AdKind::Rewarded && _enableAndroidExtraRewardedVideoFeatures)
    return Trim(_androidFastRewardedVideoAdUnitId);
  return "";
}

List<std::string> ApplovinMediationServiceConfig::UnitsOf(AdKind kind) const {
  auto fast = FastUnitOf(kind), standard = UnitOf(kind);
  // Fast A and standard B give {A, B}; an empty fast id, or B for both, gives {B}. The list has at
  // least one entry, which callers count on when they take front(), though that entry may be an
  // empty id. BannerGroup also relies on the order: it starts with the front and falls back to the
  // back.
  if (fast.empty() || fast == standard) return {standard};
  return {fast, standard};
}

// The place comes from outside.
AdPosition ApplovinMediationServiceConfig::BannerPlacement() const {
  // A number outside the enum's range falls back to the bottom centre, so callers can compare the
  // place with TopRight or BottomLeft and always land in a known row.
  bool isKnown = androidBannerPlacement >= AdPosition::TopLeft && androidBannerPlacement <= AdPosition::BottomRight;
  return isKnown ? androidBannerPlacement : AdPosition::BottomCenter;
}

// Of banners and interstitials only the standard unit takes part.
const std::string* ApplovinMediationServiceConfig::AmazonSlotOf(AdKind kind, const std::string& unit) const {
  // Null tells the caller to load without a bid. With a fast banner A and the standard B, only B
  // gets the slot, while for rewarded videos the unit is not compared at all. The pointer leads
  // into this config and does not outlive it.
  if (!AmazonAdapterEnabled) return nullptr;
  if (kind == AdKind::Banner && AmazonBannerEnabled && unit == BannerID) return &_amazonAndroidBannerId;
  if (kind == AdKind::Interstitial && AmazonInterstitialEnabled && unit == InterstitialID)
    return &_amazonAndroidInterstitialId;
  if (kind == AdKind::Rewarded && AmazonRewardedVideoEnabled) return &_amazonAndroidRewardedVideoId;
  return nullptr;
}

}  // namespace PellucorGames::ZandorModule::Services::Applovin
