/*
 * Simulates the networks that offer ads. Auction draws whether a unit gets an ad and at which
 * price; In puts an action off, and Advance runs those that are due when a frame begins. Settings
 * come from an asset, or from defaults without one.
 */
#include "services/applovin/AdNetwork.hpp"

#include <algorithm>

#include "engine/app/Engine.hpp"
#include "engine/assets/Assets.hpp"
#include "engine/time/Time.hpp"

ENUMERATION(AdKind, Banner, Interstitial, Rewarded, AppOpen, Mrec)
RECORD(AdUnitSettings, fill, price, delay, expiry, refresh, error, network)
FIELDS(AdNetworkSettings, country, units)

AdNetwork& AdNetwork::Instance() {
  static auto& network = *new AdNetwork;
  return network;
}

AdNetwork::AdNetwork() {
  Reset();
  Engine::frameBegan.Add(NoOwner, [this] { Advance(); });
}

void AdNetwork::Reset() {
  auto stored = Assets::Load<AdNetworkSettings>("StandIns/AdNetwork");
  settings.country = stored ? stored->country : "US";
  settings.units = stored ? stored->units : OrderedMap<std::string, AdUnitSettings>();
  player = Player::Fingers;
  due.clear();
  // A fixed seed: the same auctions in the same order give the same results after each reset.
  dice.seed(1);
}

std::optional<AdInfo> AdNetwork::Auction(AdKind kind, const std::string& unit, double floor) {
  auto offers = UnitOf(unit);
  auto draw = [this] { return std::uniform_real_distribution<>()(dice); };
  bool isFilled = draw() < offers.fill;
  // Share and creative are drawn even if the load is not filled, so that fill does not shift the
  // later draws.
  double lowest = offers.price.empty() ? 0 : offers.price.front(), share = draw();
  double highest = offers.price.empty() ? 0 : offers.price.back();
  AdInfo ad{.kind = kind, .unit = unit, .network = offers.network, .networkPlacement = offers.network + "/" + unit};
  // With prices from 0.01 to 0.05, a share of 0.5 gives 0.03. A floor of 0.04 lifts that to 0.04;
  // one of 0.06 is above the highest price, so there is no ad.
  ad.revenue = std::max(floor, lowest + share * (highest - lowest));
  ad.creative = "wool-" + std::to_string(dice() % 1000);
  ad.latency = static_cast<int64_t>(offers.delay * 1000);
  ad.expiresAt = Clock::SinceStart() + offers.expiry;
  return isFilled && ad.revenue <= std::max(lowest, highest) ? std::optional(ad) : std::nullopt;
}

void AdNetwork::In(double seconds, std::function<void()> what) {
  due.emplace(Clock::SinceStart() + seconds, std::move(what));
}

void AdNetwork::Advance() {
  // Looks at the earliest entry afresh each time, so an action that calls In with 0 seconds is
  // followed up in the same frame.
  while (!due.empty() && due.begin()->first <= Clock::SinceStart()) {
    auto next = std::move(due.begin()->second);
    // Removed before it runs, as the action may itself change the list through In or Reset.
    due.erase(due.begin());
    Guarded("ad network", next);
  }
}
