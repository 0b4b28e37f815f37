#pragma once
#include <optional>

#include "services/StandIn.hpp"

// What an ad is likely to bring in.
struct NeftaInsight {
  double floorPrice = 0;  // dollars
  std::string adUnitId;   // the recommended one
  int requestId = 0, adOpportunityId = 0, auctionId = 0;
};

struct NeftaConfiguration {
  std::string nuid;  // the player's id there
  bool skipOptimization = false;
};

// Watches the ads of a game and recommends the price below which the next one should not be sold.
class Nefta : public StandIn {
 public:
  enum AdType { Interstitial = 2, Rewarded = 3 };
  enum InsightMask { ForInterstitial = 4, ForRewarded = 8 };
  static Nefta& Instance();

  void EnableLogging(bool on) { Record("EnableLogging", on); }
  // All answers come on the main thread. None: it runs without a configuration.
  void Start(const std::string& appId, std::function<void(std::optional<NeftaConfiguration>)> onReady);
  const std::string& Nuid() const { return nuid; }
  void GetInsights(InsightMask mask, const std::optional<NeftaInsight>& previous,
                   std::function<void(std::optional<NeftaInsight>)> answer);

  // What it learns from.
  void OnMediationRequest(int type, const std::string& unit, const std::optional<NeftaInsight>& insight, double floor) {
    Record("OnMediationRequest", type, unit, insight ? insight->requestId : -1, floor);
  }
  void OnLoaded(const std::string& unit, double revenue) { Record("OnLoaded", unit, revenue); }
  void OnLoadFailed(const std::string& unit, int error) { Record("OnLoadFailed", unit, error); }
  void OnImpression(const std::string& unit, double revenue) { Record("OnImpression", unit, revenue); }
  void OnClick(const std::string& unit) { Record("OnClick", unit); }
  void Reset() override { StandIn::Reset(), requests = 0, nuid.clear(); }

 private:
  Nefta() : StandIn("Nefta") {}
  std::string nuid;
  int requests = 0;
};
