/*
 * Turns the enabled cameras and world graphics into pictures. Both list themselves in one shared
 * table; the entry points at the end pick cameras from it, sort them and let each render. A camera
 * first refreshes the cached places, then keeps the graphics whose world root is its own, ranks
 * them through their groups and draws from the lowest rank up. Ranking and drawing share a matrix
 * that gives pixels in x and y but a distance in world units in z.
 */
#include "engine/draw/Camera.hpp"

#include <algorithm>
#include <cmath>
#include <tuple>

#include "engine/app/Screen.hpp"
#include "engine/physics2d/Space2D.hpp"
#include "engine/physics3d/Space3D.hpp"
#include "engine/scene/Lifecycle.hpp"
#include "engine/ui/Canvas.hpp"

namespace engine {

ENUMERATION(SortingLayer, Default, Front)
FIELDS(Camera, orthographicSize, fieldOfView, aspect, target, clearColor, depth, screenOrder)
FIELDS(WorldGraphic, sortingLayer, sortingOrder)
FIELDS(SortingGroup, sortingLayer, sortingOrder)

namespace {

// The lower one is drawn first.
struct Rank {
  int layer, order;
  // The negated distance: something 10 away has -10 and is drawn before something 3 away with -3,
  // which then covers it.
  float nearness;
  int64_t serial;
  auto operator<=>(const Rank&) const = default;
};

// Where a graphic belongs, found anew only after the tree has changed.
struct Shown {
  WorldGraphic* graphic;
  WorldPlace place;
  std::vector<const SortingGroup*> groups;  // the outermost first
  std::vector<Rank> ranks;                  // those of the groups, then its own
};

struct Rows {
  std::vector<Camera*> cameras;  // in order of activation
  std::vector<Shown> graphics;
  int64_t changes = -1;
};

Rows& All() {
  static auto& rows = *new Rows;
  return rows;
}

void FindPlaces() {
  auto& all = All();
  // The exchange stores the new count and yields the old one, so equal counts mean the cached
  // places still hold; -1 forces a new search.
  if (std::exchange(all.changes, Lifecycle::changes) == Lifecycle::changes) return;
  for (auto& shown : all.graphics) {
    shown.place = WorldPlace::Of(*shown.graphic->object);
    shown.groups.clear();
    for (auto group = shown.graphic->object->GetUp<SortingGroup>(); group;
         group = group->object->GetUp<SortingGroup>(SkipSelf))
      if (group->IsRunning()) shown.groups.insert(shown.groups.begin(), group.Get());
  }
}

template <class T>
Rank RankOf(const T& thing, Vector3 middle, const WorldView& view) {
  float distance = view.toPixels.Point(middle).z;  // measured along the camera's axis
  // A distance that is not finite becomes 0, because a NaN would break the strict order that
  // std::sort requires.
  return {static_cast<int>(thing.sortingLayer), thing.sortingOrder, std::isfinite(distance) ? -distance : 0,
          thing.Serial()};
}

}  // namespace

// The nearest match on the way up wins: a canvas inside a physics space hides that space, and a
// physics space inside a canvas is a world of its own.
WorldPlace WorldPlace::Of(const SceneObject& object) {
  for (auto place = &object; place; place = place->ParentPointer())
    for (auto component : place->Components()) {
      if (dynamic_cast<PhysicsSpace2D*>(component) || dynamic_cast<PhysicsSpace3D*>(component)) return {place, false};
      if (dynamic_cast<Canvas*>(component)) return {nullptr, true};
    }
  return {};
}

void WorldGraphic::OnEnabled() {
  All().graphics.push_back({this, {}, {}, {}});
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

float Camera::HalfHeight(float distance) const {
  constexpr float Nearest = 0.01f;
  if (fieldOfView <= 0) return orthographicSize;
  // 60 degrees at distance 10 give tan(30 degrees) * 10, about 5.77. The lower bound keeps the
  // result from reaching zero at or behind the camera, since ViewAt divides by it.
  return std::tan(fieldOfView / 2 * DegreesToRadians) * std::max(distance, Nearest);
}

Ref<Camera> Camera::Main() {
  for (auto camera : All().cameras)
    if (camera->object->tag == "MainCamera") return camera;
  return nullptr;
}

Vector3 Camera::ScreenToWorld(Vector2 pixel, float distance) const {
  auto width = static_cast<float>(std::max(1, PixelWidth())), height = static_cast<float>(std::max(1, PixelHeight()));
  float halfHeight = HalfHeight(distance);
  Vector3 seen{(pixel.x / width - 0.5f) * 2 * halfHeight * Aspect(), (pixel.y / height - 0.5f) * 2 * halfHeight,
               distance};
  return Matrix::Turn(object->WorldAngles()).Direction(seen) + object->WorldPosition();
}

namespace {

// True for what is so far away.
WorldView ViewAt(const Camera& camera, float distance) {
  auto turn = Matrix::Turn(camera.object->WorldAngles());
  auto width = static_cast<float>(camera.PixelWidth()), height = static_cast<float>(camera.PixelHeight());
  // A height of 1080 and a half height of 5 give 108 pixels per unit upward. The scale across is
  // the same unless a set aspect differs from the target's, which stretches the picture sideways.
  float up = height / (2 * camera.HalfHeight(distance)), across = up * width / (height * camera.Aspect());
  // The transposed turn is its inverse. Only x and y are scaled to pixels, so z remains a
  // distance.
  Matrix back{{turn.x.x * across, turn.y.x * up, turn.z.x},
              {turn.x.y * across, turn.y.y * up, turn.z.y},
              {turn.x.z * across, turn.y.z * up, turn.z.z},
              {}};
  back.origin = Vector3{width / 2, height / 2, 0} - back.Direction(camera.object->WorldPosition());
  return {back, up};
}

float DistanceOf(const WorldView& view, Vector3 point) { return view.toPixels.Point(point).z; }

}  // namespace

Vector2 Camera::WorldToScreen(Vector3 world) const {
  // Depth does not depend on the distance a view is made for, so a view at 1 measures it and a
  // second one brings the right scale.
  return ViewAt(*this, DistanceOf(ViewAt(*this, 1), world)).toPixels.Point(world);
}

void Camera::Render() {
  if (HalfHeight(1) <= 0) return;
  FindPlaces();
  auto place = WorldPlace::Of(*object);
  auto view = ViewAt(*this, 1);
  static std::vector<Shown*> order;  // kept for its memory
  order.clear();
  for (auto& shown : All().graphics) {
    auto& graphic = *shown.graphic;
    if (!graphic.visible || shown.place.root != place.root) continue;
    if (shown.place.isOnCanvas && graphic.IsShownByCanvas()) continue;
    shown.ranks.clear();
    for (auto group : shown.groups) shown.ranks.push_back(RankOf(*group, group->object->WorldPosition(), view));
    shown.ranks.push_back(RankOf(graphic, graphic.Middle(), view));
    order.push_back(&shown);
  }
  // Lists compare from the front, so a group's rank decides for all its members: a graphic of
  // order -5 in a group of order 2 comes after a loose one of order 1 in the same layer.
  std::sort(order.begin(), order.end(), [](auto a, auto b) { return a->ranks < b->ranks; });
  if (target) {
    Painter::Begin(target, clearColor);
  } else if (clearColor.a > 0) {
    Painter::Quad(nullptr, {}, {static_cast<float>(Screen::width), 0}, {0, static_cast<float>(Screen::height)}, {},
                  clearColor);
  }
  for (auto shown : order)
    Guarded("drawing", [&] {
      if (fieldOfView <= 0) return shown->graphic->DrawInWorld(view);
      // In perspective each graphic is scaled as a whole by the distance of its middle, and left
      // out if that is level with or behind the camera.
      float distance = DistanceOf(view, shown->graphic->Middle());
      if (distance > 0) shown->graphic->DrawInWorld(ViewAt(*this, distance));
    });
  if (target) Painter::End();
}

namespace {

// Draws those that the test picks, the lowest first.
template <class F>
void RenderAll(F isMeant) {
  static std::vector<Camera*> order;  // kept for its memory
  order.clear();
  std::copy_if(All().cameras.begin(), All().cameras.end(), std::back_inserter(order),
               [&](Camera* camera) { return !camera->object->IsAsleepUnseen() && isMeant(camera); });
  std::sort(order.begin(), order.end(), [](Camera* a, Camera* b) {
    auto rank = [](Camera* c) { return std::tuple(c->target ? 0 : c->screenOrder, c->depth, c->Serial()); };
    return rank(a) < rank(b);
  });
  for (auto camera : order) camera->Render();
}

}  // namespace

void Cameras::DrawTargets() {
  RenderAll([](Camera* camera) { return bool(camera->target); });
}

void Cameras::DrawToScreen(int from, int to) {
  // The start is included and the end is not, so adjoining ranges draw no camera twice.
  RenderAll([=](Camera* camera) { return !camera->target && camera->screenOrder >= from && camera->screenOrder < to; });
}

}  // namespace engine
