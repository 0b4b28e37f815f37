#include "engine/touch/Drag.hpp"

#include "engine/scene/SceneObject.hpp"

namespace engine {

FIELDS(Drag, target, interactable, clampX, clampY, minX, maxX, minY, maxY, begin, end, EndDrag)
FIELDS(TapGesture, tapped)
FIELDS(SwipeGesture, swiped)

void Drag::OnBeginDrag(PointerEvent& event) {
  event.isPassedOn = !MayDrag(event);
  if (event.isPassedOn) return;
  isDragging = true;
  currentPosition = Target().WorldPosition();
  begin.RaiseGuarded();
}

void Drag::OnDrag(PointerEvent& event) {
  if (isDragging && MayDrag(event)) Step(event);
}

void Drag::OnEndDrag(PointerEvent&) { EndDrag(); }

void Drag::EndDrag() {
  if (!isDragging) return;
  isDragging = false;
  end.RaiseGuarded();
}

void Drag::Step(PointerEvent& event) {
  currentPosition += event.delta;
  auto& moved = Target();
  moved.SetWorldPosition(currentPosition);
  if (!clampX && !clampY) return;
  Vector3 place = moved.LocalPosition();
  if (clampX) place.x = Clamp(place.x, minX, maxX);
  if (clampY) place.y = Clamp(place.y, minY, maxY);
  moved.SetLocalPosition(place);
}

void Drag::CopyFrom(Ref<Drag> other) {
  interactable = other->interactable;
  clampX = other->clampX, clampY = other->clampY;
  minX = other->minX, maxX = other->maxX, minY = other->minY, maxY = other->maxY;
}

void TapGesture::OnPointerClick(PointerEvent& event) {
  auto& finger = *event.finger;
  if (finger.Travel().Length() <= Touch::TapDistance && finger.age <= Touch::tapTime) tapped.RaiseGuarded(event.finger);
}

void SwipeGesture::OnEnabled() { Touch::FingerSwipe.Add(this, &SwipeGesture::OnSwipe); }
void SwipeGesture::OnDisabled() { Touch::FingerSwipe.Remove(this, &SwipeGesture::OnSwipe); }

}  // namespace engine
