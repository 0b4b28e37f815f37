#pragma once
#include "services/StandIn.hpp"

// A buyer of ads that bids before the mediation SDK's own auction: its answer is handed to that for the unit's load.
class AmazonAds : public StandIn {
 public:
  static AmazonAds& Instance();

  void Initialize(const std::string& appId) { Record("Initialize", appId); }
  void EnableTesting(bool on) { Record("EnableTesting", on); }
  void EnableLogging(bool on) { Record("EnableLogging", on); }
  void UseGeoLocation(bool on) { Record("UseGeoLocation", on); }
  void SetMRAIDPolicy(const std::string& policy) { Record("SetMRAIDPolicy", policy); }
  void SetMRAIDSupportedVersions(const List<std::string>& versions) { Record("SetMRAIDSupportedVersions", versions); }

  // The answer is a bid or an error; what it means is only for the auction.
  void RequestBid(const std::string& slot, int width, int height,
                  std::function<void(bool isBid, Value content)> answer);

 private:
  AmazonAds() : StandIn("Amazon") {}
};
