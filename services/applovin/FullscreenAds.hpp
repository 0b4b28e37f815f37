#pragma once
#include "engine/scene/SceneObject.hpp"
#include "services/StandIn.hpp"

enum class FullscreenAd { Interstitial, Rewarded };

// The ad network's ads that cover the whole game. The stand-in draws a card that the player closes.
class FullscreenAds : public StandIn {
 public:
  static FullscreenAds& Instance();

  bool IsReady(FullscreenAd format) const;
  // The game stands still until the ad has gone. The answer tells whether it was watched to its end.
  void Show(FullscreenAd format, const std::string& placement, std::function<void(bool isWatched)> onHidden);
  bool IsShowing() const { return card != nullptr; }

 private:
  FullscreenAds() : StandIn("AppLovin") {}
  void Hide();

  Ref<engine::SceneObject> card;
};
