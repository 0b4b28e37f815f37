#pragma once
#include <array>
#include <map>
#include <memory>
#include <vector>

#include "engine/scene/Component.hpp"

class b2Fixture;
class b2World;

namespace engine {

class Body2D;
class BoxCollider;
class Collider;
class Joint2D;
struct BodyHandle;
class PoseReader;
struct Probe;
struct SpaceFilter;

inline constexpr uint32_t AllLayers = 0xFFFFFFFF;
inline constexpr uint32_t DefaultLayers = AllLayers & ~(1u << 2);  // without "Ignore Raycast"

// What a line meets on its way.
struct LineHit {
  Ref<Collider> collider;
  Vector2 point;
  float distance = 0;  // from the line's start; 0 for what contains it
};

// One world of bodies and colliders. Contacts and queries never cross spaces.
class Space2D : public Shared {
 public:
  explicit Space2D(float unitsPerMetre);
  ~Space2D() override;

  Vector2 gravity{0, -9.81f};

  // World units and current poses; touching counts, triggers too. Nearest to the viewer first, then the older ones.
  Ref<Collider> ColliderAt(Vector2 point, uint32_t mask = DefaultLayers);
  List<Ref<Collider>> CollidersAt(Vector2 point, int max = 1000, uint32_t mask = DefaultLayers);
  // All others, whatever their layer, but not those of the same body.
  List<Ref<Collider>> OverlapCollider(Ref<Collider> collider);
  List<Ref<Collider>> OverlapCircle(Vector2 centre, float radius, uint32_t mask = DefaultLayers);
  List<Ref<Collider>> OverlapBox(Vector2 centre, Vector2 size, float angle, uint32_t mask = DefaultLayers);
  List<Ref<Collider>> OverlapArea(Vector2 cornerA, Vector2 cornerB, uint32_t mask = DefaultLayers);

  // The nearest first, each collider once. A line of no length finds what lies at its place.
  List<LineHit> LineCast(Vector2 from, Vector2 to, uint32_t mask = DefaultLayers);
  LineHit LineCastFirst(Vector2 from, Vector2 to, uint32_t mask = DefaultLayers);

  // As the last step found them.
  bool AreTouching(const Collider& a, const Collider& b) const;
  bool IsTouchingLayers(const Collider& collider, uint32_t mask) const;

  bool IsAsleep() const override;  // all of it, with anything in it

 private:
  using Listeners = std::array<std::vector<Ref<Component>>, 2>;  // on either side
  struct Pair {
    Ref<Collider> sides[2];
    int64_t seenIn = 0;  // step
    bool isSolid = false;
    Listeners told;  // that it began
  };
  struct Contact {
    enum Kind { Entered, Left, Collided } kind;
    Ref<Collider> sides[2];  // the older one first
    Listeners told;          // that what ends began
    bool IsEnd() const { return kind == Left; }
    bool IsBeginning() const { return kind != Left; }
    bool IsLeaving() const;
  };
  using Key = std::pair<int64_t, int64_t>;

  void Step();
  void Synchronise();
  void SendAway();
  void AssignBodies();
  void Build(Collider& collider, PoseReader& poses);
  void Add(Collider& collider);
  void Remove(Collider& collider);
  void Add(Body2D& body);
  void Remove(Body2D& body);
  void Add(Joint2D& joint);
  void Remove(Joint2D& joint);
  void Join(Joint2D& joint);
  void Part(Joint2D& joint);
  void Unbuild(Collider& collider);
  void SetAwake(Body2D& body, bool on);
  bool IsAwake(const Body2D& body) const;

  void FindTriggers(Collider& mover, b2Fixture& piece);
  void See(Collider& a, Collider& b, bool isSolid);
  void ForgetUnseen();
  void End(Pair& pair);
  bool Deliver(bool (Contact::*isDue)() const);
  void Tell(const Contact& contact, int side);

  List<Ref<Collider>> Overlapping(const Probe& probe, uint32_t mask, const Collider* except = nullptr);

  float unitsPerMetre;
  std::unique_ptr<SpaceFilter> filter;
  std::unique_ptr<b2World> world;
  std::vector<Collider*> colliders;
  std::vector<Joint2D*> joints;
  std::vector<std::unique_ptr<BodyHandle>> bodies;  // parents before children
  std::map<Key, Pair> pairs;
  std::vector<Contact> contacts;
  int64_t steps = 0;
  bool isAssigned = false;  // every collider to its body

  friend class Collider;
  friend class Body2D;
  friend class Joint2D;
  friend struct SpaceRows;
};

// At the root of a world game: everything below it has a space of its own.
class PhysicsSpace2D : public Component {
 public:
  Vector2 gravity{0, -9.81f};
  float unitsPerMetre = 1;

  // The space of an object: the nearest one above it, else the one that all canvases share.
  static Ref<Space2D> Of(Ref<SceneObject> object);
  static Ref<Space2D> Of(const Component* component) { return Of(component->object); }

  void OnPhysicsStep() override;
  void OnLeaving() override;

 private:
  Ref<Space2D> Space();

  Ref<Space2D> space;
  Vector2 takenGravity;

  COMPONENT(PhysicsSpace2D, Component)
};

namespace Physics2D {

// Which layers touch each other; all do from the start. Not for queries.
void SetLayersTouch(int a, int b, bool on);
bool DoLayersTouch(int a, int b);
// Holds until it is taken back or one of them is removed, also while they are asleep.
void IgnorePair(Ref<Collider> a, Ref<Collider> b, bool on = true);

// One fixed step of all spaces.
void Step();
// Tells those who were touched by something that is about to be destroyed.
void DeliverLeaving();

}  // namespace Physics2D

}  // namespace engine
