#pragma once
#include <map>
#include <optional>
#include <set>

#include "services/EventSdk.hpp"
#include "services/applovin/AdCards.hpp"
#include "services/applovin/AdNetwork.hpp"

enum class AdPosition : int32_t {
  TopLeft,
  TopCenter,
  TopRight,
  Centered,
  CenterLeft,
  CenterRight,
  BottomLeft,
  BottomCenter,
  BottomRight
};

// What the SDK tells of an ad, in the order in which it happens.
enum class AdSignal : int32_t { Loaded, LoadFailed, Displayed, DisplayFailed, Clicked, Paid, Rewarded, Hidden };

struct MaxConfiguration {
  bool isSuccessful = false;
  std::string consentDialogState, country;
};

// The mediation SDK: auctions off each ad among the networks, loads and shows it. Ads are named by their unit.
// The stand-in draws its ads itself. Behind those that cover the game it stands still, as on a phone.
class MaxSdk : public StandIn {
 public:
  static MaxSdk& Instance();

  // Everybody hears of all units, on the main thread and never inside a call. What happens to an ad that covers the
  // game is told when it has gone.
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

  void SetMuted(bool on) { Record("SetMuted", on); }
  void SetCreativeDebuggerEnabled(bool on) { Record("SetCreativeDebuggerEnabled", on); }
  void ShowMediationDebugger() { Record("ShowMediationDebugger"); }

  // Ads of all formats. The outcome of a load or show comes as a signal.
  void Load(AdKind kind, const std::string& unit);
  bool IsReady(AdKind kind, const std::string& unit) const;
  void Show(AdKind kind, const std::string& unit, const std::string& placement, const std::string& customData);
  // Apply to the unit's next load.
  void SetExtraParameter(AdKind kind, const std::string& unit, const std::string& key, const std::string& value);
  void SetLocalExtraParameter(AdKind kind, const std::string& unit, const std::string& key, const Value& value) {
    Record("SetLocalExtraParameter", kind, unit, key, value);
  }
  void SetExtraParameter(const std::string& key, const std::string& value) { Record("SetExtraParameter", key, value); }

  // Banners and rectangles lie beside the game. Making one loads it; while it is shown it changes now and then. Without
  // one the others do nothing.
  void CreateView(AdKind kind, const std::string& unit, AdPosition position);
  void CreateView(AdKind kind, const std::string& unit, Vector2 place);  // from the upper left corner
  void SetViewWidth(const std::string& unit, float width);
  void SetViewColor(const std::string& unit, Color color) { Record("SetViewColor", unit, color); }
  void SetViewPlacement(const std::string& unit, const std::string& placement);
  void SetViewCustomData(const std::string& unit, const std::string& data) { Record("SetViewCustomData", unit, data); }
  void ShowView(const std::string& unit);
  void HideView(const std::string& unit);
  void DestroyView(const std::string& unit);
  Rect ViewLayout(const std::string& unit) const;
  // All lengths of views are in units of 1/160 inch.
  float ScreenDensity() const;
  float AdaptiveBannerHeight(float width) const { return width < 728 ? 50 : 90; }  // a tablet's is higher

  // The network's own figures.
  void TrackEvent(const std::string& name, const OrderedMap<std::string, std::string>& parameters) {
    Record("TrackEvent", name, parameters);
    EventSdk::sent.RaiseGuarded({Name(), name, parameters});
  }

  // Whether an ad covers the game.
  bool IsShowing() const { return cover.IsOpen(); }
  void Reset() override;

 private:
  struct View {
    AdInfo ad;
    AdPosition position = AdPosition::BottomCenter;
    std::optional<Vector2> place;
    float width = 0;
    AdStrip strip;
    bool isShown = false, isFilled = false, isPaid = false;
    double changesAt = 0;
  };

  MaxSdk();
  void Tell(AdSignal signal, const AdInfo& info);
  void Cover(AdKind kind, const std::string& unit, const std::string& placement);
  double FloorOf(const std::string& unit) const;
  void Create(AdKind kind, const std::string& unit, AdPosition position, std::optional<Vector2> place);
  void TakeAd(View& view, const std::optional<AdInfo>& ad);
  void Draw(View& view);
  void ChangeViews();
  Rect AreaOf(const View& view) const;

  MaxConfiguration configuration;
  std::map<std::string, AdInfo> ready;
  std::map<std::string, View> views;
  std::map<std::string, double> floors;
  std::set<std::string> loading;
  AdCover cover;
};
