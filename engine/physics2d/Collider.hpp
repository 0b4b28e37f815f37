#pragma once
#include <memory>
#include <optional>

#include "engine/physics2d/Space2D.hpp"

class b2Fixture;

namespace engine {

class Body2D;

class PhysicsMaterial : public Shared {
 public:
  float friction = 0.4f, restitution = 0;

  COMPONENT(PhysicsMaterial, Shared)
};

// What a shape is made of: the corners of a box or triangle, the ends of an edge, or the middle of a circle.
struct ShapePoints {
  Vector2 points[4];
  int count = 0;
  float radius = 0;
};

struct Bounds2D {
  Vector2 centre, halfSize;
};

// A shape that touches others. It belongs to the nearest body at or above it; without one it is fixed, but follows its
// object. Sizes are in local units.
class Collider : public Component {
 public:
  Vector2 offset;
  bool isTrigger = false;
  bool queryOnly = false;  // seen by queries, touches nothing
  Ref<PhysicsMaterial> material;

  // Upright, in world units, for the current pose.
  Bounds2D Bounds() const;
  Ref<Body2D> Body() const;
  // One of the two needs a Body2D; unless that is Dynamic, one must be a trigger: a dragged thing has a Kinematic body
  // and its goal is a trigger.
  bool IsTouching(Ref<Collider> other) const;
  bool IsTouchingLayers(uint32_t mask) const;
  bool Ignores(const Collider& other) const { return ignored.Contains(other.Serial()); }

  void OnEnabled() override;
  void OnDisabled() override;
  void OnLeaving() override;
  void OnTakenBack() override;

 protected:
  virtual ShapePoints Points(const Matrix& place) const { return (void)place, ShapePoints(); }
  // For those that consist of several.
  virtual void AddPieces(const Matrix& place, std::vector<ShapePoints>& pieces) const {
    pieces.push_back(Points(place));
  }

 private:
  Ref<Space2D> space;
  BodyHandle* handle = nullptr;
  std::vector<b2Fixture*> fixtures;
  std::vector<ShapePoints> built;  // what the fixtures stand for
  int64_t builtRules = -1;         // what decides whom it touches
  bool isRefused = false;          // its place or size is no number
  mutable bool wasAskedInVain = false;
  List<int64_t> ignored;  // serials of colliders that it never touches

  friend class Space2D;
  friend void Physics2D::IgnorePair(Ref<Collider>, Ref<Collider>, bool);

  COMPONENT(Collider, Component)
};

class BoxCollider : public Collider {
 public:
  Vector2 size;  // none: that of its object
  Vector2 Extent() const { return size == Vector2() ? object->Size() : size; }

 protected:
  ShapePoints Points(const Matrix& place) const override;

  COMPONENT(BoxCollider, Collider)
};

class CircleCollider : public Collider {
 public:
  float radius = 50;

 protected:
  ShapePoints Points(const Matrix& place) const override;

  COMPONENT(CircleCollider, Collider)
};

// Any area with a straight outline, holes included.
class PolygonCollider : public Collider {
 public:
  // Closed ways of any length; one inside another is a hole.
  void SetPaths(List<List<Vector2>> paths);
  const List<List<Vector2>>& Paths() const { return paths; }
  // The area as it is drawn, which may cross itself: a thick line, for instance.
  void SetTriangles(std::vector<std::array<Vector2, 3>> area) { paths.clear(), triangles = std::move(area); }

  void OnEnabled() override;

 protected:
  void AddPieces(const Matrix& place, std::vector<ShapePoints>& pieces) const override;

 private:
  List<List<Vector2>> paths;
  std::vector<std::array<Vector2, 3>> triangles;

  COMPONENT(PolygonCollider, Collider)
};

// A line through points, such as a rope. The points may change in every frame.
class EdgeCollider : public Collider {
 public:
  List<Vector2> points;
  float edgeRadius = 0;

 protected:
  void AddPieces(const Matrix& place, std::vector<ShapePoints>& pieces) const override;

  COMPONENT(EdgeCollider, Collider)
};

enum class BodyType { Dynamic, Kinematic, Static };

// Lets an object move by the laws of its space. Lengths are in world units, angles in degrees.
class Body2D : public Component {
 public:
  BodyType type = BodyType::Dynamic;
  float mass = 1, gravityScale = 1;
  Vector2 velocity;
  float angularVelocity = 0;  // a second, counter-clockwise
  float damping = 0, angularDamping = 0.05f;
  bool freezeX = false, freezeY = false, freezeRotation = false;
  bool continuous = false;
  bool interpolate = false;  // kept for stored data; frames and steps are alike here
  Ref<PhysicsMaterial> material;

  // For one step. What pushes a hidden body all the time leaves it one push.
  void AddForce(Vector2 force) { pendingForce = IsRunning() ? pendingForce + force : force; }
  void AddImpulse(Vector2 impulse) { velocity += impulse / mass; }
  // During the next step it travels there, stopped by what is solid, and goes on with its former velocity.
  void MoveTo(Vector2 point) { destination = point; }
  void Sleep();
  void WakeUp();
  bool IsAwake() const;

  void OnEnabled() override;
  void OnDisabled() override;
  void OnLeaving() override;
  void OnTakenBack() override;

 private:
  Ref<Space2D> space;
  BodyHandle* handle = nullptr;
  Vector2 pendingForce;
  std::optional<Vector2> destination;

  friend class Space2D;
  friend struct BodyHandle;

  COMPONENT(Body2D, Component)
};

// Takes away its drag, its 2D body and its box colliders, whichever it has: a placed object stays put.
void Freeze(Ref<SceneObject> object);

}  // namespace engine
