/*
 * Turns screen places into those of an object on a canvas, and follows one finger at a time on top
 * of that. While enabled, the controller listens to the global touch events; a press makes its
 * finger the current one unless the controller is busy or something else lies in front. The
 * adjustments are taken at the start and again with each accepted press, and derived classes build
 * on the handlers.
 */
#include "game/levels/framework/toolkit/SingleTouchController.hpp"

#include "engine/ui/Hit.hpp"
#include "game/levels/framework/BaseCellManager.hpp"

FIELDS(SingleTouchController)

void ScreenLocationUtility::CalculateAdjustments(const Ref<SceneObject>& currentTransform, Vector2& PositionAdjustment,
                                                 Vector2& ScaleAdjustment) {
  ScaleAdjustment = currentTransform->WorldScale();
  Vector2 place = currentTransform->WorldPosition();
  // Held in canvas units, already divided by the scale, which therefore must not be zero on either
  // axis.
  PositionAdjustment = {place.x / ScaleAdjustment.x, place.y / ScaleAdjustment.y};
}

Vector2 ScreenLocationUtility::GetAdjustedPosition(Vector2 fingerPosition, Vector2 positionAdjustment,
                                                   Vector2 scaleAdjustment) {
  // With a scale of 2 and the object at (400, 300) the adjustment is (200, 150), and a finger at
  // (500, 340) gives (250, 170) less that, so (50, 20).
  return Vector2{fingerPosition.x / scaleAdjustment.x, fingerPosition.y / scaleAdjustment.y} - positionAdjustment;
}

Vector2 ScreenLocationUtility::RescaleVector(Vector2 distance, Vector2 scaleAdjustment) {
  // Both axes are divided by the vertical scale, so the direction of the way is kept.
  return distance / scaleAdjustment.y;
}

bool ScreenLocationUtility::IsInsideRect(const SceneObject& rect, Vector2 fingerPosition, Vector2 positionAdjustment,
                                         Vector2 scaleAdjustment) {
  // The child's place is taken as its middle, and a finger right on the edge counts as inside.
  Vector2 way = GetAdjustedPosition(fingerPosition, positionAdjustment, scaleAdjustment) - rect.LocalPosition();
  return std::fabs(way.x) <= rect.Size().x / 2 && std::fabs(way.y) <= rect.Size().y / 2;
}

bool ScreenLocationUtility::IsCovered(const SceneObject& object, Vector2 fingerPosition) {
  auto level = object.GetUp<BaseCellManager>();
  auto hits = HitTest(fingerPosition);
  // Only the frontmost hit decides; with no hit, or outside a level, nothing covers the object.
  return level && !hits.empty() && !hits[0]->object->IsBelow(*level->object);
}

void SingleTouchController::OnEnabled() {
  // Each handler added here has its removal in OnDisabled; the two lists must stay alike.
  Touch::FingerUp.Add(this, &SingleTouchController::HandleFingerUp);
  Touch::FingerDown.Add(this, &SingleTouchController::HandleFingerDown);
  Touch::FingerTap.Add(this, &SingleTouchController::HandleFingerTap);
}

void SingleTouchController::OnStarted() {
  ScreenLocationUtility::CalculateAdjustments(object, PositionAdjustment, ScaleAdjustment);
}

// Nobody tells it of a finger that lifts meanwhile.
void SingleTouchController::OnDisabled() {
  Touch::FingerUp.Remove(this, &SingleTouchController::HandleFingerUp);
  Touch::FingerDown.Remove(this, &SingleTouchController::HandleFingerDown);
  Touch::FingerTap.Remove(this, &SingleTouchController::HandleFingerTap);
  currentFinger = nullptr;
}

void SingleTouchController::HandleFingerUp(Ref<Finger> finger) {
  // Other fingers may lift without ending what the current one does.
  if (finger == currentFinger) currentFinger = nullptr;
}

void SingleTouchController::HandleFingerDown(Ref<Finger> finger) {
  if (IsBusy() || ScreenLocationUtility::IsCovered(*object, finger->position)) return;
  // This goes through the virtual handler while the old finger is still current, so a derived
  // class can finish with it before the new one takes its place.
  if (currentFinger) HandleFingerUp(currentFinger);
  currentFinger = finger;
  // What it lies on may have moved since it started.
  ScreenLocationUtility::CalculateAdjustments(object, PositionAdjustment, ScaleAdjustment);
}
