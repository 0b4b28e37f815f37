/*
 * Makes the library's joints between the body on a joint's own object and the connected one. The
 * component merely signs in and out of its space; the space calls Make once both bodies are there,
 * and Adjust on later rounds while they stay the same.
 */
#include "engine/physics2d/Joint2D.hpp"

#include <algorithm>

#include "engine/physics2d/BodyHandle.hpp"

namespace engine {

FIELDS(Joint2D, connectedBody, collideConnected)
FIELDS(HingeJoint2D)
FIELDS(DistanceJoint2D, distance, maxDistanceOnly)

namespace {

constexpr float ShortestRod = 0.005f;  // the library knows no shorter one

}  // namespace

void Joint2D::OnEnabled() {
  // A joint that already has a space is not added a second time.
  if (IsLeaving() || space) return;
  space = PhysicsSpace2D::Of(object);
  space->Add(*this);
}

void Joint2D::OnDisabled() {
  if (space) std::exchange(space, nullptr)->Remove(*this);
}

b2Joint* Joint2D::Add(b2JointDef& definition, b2Body& own, b2Body& other) const {
  definition.bodyA = &own, definition.bodyB = &other;
  definition.collideConnected = collideConnected;
  return own.GetWorld()->CreateJoint(&definition);
}

b2Joint* HingeJoint2D::Make(b2Body& own, b2Body& other, float) const {
  b2RevoluteJointDef made;
  // The first anchor keeps its default, the own body's origin, so the other body's anchor is that
  // same place seen from there. The reference angle makes the joint start at a turn of zero.
  made.localAnchorB = other.GetLocalPoint(own.GetPosition());
  made.referenceAngle = other.GetAngle() - own.GetAngle();
  return Add(made, own, other);
}

b2Joint* DistanceJoint2D::Make(b2Body& own, b2Body& other, float unitsPerMetre) const {
  b2DistanceJointDef made;
  // Made with default lengths first, so that the conversion and its limits stand in Adjust alone.
  auto joint = Add(made, own, other);
  Adjust(*joint, unitsPerMetre);
  return joint;
}

void DistanceJoint2D::Adjust(b2Joint& made, float unitsPerMetre) const {
  auto& rod = static_cast<b2DistanceJoint&>(made);
  // A distance of 250 at 100 units per metre gives 2.5. A rod then has both limits at 2.5, a rope
  // 0.005 and 2.5.
  float length = Clamp(distance / unitsPerMetre, ShortestRod, Farthest);
  float shortest = maxDistanceOnly ? ShortestRod : length;
  // Called at each synchronisation, so unchanged limits must return here or resting bodies would
  // be woken each time.
  if (rod.GetMaxLength() == length && rod.GetMinLength() == shortest) return;
  // Each limit is held to the other one.
  rod.SetMinLength(ShortestRod), rod.SetMaxLength(length), rod.SetMinLength(shortest);
  rod.SetLength(length);
  rod.GetBodyA()->SetAwake(true), rod.GetBodyB()->SetAwake(true);
}

}  // namespace engine
