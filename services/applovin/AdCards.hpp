#pragma once
#include <functional>

#include "engine/scene/SceneObject.hpp"
#include "services/applovin/AdNetwork.hpp"

// An ad that covers the game, which stands still meanwhile.
class AdCover {
 public:
  bool IsOpen() const { return card != nullptr; }
  // A reward is earned by those who let its time run out. Who taps the ad itself has clicked it.
  void Open(const AdInfo& ad, std::function<void()> onClicked, std::function<void(bool isRewarded)> onClosed);
  void Drop();

 private:
  void Count();
  void Close();

  Ref<SceneObject> card;
  std::function<void(bool)> onClosed;
  AdKind kind = AdKind::Interstitial;
  double openedAt = 0;
};

// A banner or rectangle beside the game.
class AdStrip {
 public:
  // In pixels from the lower left corner.
  void Draw(AdKind kind, Rect area, std::function<void()> onClicked);
  void Drop();

 private:
  Ref<SceneObject> card;
};
