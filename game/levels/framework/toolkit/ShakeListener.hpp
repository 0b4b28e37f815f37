#pragma once
#include "game/levels/framework/BaseCellManager.hpp"

// Each shake of the phone solves a step, up to a number of them.
class ShakeListener : public Component {
 public:
  int shakeCount = 1;  // negative: all count

  void OnFrame() override;

 private:
  float ShakeDetectionThreshold = 3.2f;  // in g
  float MinShakeInterval = 0.2f;
  Ref<BaseCellManager> cellManager;
  int counter = 0;
  double timeSinceLastShake = 0;

  COMPONENT(ShakeListener, Component)
};
