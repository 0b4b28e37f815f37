#pragma once
#include <memory>

#include "engine/core/Event.hpp"
#include "engine/scene/Component.hpp"

class btCollisionShape;

namespace engine {

class PhysicsSpace3D;

// A solid shape in a PhysicsSpace3D. It is fixed unless its object has a Body3D. Sizes are in local units.
class Collider3D : public Component {
 public:
  bool isTrigger = false;  // stops nothing, but tells what comes into it and leaves it
  float friction = 0.5f, bounce = 0;
  Event<Ref<Collider3D>> entered, left;

  void OnEnabled() override;
  void OnDisabled() override;

 protected:
  virtual std::shared_ptr<btCollisionShape> Shape() const { return nullptr; }

 private:
  struct Solid;

  Ref<PhysicsSpace3D> space;
  std::shared_ptr<Solid> solid;
  List<Ref<Collider3D>> touched;  // by a trigger, in the last step

  friend class PhysicsSpace3D;

  COMPONENT(Collider3D, Component)
};

class BoxCollider3D : public Collider3D {
 public:
  Vector3 size{1, 1, 1};

 protected:
  std::shared_ptr<btCollisionShape> Shape() const override;

  COMPONENT(BoxCollider3D, Collider3D)
};

class SphereCollider3D : public Collider3D {
 public:
  float radius = 0.5f;

 protected:
  std::shared_ptr<btCollisionShape> Shape() const override;

  COMPONENT(SphereCollider3D, Collider3D)
};

// Upright along its y axis.
class CylinderCollider3D : public Collider3D {
 public:
  float radius = 0.5f, height = 1;

 protected:
  std::shared_ptr<btCollisionShape> Shape() const override;

  COMPONENT(CylinderCollider3D, Collider3D)
};

// Lets an object with a Collider3D move by the laws of its space.
class Body3D : public Component {
 public:
  float mass = 1;
  bool useGravity = true;
  Vector3 velocity;
  float damping = 0.05f, angularDamping = 0.2f;
  bool freezeX = false, freezeY = false, freezeZ = false, freezeRotation = false;
  bool staysFlat = false;  // turns only as seen along the world's z axis: for things that are drawn as pictures

  // However heavy it is.
  void AddVelocityChange(Vector3 change) { velocity += change; }
  void FreezePosition(bool on) { freezeX = freezeY = freezeZ = on; }

  COMPONENT(Body3D, Component)
};

}  // namespace engine
