/*
 * Lets one finger draw a line within two corner marks and measures what was drawn.
 * HandleFingerDown begins a stroke and wipes the last one, OnFrame adds a point whenever the
 * finger has gone far enough, and AdditiveUILineRenderer keeps the points and their length.
 * Distances are compared in raw screen places, while the line receives adjusted ones.
 */
#include "game/levels/framework/toolkit/DrawLineController.hpp"

#include <limits>

#include "engine/core/Needed.hpp"

FIELDS(AdditiveUILineRenderer, DrawingLength, ResetPoints)
FIELDS(DrawLineController, (LineRendererGo, Needed()), MinDrawThreshold, LineThickness, LineList, LineCaps,
       (UpRightLimit, Needed()), (DownLeftLimit, Needed()), SetEnabled, MakeDrawingVisible, ResetPoints)

void AdditiveUILineRenderer::ResetPoints() {
  points.clear();
  DrawingLength = 0;
}

void AdditiveUILineRenderer::AddNewPoint(Vector2 aNewPoint) {
  if (!points.empty()) DrawingLength += (aNewPoint - points.back()).Length();
  points.Add(aNewPoint);
}

bool AdditiveUILineRenderer::IsLineFormsCircle(float maxDistanceOfFinishingPoints) const {
  // The length is asked as well, since the ends of a mere dot are close, too. With a limit of 50,
  // a stroke of 30 is no circle, but one of 400 whose ends lie 20 apart is.
  return DrawingLength > maxDistanceOfFinishingPoints && !points.empty() &&
         (points.back() - points.front()).Length() <= maxDistanceOfFinishingPoints;
}

Vector2 AdditiveUILineRenderer::GetCenterOfPoints() const {
  Vector2 sum;
  for (auto& point : points) sum += point;
  // Each point weighs the same, so the centre leans to where points lie closer together.
  return points.empty() ? sum : sum / static_cast<float>(points.Count());
}

float AdditiveUILineRenderer::GetRadius(Vector2 centerPosition) const {
  float sum = 0;
  for (auto& point : points) sum += (point - centerPosition).Length();
  return points.empty() ? 0 : sum / static_cast<float>(points.Count());
}

void DrawLineController::SetEnabled(bool isEnabled) {
  isDrawingAllowed = isEnabled;
  isDrawing = false;
  // Wipes the drawing whether it is switched on or off. It needs line, which OnCreated therefore
  // fetches first.
  line->ResetPoints();
  if (isEnabled) MakeDrawingVisible(true);
}

Vector2 DrawLineController::AdjustScreenPosition(Vector2 screenPosition) const {
  return ScreenLocationUtility::GetAdjustedPosition(screenPosition, PositionAdjustment, ScaleAdjustment);
}

bool DrawLineController::CheckIfPointerInsideLimits(Vector2 aScreenPosition) const {
  Vector2 low = DownLeftLimit->WorldPosition(), high = UpRightLimit->WorldPosition(), p = aScreenPosition;
  return low.x < p.x && p.x < high.x && low.y < p.y && p.y < high.y;
}

float DrawLineController::GetScreenDistance(Vector2 aScreenPosition, bool aGetLastKnownIfNull) const {
  // Infinitely far, so that without a finger no test for nearness succeeds.
  if (!currentFinger && !aGetLastKnownIfNull) return std::numeric_limits<float>::infinity();
  Vector2 from = currentFinger ? currentFinger->position : LastKnownScreenPosition;
  // Takes the screen's scale out again: 200 pixels at a scale of 2 are 100.
  return (from - aScreenPosition).Length() / ScaleAdjustment.y;
}

void DrawLineController::OnCreated() {
  line = LineRendererGo->Get<AdditiveUILineRenderer>();
  SetEnabled(true);
}

void DrawLineController::OnStarted() {
  line->thickness = LineThickness, line->isPairs = LineList, line->roundCaps = LineCaps;
  SingleTouchController::OnStarted();
}

void DrawLineController::OnDisabled() {
  SingleTouchController::OnDisabled();
  isDrawing = false;
  line->ResetPoints();
}

void DrawLineController::HandleFingerDown(Ref<Finger> finger) {
  if (!isDrawingAllowed || !CheckIfPointerInsideLimits(finger->position)) return;
  SingleTouchController::HandleFingerDown(finger);
  // The base class may keep another finger; the stroke of that one must not be wiped.
  if (finger != currentFinger) return;
  line->ResetPoints();
  isDrawing = true;
  ++strokes;
  AddPoint();
}

void DrawLineController::AddPoint() {
  lastDrawn = LastKnownScreenPosition = currentFinger->position;
  line->AddNewPoint(CurrentFingerAdjustedScreenPosition());
}

void DrawLineController::OnFrame() {
  // Outside the limits the stroke ends, but its points stay for judging until the next one begins.
  if (currentFinger && !CheckIfPointerInsideLimits(currentFinger->position)) currentFinger = nullptr;
  // Has to come before currentFinger is read below, as it may just have been cleared.
  isDrawing &= IsInputOn();
  if (!isDrawing) return;
  LastKnownScreenPosition = currentFinger->position;
  // Measured from the last point drawn, not the last frame, so slow movement adds up: with a
  // threshold of 10 and 4 pixels a frame, the third frame adds a point.
  if ((LastKnownScreenPosition - lastDrawn).Length() >= MinDrawThreshold) AddPoint();
}
