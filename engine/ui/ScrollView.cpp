#include "engine/ui/ScrollView.hpp"

#include <algorithm>
#include <cmath>

#include "engine/time/Time.hpp"
#include "engine/ui/Canvas.hpp"

namespace engine {

ENUMERATION(ScrollMovement, Unrestricted, Elastic, Clamped)
FIELDS(ScrollView, content, viewport, horizontal, vertical, movement, changed, PROPERTY(VerticalNormalized),
       PROPERTY(HorizontalNormalized), StopMovement)

namespace {

constexpr float SpeedLeftAfterSecond = 0.135f;
constexpr float PullBackTime = 0.1f;  // in which a third of the way back is left
constexpr float SlowestSpeed = 15;

std::vector<ScrollView*>& All() {
  static auto& views = *new std::vector<ScrollView*>;
  return views;
}

// What is dragged beyond the bounds follows more and more slowly.
float Rubber(float beyond, float view) {
  return view <= 0 ? 0 : (1 - 1 / (std::fabs(beyond) * 0.55f / view + 1)) * view * (beyond < 0 ? -1.0f : 1.0f);
}

float Share(float place, float low, float high) { return high - low < 1e-4f ? 1 : (place - low) / (high - low); }

}  // namespace

// Content smaller than the view stays at its upper left.
ScrollView::Bounds ScrollView::GetBounds() const {
  auto& view = View();
  Vector2 viewSize = view.Size(), scale = content->localScale, size = content->Size() * scale;
  // The anchored position at which the content's lower left corner lies on the view's.
  Vector2 atCorner = content->anchoredPosition - (Vector2(content->LocalPosition()) + content->LocalCorner() * scale - view.LocalCorner());
  Vector2 room = viewSize - size;
  Bounds bounds{atCorner + room, atCorner};
  if (room.x > 0) bounds.low.x = bounds.high.x = atCorner.x;
  if (room.y > 0) bounds.low.y = bounds.high.y = atCorner.y + room.y;
  return bounds;
}

// The content moves up to show what is further down.
Vector2 ScrollView::Normalized() const {
  auto bounds = GetBounds();
  Vector2 place = content->anchoredPosition;
  return {Share(-place.x, -bounds.high.x, -bounds.low.x), Share(-place.y, -bounds.high.y, -bounds.low.y)};
}

float ScrollView::VerticalNormalized() const { return wantedY ? *wantedY : content ? Normalized().y : 1; }
float ScrollView::HorizontalNormalized() const { return wantedX ? *wantedX : content ? Normalized().x : 0; }
void ScrollView::SetVerticalNormalized(float share) { wantedY = share, velocity.y = 0; }
void ScrollView::SetHorizontalNormalized(float share) { wantedX = share, velocity.x = 0; }

void ScrollView::CenterOn(Ref<SceneObject> child) {
  if (!content || !child) return;
  auto& view = View();
  Vector2 middle = view.LocalCorner() + view.Size() / 2;
  Vector2 childMiddle = view.ToLocal(child->ToWorld(child->LocalCorner() + child->Size() / 2));
  auto bounds = GetBounds();
  Vector2 way = middle - childMiddle;
  if (horizontal) content->anchoredPosition.x = Clamp(content->anchoredPosition.x + way.x, bounds.low.x, bounds.high.x);
  if (vertical) content->anchoredPosition.y = Clamp(content->anchoredPosition.y + way.y, bounds.low.y, bounds.high.y);
}

void ScrollView::OnEnabled() { All().push_back(this); }
void ScrollView::OnDisabled() {
  std::erase(All(), this);
  isDragging = false;
  velocity = {};
}

void ScrollView::OnBeginDrag(PointerEvent& event) {
  if (!content || !ScreenToLocal(View(), event.pressPosition, grabbed)) return;
  event.isScroll = true;
  isDragging = true;
  grabbedAt = content->anchoredPosition;
  velocity = {};
}

void ScrollView::OnDrag(PointerEvent& event) {
  Vector2 finger;
  if (!isDragging || !content || !ScreenToLocal(View(), event.position, finger)) return;
  Vector2 next = grabbedAt + finger - grabbed, view = View().Size();
  auto bounds = GetBounds();
  auto limit = [&](float place, float low, float high, float size) {
    float inside = Clamp(place, low, high);
    if (movement == ScrollMovement::Unrestricted || place == inside) return place;
    return movement == ScrollMovement::Clamped ? inside : inside + Rubber(place - inside, size);
  };
  if (horizontal) content->anchoredPosition.x = limit(next.x, bounds.low.x, bounds.high.x, view.x);
  if (vertical) content->anchoredPosition.y = limit(next.y, bounds.low.y, bounds.high.y, view.y);
}

void ScrollView::OnEndDrag(PointerEvent&) { isDragging = false, wasDragging = true; }

void ScrollView::ApplyWanted() {
  auto bounds = GetBounds();
  if (wantedX) content->anchoredPosition.x = Lerp(bounds.high.x, bounds.low.x, *wantedX);
  if (wantedY) content->anchoredPosition.y = Lerp(bounds.high.y, bounds.low.y, *wantedY);
  wantedX.reset(), wantedY.reset();
}

void ScrollView::Settle(float& place, float low, float high, float& speed, float time) const {
  if (std::fabs(speed) > SlowestSpeed) {
    speed *= std::pow(SpeedLeftAfterSecond, time);
    place += speed * time;
  } else {
    speed = 0;
  }
  float inside = Clamp(place, low, high);
  if (movement == ScrollMovement::Unrestricted || place == inside) return;
  if (movement == ScrollMovement::Elastic) {
    speed *= 0.5f;
    place = inside + (place - inside) * std::exp(-time / PullBackTime);
    if (std::fabs(place - inside) > 0.5f) return;
  }
  place = inside, speed = 0;
}

void ScrollView::LateStep() {
  if (!content) return;
  if (wantedX || wantedY) ApplyWanted();
  float time = Time::unscaledDt;
  Vector2& place = content->anchoredPosition;
  if (isDragging || std::exchange(wasDragging, false)) {
    if (time > 0) velocity = Lerp(velocity, (place - lastPosition) / time, Clamp(time * 10, 0, 1));
  } else {
    if (place != lastPosition) velocity = {};  // moved by code
    auto bounds = GetBounds();
    if (horizontal) Settle(place.x, bounds.low.x, bounds.high.x, velocity.x, time);
    if (vertical) Settle(place.y, bounds.low.y, bounds.high.y, velocity.y, time);
  }
  Vector2 size = content->Size();
  bool hasMoved = place != lastPosition || size != lastSize;
  lastPosition = place, lastSize = size;
  if (hasMoved) changed.RaiseGuarded(Normalized());
}

void ScrollViews::LateStep() {
  auto& views = All();
  for (size_t i = 0; i < views.size(); ++i) views[i]->LateStep();
}

}  // namespace engine
