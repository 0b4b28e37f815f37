/*
 * Holds back loads while an ad is blocked, merging them into one, and lets one ad raise another's
 * events as its own.
 */
#include "game/ads/core/Ad.hpp"

namespace PellucorGames::ZandorModule {

void Ad::Load() {
  if (isBlocked) wasAsked = true;
  else LoadNow();
}

void Ad::UnblockLoad() {
  isBlocked = false;
  // Cleared before loading, so that a request made during that load, if it is blocked again, is
  // not lost.
  if (std::exchange(wasAsked, false)) Load();
}

// One member pointer names the event on both sides, so each goes on to its namesake with its
// values.
void Ad::Relay(const Ref<Ad>& other) {
  auto pass = [&]<class... A>(Event<A...> Ad::*event) {
    ((*other).*event).Add(this, [this, event](A... values) { (this->*event).RaiseGuarded(values...); });
  };
  pass(&Ad::FailedToLoad), pass(&Ad::Loaded), pass(&Ad::LoadedStatusChanged), pass(&Ad::Clicked);
  pass(&Ad::FailedToShow), pass(&Ad::Hidden), pass(&Ad::Destroyed), pass(&Ad::Closed), pass(&Ad::Shown);
  pass(&Ad::AdDataObtained), pass(&Ad::RevenueDataObtained), pass(&Ad::ErrorDataObtained);
}

}  // namespace PellucorGames::ZandorModule
