/*
 * Draws the overlay canvases and finds the graphics under a pixel. Both walk the object trees in
 * the order that FindTurns gives, so that what is drawn last is hit first. Canvases enter a shared
 * list when enabled and leave it when disabled; matrix, opacity and clips come down from parent to
 * child while drawing. Layout fits the root canvases to the screen before the layouts below them
 * run. The conversions at the end turn pixels into places on a rectangle, for gestures and masks
 * alike.
 */
#include "engine/ui/Canvas.hpp"

#include <algorithm>
#include <climits>

#include "engine/app/App.hpp"
#include "engine/app/Screen.hpp"
#include "engine/draw/Camera.hpp"
#include "engine/scene/Scene.hpp"
#include "engine/ui/Layout.hpp"
#include "engine/ui/Widgets.hpp"

namespace engine {

ENUMERATION(CanvasMode, Overlay, Camera, World)
FIELDS(Canvas, mode, camera, sortingOrder)

namespace {

constexpr float ReferenceWidth = 1080, ReferenceHeight = 1920;

// Holds bare pointers in the order of enabling, so a canvas must take itself out before it goes.
std::vector<Canvas*>& RunningCanvases() {
  static auto& canvases = *new std::vector<Canvas*>;
  return canvases;
}

// Canvases that are drawn in a turn of their own, lowest first.
struct Turns {
  std::vector<Canvas*> rows;
  std::vector<const SceneObject*> lifted;  // that the canvas around them leaves out

  bool IsLifted(const SceneObject& object) const {
    return std::find(lifted.begin(), lifted.end(), &object) != lifted.end();
  }
};

// Each call refills the same object: a reference from an earlier call shows the new contents, and
// a loop over its rows must not lead to another call.
const Turns& FindTurns() {
  static auto& turns = *new Turns;  // kept for its memory
  turns.rows.clear(), turns.lifted.clear();
  for (auto canvas : RunningCanvases()) {
    if (canvas->mode != CanvasMode::Overlay) continue;
    bool isRoot = canvas->IsRoot();
    if (!isRoot && canvas->sortingOrder == 0) continue;  // drawn where it stands
    turns.rows.push_back(canvas);
    // Left out of the walk through its parent canvas, or it would be drawn and hit twice.
    if (!isRoot) turns.lifted.push_back(canvas->object.Get());
  }
  // Serial numbers settle equal orders, since std::sort may otherwise swap equals.
  std::sort(turns.rows.begin(), turns.rows.end(), [](Canvas* a, Canvas* b) {
    return a->sortingOrder != b->sortingOrder ? a->sortingOrder < b->sortingOrder : a->Serial() < b->Serial();
  });
  return turns;
}

// Solves for the two axis shares by determinants, without regard to depth. With both axes scaled
// by 2 and the origin at (10, 10), pixel (30, 50) gives (10, 20). A flattened matrix has no
// answer: it returns false and leaves local as it was.
bool Invert(const Matrix& matrix, Vector2 pixel, Vector2& local) {
  float area = matrix.x.x * matrix.y.y - matrix.x.y * matrix.y.x;
  if (std::fabs(area) < 1e-9f) return false;
  Vector2 way = pixel - Vector2(matrix.origin);
  local = {(way.x * matrix.y.y - way.y * matrix.y.x) / area, (way.y * matrix.x.x - way.x * matrix.x.y) / area};
  return true;
}

bool IsUnseen(const SceneObject& object) {
  bool hasNoExtent = object.localScale.x == 0 || object.localScale.y == 0;
  return !object.IsActiveInHierarchy() || object.IsSleeperUnseen() || hasNoExtent;
}

// The clips of above are not taken over, so that each level pops just its own. The corner counts
// from the pivot: a size of 100 by 40 with a centred pivot gives (-50, -20).
DrawState StateOf(const SceneObject& object, const DrawState& above) {
  DrawState state;
  state.toPixels = above.toPixels * object.LocalMatrix();
  state.opacity = above.opacity;
  state.size = object.Size();
  state.corner = -(object.pivot * state.size);
  for (auto component : object.Components())
    if (component->IsRunning()) component->OnBeforeDraw(state);
  return state;
}

void DrawTree(const SceneObject& object, const DrawState& above, const Turns& turns) {
  if (IsUnseen(object)) return;
  // Every running component has adjusted the state before the first one draws, so their order on
  // the object doesn't matter for that.
  DrawState state = StateOf(object, above);
  for (auto component : object.Components())
    if (component->IsRunning()) Guarded("drawing", [&] { component->OnDraw(state); });
  for (auto child : object.Children())
    if (turns.lifted.empty() || !turns.IsLifted(*child)) DrawTree(*child, state, turns);
  // Only after the children, which these clips must still cut; left in place, they would cut the
  // next siblings too.
  for (int i = 0; i < state.clips; ++i) Painter::PopClip();
}

// What stands above a lifted object still places, fades and clips it.
DrawState StateAbove(const SceneObject* place) {
  if (!place) return {};
  DrawState above = StateAbove(place->ParentPointer()), state = StateOf(*place, above);
  // Adds up the clips of all ancestors, as DrawCanvas pops them in one go once the lifted tree is
  // drawn: 1 and 2 make 3.
  state.clips += above.clips;
  return state;
}

void DrawCanvas(const Canvas& canvas, const Turns& turns) {
  if (canvas.object->IsAsleepUnseen()) return;
  DrawState above = StateAbove(canvas.object->ParentPointer());
  DrawTree(*canvas.object, above, turns);
  for (int i = 0; i < above.clips; ++i) Painter::PopClip();
}

bool HasMask(const SceneObject& object) {
  for (auto component : object.Components())
    if (component->IsRunning() && dynamic_cast<RectMask*>(component)) return true;
  return false;
}

struct HitSearch {
  Vector2 point;
  const Turns& turns;
  List<Ref<Graphic>> hits;  // back to front

  // Goes in drawing order, parents before children, but by the plain local matrices: what
  // OnBeforeDraw changes in a state has no effect here.
  void Visit(const SceneObject& object, const Matrix& above) {
    if (IsUnseen(object) || object.IsSleeper()) return;
    Matrix matrix = above * object.LocalMatrix();
    Vector2 local, size = object.Size();
    // The size must be above zero also because the place is divided by it below.
    bool isSeen = Invert(matrix, point, local) && size.x > 0 && size.y > 0;
    // From the pivot to the corner: at size 100 by 40 with a centred pivot, (-30, 10) becomes (20,
    // 30), handed on as shares 0.2 and 0.75.
    Vector2 place = local + object.pivot * size;
    if (isSeen && place.x >= 0 && place.y >= 0 && place.x <= size.x && place.y <= size.y)
      Collect(object, {place.x / size.x, place.y / size.y});
    else if (HasMask(object)) return;
    // Reached even when the point misses this object, since children may stick out of it; only a
    // mask ends the search there.
    for (auto child : object.Children())
      if (!turns.IsLifted(*child)) Visit(*child, matrix);
  }

  void Collect(const SceneObject& object, Vector2 place) {
    for (auto component : object.Components()) {
      auto graphic = dynamic_cast<Graphic*>(component);
      if (graphic && graphic->IsRunning() && graphic->takesTouches && !graphic->IsLeaving() && graphic->Catches(place))
        hits.push_back(graphic);
    }
  }
};

// Visit starts at the canvas itself and so doesn't meet the masks around a nested one.
bool IsMaskedAbove(const SceneObject& object, Vector2 point) {
  for (auto place = object.ParentPointer(); place; place = place->ParentPointer())
    if (HasMask(*place) && Distance(*place, point) > 0) return true;
  return false;
}

List<Ref<Graphic>> HitsOf(const Canvas& canvas, Vector2 point, const Turns& turns) {
  HitSearch search{point, turns, {}};
  auto& object = *canvas.object;
  auto parent = object.ParentPointer();
  if (canvas.IsRunning() && !canvas.IsAsleep() && !IsMaskedAbove(object, point))
    search.Visit(object, parent ? parent->WorldMatrix() : Matrix());
  std::reverse(search.hits.begin(), search.hits.end());
  // A member isn't moved by a plain return; without the move the list would be copied.
  return std::move(search.hits);
}

}  // namespace

bool Canvas::IsRoot() const { return !object->GetUp<Canvas>(SkipSelf); }

// The smaller ratio lets the whole reference area fit. A screen of 2160 by 4320 gives 2 rather
// than 2.25, and FitScreen then makes the canvas 1080 by 2160.
float Canvas::ScaleFactor() const { return std::min(PixelWidth() / ReferenceWidth, PixelHeight() / ReferenceHeight); }
float Canvas::PixelWidth() const { return static_cast<float>(Screen::width); }
float Canvas::PixelHeight() const { return static_cast<float>(Screen::height); }

void Canvas::FitScreen() {
  if (mode != CanvasMode::Overlay || !IsRoot()) return;
  float scale = ScaleFactor();
  Vector2 screen{PixelWidth(), PixelHeight()};
  object->anchorMin = object->anchorMax = object->pivot = {0.5f, 0.5f};
  object->localScale = {scale, scale, scale};
  object->sizeOffset = screen / scale;
  object->SetWorldPosition(screen / 2);
}

// It may have been hidden while the screen changed.
void Canvas::OnEnabled() {
  RunningCanvases().push_back(this);
  FitScreen();
}
void Canvas::OnDisabled() { std::erase(RunningCanvases(), this); }

void Canvas::LayoutNow() { Canvases::Layout(); }

Ref<Canvas> Canvas::Of(Ref<SceneObject> object) { return object->GetUp<Canvas>(); }

List<Ref<Graphic>> Canvas::HitTest(Vector2 point) const { return HitsOf(*this, point, FindTurns()); }

// Topmost first over all turns, so callers take hits[0] as what the finger touches.
List<Ref<Graphic>> HitTest(Vector2 point) {
  List<Ref<Graphic>> hits;
  auto& turns = FindTurns();
  for (auto canvas = turns.rows.rbegin(); canvas != turns.rows.rend(); ++canvas) {
    // While the game is paused, only canvases of the overlay scene can be hit.
    if (App::IsPaused() && (*canvas)->object->GetScene() != &Scenes::Overlay()) continue;
    for (auto& hit : HitsOf(**canvas, point, turns)) hits.push_back(hit);
  }
  return hits;
}

void Canvases::Layout() {
  for (auto canvas : RunningCanvases()) canvas->FitScreen();
  Layouts::Update();
}

// Cameras may draw between two canvases.
void Canvases::Draw() {
  // Each band of cameras starts where the last one ended. Orders 0, 0 and 5 give the bands INT_MIN
  // to 0, 0 to 5 and 5 to INT_MAX, with both canvases of order 0 drawn after the first.
  int from = INT_MIN;
  auto& turns = FindTurns();
  for (auto canvas : turns.rows) {
    if (canvas->sortingOrder != from)
      Cameras::DrawToScreen(std::exchange(from, canvas->sortingOrder), canvas->sortingOrder);
    DrawCanvas(*canvas, turns);
  }
  Cameras::DrawToScreen(from, INT_MAX);
}

namespace {

// Without a camera, world units are taken as pixels. With one, the origin and the tips of both
// axes are projected, which is exact only as long as the projection has no perspective. The third
// axis stays empty because Invert doesn't read it.
Matrix SeenBy(const Ref<Camera>& camera, const Matrix& world) {
  if (!camera) return world;
  Vector2 origin = camera->WorldToScreen(world.origin);
  auto seen = [&](Vector3 axis) { return camera->WorldToScreen(world.origin + axis) - origin; };
  return {seen(world.x), seen(world.y), {}, origin};
}

}  // namespace

bool ScreenToLocal(const SceneObject& rect, Vector2 point, Vector2& local, const Ref<Camera>& camera) {
  return Invert(SeenBy(camera, rect.WorldMatrix()), point, local);
}

bool ScreenToWorld(const SceneObject& rect, Vector2 point, Vector3& world, const Ref<Camera>& camera) {
  Vector2 local;
  if (!ScreenToLocal(rect, point, local, camera)) return false;
  world = rect.ToWorld(local);
  return true;
}

// Zero inside and on the edge. The nearest point is found in local space but measured in the
// world, so scale counts: 10 units beyond the edge at scale 2 are 20. A flattened rectangle is
// measured from its position.
float Distance(const SceneObject& rect, Vector2 point) {
  Vector2 local;
  if (!ScreenToLocal(rect, point, local)) return (Vector2(rect.WorldPosition()) - point).Length();
  Vector2 corner = rect.LocalCorner(), size = rect.Size();
  Vector2 nearest{Clamp(local.x, corner.x, corner.x + size.x), Clamp(local.y, corner.y, corner.y + size.y)};
  return (Vector2(rect.ToWorld(nearest)) - Vector2(rect.ToWorld(local))).Length();
}

}  // namespace engine
