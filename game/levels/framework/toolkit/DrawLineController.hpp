#pragma once
#include "engine/ui/LineGraphic.hpp"
#include "game/levels/framework/toolkit/SingleTouchController.hpp"

// A line that grows point by point, and knows what it looks like.
class AdditiveUILineRenderer : public LineGraphic {
 public:
  float DrawingLength = 0;

  void ResetPoints();
  void AddNewPoint(Vector2 aNewPoint);
  bool IsLineFormsCircle(float maxDistanceOfFinishingPoints) const;
  Vector2 GetCenterOfPoints() const;
  float GetRadius(Vector2 centerPosition) const;

  COMPONENT(AdditiveUILineRenderer, LineGraphic)
};

// The player draws with a finger inside an area. Level scripts ask it what was drawn.
//   "DrawLineController": {"LineRendererGo": "line", "UpRightLimit": "top", "DownLeftLimit": "low"}
// The line's object lies at the middle of the controller's; the corners of the area are objects anywhere.
class DrawLineController : public SingleTouchController {
 public:
  // Clears the line as well.
  void SetEnabled(bool isEnabled);
  bool IsEnabled() const { return isDrawingAllowed; }
  bool IsLineStarted() const { return line->points.Count() > 1; }
  bool IsInputOn() const { return currentFinger && isDrawingAllowed; }
  int Strokes() const { return strokes; }  // that have begun, also when a finger takes over from one that rested
  Vector2 LastKnownScreenPosition;

  Vector2 CurrentFingerAdjustedScreenPosition() const { return AdjustScreenPosition(currentFinger->position); }
  Vector2 AdjustScreenPosition(Vector2 screenPosition) const;
  bool CheckIfPointerInsideLimits(Vector2 aScreenPosition) const;
  // From the finger, in units of the canvas; endless without one, unless the last known place serves.
  float GetScreenDistance(Vector2 aScreenPosition, bool aGetLastKnownIfNull) const;
  bool IsInsideTarget(Vector2 aScreenPosition, float aRadius, bool aGetLastKnownIfNull) const {
    return aRadius >= GetScreenDistance(aScreenPosition, aGetLastKnownIfNull);
  }
  void MakeDrawingVisible(bool setVisible) { line->color.a = setVisible ? 1 : 0; }
  void ResetPoints() { line->ResetPoints(); }
  bool IsLineFormsCircle(float distance) const { return line->IsLineFormsCircle(distance); }
  Vector2 GetCenterOfPoints() const { return line->GetCenterOfPoints(); }
  float GetRadius(Vector2 centerPosition) const { return line->GetRadius(centerPosition); }

  void OnCreated() override;
  void OnStarted() override;
  void OnFrame() override;
  void OnDisabled() override;
  void HandleFingerDown(Ref<Finger> finger) override;

 protected:
  bool IsBusy() const override { return currentFinger && IsLineStarted(); }

 private:
  void AddPoint();

  Ref<SceneObject> LineRendererGo;
  float MinDrawThreshold = 100;  // pixels of the screen between two points
  float LineThickness = 20;
  bool LineList = false, LineCaps = true;
  Ref<SceneObject> UpRightLimit, DownLeftLimit;

  Ref<AdditiveUILineRenderer> line;
  bool isDrawingAllowed = false, isDrawing = false;
  int strokes = 0;
  Vector2 lastDrawn;  // on the screen

  COMPONENT(DrawLineController, SingleTouchController)
};
