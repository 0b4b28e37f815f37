#pragma once
#include "engine/core/Event.hpp"

// Serves a request for a rewarded video by whichever ad pays more: now and then an interstitial, with the same reward.
namespace PellucorGames::ZandorModule::ZandorFullscreenAdWrapper {

struct DecisionParams {
  bool InterstitialLoaded = false, RewardedVideoLoaded = false, RewardedRevenueIsHigher = false,
       InterstitialForRewardedCountExceeded = false, IsRewardedShown = false;
};
inline Event<DecisionParams> OnDecision;

// With the facades. Does nothing where it is switched off: then all requests get a rewarded video.
void Initialize();
bool IsInitialized();
// One of the two is called.
void ShowFullscreenAd(std::function<void()> success, std::function<void()> fail, const std::string& adTag);

}  // namespace PellucorGames::ZandorModule::ZandorFullscreenAdWrapper
