#include "engine/physics2d/Collider.hpp"

#include <algorithm>
#include <cmath>

#include "engine/touch/Drag.hpp"

namespace engine {

ENUMERATION(BodyType, Dynamic, Kinematic, Static)
FIELDS(PhysicsMaterial, friction, restitution)
FIELDS(Collider, offset, isTrigger, queryOnly, material)
FIELDS(BoxCollider, size)
FIELDS(CircleCollider, radius)
FIELDS(Body2D, type, mass, gravityScale, velocity, angularVelocity, damping, angularDamping, freezeX, freezeY,
       freezeRotation, continuous, interpolate, material)

ShapePoints BoxCollider::Points(const Matrix& place) const {
  Vector2 right = place.Direction({size.x / 2, 0}), up = place.Direction({0, size.y / 2}), middle = place.Point(offset);
  return {{middle - right - up, middle + right - up, middle + right + up, middle - right + up}, 4, 0};
}

ShapePoints CircleCollider::Points(const Matrix& place) const {
  float scale = std::max(Vector2(place.x).Length(), Vector2(place.y).Length());
  return {{place.Point(offset)}, 1, std::fabs(radius) * scale};
}

Ref<Body2D> Collider::Body() const {
  for (auto place = object.Get(); place; place = place->ParentPointer()) {
    if (auto body = place->Get<Body2D>(); body && body->IsRunning()) return body;
    if (place->Get<PhysicsSpace2D>()) break;
  }
  return nullptr;
}

Bounds2D Collider::Bounds() const {
  auto shape = Points(object->WorldMatrix());
  Vector2 low = shape.points[0], high = low;
  for (int i = 1; i < shape.count; ++i) {
    low = {std::min(low.x, shape.points[i].x), std::min(low.y, shape.points[i].y)};
    high = {std::max(high.x, shape.points[i].x), std::max(high.y, shape.points[i].y)};
  }
  return {(low + high) / 2, (high - low) / 2 + Vector2{shape.radius, shape.radius}};
}

namespace {

BodyType TypeOfBody(const Collider& collider) {
  auto body = collider.Body();
  return body ? body->type : BodyType::Static;
}

bool MayEverTouch(const Collider& a, const Collider& b) {
  auto first = TypeOfBody(a), second = TypeOfBody(b);
  if (first == BodyType::Dynamic || second == BodyType::Dynamic) return true;
  return (a.isTrigger || b.isTrigger) && (first != BodyType::Static || second != BodyType::Static);
}

}  // namespace

bool Collider::IsTouching(Ref<Collider> other) const {
  if (!space || !other) return false;
  if (!wasAskedInVain && !MayEverTouch(*this, *other)) {
    wasAskedInVain = true;
    Log::Warning("Physics",
                 "it can never touch \"" + other->object->name +
                     "\": one needs a Body2D, and one must be a trigger "
                     "unless that body is Dynamic",
                 object->name);
  }
  return space->AreTouching(*this, *other);
}
bool Collider::IsTouchingLayers(uint32_t mask) const { return space && space->IsTouchingLayers(*this, mask); }

void Collider::OnEnabled() {
  if (IsLeaving()) return;
  space = PhysicsSpace2D::Of(object);
  space->Add(*this);
}

void Collider::OnDisabled() {
  if (space) std::exchange(space, nullptr)->Remove(*this);
}

void Collider::OnLeaving() { OnDisabled(); }
void Collider::OnTakenBack() { OnEnabled(); }

void Body2D::OnEnabled() {
  if (IsLeaving()) return;
  space = PhysicsSpace2D::Of(object);
  space->Add(*this);
}

void Body2D::OnDisabled() {
  if (space) std::exchange(space, nullptr)->Remove(*this);
}

void Body2D::OnLeaving() { OnDisabled(); }
void Body2D::OnTakenBack() { OnEnabled(); }

void Body2D::Sleep() {
  if (space) space->SetAwake(*this, false);
}
void Body2D::WakeUp() {
  if (space) space->SetAwake(*this, true);
}
bool Body2D::IsAwake() const { return space && space->IsAwake(*this); }

void Freeze(Ref<SceneObject> object) {
  for (auto& drag : object->GetAll<Drag>()) Destroy(drag);
  for (auto& box : object->GetAll<BoxCollider>()) Destroy(box);
  if (auto body = object->Get<Body2D>()) Destroy(body);
}

}  // namespace engine
