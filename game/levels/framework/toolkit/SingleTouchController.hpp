#pragma once
#include "engine/scene/Component.hpp"
#include "engine/touch/Touch.hpp"

// Between places of the screen and those seen from an object of a canvas.
namespace ScreenLocationUtility {

void CalculateAdjustments(const Ref<SceneObject>& currentTransform, Vector2& PositionAdjustment,
                          Vector2& ScaleAdjustment);
Vector2 GetAdjustedPosition(Vector2 fingerPosition, Vector2 positionAdjustment, Vector2 scaleAdjustment);
// A way on the screen in units of the canvas.
Vector2 RescaleVector(Vector2 distance, Vector2 scaleAdjustment);
// Whether the finger is on a child of the object that the adjustments belong to.
bool IsInsideRect(const SceneObject& rect, Vector2 fingerPosition, Vector2 positionAdjustment, Vector2 scaleAdjustment);

// Whether something that is not the object's level lies there in front, such as a button of the game or a popup.
bool IsCovered(const SceneObject& object, Vector2 fingerPosition);

}  // namespace ScreenLocationUtility

// Base of what follows one finger anywhere on the screen.
class SingleTouchController : public Component {
 public:
  Vector2 PositionAdjustment, ScaleAdjustment{1, 1};

  void OnEnabled() override;
  void OnStarted() override;
  void OnDisabled() override;

  virtual void HandleFingerUp(Ref<Finger> finger);
  // A finger that only rests on the screen gives way to the next one; no further finger spoils what one is doing.
  virtual void HandleFingerDown(Ref<Finger> finger);
  virtual void HandleFingerTap(Ref<Finger> finger) { (void)finger; }

 protected:
  virtual bool IsBusy() const { return currentFinger && currentFinger->Travel().Length() > Touch::TapDistance; }

  Ref<Finger> currentFinger;

  COMPONENT(SingleTouchController, Component)
};
