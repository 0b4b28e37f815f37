#pragma once
#include "services/EventSdk.hpp"

enum class AdKind : int32_t { Banner, Interstitial, Rewarded, AppOpen, Mrec };

// What the SDK tells of an ad, in the order in which it happens.
enum class AdSignal : int32_t { Loaded, LoadFailed, Displayed, DisplayFailed, Clicked, Paid, Rewarded, Hidden };

// Of a failed load only kind, unit and error are set.
struct AdInfo {
  AdKind kind = AdKind::Banner;
  std::string unit, format, network, networkPlacement, placement, creative;
  double revenue = 0;   // dollars for this one impression
  int64_t latency = 0;  // of the auction, in milliseconds
  int error = 0;
};

struct MaxConfiguration {
  bool isSuccessful = false;
  std::string consentDialogState, country;
};

// The mediation SDK: auctions off each ad among the networks, loads and shows it. Ads are named by their unit.
class MaxSdk : public StandIn {
 public:
  static MaxSdk& Instance();

  // Everybody hears of all units. Raised on the SDK's own thread: whoever listens goes on in the main thread.
  Event<AdSignal, const AdInfo&> signalled;
  Event<const MaxConfiguration&> initialized;

  // The start, and what must be told before it.
  void SetSdkKey(const std::string& key) { Record("SetSdkKey", key.empty() ? "" : "set"); }
  void SetVerboseLogging(bool on) { Record("SetVerboseLogging", on); }
  void SetUserId(const std::string& id) { Record("SetUserId", id); }
  void SetHasUserConsent(bool granted) { Record("SetHasUserConsent", granted); }
  void InitializeSdk();
  bool IsInitialized() const { return configuration.isSuccessful; }
  const MaxConfiguration& Configuration() const { return configuration; }
  std::string Version() const { return "1.0"; }

  void SetMuted(bool on) { isMuted = on, Record("SetMuted", on); }
  void SetCreativeDebuggerEnabled(bool on) { Record("SetCreativeDebuggerEnabled", on); }
  void ShowMediationDebugger() { Record("ShowMediationDebugger"); }

  // Ads of all formats. The outcome of a load or show comes as a signal.
  void Load(AdKind kind, const std::string& unit);
  bool IsReady(AdKind kind, const std::string& unit) const;
  void Show(AdKind kind, const std::string& unit, const std::string& placement, const std::string& customData);
  // Apply to the unit's next load.
  void SetExtraParameter(AdKind kind, const std::string& unit, const std::string& key, const std::string& value);
  void SetLocalExtraParameter(AdKind kind, const std::string& unit, const std::string& key, const Value& value);
  void SetExtraParameter(const std::string& key, const std::string& value) { Record("SetExtraParameter", key, value); }

  // The network's own figures.
  void TrackEvent(const std::string& name, const OrderedMap<std::string, std::string>& parameters) {
    Record("TrackEvent", name, parameters);
    EventSdk::sent.RaiseGuarded({Name(), name, parameters});
  }

 private:
  MaxSdk() : StandIn("AppLovin") {}

  MaxConfiguration configuration;
  bool isMuted = false;
};
