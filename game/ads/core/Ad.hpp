#pragma once
#include "game/ads/core/AdRecords.hpp"
#include "services/applovin/MaxSdk.hpp"

namespace PellucorGames::ZandorModule {

struct AdState {
  bool isEnabled = false, isLoaded = false, isLoading = false, isShowing = false, isDestroyed = false;
  // Of the latest load, and until its end has been told of the ad that was shown. None before the first load.
  Ref<AdDTO> ad;
  Ref<AdRevenueDTO> revenue;
  Ref<AdErrorDTO> error;
};

// Whatever can be loaded and shown: one unit of a network, several that look like one, or a format's face to the game.
class Ad : public Shared {
 public:
  Event<> FailedToLoad, Loaded, LoadedStatusChanged, Clicked, FailedToShow, Hidden, Destroyed;
  Event<bool> Closed;  // whether it was watched
  Event<Ref<AdDTO>> Shown, AdDataObtained;
  Event<Ref<AdDTO>, Ref<AdRevenueDTO>> RevenueDataObtained;
  Event<Ref<AdDTO>, Ref<AdErrorDTO>> ErrorDataObtained;

  virtual AdState State() const = 0;
  virtual void Initialize() = 0;
  virtual void Show(const std::string& tag) = 0;
  virtual void Hide() {}
  virtual void Destroy() {}

  // While it is blocked, one load is remembered and made afterwards.
  void Load();
  void BlockLoad() { isBlocked = true; }
  void UnblockLoad();

 protected:
  virtual void LoadNow() = 0;
  // Raises here what the other one raises.
  void Relay(const Ref<Ad>& other);

 private:
  bool isBlocked = false, wasAsked = false;
};

}  // namespace PellucorGames::ZandorModule
