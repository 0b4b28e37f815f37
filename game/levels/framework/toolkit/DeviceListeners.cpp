#include "engine/animation/Transition.hpp"
#include "engine/time/Time.hpp"
#include "game/levels/framework/BaseCellManager.hpp"
#include "game/levels/framework/toolkit/GyroUtility.hpp"

// Each shake of the phone solves a step, up to a number of them.
class ShakeListener : public Component {
 public:
  void OnFrame() override {
    bool isShaken = Device::acceleration.Length() >= ShakeDetectionThreshold;
    if (!isShaken || counter == shakeCount || Time::unscaledNow < timeSinceLastShake + MinShakeInterval) return;
    timeSinceLastShake = Time::unscaledNow;
    ++counter;
    cellManager->NextStep();
  }

 private:
  float ShakeDetectionThreshold = 3.2f;  // in g
  float MinShakeInterval = 0.2f;
  Ref<BaseCellManager> cellManager;
  int shakeCount = 1, counter = 0;
  double timeSinceLastShake = 0;

  COMPONENT(ShakeListener, Component)
};
FIELDS(ShakeListener, ShakeDetectionThreshold, MinShakeInterval, cellManager, shakeCount)

// Something happens once the phone is held in a certain way.
class OrientationListener : public Component {
 public:
  void AfterSuccess() {
    BeginTransitions();
    isChangeOriantation = true;
    if (isCallBaseNextStep) cellManager->NextStep();
  }
  void BeginTransitions() { Transitions::BeginSet(effectedObjects); }

  void OnStarted() override {
    if (!cellManager) cellManager = object->GetUp<BaseCellManager>(SkipSelf);
  }
  void OnFrame() override {
    if (isChangeOriantation || targetOrientation == Orientation::Unknown) return;
    if (GyroUtility::GetOrientationFromAccelerometer(0) == targetOrientation) AfterSuccess();
  }

 private:
  Ref<BaseCellManager> cellManager;
  Ref<SceneObject> effectedObjects;
  bool isCallBaseNextStep = false, isChangeOriantation = false;
  Orientation targetOrientation = Orientation::Unknown;

  COMPONENT(OrientationListener, Component)
};
FIELDS(OrientationListener, cellManager, effectedObjects, isCallBaseNextStep, targetOrientation, AfterSuccess,
       BeginTransitions)
