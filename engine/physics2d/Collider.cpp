#include "engine/physics2d/Collider.hpp"

#include <box2d/box2d.h>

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

namespace {

constexpr float ThinnestShape = 0.005f;  // thinner ones end the program

}  // namespace

ShapePoints BoxCollider::Points(const Matrix& toBody) const {
  Vector2 right = toBody.Direction({size.x / 2, 0}), up = toBody.Direction({0, size.y / 2}), middle = toBody.Point(offset);
  if (right.Length() * 2 < ThinnestShape || up.Length() * 2 < ThinnestShape) return {};
  if (std::fabs(right.x * up.y - right.y * up.x) * 4 < ThinnestShape * ThinnestShape) return {};
  return {{middle - right - up, middle + right - up, middle + right + up, middle - right + up}, 4, 0};
}

ShapePoints CircleCollider::Points(const Matrix& toBody) const {
  float scale = std::max(Vector2(toBody.x).Length(), Vector2(toBody.y).Length()), reach = radius * scale;
  if (reach < ThinnestShape) return {};
  return {{toBody.Point(offset)}, 1, reach};
}

Ref<Body2D> Collider::Body() const {
  for (auto place = object.Get(); place; place = place->ParentPointer()) {
    if (auto body = place->Get<Body2D>(); body && body->IsRunning()) return body;
    if (place->Get<PhysicsSpace2D>()) break;
  }
  return nullptr;
}

namespace {

// Upright and in world units, from the points of the shape.
void FindBounds(const ShapePoints& shape, Vector2& low, Vector2& high) {
  low = high = shape.points[0];
  for (int i = 0; i < shape.count; ++i) {
    low = {std::min(low.x, shape.points[i].x), std::min(low.y, shape.points[i].y)};
    high = {std::max(high.x, shape.points[i].x), std::max(high.y, shape.points[i].y)};
  }
  low -= {shape.radius, shape.radius}, high += {shape.radius, shape.radius};
}

}  // namespace

Vector2 Collider::BoundsCentre() const {
  Vector2 low, high;
  FindBounds(Points(object->WorldMatrix()), low, high);
  return (low + high) / 2;
}

Vector2 Collider::BoundsHalfSize() const {
  Vector2 low, high;
  FindBounds(Points(object->WorldMatrix()), low, high);
  return (high - low) / 2;
}

bool Collider::IsTouching(Ref<Collider> other) const { return space && other && space->AreTouching(*this, *other); }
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

void Collider::ForgetRules() { builtRules = -1; }

void Body2D::OnEnabled() {
  if (IsLeaving()) return;
  space = PhysicsSpace2D::Of(object);
  space->Add(*this);
}

void Body2D::OnDisabled() {
  if (space) std::exchange(space, nullptr)->Remove(*this);
}

void Body2D::OnLeaving() { OnDisabled(); }

void Body2D::MoveTo(Vector2 point) {
  destination = point;
  WakeUp();
}

void Body2D::Sleep() { if (space) space->SetAwake(*this, false); }
void Body2D::WakeUp() { if (space) space->SetAwake(*this, true); }
bool Body2D::IsAwake() const { return space && space->IsAwake(*this); }

void Freeze(Ref<SceneObject> object) {
  for (auto& drag : object->GetAll<Drag>()) Destroy(drag);
  for (auto& box : object->GetAll<BoxCollider>()) Destroy(box);
  if (auto body = object->Get<Body2D>()) Destroy(body);
}

}  // namespace engine
