/*
 * Turns pointer events and finger movement into drags, taps and swipes. A drag belongs to the
 * finger that began it and moves its target by that finger's steps until EndDrag. Swipes are found
 * by looking each frame at the fingers noted when they went down; after a swipe, a finger is
 * followed further for turns if someone listens for them.
 */
#include "engine/touch/Drag.hpp"

#include "engine/time/Time.hpp"
#include "engine/ui/Canvas.hpp"

namespace engine {

FIELDS(Drag, target, interactable, clampX, clampY, minX, maxX, minY, maxY, begin, end, EndDrag)
FIELDS(TapGesture, slip, tapped)
FIELDS(SwipeGesture, fromHere, swiped, turned)

namespace {

// Up, down, left or right.
Vector2 AxisOf(Vector2 way) {
  // A tie counts as vertical: {3, 3} gives {0, 1}.
  bool isAcross = std::fabs(way.x) > std::fabs(way.y);
  return isAcross ? Vector2{std::copysign(1.0f, way.x), 0} : Vector2{0, std::copysign(1.0f, way.y)};
}

}  // namespace

void Drag::OnBeginDrag(PointerEvent& event) {
  event.isPassedOn = !MayDrag(event) || (!isDragging && WasTakenFrom(*event.finger));
  if (event.isPassedOn || isDragging) return;
  isDragging = true;
  finger = event.finger;
  begin.RaiseGuarded();
  // Makes the next Step read the target's position afresh, as it may have moved since the last
  // drag.
  heldIn = nullptr;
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
  // At time 10 a finger of age 2 went down at 8: a last move at 9 took the drag from it, one at 7
  // did not.
  return moveTime > Time::unscaledNow - other.age + Instant;
}

void Drag::OnEndDrag(PointerEvent& event) {
  if (event.finger == finger) EndDrag();
}

void Drag::EndDrag() {
  if (!isDragging) return;
  // Cleared before the event, so that a listener that calls EndDrag again does nothing.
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
  // It may also be lifted to another parent on its way.
  if (heldIn != moved.Parent()) heldIn = moved.Parent(), currentPosition = moved.anchoredPosition;
  // Kept without the limits: with maxX 100, a finger that pulls to 130 and goes back by 20 is at
  // 110, and the target still stays at 100.
  currentPosition += to - from;
  moved.anchoredPosition = {clampX ? Clamp(currentPosition.x, minX, maxX) : currentPosition.x,
                            clampY ? Clamp(currentPosition.y, minY, maxY) : currentPosition.y};
}

void TapGesture::OnPointerClick(PointerEvent& event) {
  float travel = event.finger->Travel().Length();
  bool isTap = travel <= Touch::TapDistance && event.finger->age <= Touch::tapTime;
  // A press too long or too far for a tap still counts while it travels less than slip; with a
  // slip of 0 only taps do.
  if (isTap || travel < slip) tapped.RaiseGuarded(event.finger);
}

void SwipeGesture::OnEnabled() { Touch::FingerDown.Add(this, &SwipeGesture::OnFingerDown); }
void SwipeGesture::OnDisabled() {
  Touch::FingerDown.Remove(this, &SwipeGesture::OnFingerDown);
  fingers.clear(), strokes.clear();
}

void SwipeGesture::OnFingerDown(Ref<Finger> finger) {
  Forget(finger);  // from its last time
  if (!fromHere || Distance(*object, finger->position) == 0) fingers.Add(finger);
}

void SwipeGesture::Forget(const Ref<Finger>& finger) {
  fingers.Remove(finger);
  std::erase_if(strokes, [&](auto& stroke) { return stroke.finger == finger; });
}

void SwipeGesture::OnFrame() {
  FollowTurns();
  for (auto& finger : List(fingers)) {
    bool isSwipe = finger->Travel().Length() >= Touch::SwipeDistance;
    // A finger lifted short of the distance is dropped silently; one lifted beyond it still makes
    // a swipe.
    if (!isSwipe && finger->isDown) continue;
    fingers.Remove(finger);
    if (!isSwipe) continue;
    if (turned.HasListeners()) strokes.push_back({finger, finger->startPosition, AxisOf(finger->Travel())});
    swiped.RaiseGuarded(finger);
  }
}

void SwipeGesture::FollowTurns() {
  // Gathered first and raised last, since a listener may change the strokes, for instance by
  // disabling this gesture.
  List<Ref<Finger>> turns;
  for (auto& stroke : strokes) {
    if (!HasTurned(stroke)) continue;
    auto turn = New<Finger>();
    turn->startPosition = stroke.end, turn->position = stroke.finger->position;
    turns.Add(turn);
  }
  std::erase_if(strokes, [](auto& stroke) { return !stroke.finger->isDown; });
  for (auto& turn : turns) turned.RaiseGuarded(turn);
}

// The string is long enough to smooth what trembles, and the hook at the end of a flick.
bool SwipeGesture::HasTurned(Stroke& stroke) {
  constexpr float StringLength = 2 * Touch::SwipeDistance, Clear = 0.5f;  // within 29 degrees
  Vector2 string = stroke.finger->position - stroke.end;
  if (string.Length() < StringLength) return false;
  Vector2 way = string / string.Length(), axis = AxisOf(way);
  // The end is pulled along behind the finger: with a length of 2, an end at 0 and the finger at
  // 3, it comes to 1. Going back shows as a turn only when the finger reaches -1.
  stroke.end = stroke.finger->position - way * StringLength;
  // A slanting way keeps the old axis until it comes clearly near another.
  if (axis == stroke.axis || (way - axis).Length() > Clear) return false;
  stroke.axis = axis;
  return true;
}

}  // namespace engine
