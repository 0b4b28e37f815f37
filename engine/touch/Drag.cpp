#include "engine/touch/Drag.hpp"

#include "engine/time/Time.hpp"
#include "engine/ui/Canvas.hpp"

namespace engine {

FIELDS(Drag, target, interactable, clampX, clampY, minX, maxX, minY, maxY, begin, end, EndDrag)
FIELDS(TapGesture, tapped)
FIELDS(SwipeGesture, fromHere, swiped)

void Drag::OnBeginDrag(PointerEvent& event) {
  event.isPassedOn = !MayDrag(event) || (!isDragging && WasTakenFrom(*event.finger));
  if (event.isPassedOn || isDragging) return;
  isDragging = true;
  finger = event.finger;
  begin.RaiseGuarded();
  // Only now: listeners may have lifted the object to another parent.
  currentPosition = Target().anchoredPosition;
}

void Drag::OnDrag(PointerEvent& event) {
  event.isPassedOn = !isDragging;
  if (!isDragging || event.finger != finger || !MayDrag(event)) return;
  moveTime = Time::unscaledNow;
  Step(event);
}

// Another finger has dragged it away since this one went down.
bool Drag::WasTakenFrom(const Finger& other) const {
  constexpr double Instant = 0.001;
  return moveTime > Time::unscaledNow - other.age + Instant;
}

void Drag::OnEndDrag(PointerEvent& event) {
  if (event.finger == finger) EndDrag();
}

void Drag::EndDrag() {
  if (!isDragging) return;
  isDragging = false;
  end.RaiseGuarded();
}

void Drag::Step(PointerEvent& event) {
  if (target.WasDestroyed()) return;
  auto& moved = Target();
  Vector2 from, to;
  if (!moved.Parent() || !ScreenToLocal(*moved.Parent(), event.position - event.delta, from) ||
      !ScreenToLocal(*moved.Parent(), event.position, to))
    return;
  currentPosition += to - from;
  moved.anchoredPosition = {clampX ? Clamp(currentPosition.x, minX, maxX) : currentPosition.x,
                            clampY ? Clamp(currentPosition.y, minY, maxY) : currentPosition.y};
}

void TapGesture::OnPointerClick(PointerEvent& event) {
  auto& finger = *event.finger;
  if (finger.Travel().Length() <= Touch::TapDistance && finger.age <= Touch::tapTime) tapped.RaiseGuarded(event.finger);
}

void SwipeGesture::OnEnabled() { Touch::FingerDown.Add(this, &SwipeGesture::OnFingerDown); }
void SwipeGesture::OnDisabled() {
  Touch::FingerDown.Remove(this, &SwipeGesture::OnFingerDown);
  fingers.clear();
}

void SwipeGesture::OnFingerDown(Ref<Finger> finger) {
  fingers.Remove(finger);  // from its last time
  if (!fromHere || Distance(*object, finger->position) == 0) fingers.Add(finger);
}

void SwipeGesture::OnFrame() {
  for (auto& finger : List(fingers)) {
    bool isSwipe = finger->Travel().Length() >= Touch::SwipeDistance;
    if (!isSwipe && finger->isDown) continue;
    fingers.Remove(finger);
    if (isSwipe) swiped.RaiseGuarded(finger);
  }
}

}  // namespace engine
