#pragma once
#include <optional>

#include "services/EventSdk.hpp"

enum class AdjustLogLevel : int32_t { Verbose = 1, Debug = 2, Info = 3, Warn = 4, Error = 5, Assert = 6, Suppress = 7 };
enum class AdjustEnvironment : int32_t { Sandbox = 0, Production = 1 };

// Through which advertisement an installation came.
struct AdjustAttribution {
  std::string network, adgroup, campaign, creative, clickLabel, trackerName, trackerToken, costType;
  double costAmount = 0;
  std::string costCurrency, fbInstallReferrer;
};

// How the sending of a session or event ended. What is empty was not told.
struct AdjustReport {
  bool isEvent = false, success = true, willRetry = false;
  std::string message, timestamp, adid, eventToken, callbackId, jsonResponse;
};

struct AdjustSettings {
  std::string appToken, defaultTracker, preinstallFilePath, fbAppId;
  AdjustEnvironment environment = AdjustEnvironment::Production;
  AdjustLogLevel logLevel = AdjustLogLevel::Suppress;
  bool allowSuppressLogLevel = false, sendInBackground = false, launchDeferredDeeplink = true, needsCost = false,
       coppaCompliant = false, linkMe = false, preinstallTracking = false, playStoreKidsApp = false,
       adServicesInfoReading = true, idfaInfoReading = true, skAdNetworkHandling = true;
  int attConsentWaitingInterval = 0;
  // On any thread.
  std::function<void(const AdjustReport&)> reported;
  std::function<void(const std::string& url)> deferredDeeplink;
  std::function<void(const AdjustAttribution&)> attributionChanged;
};

struct AdjustEvent {
  std::string token;
  OrderedMap<std::string, std::string> callbackParameters;
  std::optional<double> revenue;
  std::string currency;
};

struct AdjustAdRevenue {
  std::string source;
  double revenue = 0;
  std::string currency, network, unit, placement;
};

// What a partner may learn of the player.
struct AdjustSharing {
  std::optional<bool> isEnabled;
  std::string partner;
  OrderedMap<std::string, std::string> options;
  OrderedMap<std::string, bool> settings;
};

// The attribution service, which knows each installation by an id. What it is asked or told before its start or
// without the network waits.
class Adjust : public EventSdk {
 public:
  static Adjust& Instance();

  void Start(const AdjustSettings& settings);
  // On the main thread, and perhaps never.
  void GetAdid(std::function<void(const std::string& id)> answer);
  // On any thread; none if nobody knows.
  void GetAttribution(std::function<void(const std::optional<AdjustAttribution>&)> answer);

  void TrackEvent(const AdjustEvent& event);
  void TrackAdRevenue(const AdjustAdRevenue& revenue);
  void ProcessDeeplink(const std::string& url) { Record("ProcessDeeplink", url); }
  void SetPushToken(const std::string& token) { Record("SetPushToken", token.empty() ? "" : "set"); }
  void TrackMeasurementConsent(bool granted) { Record("TrackMeasurementConsent", granted); }
  void TrackThirdPartySharing(const AdjustSharing& sharing);
  void SetPaused(bool on) { Record(on ? "OnPause" : "OnResume"); }
  void SetOffline(bool on);

  const std::optional<AdjustSettings>& Settings() const { return settings; }
  std::optional<AdjustAttribution> attribution;  // what the stand-in answers
  void Reset() override;

 protected:
  bool MaySend() const override { return settings && !isOffline && EventSdk::MaySend(); }

 private:
  Adjust();
  void Ask(std::function<void()> question);
  void GoOn();
  void TellNewAttribution();
  void Report(const AdjustEvent& event);

  std::optional<AdjustSettings> settings;  // none before the start
  List<std::function<void()>> questions;
  bool isOffline = false;
};
