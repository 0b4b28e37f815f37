#pragma once
#include <memory>
#include <vector>

#include "engine/physics3d/Collider3D.hpp"

namespace engine {

// What a thick ray meets.
struct SphereHit {
  Ref<Collider3D> collider;
  float distance = 0;
};

// At the root of a world in which things fall, tumble and pile up.
class PhysicsSpace3D : public Component {
 public:
  PhysicsSpace3D();

  Vector3 gravity{0, -9.81f, 0};

  // The nearest one above an object, or none.
  static Ref<PhysicsSpace3D> Of(const Ref<SceneObject>& object) { return object->GetUp<PhysicsSpace3D>(); }

  // The nearest first. Triggers are not met.
  List<SphereHit> SphereCast(Vector3 from, Vector3 direction, float radius, float length);

  void OnPhysicsStep() override;

 private:
  struct World;

  void Add(Collider3D& collider) { colliders.push_back(&collider); }
  void Remove(Collider3D& collider);
  void Synchronise();
  void FindTouched(Collider3D& trigger);

  std::shared_ptr<World> world;
  std::vector<Collider3D*> colliders;

  friend class Collider3D;

  COMPONENT(PhysicsSpace3D, Component)
};

}  // namespace engine
