#include "engine/ui/Canvas.hpp"

#include <algorithm>
#include <climits>

#include "engine/app/Screen.hpp"
#include "engine/draw/Camera.hpp"
#include "engine/ui/Layout.hpp"
#include "engine/ui/Widgets.hpp"

namespace engine {

ENUMERATION(CanvasMode, Overlay, Camera, World)
FIELDS(Canvas, mode, sortingOrder)

namespace {

constexpr float ReferenceWidth = 1080, ReferenceHeight = 1920;

// In drawing order. Only changes when a canvas does.
std::vector<Canvas*>& Sorted() {
  static auto& canvases = *new std::vector<Canvas*>;
  auto isBefore = [](Canvas* a, Canvas* b) {
    return a->sortingOrder != b->sortingOrder ? a->sortingOrder < b->sortingOrder : a->Serial() < b->Serial();
  };
  if (!std::is_sorted(canvases.begin(), canvases.end(), isBefore)) std::sort(canvases.begin(), canvases.end(), isBefore);
  return canvases;
}

Matrix MatrixAbove(const SceneObject& object) {
  auto parent = object.ParentPointer();
  return parent ? parent->WorldMatrix() : Matrix();
}

bool IsNestedCanvas(const SceneObject& object) {
  for (auto component : object.Components())
    if (component->IsRunning() && dynamic_cast<Canvas*>(component)) return true;
  return false;
}

bool Invert(const Matrix& matrix, Vector2 pixel, Vector2& local) {
  float area = matrix.x.x * matrix.y.y - matrix.x.y * matrix.y.x;
  if (std::fabs(area) < 1e-9f) return false;
  Vector2 way = pixel - Vector2(matrix.origin);
  local = {(way.x * matrix.y.y - way.y * matrix.y.x) / area, (way.y * matrix.x.x - way.x * matrix.x.y) / area};
  return true;
}

void DrawTree(const SceneObject& object, const DrawState& above, bool isTop) {
  if (!object.IsActiveInHierarchy()) return;
  if (!isTop && IsNestedCanvas(object)) return;  // it comes in its own turn
  DrawState state = above;
  state.isClipped = false;
  state.toPixels = above.toPixels * object.LocalMatrix();
  state.size = object.Size();
  state.corner = -(object.pivot * state.size);
  for (auto component : object.Components())
    if (component->IsRunning()) component->OnDraw(state);
  for (auto child : object.Children()) DrawTree(*child, state, false);
  if (state.isClipped) Painter::PopClip();
}

void CollectHits(const SceneObject& object, const Matrix& above, Vector2 point, bool isTop, List<Ref<Graphic>>& hits) {
  if (!object.IsActiveInHierarchy() || (!isTop && IsNestedCanvas(object))) return;
  Matrix matrix = above * object.LocalMatrix();
  Vector2 local, size = object.Size();
  if (!Invert(matrix, point, local)) return;
  Vector2 place = local + object.pivot * size;
  bool isInside = place.x >= 0 && place.y >= 0 && place.x <= size.x && place.y <= size.y;
  for (auto component : object.Components()) {
    if (!component->IsRunning()) continue;
    if (!isInside && dynamic_cast<RectMask*>(component)) return;
    auto graphic = isInside ? dynamic_cast<Graphic*>(component) : nullptr;
    Vector2 share{size.x > 0 ? place.x / size.x : 0, size.y > 0 ? place.y / size.y : 0};
    if (graphic && graphic->takesTouches && !graphic->IsLeaving() && graphic->Catches(share)) hits.push_back(graphic);
  }
  for (auto child : object.Children()) CollectHits(*child, matrix, point, false, hits);
}

// What lies above a nested canvas still fades and clips it.
DrawState StateAbove(const SceneObject& object) {
  DrawState state;
  state.toPixels = MatrixAbove(object);
  for (auto place = object.ParentPointer(); place; place = place->ParentPointer())
    for (auto component : place->Components())
      if (auto group = dynamic_cast<OpacityGroup*>(component); group && group->IsRunning()) state.opacity *= group->opacity;
  return state;
}

}  // namespace

bool Canvas::IsRoot() const { return !object->GetUp<Canvas>(SkipSelf); }

float Canvas::ScaleFactor() const {
  return std::min(static_cast<float>(Screen::width) / ReferenceWidth, static_cast<float>(Screen::height) / ReferenceHeight);
}
float Canvas::PixelWidth() const { return static_cast<float>(Screen::width); }
float Canvas::PixelHeight() const { return static_cast<float>(Screen::height); }

void Canvas::FitScreen() {
  if (mode != CanvasMode::Overlay || !IsRoot()) return;
  float scale = ScaleFactor();
  Vector2 size{PixelWidth() / scale, PixelHeight() / scale};
  if (object->sizeOffset == size && object->localScale.x == scale) return;
  object->anchorMin = object->anchorMax = object->pivot = {0.5f, 0.5f};
  object->localScale = {scale, scale, scale};
  object->sizeOffset = size;
  object->SetWorldPosition({PixelWidth() / 2, PixelHeight() / 2});
}

void Canvas::OnEnabled() { Sorted().push_back(this); }
void Canvas::OnDisabled() { std::erase(Sorted(), this); }

void Canvas::LayoutNow() { Canvases::Layout(); }

Ref<Canvas> Canvas::Of(Ref<SceneObject> object) { return object->GetUp<Canvas>(); }

List<Ref<Graphic>> Canvas::HitTest(Vector2 point) const {
  List<Ref<Graphic>> hits;
  if (IsRunning()) CollectHits(*object, MatrixAbove(*object), point, true, hits);
  std::reverse(hits.begin(), hits.end());
  return hits;
}

List<Ref<Graphic>> HitTest(Vector2 point) {
  List<Ref<Graphic>> hits;
  auto& canvases = Sorted();
  for (auto canvas = canvases.rbegin(); canvas != canvases.rend(); ++canvas)
    for (auto& hit : (*canvas)->HitTest(point)) hits.push_back(hit);
  return hits;
}

void Canvases::Layout() {
  for (auto canvas : Sorted()) canvas->FitScreen();
  Layouts::Update();
}

// Cameras may draw between two canvases.
void Canvases::Draw() {
  int from = INT_MIN;
  for (auto canvas : Sorted()) {
    if (canvas->sortingOrder != from) Cameras::DrawToScreen(std::exchange(from, canvas->sortingOrder), canvas->sortingOrder);
    if (canvas->mode == CanvasMode::Overlay) DrawTree(*canvas->object, StateAbove(*canvas->object), true);
  }
  Cameras::DrawToScreen(from, INT_MAX);
}

bool ScreenToLocal(const SceneObject& rect, Vector2 point, Vector2& local) { return Invert(rect.WorldMatrix(), point, local); }

bool ScreenToWorld(const SceneObject& rect, Vector2 point, Vector3& world) {
  Vector2 local;
  if (!ScreenToLocal(rect, point, local)) return false;
  world = rect.ToWorld(local);
  return true;
}

float Distance(const SceneObject& rect, Vector2 point) {
  Vector2 local;
  if (!ScreenToLocal(rect, point, local)) return (Vector2(rect.WorldPosition()) - point).Length();
  Vector2 corner = rect.LocalCorner(), size = rect.Size();
  Vector2 nearest{Clamp(local.x, corner.x, corner.x + size.x), Clamp(local.y, corner.y, corner.y + size.y)};
  return (Vector2(rect.ToWorld(nearest)) - Vector2(rect.ToWorld(local))).Length();
}

}  // namespace engine
