#pragma once
#include <functional>
#include <map>
#include <optional>
#include <random>

#include "engine/core/Table.hpp"

enum class AdKind : int32_t { Banner, Interstitial, Rewarded, AppOpen, Mrec };

// Of a failed load only kind, unit, format and error are set.
struct AdInfo {
  AdKind kind = AdKind::Banner;
  std::string unit, format, network, networkPlacement, placement, creative;
  double revenue = 0;   // dollars for this one impression
  int64_t latency = 0;  // of the auction, in milliseconds
  int error = 0;
  double expiresAt = 0;
};

struct AdUnitSettings {
  double fill = 0.9;                // share of the loads that find an ad
  List<double> price{0.01, 0.01};   // lowest and highest, in dollars for one impression
  double delay = 1, expiry = 3600;  // seconds
  double refresh = 30;              // of banners
  int error = 204;
  std::string network = "Woolly Ads";
};

class AdNetworkSettings : public Shared {
 public:
  std::string country = "US";
  OrderedMap<std::string, AdUnitSettings> units;

  COMPONENT(AdNetworkSettings, Shared)
};

// The networks behind the mediation stand-in: who has an ad, at which price, and when things happen.
class AdNetwork {
 public:
  static AdNetwork& Instance();

  // From StandIns/AdNetwork.json; other units answer as a new one would. Tests write here what they need.
  AdNetworkSettings settings;
  // Who closes what covers the game: a finger, or nobody needs to.
  enum class Player { Fingers, Watches, Leaves } player = Player::Fingers;

  AdUnitSettings UnitOf(const std::string& unit) const { return settings.units.Get(unit, {}); }
  // None: nobody offers as much as is wanted.
  std::optional<AdInfo> Auction(AdKind kind, const std::string& unit, double floor);
  // Counts real time, also while an ad covers the game.
  void In(double seconds, std::function<void()> what);
  void Reset();

 private:
  AdNetwork();
  void Advance();

  std::multimap<double, std::function<void()>> due;
  std::minstd_rand dice;  // its own: the game's would change every game of chance
};
