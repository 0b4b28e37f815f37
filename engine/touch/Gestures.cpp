/*
 * Works out pinches, twists and swipes of several fingers and applies the first two to the object.
 * Finger lists fill and empty through events heard between enabling and disabling; in each frame
 * the newest two fingers that count are compared with where they stood before this frame's delta.
 * What the mouse asks for waits in one record shared by all gestures, holds for a single frame and
 * is joined to what the fingers did. A Selectable on the same object narrows which fingers and
 * mouse places count.
 */
#include "engine/touch/Gestures.hpp"

#include "engine/time/Time.hpp"
#include "engine/touch/Drag.hpp"
#include "engine/ui/Canvas.hpp"
#include "engine/ui/Hit.hpp"

namespace engine {

FIELDS(Selectable, deselectOnUp, isolateFingers, selected, Deselect)
FIELDS(TwoFingerGesture, movesObject)
FIELDS(PinchGesture, minScale, maxScale, pinched)
FIELDS(TwistGesture, clamps, minAngle, maxAngle, stillMiddle, twisted)
FIELDS(MultiSwipeGesture, fingerCount, swiped)

namespace {

struct MouseGesture {
  int64_t frame = -1;
  Vector2 place;
  float ratio = 1, degrees = 0;
};
MouseGesture pending;

// The first call in a frame starts a fresh record and fixes its place; later ones in that frame
// add to it, so ratios of 1.1 and 1.2 make 1.32.
MouseGesture& Pending(Vector2 place) {
  if (pending.frame != Time::frame + 1) pending = {Time::frame + 1, place};
  return pending;
}

// Signed, from cross and dot product: (1, 0) to (0, 1) gives 90. It stays within 180 either way,
// so no step needs wrapping.
float DegreesBetween(Vector2 before, Vector2 now) {
  return std::atan2(before.x * now.y - before.y * now.x, before.x * now.x + before.y * now.y) / DegreesToRadians;
}

// How the last two fingers lie to each other, before and after this frame.
struct Spread {
  explicit Spread(const List<Ref<Finger>>& fingers) {
    if (fingers.Count() < 2) return;
    auto &one = *fingers[fingers.Count() - 2], &other = *fingers[fingers.Count() - 1];
    Vector2 now = other.position - one.position, before = now - (other.delta - one.delta);
    degrees = DegreesBetween(before, now);
    // From 100 pixels apart to 110 gives 1.1. At a pixel or less the quotient would leap, so the
    // ratio stays 1.
    if (now.Length() > 1 && before.Length() > 1) ratio = now.Length() / before.Length();
  }
  float ratio = 1, degrees = 0;
};

}  // namespace

void Gestures::Pinch(Vector2 place, float ratio) { Pending(place).ratio *= ratio; }
void Gestures::Twist(Vector2 place, float degrees) { Pending(place).degrees += degrees; }

void Selectable::OnEnabled() { Touch::FingerUp.Add(this, &Selectable::OnFingerUp); }
void Selectable::OnDisabled() {
  Touch::FingerUp.Remove(this, &Selectable::OnFingerUp);
  fingers.clear(), isSelected = false;
}

void Selectable::OnPointerDown(PointerEvent& event) {
  fingers.Add(event.finger);
  if (!std::exchange(isSelected, true)) selected.RaiseGuarded(event.finger);
}

void Selectable::OnFingerUp(Ref<Finger> finger) {
  if (fingers.Remove(finger) && fingers.empty() && deselectOnUp) isSelected = false;
}

void TwoFingerGesture::OnEnabled() {
  Touch::FingerDown.Add(this, &TwoFingerGesture::OnFingerDown);
  Touch::FingerUp.Add(this, &TwoFingerGesture::OnFingerUp);
}
void TwoFingerGesture::OnDisabled() {
  Touch::FingerDown.Remove(this, &TwoFingerGesture::OnFingerDown);
  Touch::FingerUp.Remove(this, &TwoFingerGesture::OnFingerUp);
  // No lift is heard from here on, so a finger left in the list would go on counting.
  fingers.clear();
}

List<Ref<Finger>> TwoFingerGesture::Fingers() const {
  constexpr float LongBefore = 2;
  auto selectable = object->Get<Selectable>();
  if (selectable && !selectable->IsSelected()) return {};
  auto counting = selectable && selectable->isolateFingers ? selectable->Fingers() : fingers;
  if (counting.Count() < 2) return counting;
  // Who has rested beside it since long before the last one came only holds the phone.
  std::erase_if(counting, [this, since = counting.back()->age + LongBefore](auto& finger) {
    bool isStill = finger->Travel().Length() <= Touch::TapDistance;
    // If the newest came 1 second ago, one that has been down for over 3, off the object and
    // within 15 pixels of its start, is dropped.
    return isStill && finger->age > since && Distance(*object, finger->startPosition) > 0;
  });
  return counting;
}

bool TwoFingerGesture::Takes(Vector2 place) const {
  if (pending.frame != Time::frame) return false;
  auto selectable = object->Get<Selectable>();
  if (!selectable) return true;
  auto hits = HitTest(place);
  return !hits.empty() && hits[0]->object->GetUp<Selectable>() == selectable;
}

void PinchGesture::OnFrame() {
  float ratio = Spread(Fingers()).ratio;
  if (Takes(pending.place)) ratio *= pending.ratio;
  if (ratio == 1) return;
  auto& scale = object->localScale;
  // Only the size is clamped and the sign put back, so a mirrored object stays mirrored: -2 at
  // ratio 1.5 and a maximum of 2.5 becomes -2.5.
  auto within = [&](float side) { return std::copysign(Clamp(std::fabs(side) * ratio, minScale, maxScale), side); };
  if (movesObject) scale = {within(scale.x), within(scale.y), scale.z};
  pinched.RaiseGuarded(ratio);
}

// However far the object has turned since, the finger began in the circle around it.
float TwistGesture::TurnedBy(const Finger& finger) const {
  // All points are taken in the parent's space, because the object's own turns along with it.
  Vector2 start, before, now, middle = object->LocalPosition();
  auto parent = object->Parent();
  if (!parent || object->Get<Drag>()) return 0;
  if (!ScreenToLocal(*parent, finger.startPosition, start) || !ScreenToLocal(*parent, finger.position, now)) return 0;
  if (!ScreenToLocal(*parent, finger.position - finger.delta, before)) return 0;
  // In a long frame it may get from one side to the other.
  Vector2 way = now - before, there = middle - before;
  // Where on its way the finger came nearest to the middle: from (-50, 10) to (50, 10) around (0,
  // 0) the share is 0.5 and the distance 10, though both ends are 51 away.
  float share = Clamp((there.x * way.x + there.y * way.y) / (way.x * way.x + way.y * way.y), 0, 1);
  if ((there - way * share).Length() < stillMiddle) return 0;
  float radius = object->Size().Length() / 2 * std::fabs(object->localScale.x);
  return (start - middle).Length() > radius ? 0 : DegreesBetween(before - middle, now - middle);
}

void TwistGesture::OnFrame() {
  auto fingers = Fingers();
  float degrees = fingers.Count() == 1 ? TurnedBy(*fingers[0]) : Spread(fingers).degrees;
  if (Takes(pending.place)) degrees += pending.degrees;
  if (degrees == 0) return;
  auto angles = object->LocalAngles();
  float turned = angles.z + degrees;
  // Brings the angle to within half a turn of the range's centre before clamping. For 0 to 90, 359
  // becomes -1 and clamps to 0; without this it would jump to 90.
  if (clamps) turned = std::remainder(turned - (minAngle + maxAngle) / 2, 360.0f) + (minAngle + maxAngle) / 2;
  if (movesObject) object->SetLocalAngles({angles.x, angles.y, clamps ? Clamp(turned, minAngle, maxAngle) : turned});
  twisted.RaiseGuarded(degrees);
}

void MultiSwipeGesture::OnEnabled() { Touch::FingerSwipe.Add(this, &MultiSwipeGesture::OnSwipe); }
void MultiSwipeGesture::OnDisabled() {
  Touch::FingerSwipe.Remove(this, &MultiSwipeGesture::OnSwipe);
  ways.clear();
}

void MultiSwipeGesture::OnSwipe(Ref<Finger> finger) {
  // The limit is for the pause between one swipe and the next, not for the whole group.
  if (Time::unscaledNow - since > Touch::tapTime) ways.clear();
  since = Time::unscaledNow;
  ways.Add(finger->Travel());
  if (ways.Count() < fingerCount) return;
  Vector2 way;
  // The list is emptied before the event, so the next swipe starts a new group. Longer swipes
  // weigh more in the sum.
  for (auto& part : std::exchange(ways, {})) way += part;
  float degrees = std::atan2(way.x, way.y) / DegreesToRadians;
  swiped.RaiseGuarded(degrees < 0 ? degrees + 360 : degrees);
}

}  // namespace engine
