/*
 * Reads the phone's movement in every frame and answers shakes or a certain way of holding it.
 * ShakeListener counts shakes up to a limit, each one a step of the level, while ShakeCall raises
 * an event without a limit. OrientationListener waits for one orientation, then begins its
 * transitions and, if wanted, a step.
 */
#include "engine/animation/Transition.hpp"
#include "engine/core/Needed.hpp"
#include "engine/time/Time.hpp"
#include "game/levels/framework/toolkit/GyroUtility.hpp"
#include "game/levels/framework/toolkit/ShakeListener.hpp"

FIELDS(ShakeListener, ShakeDetectionThreshold, MinShakeInterval, (cellManager, Needed()), shakeCount)

void ShakeListener::OnFrame() {
  bool isShaken = Device::acceleration.Length() >= ShakeDetectionThreshold;
  // One shake gives many strong readings, so those within the interval are passed over. Shaking
  // without a pause counts again after each interval, until counter reaches shakeCount.
  if (!isShaken || counter == shakeCount || Time::unscaledNow < timeSinceLastShake + MinShakeInterval) return;
  timeSinceLastShake = Time::unscaledNow;
  ++counter;
  cellManager->NextStep();
}

// Something happens once the phone is held in a certain way.
class OrientationListener : public Component {
 public:
  void AfterSuccess() {
    BeginTransitions();
    // Stops the watching in OnFrame, or the answer would come again in every frame while the phone
    // is held like this.
    isChangeOriantation = true;
    if (isCallBaseNextStep) cellManager->NextStep();
  }
  void BeginTransitions() { Transitions::BeginSet(effectedObjects); }
  void WaitAndGoToNextStep() {
    constexpr float Pause = 3;
    LaterScaled(this, Pause, [this] { AfterSuccess(); });
  }

  void OnStarted() override {
    if (!cellManager) cellManager = object->GetUp<BaseCellManager>(SkipSelf);
  }
  void OnFrame() override {
    // Unknown, the default, turns the watching off; AfterSuccess then has to be called from
    // elsewhere.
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
       BeginTransitions, WaitAndGoToNextStep)

// Calls with each shake of the phone.
class ShakeCall : public Component {
 public:
  void OnFrame() override {
    constexpr float Threshold = 3.2f, Interval = 0.2f;  // g, seconds
    // After a shake at 10.0 s a strong reading at 10.1 is ignored, and one at 10.3 calls again.
    if (Device::acceleration.Length() < Threshold || Time::unscaledNow < last + Interval) return;
    last = Time::unscaledNow;
    shaken.RaiseGuarded();
  }

 private:
  Event<> shaken;
  double last = 0;

  COMPONENT(ShakeCall, Component)
};
FIELDS(ShakeCall, shaken)
