/*
 * Moves a piece to a hint's target and back to the place it had when it was created.
 * _activeRoutine holds the one move that may run, so two never pull at the same position. A hint
 * locks dragging, and GoHome or ResetToOrigin unlocks it.
 */
#include "game/minigames/blossom/BlossomDraggable.hpp"

#include <algorithm>

#include "engine/time/Time.hpp"

FIELDS(BlossomDraggable)

void BlossomDraggable::OnCreated() {
  drag = object->Get<Drag>();
  _originalLocalPosition = object->anchoredPosition;
}

Vector2 BlossomDraggable::DrawnSize() const {
  Vector2 room = object->Size();
  auto image = object->Get<Image>();
  if (!image || !image->keepAspect) return room;
  Vector2 picture = image->PreferredSize();
  // A picture of 200 by 100 in a room of 100 by 100 is drawn at half size, 100 by 50.
  return picture.x > 0 && picture.y > 0 ? picture * std::min(room.x / picture.x, room.y / picture.y) : room;
}

Routine BlossomDraggable::MoveTo(Vector2 target, float duration) {
  constexpr float Shortest = 0.01f;
  // Even a duration of zero takes at least one frame.
  duration = std::max(duration, Shortest);
  Vector2 from = object->anchoredPosition;
  for (float t = 0; t < duration; t += Time::dt) {
    object->anchoredPosition = Lerp(from, target, t / duration);
    co_await NextFrame{};
  }
  // The loop ends short of the target, as t stays below the duration inside it.
  object->anchoredPosition = target;
}

Handle BlossomDraggable::PlayHintStep(const HintStep& step) {
  CancelReturn();
  drag->EndDrag();
  drag->interactable = false;
  return _activeRoutine = Start(ShowHint(step));
}

// Takes the step by value, because the routine lives on after the caller's reference may be gone.
Routine BlossomDraggable::ShowHint(HintStep step) {
  co_await MoveTo(step.targetLocalPosition, step.hintTravelDuration);
  co_await Seconds{step.hintHoldDuration};
}

void BlossomDraggable::ReturnToOrigin(float duration) {
  CancelReturn();
  _activeRoutine = Start(GoHome(duration));
}

Routine BlossomDraggable::GoHome(float duration) {
  co_await MoveTo(_originalLocalPosition, duration);
  // Not reached when the move is stopped midway; dragging then stays as it was until another
  // return or reset.
  drag->interactable = true;
}

void BlossomDraggable::ResetToOrigin() {
  CancelReturn();
  drag->EndDrag();
  drag->interactable = true;
  object->anchoredPosition = _originalLocalPosition;
}
