/*
 * Simulates one 3D space with Bullet and keeps it matched to the scene. An enabled collider only
 * joins its space's list; the next Synchronise builds its Solid, the rigid body that stands for
 * it. A physics step copies poses and settings into Bullet, advances it, writes the results back
 * to objects with a Body3D, and last lets triggers look for what touches them and raise their
 * events. SphereCast synchronises too, so it meets things where they stand now.
 */
#include "engine/physics3d/Space3D.hpp"

#include <btBulletDynamicsCommon.h>

#include <algorithm>

namespace engine {

FIELDS(PhysicsSpace3D, gravity)
FIELDS(Collider3D, isTrigger, friction, bounce)
FIELDS(BoxCollider3D, size)
FIELDS(SphereCollider3D, radius)
FIELDS(CylinderCollider3D, radius, height)
FIELDS(Body3D, mass, useGravity, velocity, damping, angularDamping, freezeX, freezeY, freezeZ, freezeRotation,
       staysFlat)

namespace {

constexpr float StepTime = 1.0f / 60;

btVector3 ToBt(Vector3 v) { return {v.x, v.y, v.z}; }
Vector3 FromBt(const btVector3& v) { return {v.x(), v.y(), v.z()}; }

// Bullet's basis holds rotation only, so each axis loses its scale: (0, 2, 0) becomes (0, 1, 0).
// TakePose gives the scale to the shape instead. The lower bound keeps an axis of no length at
// zero rather than dividing by zero.
btTransform ToBt(const Matrix& place) {
  auto axis = [](Vector3 v) { return v / std::max(1e-6f, v.Length()); };
  Vector3 x = axis(place.x), y = axis(place.y), z = axis(place.z);
  // The numbers go in row by row, so the axes become the columns that AnglesOf reads back.
  return btTransform({x.x, y.x, z.x, x.y, y.y, z.y, x.z, y.z, z.z}, ToBt(place.origin));
}

Vector3 AnglesOf(const btTransform& place) {
  auto& turn = place.getBasis();
  return Matrix{FromBt(turn.getColumn(0)), FromBt(turn.getColumn(1)), FromBt(turn.getColumn(2)), {}}.Angles();
}

// Exact equality is enough, because GivePose keeps the matrix as the object returns it, rounding
// included.
bool IsAlike(const Matrix& a, const Matrix& b) {
  return a.x == b.x && a.y == b.y && a.z == b.z && a.origin == b.origin;
}

Collider3D* ColliderOf(const btCollisionObject* solid) { return static_cast<Collider3D*>(solid->getUserPointer()); }

}  // namespace

struct PhysicsSpace3D::World {
  // Its usual room is for thousands of things, and takes longer to make than a level.
  static btDefaultCollisionConstructionInfo RoomForALevel() {
    btDefaultCollisionConstructionInfo room;
    room.m_defaultMaxPersistentManifoldPoolSize = room.m_defaultMaxCollisionAlgorithmPoolSize = 256;
    return room;
  }

  // Members are destroyed in reverse order, so the world must stay last: it points to all the
  // others.
  btDefaultCollisionConfiguration configuration{RoomForALevel()};
  btCollisionDispatcher dispatcher{&configuration};
  btDbvtBroadphase pairs;
  btSequentialImpulseConstraintSolver solver;
  btDiscreteDynamicsWorld space{&dispatcher, &pairs, &solver, &configuration};
};

// What the library knows of a collider and its body.
struct Collider3D::Solid {
  Solid(Collider3D& collider, std::shared_ptr<btCollisionShape> shape)
      : shape(std::move(shape)), owner(collider.object->Get<Body3D>()) {
    btVector3 inertia(0, 0, 0);
    // Mass 0 makes a body static in Bullet, so a collider without a Body3D stays fixed. Mass and
    // shape are read only here; later changes to them count once the collider has been disabled
    // and enabled again.
    float mass = owner ? std::max(0.001f, owner->mass) : 0;
    if (owner) this->shape->calculateLocalInertia(mass, inertia);
    body = std::make_unique<btRigidBody>(mass, nullptr, this->shape.get(), inertia);
    body->setUserPointer(&collider);
  }

  // Writing a place moves it at once; what rests must be woken for it.
  bool TakePose(const SceneObject& object) {
    auto now = object.WorldMatrix();
    if (isPlaced && IsAlike(now, pose)) return false;
    pose = now, isPlaced = true;
    auto place = ToBt(now);
    body->setWorldTransform(place), body->setInterpolationWorldTransform(place);
    shape->setLocalScaling(ToBt(object.WorldScale()));
    body->activate(true);
    return true;
  }

  void TakeSettings(Vector3 gravity) {
    btVector3 pull = owner->useGravity ? ToBt(gravity) : btVector3(0, 0, 0);
    // Compared first, because waking the body in every step would never let it come to rest.
    if (body->getGravity() != pull) body->setGravity(pull), body->activate(true);
    btVector3 free(!owner->freezeX, !owner->freezeY, !owner->freezeZ);
    body->setLinearFactor(free);
    float tilts = !owner->freezeRotation && !owner->staysFlat;
    body->setAngularFactor({tilts, tilts, owner->freezeRotation ? 0.0f : 1.0f});
    // The angular factor only holds back new turning; spin it already has would go on.
    if (owner->freezeRotation) body->setAngularVelocity({0, 0, 0});
    body->setDamping(owner->damping, owner->angularDamping);
    // A difference from what the last step left means that someone set the velocity, and a
    // sleeping body would not follow it.
    if (owner->velocity != velocity) body->activate(true);
    // The linear factor does not apply to a velocity set directly, so frozen axes are cleared
    // here: (3, 4, 0) with freezeX becomes (0, 4, 0).
    body->setLinearVelocity(ToBt(owner->velocity) * free);
  }

  void GivePose(SceneObject& object) {
    // Both copies are taken even at rest, so that TakeSettings can spot a change made from
    // outside.
    velocity = owner->velocity = FromBt(body->getLinearVelocity());
    if (!body->isActive()) return;
    auto& place = body->getWorldTransform();
    object.SetWorldPosition(FromBt(place.getOrigin()));
    object.SetWorldAngles(AnglesOf(place));
    pose = object.WorldMatrix();
  }

  std::shared_ptr<btCollisionShape> shape;
  std::unique_ptr<btRigidBody> body;
  Ref<Body3D> owner;
  Matrix pose;  // as last exchanged
  Vector3 velocity;
  bool isPlaced = false;
};

void Collider3D::OnEnabled() {
  space = PhysicsSpace3D::Of(object);
  if (space) space->Add(*this);
  else LogOf("Physics").Error("it lies in no 3D space", object);
}

void Collider3D::OnDisabled() {
  // The body must leave Bullet's world before it is freed, as the world holds a plain pointer to
  // it.
  if (space) space->Remove(*this);
  solid = nullptr;
  touched.clear();
}

// Bullet takes half extents: a size of 1 gives 0.5 to each side of the centre.
std::shared_ptr<btCollisionShape> BoxCollider3D::Shape() const { return std::make_shared<btBoxShape>(ToBt(size / 2)); }
std::shared_ptr<btCollisionShape> SphereCollider3D::Shape() const { return std::make_shared<btSphereShape>(radius); }
std::shared_ptr<btCollisionShape> CylinderCollider3D::Shape() const {
  return std::make_shared<btCylinderShape>(btVector3(radius, height / 2, radius));
}

PhysicsSpace3D::PhysicsSpace3D() : world(std::make_shared<World>()) { world->space.setGravity({0, 0, 0}); }

void PhysicsSpace3D::Remove(Collider3D& collider) {
  std::erase(colliders, &collider);
  if (collider.solid && !collider.isTrigger) world->space.removeRigidBody(collider.solid->body.get());
}

void PhysicsSpace3D::Synchronise() {
  for (auto collider : colliders) {
    auto& solid = collider->solid;
    bool isNew = !solid;
    if (isNew) solid = std::make_shared<Collider3D::Solid>(*collider, collider->Shape());
    // A new body gets its pose before it is added, so that its bounding box starts in the right
    // place.
    bool hasMoved = solid->TakePose(*collider->object);
    solid->body->setFriction(collider->friction), solid->body->setRestitution(collider->bounce);
    if (collider->isTrigger) continue;
    // Adding a body overwrites its gravity with the world's, which is zero, so TakeSettings has to
    // come afterwards. Triggers never get here: outside the world they stop nothing, and sweeps
    // pass them by.
    if (isNew) world->space.addRigidBody(solid->body.get());
    else if (hasMoved) world->space.updateSingleAabb(solid->body.get());
    if (solid->owner) solid->TakeSettings(gravity);
  }
}

void PhysicsSpace3D::OnPhysicsStep() {
  Synchronise();
  // With 0 substeps Bullet makes one step of exactly this length and carries no time over.
  world->space.stepSimulation(StepTime, 0);
  for (auto collider : colliders)
    if (!collider->isTrigger && collider->solid->owner) collider->solid->GivePose(*collider->object);
  // Who is told may end or hide others.
  List<Ref<Collider3D>> triggers;
  for (auto collider : colliders)
    if (collider->isTrigger) triggers.Add(collider);
  for (auto& trigger : triggers)
    if (trigger && trigger->solid) FindTouched(*trigger);
}

void PhysicsSpace3D::FindTouched(Collider3D& trigger) {
  struct Finder : btCollisionWorld::ContactResultCallback {
    btScalar addSingleResult(btManifoldPoint& point, const btCollisionObjectWrapper* a, int, int,
                             const btCollisionObjectWrapper* b, int, int) override {
      auto one = ColliderOf(a->getCollisionObject()), other = ColliderOf(b->getCollisionObject());
      // Bullet also reports points that are still a small gap apart; only a distance of 0 or less
      // is touching. The trigger may be on either side.
      if (point.getDistance() <= 0) found.Add(one == self ? other : one);
      return 0;
    }
    Collider3D* self = nullptr;
    List<Ref<Collider3D>> found;
  } finder;
  finder.self = &trigger;
  world->space.contactTest(trigger.solid->body.get(), finder);
  auto before = std::exchange(trigger.touched, {});
  // One collider can give several contact points but is listed once.
  for (auto& other : finder.found)
    if (!trigger.touched.Contains(other)) trigger.touched.Add(other);
  // A handler may disable this trigger, which clears its list, so the loops use a copy.
  auto now = trigger.touched;
  for (auto& other : before)
    if (other && !now.Contains(other)) trigger.left.Raise(other);
  for (auto& other : now)
    if (other && other->IsRunning() && !before.Contains(other)) trigger.entered.Raise(other);
}

List<SphereHit> PhysicsSpace3D::SphereCast(Vector3 from, Vector3 direction, float radius, float length) {
  struct Finder : btCollisionWorld::ConvexResultCallback {
    btScalar addSingleResult(btCollisionWorld::LocalConvexResult& result, bool) override {
      found.Add({ColliderOf(result.m_hitCollisionObject), result.m_hitFraction});
      return m_closestHitFraction;  // unchanged, to get all
    }
    List<SphereHit> found;
  } finder;
  Synchronise();
  btSphereShape sphere(radius);
  auto at = [](Vector3 place) { return btTransform(btQuaternion::getIdentity(), ToBt(place)); };
  Vector3 way = direction * (length / std::max(1e-6f, direction.Length()));
  world->space.convexSweepTest(&sphere, at(from), at(from + way), finder);
  // Bullet gives the fraction of the way: 0.25 of a length of 8 is a distance of 2.
  for (auto& hit : finder.found) hit.distance *= length;
  std::stable_sort(finder.found.begin(), finder.found.end(), [](auto& a, auto& b) { return a.distance < b.distance; });
  return finder.found;
}

}  // namespace engine
