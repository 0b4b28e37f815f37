/*
 * Starts the mediation SDK, builds the game's ads from the config and finds them by kind.
 * OnInitialize keeps the callback and waits for the consent manager; then Amazon and the consent
 * are set up and the SDK starts. Its event leads to OnSdkInitializedEvent, which makes the ads
 * before it reports the result. The list of ads is shared by Find and MakeAds and has one place
 * for each kind. BannerHeight and BannerRoom turn pixels and SDK units into canvas units, so that
 * the game's layout can make room.
 */
#include "game/ads/mediation/ApplovinMediationService.hpp"

#include "engine/app/Screen.hpp"
#include "engine/ui/Canvas.hpp"
#include "game/ads/mediation/AdGroup.hpp"
#include "game/ads/mediation/ApplovinAdFactories.hpp"
#include "game/ads/mediation/BannerGroup.hpp"
#include "game/config/Faldren.hpp"
#include "game/consent/AttributionId.hpp"
#include "game/consent/DataUsageConsentManager.hpp"
#include "services/amazon/AmazonAds.hpp"

namespace PellucorGames::ZandorModule::Services::Applovin {

using DataUsageConsentModule::DataUsageConsentManager;
using DataUsageConsentModule::HandOnId;
using DataUsageConsentModule::UserResponse;
using Jorbitt::InitializationResult;

namespace {

// Names on the consent platform: of the SDK, and of a network behind it that asks for itself.
constexpr const char *ConsentTemplate = "fHczTMzX8", *FacebookConsentTemplate = "ax0Nljnj2szF_r";

using Config = ApplovinMediationServiceConfig;
// The rules name config fields by member pointers, since the values are not known when these
// constants are built. Each format so brings its own times to the same AdGroup class.
constexpr GroupRules InterstitialRules{&Config::_androidFirstInterstitialTimeout,
                                       &Config::_androidInterstitialForceSwitchInterval,
                                       &ZandorConfig::AutoLoadInterstitialAfterClose, "[MULTIINTERAD]", "interstitial"};
constexpr GroupRules RewardedRules{
    &Config::_androidFirstRewardedVideoTimeout, &Config::_androidRewardedVideoForceSwitchInterval,
    &ZandorConfig::AutoLoadRewardedVideoAfterClose, "[MULTIREWARDEDAD]", "rewarded video"};

// A factory's ad has precedence. Otherwise the number of ids decides: one id gives a plain unit,
// two give a group with the fast one first. UnitsOf returns at least one, so the list is not empty
// here.
Ref<Ad> MakeFullscreenAd(AdKind kind, const GroupRules& rules) {
  if (auto ad = ApplovinAdFactories::TryCreate(kind)) return ad;
  List<Ref<AdUnit>> units;
  for (auto& id : ApplovinMediationService::ServiceConfig().UnitsOf(kind)) units.push_back(New<AdUnit>(kind, id));
  if (units.Count() == 1) return units.front();
  return New<AdGroup>(units, rules);
}

}  // namespace

// Without a stored config the default values serve. They live in one static object, so what
// SetMuted writes there is still found at the next call.
Config& ApplovinMediationService::ServiceConfig() {
  static const auto standard = New<Config>();
  auto stored = Jorbitt::ConfigUtility::LoadConfig<Config>();
  return stored ? *stored : *standard;
}

// The places must follow the order of AdKind, because Find uses the kind as an index. The same
// holds for the list in MakeAds.
ApplovinMediationService::ApplovinMediationService()
    : ads{nullptr, nullptr, nullptr, New<AdUnit>(AdKind::AppOpen, ServiceConfig().AppOpenID),
          New<AdView>(AdKind::Mrec, ServiceConfig().MrecID)} {}

void ApplovinMediationService::Inject() {
  FaldrenModule::Faldren::RegisterConfig(&ServiceConfig());
  Instance().RegisterToModule();
}

// The SDK has no limit for its start: whoever waits for its ads must not wait for ever.
void ApplovinMediationService::OnInitialize(Jorbitt::ResultCallback result) {
  // Kept as a member, because the result is known only when the SDK's event arrives.
  setResult = std::move(result);
  auto& config = ServiceConfig();
  // With an empty id the SDK is not started and MakeAds is not reached, so Find goes on giving
  // null for banner, interstitial and rewarded.
  if (config.ApplicationID.empty()) {
    LogOf(*this).Error("Application ID is invalid!");
    SetFailureReason(Jorbitt::FailureReason::InvalidConfig);
    return setResult(InitializationResult::FailedToInitialize);
  }
  auto& sdk = MaxSdk::Instance();
  // Added before InitializeSdk is called, or the event could be missed. If the handler throws,
  // Guarded returns false and the start counts as failed instead of staying open.
  sdk.initialized.Add(this, [this](const MaxConfiguration& configuration) {
    if (Guarded("start of the ads", [&] { OnSdkInitializedEvent(configuration); })) return;
    setResult(InitializationResult::FailedToInitialize);
  });
  if (config.VerboseLogging) sdk.SetVerboseLogging(true);  // the second bidder may have switched it on already
  sdk.SetSdkKey(config.ApplicationID);
  HandOnId(LogOf(*this), ConsentTemplate, "MAX user id",
           [](const std::string& id) { MaxSdk::Instance().SetUserId(id); });
  After(DataUsageConsentManager::Instance(), [this] {
    // Guarded, because a failing adapter must not keep the SDK itself from starting.
    if (ServiceConfig().AmazonAdapterEnabled) Guarded("Amazon adapter", [this] { InitializeAmazon(); });
    SetConsent();  // or a refusing player's first moments would run without the answer
    MaxSdk::Instance().InitializeSdk();
  });
}

void ApplovinMediationService::InitializeAmazon() {
  LogOf(*this).Debug("Initializing Amazon Adapter...");
  auto& amazon = AmazonAds::Instance();
  auto& config = ServiceConfig();
  amazon.Initialize(config._amazonAndroidAppId);
  amazon.EnableTesting(Zandor::IsTesterDevice && Zandor::Settings().OpenMediationDebuggerOnTestDevices);
  amazon.EnableLogging(config.AmazonVerboseLogs);
  amazon.UseGeoLocation(config.AmazonCanUseGeoLocation);
  amazon.SetMRAIDPolicy(config.AmazonMraidPolicy);
  amazon.SetMRAIDSupportedVersions(config.AmazonMraidSupportedVersions);
}

// The ads are made after a failed start, too: they are there, and have nothing to show.
void ApplovinMediationService::OnSdkInitializedEvent(const MaxConfiguration& configuration) {
  if (Ready()) return;  // told again: everybody listens to the ads that are there
  LogOf(*this).DebugFormat("Initialized: {0}", configuration.isSuccessful);
  LogOf(*this).DebugFormat("Consent Status: {0}", configuration.consentDialogState);
  LogOf(*this).Debug("Country Code: " + configuration.country);
  auto& sdk = MaxSdk::Instance();
  sdk.SetMuted(ServiceConfig().MuteAudio);
  sdk.SetCreativeDebuggerEnabled(Zandor::IsTesterDevice);
  if (Zandor::IsTesterDevice && Zandor::Settings().OpenMediationDebuggerOnTestDevices) OpenDebugMenu();
  // Read again, as the answer may have changed while the SDK was starting.
  SetConsent();
  MakeAds();
  // Reported after MakeAds, so whoever waits for the result finds all the ads in their places.
  setResult(configuration.isSuccessful ? InitializationResult::Initialized : InitializationResult::FailedToInitialize);
  // From now on a changed answer reaches the SDK by the same method. After a failed start nobody
  // listens for it.
  if (configuration.isSuccessful)
    DataUsageConsentManager::ConsentUpdated.Add(this, &ApplovinMediationService::SetConsent);
}

void ApplovinMediationService::SetConsent() {
  auto consent = DataUsageConsentManager::GetConsent(ConsentTemplate);
  // Without an answer the SDK is told nothing, since a false would count as a refusal.
  if (consent != UserResponse::Unknown) MaxSdk::Instance().SetHasUserConsent(consent == UserResponse::Yes);
  LogOf(*this).DebugFormat("Applovin consent: {0}", consent);
  auto facebook = DataUsageConsentManager::GetConsent(FacebookConsentTemplate);
  if (facebook != UserResponse::Unknown)
    LogOf(*this).DebugFormat("Facebook consent: {0}", facebook == UserResponse::Yes);
}

void ApplovinMediationService::MakeAds() {
  auto& config = ServiceConfig();
  List<Ref<AdView>> banners;
  for (auto& id : config.UnitsOf(AdKind::Banner)) banners.push_back(New<AdView>(AdKind::Banner, id));
  // Asked by the banner group later, when it begins to load. Calling Find right here would still
  // give null for interstitial and rewarded.
  auto others = [this] {
    return List<Ref<Ad>>{Find(AdKind::Interstitial), Find(AdKind::Rewarded), Find(AdKind::Mrec)};
  };
  // The first unit is the fast one if there is one, otherwise the standard one. If both ids are
  // the same, the group gets a single unit.
  Ref<Ad> banner = banners.front();
  if (config.UsesFastUnit(AdKind::Banner)) banner = New<BannerGroup>(banners, others);
  // The new list is complete before it replaces the old one, so Find still returns the app-open
  // and rectangle units made in the constructor. Initialize runs only after all places are filled.
  ads = {banner, MakeFullscreenAd(AdKind::Interstitial, InterstitialRules),
         MakeFullscreenAd(AdKind::Rewarded, RewardedRules), Find(AdKind::AppOpen), Find(AdKind::Mrec)};
  for (auto& ad : ads) ad->Initialize();
}

bool ApplovinMediationService::SetMuted(bool isMuted) {
  // Also written to the config, because OnSdkInitializedEvent sets the sound from there: a call
  // before the start is not lost.
  ServiceConfig().MuteAudio = isMuted;
  MaxSdk::Instance().SetMuted(isMuted);
  return true;
}

// In the units of any canvas: all that fill the screen have the same.
float ApplovinMediationService::BannerHeight() const {
  auto& sdk = MaxSdk::Instance();
  auto canvas = FindFirst<Canvas>();
  // A safe area 1080 pixels wide at density 3 is 360 SDK units. If the SDK answers 50, that is 150
  // pixels, and at a canvas scale of 1.5 it makes 100 canvas units. Without a canvas the answer is
  // 0.
  float density = sdk.ScreenDensity(), height = sdk.AdaptiveBannerHeight(Screen::SafeArea().width / density);
  return canvas ? height * density / canvas->ScaleFactor() : 0;
}

float ApplovinMediationService::BannerRoom() const {
  constexpr float MostRoom = 300;  // one that lies higher is not at the foot
  auto& config = ServiceConfig();
  bool mayCome = !config.ApplicationID.empty() && !config.UnitsOf(AdKind::Banner).front().empty();
  auto canvas = FindFirst<Canvas>();
  if (!mayCome || !canvas || config.BannerPlacement() < AdPosition::BottomLeft) return 0;
  // With a safe area that begins at 30, an offset of 60 and a scale of 1.5, 90 pixels make 60
  // units; with a banner of 100 the room is 160. A sum of 300 or more gives 0.
  float below = Screen::SafeArea().y + static_cast<float>(config.androidBannerVerticalOffset);
  float room = BannerHeight() + below / canvas->ScaleFactor();
  return room > 0 && room < MostRoom ? room : 0;
}

}  // namespace PellucorGames::ZandorModule::Services::Applovin
