#include "engine/draw/Camera.hpp"

#include <algorithm>
#include <cmath>
#include <tuple>

#include "engine/app/Screen.hpp"
#include "engine/physics2d/Space2D.hpp"
#include "engine/scene/Lifecycle.hpp"
#include "engine/ui/Canvas.hpp"

namespace engine {

ENUMERATION(SortingLayer, Default, Front)
FIELDS(Camera, orthographicSize, aspect, target, clearColor, depth, screenOrder)
FIELDS(WorldGraphic, sortingLayer, sortingOrder)
FIELDS(SortingGroup, sortingLayer, sortingOrder)

namespace {

// Where a graphic belongs, found anew only after the tree has changed.
struct Shown {
  WorldGraphic* graphic;
  WorldPlace place;
  const SortingGroup* group = nullptr;
  std::tuple<int, int, float, int64_t, int, int, float, int64_t> key;
};

struct Rows {
  std::vector<Camera*> cameras;
  std::vector<Shown> graphics;
  int64_t changes = -1;
};

Rows& All() {
  static auto& rows = *new Rows;
  return rows;
}

void FindPlaces() {
  auto& all = All();
  if (std::exchange(all.changes, Lifecycle::changes) == Lifecycle::changes) return;
  for (auto& shown : all.graphics) {
    shown.place = WorldPlace::Of(*shown.graphic->object);
    shown.group = nullptr;
    for (auto group = shown.graphic->object->GetUp<SortingGroup>(); group; group = group->object->GetUp<SortingGroup>(SkipSelf))
      shown.group = group.Get();
  }
}

int LayerOf(SortingLayer layer) { return static_cast<int>(layer); }

}  // namespace

WorldPlace WorldPlace::Of(const SceneObject& object) {
  for (auto place = &object; place; place = place->ParentPointer())
    for (auto component : place->Components()) {
      if (dynamic_cast<PhysicsSpace2D*>(component)) return {place, false};
      if (dynamic_cast<Canvas*>(component)) return {nullptr, true};
    }
  return {};
}

void WorldGraphic::OnEnabled() {
  All().graphics.push_back({this, {}, nullptr, {}});
  All().changes = -1;
}
void WorldGraphic::OnDisabled() {
  std::erase_if(All().graphics, [this](auto& shown) { return shown.graphic == this; });
}
void Camera::OnEnabled() { All().cameras.push_back(this); }
void Camera::OnDisabled() { std::erase(All().cameras, this); }

int Camera::PixelWidth() const { return target ? target->Width() : Screen::width; }
int Camera::PixelHeight() const { return target ? target->Height() : Screen::height; }

float Camera::Aspect() const {
  return aspect > 0 ? aspect : static_cast<float>(PixelWidth()) / static_cast<float>(std::max(1, PixelHeight()));
}

Ref<Camera> Camera::Main() {
  for (auto camera : All().cameras)
    if (camera->object->tag == "MainCamera") return camera;
  return nullptr;
}

Vector3 Camera::ScreenToWorld(Vector2 pixel, float distance) const {
  auto width = static_cast<float>(std::max(1, PixelWidth())), height = static_cast<float>(std::max(1, PixelHeight()));
  Vector3 seen{(pixel.x / width - 0.5f) * 2 * orthographicSize * Aspect(), (pixel.y / height - 0.5f) * 2 * orthographicSize, distance};
  return Matrix::Turn(object->WorldAngles()).Direction(seen) + object->WorldPosition();
}

namespace {

Matrix ViewMatrix(const Camera& camera) {
  auto turn = Matrix::Turn(camera.object->WorldAngles());
  auto width = static_cast<float>(camera.PixelWidth()), height = static_cast<float>(camera.PixelHeight());
  float across = width / (2 * camera.orthographicSize * camera.Aspect()), up = height / (2 * camera.orthographicSize);
  Matrix back{{turn.x.x * across, turn.y.x * up, turn.z.x}, {turn.x.y * across, turn.y.y * up, turn.z.y},
              {turn.x.z * across, turn.y.z * up, turn.z.z}, {}};
  back.origin = Vector3{width / 2, height / 2, 0} - back.Direction(camera.object->WorldPosition());
  return back;
}

}  // namespace

Vector2 Camera::WorldToScreen(Vector3 world) const { return ViewMatrix(*this).Point(world); }

void Camera::Render() {
  if (orthographicSize <= 0) return;
  FindPlaces();
  auto place = WorldPlace::Of(*object);
  WorldView view{ViewMatrix(*this)};
  static std::vector<Shown*> order;  // kept for its memory
  order.clear();
  for (auto& shown : All().graphics) {
    auto& graphic = *shown.graphic;
    if (!graphic.visible || shown.place.root != place.root || shown.place.isOnCanvas) continue;
    // The third coordinate is how far in front of the camera it is.
    float distance = view.toPixels.Point(graphic.Middle()).z;
    int layer = LayerOf(graphic.sortingLayer);
    shown.key = {layer, graphic.sortingOrder, -distance, graphic.Serial(), 0, 0, 0, 0};
    if (auto group = shown.group)
      shown.key = {LayerOf(group->sortingLayer), group->sortingOrder, -view.toPixels.Point(group->object->WorldPosition()).z,
                   group->Serial(), layer, graphic.sortingOrder, -distance, graphic.Serial()};
    order.push_back(&shown);
  }
  std::sort(order.begin(), order.end(), [](auto a, auto b) { return a->key < b->key; });
  if (target) {
    Painter::Begin(target, clearColor);
  } else if (clearColor.a > 0) {
    Painter::Quad(nullptr, {}, {static_cast<float>(Screen::width), 0}, {0, static_cast<float>(Screen::height)}, {}, clearColor);
  }
  for (auto shown : order) shown->graphic->DrawInWorld(view);
  if (target) Painter::End();
}

namespace {

// Few, and seldom out of order.
std::vector<Camera*>& Sorted() {
  auto& cameras = All().cameras;
  auto isBefore = [](Camera* a, Camera* b) {
    return std::tuple(a->screenOrder, a->depth, a->Serial()) < std::tuple(b->screenOrder, b->depth, b->Serial());
  };
  if (!std::is_sorted(cameras.begin(), cameras.end(), isBefore)) std::sort(cameras.begin(), cameras.end(), isBefore);
  return cameras;
}

}  // namespace

void Cameras::DrawTargets() {
  for (auto camera : Sorted())
    if (camera->target) camera->Render();
}

void Cameras::DrawToScreen(int from, int to) {
  for (auto camera : Sorted())
    if (!camera->target && camera->screenOrder >= from && camera->screenOrder < to) camera->Render();
}

}  // namespace engine
