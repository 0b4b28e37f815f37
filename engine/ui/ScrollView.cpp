/*
 * Moves a content rect inside a view by finger, by momentum or by code. Drag events write the
 * position at once and add up the way in dragged; the late step turns that into velocity, and once
 * no finger holds the content, it lets it glide and brings it back within its bounds. It also
 * raises changed when place or size differ from the last step. A normalized position set by code
 * is kept as a wish and applied once more in the late step, since the content's size may have
 * changed by then.
 */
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
constexpr float SlowestSpeed = 15;
constexpr float PullBackTime = 0.1f;  // in which a third of the way back is left
constexpr float BrakeTime = 0.024f;   // in which a third of the speed is left beyond the bounds
constexpr float Nothing = 0.01f;      // units: so little beyond the bounds is left as it was written

std::vector<ScrollView*>& All() {
  static auto& views = *new std::vector<ScrollView*>;
  return views;
}

// What is dragged beyond the bounds follows more and more slowly.
constexpr float Softness = 0.55f;
// Nearly follows at first and never reaches the view's size: in a view of 1000, a way of 100 gives
// about 52 and a way of 1000 about 355.
float Rubber(float way, float view) {
  return view <= 0 ? 0 : (1 - 1 / (std::fabs(way) * Softness / view + 1)) * view * (way < 0 ? -1.0f : 1.0f);
}
// The way of a finger that would have brought it there.
float WayBeyond(float beyond, float view) {
  // Inverts Rubber, so 52 in a view of 1000 gives about 100 again. The cap keeps 1 - share from
  // reaching zero.
  float share = view <= 0 ? 0 : std::min(std::fabs(beyond) / view, 0.99f);
  return share / (1 - share) * view / Softness * (beyond < 0 ? -1.0f : 1.0f);
}

}  // namespace

SceneObject& ScrollView::View() const {
  auto parent = content->ParentPointer();
  return viewport ? *viewport : parent ? *parent : *object;
}

// Content smaller than the view stays where its pivot wants it.
ScrollView::Bounds ScrollView::GetBounds() const {
  auto& view = View();
  Vector2 scale = content->localScale, room = view.Size() - content->Size() * scale;
  // The anchored position at which both lower left corners meet.
  Vector2 atCorner = view.LocalCorner() - content->LocalCorner() * scale - content->AnchorPoint();
  // For content larger than the view the room is negative: a view of 500 and content of 800 give
  // bounds from atCorner - 300 to atCorner.
  Bounds bounds{atCorner + room, atCorner};
  // Both bounds become one place, so there is nothing to scroll; a pivot of 0 keeps the content at
  // the left, 1 at the right.
  if (room.x > 0) bounds.low.x = bounds.high.x = atCorner.x + room.x * content->pivot.x;
  if (room.y > 0) bounds.low.y = bounds.high.y = atCorner.y + room.y * content->pivot.y;
  return bounds;
}

float ScrollView::Normalized(Axis axis, float ifAllFits) const {
  if (!content) return ifAllFits;
  auto bounds = GetBounds();
  float way = bounds.high.*axis - bounds.low.*axis;
  // The share runs against the position: with bounds from -300 to 0, a position of -75 gives 0.25.
  // Vertically, 0 shows the bottom and 1 the top. The check also prevents a division by zero.
  return way < Nothing ? ifAllFits : (bounds.high.*axis - content->anchoredPosition.*axis) / way;
}

void ScrollView::SetNormalized(Axis axis, float share, std::optional<Wish>& wish) {
  if (!content) return;
  auto bounds = GetBounds();
  velocity.*axis = 0;
  content->anchoredPosition.*axis = Lerp(bounds.high.*axis, bounds.low.*axis, share);
  // Stores the resulting place with the share, so that IsOpen can tell whether something else has
  // moved the content since.
  wish = {share, content->anchoredPosition.*axis};
}

// Unless another place was written since.
bool ScrollView::IsOpen(Axis axis, const std::optional<Wish>& wish) const {
  return wish && content && wish->place == content->anchoredPosition.*axis;
}

void ScrollView::ApplyWish(Axis axis, std::optional<Wish>& wish) {
  // Computes the place from the present bounds, which may differ from those at the time of
  // setting. The wish is dropped either way, so it can't hold the content in later frames.
  if (IsOpen(axis, wish)) SetNormalized(axis, wish->share, wish);
  wish.reset();
}

float ScrollView::VerticalNormalized() const {
  // While the wish is open, the getter returns exactly the share that was set, even if the bounds
  // have changed meanwhile.
  return IsOpen(&Vector2::y, wishY) ? wishY->share : Normalized(&Vector2::y, 1);
}
float ScrollView::HorizontalNormalized() const {
  return IsOpen(&Vector2::x, wishX) ? wishX->share : Normalized(&Vector2::x, 0);
}
void ScrollView::SetVerticalNormalized(float share) { SetNormalized(&Vector2::y, share, wishY); }
void ScrollView::SetHorizontalNormalized(float share) { SetNormalized(&Vector2::x, share, wishX); }

void ScrollView::CenterOn(Ref<SceneObject> child) {
  if (!content || !child || !child->IsBelow(*content)) return;
  // Sizes and places must be current before they are measured, for instance when entries were just
  // added.
  Canvases::Layout();
  auto& view = View();
  // Not by way of the world: a popup that still opens may be scaled to nothing.
  Vector3 middle = child->LocalCorner() + child->Size() / 2;
  // Climbs through the content itself, so middle ends up in the space of the content's parent. The
  // loop relies on the check above that the child is below the content.
  for (auto place = child.Get(); place != content->ParentPointer(); place = place->ParentPointer())
    middle = place->LocalMatrix().Point(middle);
  Vector2 next = content->anchoredPosition + view.LocalCorner() + view.Size() / 2 - middle;
  auto bounds = GetBounds();
  if (horizontal) content->anchoredPosition.x = Clamp(next.x, bounds.low.x, bounds.high.x);
  if (vertical) content->anchoredPosition.y = Clamp(next.y, bounds.low.y, bounds.high.y);
}

void ScrollView::OnEnabled() { All().push_back(this); }
void ScrollView::OnDisabled() {
  std::erase(All(), this);
  finger = nullptr;
  velocity = dragged = {};
}

void ScrollView::OnBeginDrag(PointerEvent& event) {
  if (!content || !ScreenToLocal(View(), event.pressPosition, grabbed, event.camera)) return;
  event.isScroll = true;
  finger = event.finger;
  // OnDrag computes from this place and the grabbed point, not from the last event, so errors
  // don't add up.
  grabbedAt = content->anchoredPosition;
  velocity = {};
  if (movement != ScrollMovement::Elastic) return;
  // It may be caught on its way back.
  auto bounds = GetBounds();
  // The drag softens the way beyond the bounds again, so the start is converted back to the
  // unsoftened way; otherwise the content would jump when caught.
  for (auto axis : {&Vector2::x, &Vector2::y}) {
    float inside = Clamp(grabbedAt.*axis, bounds.low.*axis, bounds.high.*axis);
    grabbedAt.*axis = inside + WayBeyond(grabbedAt.*axis - inside, View().Size().*axis);
  }
}

void ScrollView::OnDrag(PointerEvent& event) {
  Vector2 place;
  // Other fingers are ignored while one holds the content.
  if (event.finger != finger || !content || !ScreenToLocal(View(), event.position, place, event.camera)) return;
  Vector2 next = grabbedAt + place - grabbed, view = View().Size(), old = content->anchoredPosition;
  auto bounds = GetBounds();
  auto limit = [&](Axis axis) {
    float place = next.*axis, inside = Clamp(place, bounds.low.*axis, bounds.high.*axis);
    if (movement == ScrollMovement::Unrestricted || place == inside) return place;
    return movement == ScrollMovement::Clamped ? inside : inside + Rubber(place - inside, view.*axis);
  };
  if (horizontal) content->anchoredPosition.x = limit(&Vector2::x);
  if (vertical) content->anchoredPosition.y = limit(&Vector2::y);
  // Several drags may come within one frame, so they are summed. What counts is the way the
  // content went after limiting, not that of the finger.
  dragged += content->anchoredPosition - old;
}

void ScrollView::OnEndDrag(PointerEvent& event) {
  if (event.finger == finger) finger = nullptr;
}

void ScrollView::Settle(Axis axis, const Bounds& bounds, float time) {
  float &place = content->anchoredPosition.*axis, &speed = velocity.*axis;
  // The power of the time makes the decay independent of the frame rate: 1000 units per second
  // become 135 after one second. At 15 or less it stops, instead of creeping on.
  speed = std::fabs(speed) > SlowestSpeed ? speed * std::pow(SpeedLeftAfterSecond, time) : 0;
  if (speed != 0) place += speed * time;
  float inside = Clamp(place, bounds.low.*axis, bounds.high.*axis), beyond = place - inside;
  if (movement == ScrollMovement::Unrestricted || std::fabs(beyond) < Nothing) return;
  // Elastic content glides back until it is within half a unit, then snaps to the bound; clamped
  // content snaps at once and loses its speed.
  bool isPulledBack = movement == ScrollMovement::Elastic && std::fabs(beyond) > 0.5f;
  place = isPulledBack ? inside + beyond * std::exp(-time / PullBackTime) : inside;
  speed = isPulledBack ? speed * std::exp(-time / BrakeTime) : 0;
}

void ScrollView::LateStep() {
  if (!content) return;
  ApplyWish(&Vector2::x, wishX);
  ApplyWish(&Vector2::y, wishY);
  float time = Time::unscaledDt;
  // A finger may have dragged and lifted within the same frame; its last way still counts towards
  // the speed of the glide.
  if (finger || dragged != Vector2()) {
    // Blends instead of replacing, so one uneven frame doesn't decide the throw: at 0.02 seconds,
    // a fifth of the new speed is taken. Without elapsed time there is nothing to divide by.
    if (time > 0) velocity = Lerp(velocity, dragged / time, Clamp(time * 10, 0, 1));
  } else {
    // Must be compared before lastPosition is updated below; otherwise old momentum would carry
    // content away from where code has put it.
    if (content->anchoredPosition != lastPosition) velocity = {};  // moved by code
    auto bounds = GetBounds();
    if (horizontal) Settle(&Vector2::x, bounds, time);
    if (vertical) Settle(&Vector2::y, bounds, time);
  }
  dragged = {};
  Vector2 place = content->anchoredPosition, size = content->Size();
  bool hasChanged = place != lastPosition || size != lastSize;
  // Stored before the event, so that a move made by a listener is noticed in the next step.
  lastPosition = place, lastSize = size;
  if (hasChanged) changed.RaiseGuarded({Normalized(&Vector2::x, 0), Normalized(&Vector2::y, 1)});
}

void ScrollViews::LateStep() {
  static auto& round = *new std::vector<ScrollView*>;  // kept for its memory
  // Works on a copy, because listeners may enable or disable views and so change the list during
  // the loop.
  round = All();
  for (auto view : round)
    if (view->IsRunning() && !view->IsAsleep()) view->LateStep();  // a listener may have hidden it
}

}  // namespace engine
