/*
 * Declares the settings and the interface of the service that forwards custom events, ad revenue
 * and eCPM events to Adjust and hands the player's attribution to whoever asks for it. Starting
 * ends through the callback given to OnInitialize. The object's own state is about attribution
 * alone: the latest answer, a ready flag and a list of callbacks. Settings and stored data are
 * reached through static accessors instead of members.
 */
#pragma once
#include "game/analytics/services/AnalyticsService.hpp"
#include "game/foundation/crodle/Crodle.hpp"

namespace PellucorGames::NimbrelModule::Services {

class AdjustAnalyticsServiceConfig : public Shared {
 public:
  std::string androidAppToken;
  bool deeplink = false;  // deferred links are reported as an event, too
  AdjustLogLevel AdjustLogLevel = ::AdjustLogLevel::Suppress;
  // Production is the default, so a config for test builds has to choose another environment
  // itself, or its figures count as real ones.
  AdjustEnvironment Environment = AdjustEnvironment::Production;
  bool sendInBackground = false, launchDeferredDeeplink = true, needsCost = false, coppaCompliant = false,
       linkMe = false;
  std::string defaultTracker;
  bool retryAttributionFetchCycle = false;
  float waitAttributionCapToRetryInSeconds = 10;
  int attributionFetchAttemptLimit = 5;
  bool preinstallTracking = false;
  std::string preinstallFilePath;
  bool playStoreKidsApp = false, adServicesInfoReading = true, idfaInfoReading = true, skAdNetworkHandling = true;
  int attConsentWaitingInterval = 0;  // 0 to 360 seconds
  // Advertising partner to its entry at the consent platform.
  OrderedMap<std::string, std::string> partnerSharingDictonary = {
      {"apple_ads", "weoN4Lb_MjWLuu"}, {"facebook", "ocv9HNX_g"},
      {"adwords", "S1_9Vsuj-Q"},       {"google_marketing_platform", "t-TPeXsRi"},
      {"snapchat", "QcD9GVNXZ"},       {"tencent", "tMLzMavbHZoxW0"},
      {"tiktok_san", "6-qobRfu"},      {"twitter", "Skj79NodobQ"},
      {"yahoo_gemini", "HJSPc4ids-Q"}, {"yahoo_japan_search", "gUbemZYaQwqxss"}};

  COMPONENT(AdjustAnalyticsServiceConfig, Shared)
};

// Tells the attribution service what an installation is worth, and learns from it where the player came from. Events
// wait until it has started.
class AdjustAnalyticsService : public AnalyticsService<AdjustAnalyticsService, IAdjustAnalyticsService> {
 public:
  static constexpr const char* ADJUST_TEMPLATE_ID = "Jy6PlrM3";
  std::string LoggerName() const override { return "Nimbrel-Adjust"; }
  std::string ServiceName() const override { return "AdjustAnalyticsService"; }

  void SendCustom(const std::string& eventName, const EventParameters& parameters) override;
  // Five texts in a row: the compiler can't notice two that are swapped, so check their order at
  // the call.
  void SendAdRevenue(double revenue, const std::string& networkName, const std::string& adUnitId,
                     const std::string& placement, const std::string& sdkSource, const std::string& currency) override;
  void SendECPMEvent(const std::string& eventName, double revenue, const std::string& currency) override;
  // The attribution arrives by reference. A receiver that needs it after its callback has returned
  // should keep a copy.
  void GetAttributionWhenReady(std::function<void(const AdjustAttribution&)> callback) override;

 protected:
  void OnInitialize(ResultCallback setResult) override;

 private:
  static Ref<AdjustAnalyticsServiceConfig> Config();
  static CrodleModule::Crodle& Store();

  void StartSdk(const AdjustAnalyticsServiceConfig& config);
  void FollowPhone();
  void ApplyConsent();
  void ShareWithGoogle();
  void ShareWithPartners();
  void TellFirebaseTracker();
  void OnDeferredDeeplink(const std::string& url);
  void OnAttributionChanged(const AdjustAttribution& changed);
  void Report(const AdjustReport& report);

  // The answer to one attempt; none until it has come.
  struct Answer {
    // Empty means that the attempt was answered, but without an attribution.
    std::optional<AdjustAttribution> attribution;
  };
  Routine FetchAttribution();
  void SetAttributionReady(const AdjustAttribution& attribution);

  // Two layers keep three cases apart: no Answer at all, an Answer with an empty attribution, and
  // an Answer that holds one. Test the outer optional before looking into the inner one.
  std::optional<Answer> latestAnswer;
  bool isAttributionReady = false;
  // An entry holds its captures for as long as it stays here, so an object captured by pointer
  // must live at least that long.
  List<std::function<void(const AdjustAttribution&)>> attributionCallbacks;
};

}  // namespace PellucorGames::NimbrelModule::Services
