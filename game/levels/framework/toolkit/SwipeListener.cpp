/*
 * Names a finger's travel by a letter and raises it for each shown area that holds the finger's
 * start, unless something covers that point. While enabled, it also keeps a longer tap time in
 * force, counted over all holders.
 */
#include "game/levels/framework/toolkit/SwipeListener.hpp"

#include "game/levels/framework/toolkit/SingleTouchController.hpp"

FIELDS(SwipeListener, SwipeAreas, rightWay, wrongWay, OnFingerSwipe)

void SwipeListener::OnEnabled() { longTaps.Allow(); }
void SwipeListener::OnDisabled() { longTaps.Forbid(); }

// Each area that the finger went down on hears of the whole way.
void SwipeListener::OnFingerSwipe(Ref<Finger> finger) {
  if (ScreenLocationUtility::IsCovered(*object, finger->startPosition)) return;
  Vector2 position, scale;
  ScreenLocationUtility::CalculateAdjustments(object, position, scale);
  char way = GetSwipeDirection(finger->Travel());
  for (int i = 0; i < SwipeAreas.Count(); ++i) {
    auto& area = SwipeAreas[i];
    if (!area || !area->IsActiveInHierarchy() ||
        !ScreenLocationUtility::IsInsideRect(*area, finger->startPosition, position, scale))
      continue;
    OnFingerSwipeEvent.RaiseGuarded(way, i);
    if (!rightWay.empty() && rightWay != std::string(1, way)) wrongWay.RaiseGuarded();
  }
}

char SwipeListener::GetSwipeDirection(Vector2 vector) {
  constexpr float Quarter = 90, Reach = 45;
  float angle = std::atan2(vector.x, vector.y) / DegreesToRadians;
  // The angle runs clockwise from up, so a travel to the left gives -90; against 270 the remainder
  // is 0, which makes it 'W'.
  for (int i = 0; i < 4; ++i)
    if (std::fabs(std::remainder(static_cast<float>(i) * Quarter - angle, 360.0f)) <= Reach) return "NESW"[i];
  return 'U';
}

void LongTaps::Allow() {
  constexpr float LongTapTime = 1;
  if (std::exchange(isAllowed, true)) return;
  // Only the first holder stores the old time; a second would store the long one and bring that
  // back at the end.
  if (users++ == 0) previousTapThreshold = std::exchange(Touch::tapTime, LongTapTime);
}

void LongTaps::Forbid() {
  // A Forbid without an Allow before it must not lower the count.
  if (std::exchange(isAllowed, false) && --users == 0) Touch::tapTime = previousTapThreshold;
}
