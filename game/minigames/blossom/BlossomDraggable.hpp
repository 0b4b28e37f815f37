#pragma once
#include "engine/touch/Drag.hpp"
#include "engine/ui/Widgets.hpp"

class BlossomDraggable;

struct HintStep {
  Ref<BlossomDraggable> draggable;
  Vector2 targetLocalPosition;
  float hintTravelDuration = 0.6f, hintHoldDuration = 1;
};

// A petal or leaf that hides letters. Players push it aside.
class BlossomDraggable : public Component {
 public:
  // Each of them ends the move before it. What a hint has moved cannot be dragged until it is home again.
  Handle PlayHintStep(const HintStep& step);
  void ReturnToOrigin(float duration);
  void ResetToOrigin();
  void CancelReturn() { _activeRoutine.Stop(); }

  bool IsDragging() const { return drag->isDragging; }
  // What is seen of it, as its parent has it.
  Vector2 Place() const { return object->anchoredPosition; }
  Vector2 DrawnSize() const;

  void OnCreated() override;
  void OnDisabled() override { ResetToOrigin(); }

 private:
  Routine MoveTo(Vector2 target, float duration);
  Routine ShowHint(HintStep step);
  Routine GoHome(float duration);

  Ref<Drag> drag;
  Vector2 _originalLocalPosition;
  Handle _activeRoutine;

  COMPONENT(BlossomDraggable, Component)
};
