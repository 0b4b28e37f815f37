#include "engine/physics2d/Space2D.hpp"

#include <box2d/b2_distance.h>
#include <box2d/box2d.h>

#include <algorithm>
#include <cmath>
#include <set>

#include "engine/physics2d/Collider.hpp"
#include "engine/scene/Lifecycle.hpp"

namespace engine {

FIELDS(PhysicsSpace2D, gravity, unitsPerMetre)

namespace {

constexpr float StepTime = 1.0f / 60;
constexpr int VelocityIterations = 8, PositionIterations = 3;
constexpr float CanvasUnitsPerMetre = 100;
// A change of a body's type ends its contacts for two steps, though nothing has parted.
constexpr int64_t StepsApart = 3;

b2Vec2 ToB2(Vector2 v) { return {v.x, v.y}; }
Vector2 FromB2(b2Vec2 v) { return {v.x, v.y}; }

Collider& ColliderOf(b2Fixture* fixture) { return *reinterpret_cast<Collider*>(fixture->GetUserData().pointer); }

// The turn about the viewing axis; the rest of the way a thing is turned does not matter here.
float AngleOf(const SceneObject& object) {
  float angle = 0;
  for (auto place = &object; place; place = place->ParentPointer()) angle += place->LocalAngles().z;
  return angle;
}

int DepthOf(const SceneObject& object) {
  int depth = 0;
  for (auto place = object.ParentPointer(); place; place = place->ParentPointer()) ++depth;
  return depth;
}

uint32_t layerRules[32];
const bool rulesReady = [] {
  std::fill(std::begin(layerRules), std::end(layerRules), AllLayers);
  return true;
}();

std::set<std::pair<int64_t, int64_t>>& Ignored() {
  static auto& pairs = *new std::set<std::pair<int64_t, int64_t>>;
  return pairs;
}

std::pair<int64_t, int64_t> KeyOf(const Collider& a, const Collider& b) { return std::minmax(a.Serial(), b.Serial()); }

bool MayTouch(const Collider& a, const Collider& b) {
  return !a.queryOnly && !b.queryOnly && Physics2D::DoLayersTouch(a.object->layer, b.object->layer) &&
         (Ignored().empty() || !Physics2D::IsIgnored(a, b));
}

// The library counts polygons as overlapping a little before they touch.
bool Overlap(const b2Shape& a, const b2Transform& placeA, const b2Shape& b, const b2Transform& placeB) {
  b2DistanceInput input;
  input.proxyA.Set(&a, 0), input.proxyB.Set(&b, 0);
  input.transformA = placeA, input.transformB = placeB;
  input.useRadii = false;
  b2SimplexCache cache;
  cache.count = 0;
  b2DistanceOutput output;
  b2Distance(&output, &cache, &input);
  auto radius = [](const b2Shape& shape) { return shape.GetType() == b2Shape::e_polygon ? 0 : shape.m_radius; };
  return output.distance <= radius(a) + radius(b) + 1e-5f;
}

struct Candidates : b2QueryCallback {
  std::vector<b2Fixture*> found;
  bool ReportFixture(b2Fixture* fixture) override { return found.push_back(fixture), true; }
};

void SortByView(List<Ref<Collider>>& row) {
  if (row.size() < 2) return;
  std::stable_sort(row.begin(), row.end(), [](auto& a, auto& b) {
    float nearA = a->object->WorldPosition().z, nearB = b->object->WorldPosition().z;
    return nearA != nearB ? nearA < nearB : a.Serial() < b.Serial();
  });
}

}  // namespace

// One body of the library: that of a Body2D, or the fixed one of a collider without any.
struct BodyHandle {
  b2Body* b2 = nullptr;
  Body2D* body = nullptr;
  SceneObject* object = nullptr;
  int depth = 0;
  Vector2 position;  // of the object, as last taken over
  float angle = 0;
  Vector2 velocity;
  float angularVelocity = 0;
  BodyType type = BodyType::Static;
  float mass = 0;
  bool isMassChanged = true;

  bool Moves() const { return body && type != BodyType::Static; }
  void WakeAll() {
    b2->SetAwake(true);
    for (auto edge = b2->GetContactList(); edge; edge = edge->next) edge->other->SetAwake(true);
  }
};

struct SpaceFilter : b2ContactFilter {
  bool ShouldCollide(b2Fixture* a, b2Fixture* b) override {
    auto &first = ColliderOf(a), &second = ColliderOf(b);
    return !first.isTrigger && !second.isTrigger && MayTouch(first, second);
  }
};

struct SpaceRows {
  std::vector<Ref<Space2D>> rows;
  Ref<Space2D> canvas;

  static SpaceRows& All() {
    static auto& all = *new SpaceRows;
    return all;
  }
  Ref<Space2D> Make(float unitsPerMetre) {
    auto space = New<Space2D>(unitsPerMetre);
    rows.push_back(space);
    return space;
  }
  void Step() {
    // A space ends with its last collider and its root.
    std::erase_if(rows, [](auto& space) { return space->life->references == 1; });
    for (size_t i = 0; i < rows.size(); ++i) Ref<Space2D>(rows[i])->Step();
  }
  void DeliverLeaving() {
    for (size_t i = 0; i < rows.size(); ++i)
      if (!rows[i]->contacts.empty()) Ref<Space2D>(rows[i])->Deliver(true);
  }
};

Space2D::Space2D(float unitsPerMetre)
    : unitsPerMetre(unitsPerMetre), filter(std::make_unique<SpaceFilter>()), world(std::make_unique<b2World>(b2Vec2(0, 0))) {
  world->SetContactFilter(filter.get());
}
Space2D::~Space2D() = default;

void Space2D::Add(Collider& collider) { colliders.push_back(&collider); }

void Space2D::Add(Body2D& body) {
  auto handle = std::make_unique<BodyHandle>();
  handle->body = &body, handle->object = body.object.Get();
  body.handle = handle.get();
  bodies.push_back(std::move(handle));
}

void Space2D::Unbuild(Collider& collider) {
  auto handle = std::exchange(collider.handle, nullptr);
  if (!handle) return;
  if (collider.fixture) handle->b2->DestroyFixture(std::exchange(collider.fixture, nullptr));
  handle->isMassChanged = true;
  collider.built = {};
  if (handle->body) return;
  world->DestroyBody(handle->b2);
  std::erase_if(bodies, [&](auto& row) { return row.get() == handle; });
}

// Only who was told of the beginning hears of the end.
void Space2D::End(const Pair& pair) {
  if (!pair.isSolid) contacts.push_back({Contact::Left, {pair.sides[0], pair.sides[1]}, {pair.wasTold[0], pair.wasTold[1]}});
}

// Its partners learn of it at the next step, or before it is destroyed.
void Space2D::Remove(Collider& collider) {
  for (auto pair = pairs.begin(); pair != pairs.end();) {
    bool isPartner = pair->first.first == collider.Serial() || pair->first.second == collider.Serial();
    if (isPartner) End(pair->second);
    pair = isPartner ? pairs.erase(pair) : std::next(pair);
  }
  Unbuild(collider);
  std::erase(colliders, &collider);
}

void Space2D::Remove(Body2D& body) {
  auto handle = std::exchange(body.handle, nullptr);
  if (!handle) return;
  for (auto collider : colliders)
    if (collider->handle == handle) collider->handle = nullptr, collider->fixture = nullptr, collider->built = {};
  if (handle->b2) world->DestroyBody(handle->b2);
  std::erase_if(bodies, [&](auto& row) { return row.get() == handle; });
  structure = -1;
}

void Space2D::SetAwake(Body2D& body, bool on) {
  if (body.handle && body.handle->b2) body.handle->b2->SetAwake(on);
}
bool Space2D::IsAwake(const Body2D& body) const { return body.handle && body.handle->b2 && body.handle->b2->IsAwake(); }

// Who belongs to whom changes rarely.
void Space2D::AssignBodies() {
  if (std::exchange(structure, Lifecycle::changes) == Lifecycle::changes) return;
  for (auto collider : std::vector(colliders)) {
    if (auto space = PhysicsSpace2D::Of(collider->object); space.Get() != this) {
      Remove(*collider);
      collider->space = space;
      space->Add(*collider);
      space->structure = -1;
      continue;
    }
    auto body = collider->Body();
    auto handle = body ? body->handle : nullptr;
    bool isRight = collider->handle && (handle ? collider->handle == handle : !collider->handle->body);
    if (isRight) continue;
    Unbuild(*collider);
    if (!handle) {
      auto fixed = std::make_unique<BodyHandle>();
      fixed->object = collider->object.Get();
      handle = fixed.get();
      bodies.push_back(std::move(fixed));
    }
    collider->handle = handle;
  }
  for (auto& handle : bodies) handle->depth = DepthOf(*handle->object);
  std::stable_sort(bodies.begin(), bodies.end(), [](auto& a, auto& b) { return a->depth < b->depth; });
}

void Space2D::Build(Collider& collider) {
  auto& handle = *collider.handle;
  // Seen from the body: without its place and turn.
  float angle = -handle.angle * DegreesToRadians, c = std::cos(angle), s = std::sin(angle);
  Matrix turned{{c, s, 0}, {-s, c, 0}, {0, 0, 1}, {}}, world = collider.object->WorldMatrix();
  world.origin -= Vector3(handle.position);
  Matrix toBody = turned * world;
  float scale = 1 / unitsPerMetre;
  toBody.x *= scale, toBody.y *= scale, toBody.z *= scale, toBody.origin *= scale;
  auto shape = collider.Points(toBody);
  int rules = collider.object->layer * 4 + collider.isTrigger * 2 + collider.queryOnly;
  if (collider.fixture && rules != collider.builtRules) collider.fixture->Refilter();
  collider.builtRules = rules;
  auto near = [](float a, float b) { return std::fabs(a - b) < 1e-4f; };
  bool isSame = shape.count == collider.built.count && near(shape.radius, collider.built.radius);
  for (int i = 0; isSame && i < shape.count; ++i)
    isSame = near(shape.points[i].x, collider.built.points[i].x) && near(shape.points[i].y, collider.built.points[i].y);
  if (isSame) return;

  collider.built = shape;
  handle.isMassChanged = true;
  if (collider.fixture) handle.b2->DestroyFixture(std::exchange(collider.fixture, nullptr));
  if (shape.count == 0) return;
  b2PolygonShape polygon;
  b2CircleShape circle;
  b2FixtureDef made;
  if (shape.radius > 0) {
    circle.m_p = ToB2(shape.points[0]), circle.m_radius = shape.radius;
    made.shape = &circle;
  } else {
    b2Vec2 corners[4];
    for (int i = 0; i < shape.count; ++i) corners[i] = ToB2(shape.points[i]);
    polygon.Set(corners, shape.count);
    made.shape = &polygon;
  }
  auto material = collider.material ? collider.material : handle.body ? handle.body->material : nullptr;
  made.density = 1, made.friction = material ? material->friction : 0.4f, made.restitution = material ? material->restitution : 0;
  made.restitutionThreshold = 0;
  made.userData.pointer = reinterpret_cast<uintptr_t>(&collider);
  collider.fixture = handle.b2->CreateFixture(&made);
}

namespace {

void TakePose(BodyHandle& handle, float unitsPerMetre) {
  Vector2 position = handle.object->WorldPosition();
  float angle = AngleOf(*handle.object);
  if (!std::isfinite(position.x + position.y + angle)) {
    Log::Error("Physics", "a position is no number and is not taken over", handle.object->name);
    return;
  }
  if (position == handle.position && angle == handle.angle) return;
  handle.position = position, handle.angle = angle;
  handle.WakeAll();
  handle.b2->SetTransform(ToB2(position / unitsPerMetre), angle * DegreesToRadians);
}

void TakeSettings(BodyHandle& handle, float unitsPerMetre) {
  auto& body = *handle.body;
  auto& b2 = *handle.b2;
  if (body.type != handle.type) {
    handle.type = body.type;
    b2.SetType(body.type == BodyType::Dynamic ? b2_dynamicBody : body.type == BodyType::Kinematic ? b2_kinematicBody : b2_staticBody);
    handle.isMassChanged = true;
  }
  if (body.freezeRotation != b2.IsFixedRotation()) b2.SetFixedRotation(body.freezeRotation), handle.isMassChanged = true;
  b2.SetGravityScale(body.gravityScale);
  b2.SetLinearDamping(body.damping);
  b2.SetAngularDamping(body.angularDamping);
  b2.SetBullet(body.continuous);
  if (handle.type == BodyType::Static) return;
  if (body.velocity != handle.velocity) b2.SetLinearVelocity(ToB2(body.velocity / unitsPerMetre));
  if (body.angularVelocity != handle.angularVelocity) b2.SetAngularVelocity(body.angularVelocity * DegreesToRadians);
}

// The library reckons with areas; our mass is a setting.
void TakeMass(BodyHandle& handle) {
  if (!std::exchange(handle.isMassChanged, false) && handle.mass == handle.body->mass) return;
  handle.mass = handle.body->mass;
  if (handle.type != BodyType::Dynamic) return;
  handle.b2->ResetMassData();
  b2MassData mass;
  handle.b2->GetMassData(&mass);
  float wanted = std::max(handle.mass, 1e-4f);
  if (mass.mass > 0) mass.I *= wanted / mass.mass;
  mass.mass = wanted;
  handle.b2->SetMassData(&mass);
}

}  // namespace

void Space2D::Synchronise() {
  AssignBodies();
  for (auto& handle : bodies) {
    if (!handle->b2) {
      b2BodyDef made;
      handle->b2 = world->CreateBody(&made);
      handle->position = {1e-3f, 1e-3f};  // so that the first pose is taken over
    }
    TakePose(*handle, unitsPerMetre);
    if (handle->body) TakeSettings(*handle, unitsPerMetre);
  }
  for (auto collider : colliders) Build(*collider);
  for (auto& handle : bodies)
    if (handle->body) TakeMass(*handle);
}

void Space2D::Step() {
  ++steps;
  if (colliders.empty() && bodies.empty() && contacts.empty()) return;
  world->SetGravity(ToB2(gravity / unitsPerMetre));
  Synchronise();
  std::vector<std::pair<BodyHandle*, Vector2>> travellers;
  for (auto& handle : bodies) {
    if (!handle->body || handle->type != BodyType::Dynamic) continue;
    auto& body = *handle->body;
    auto& b2 = *handle->b2;
    if (auto force = std::exchange(body.pendingForce, {}); force != Vector2()) b2.ApplyForceToCenter(ToB2(force / unitsPerMetre), true);
    if (body.destination) {
      travellers.emplace_back(handle.get(), body.velocity);
      b2.SetGravityScale(0), b2.SetLinearDamping(0);
      b2.SetLinearVelocity(ToB2((*body.destination - handle->position) / (unitsPerMetre * StepTime)));
      body.destination.reset();
    }
    if (body.freezeX || body.freezeY) {
      auto speed = b2.GetLinearVelocity();
      b2.SetLinearVelocity({body.freezeX ? 0 : speed.x, body.freezeY ? 0 : speed.y});
    }
  }
  world->Step(StepTime, VelocityIterations, PositionIterations);
  for (auto& [handle, velocity] : travellers) handle->b2->SetLinearVelocity(ToB2(velocity / unitsPerMetre));
  for (auto& handle : bodies)
    if (handle->Moves()) ReadPose(*handle);

  for (auto contact = world->GetContactList(); contact; contact = contact->GetNext())
    if (contact->IsTouching()) See(ColliderOf(contact->GetFixtureA()), ColliderOf(contact->GetFixtureB()), true);
  for (auto collider : colliders)
    if (collider->fixture && collider->handle->Moves()) FindTriggers(*collider);
  ForgetUnseen();
  Deliver(false);
}

void Space2D::ReadPose(BodyHandle& handle) {
  auto& b2 = *handle.b2;
  auto& body = *handle.body;
  if (handle.type == BodyType::Dynamic && b2.IsAwake()) {
    auto place = b2.GetPosition();
    Vector2 position = FromB2(place) * unitsPerMetre;
    if (body.freezeX) position.x = handle.position.x;
    if (body.freezeY) position.y = handle.position.y;
    auto& object = *handle.object;
    // A parent that moved in this step has carried it along: both go to their own simulated places.
    Vector3 world = object.WorldPosition();
    object.SetWorldPosition({position.x, position.y, world.z});
    float turn = b2.GetAngle() / DegreesToRadians - AngleOf(object);
    if (std::fabs(turn) > 1e-4f) {
      Vector3 angles = object.LocalAngles();
      object.SetLocalAngles({angles.x, angles.y, angles.z + turn});
    }
    handle.position = object.WorldPosition(), handle.angle = AngleOf(object);
    if (body.freezeX || body.freezeY) b2.SetTransform(ToB2(handle.position / unitsPerMetre), b2.GetAngle());
  }
  body.velocity = handle.velocity = FromB2(b2.GetLinearVelocity()) * unitsPerMetre;
  body.angularVelocity = handle.angularVelocity = b2.GetAngularVelocity() / DegreesToRadians;
}

void Space2D::FindTriggers(Collider& mover) {
  static Candidates candidates;  // kept for its memory
  candidates.found.clear();
  auto& place = mover.handle->b2->GetTransform();
  b2AABB area;
  mover.fixture->GetShape()->ComputeAABB(&area, place, 0);
  world->QueryAABB(&candidates, area);
  for (auto fixture : candidates.found) {
    auto& other = ColliderOf(fixture);
    if (other.handle == mover.handle || (!mover.isTrigger && !other.isTrigger)) continue;
    if (other.handle->Moves() && other.Serial() < mover.Serial()) continue;  // found from the other side
    if (MayTouch(mover, other) && Overlap(*mover.fixture->GetShape(), place, *fixture->GetShape(), other.handle->b2->GetTransform()))
      See(mover, other, false);
  }
}

void Space2D::See(Collider& a, Collider& b, bool isSolid) {
  auto [place, isNew] = pairs.try_emplace(KeyOf(a, b));
  auto& pair = place->second;
  pair.seenIn = steps;
  if (!isNew) return;
  bool isOrdered = a.Serial() < b.Serial();
  pair.sides[0] = isOrdered ? &a : &b, pair.sides[1] = isOrdered ? &b : &a, pair.isSolid = isSolid;
  contacts.push_back({isSolid ? Contact::Collided : Contact::Entered, {pair.sides[0], pair.sides[1]}});
}

void Space2D::ForgetUnseen() {
  for (auto pair = pairs.begin(); pair != pairs.end();) {
    bool isOver = steps - pair->second.seenIn >= (pair->second.isSolid ? StepsApart : 1);
    if (isOver) End(pair->second);
    pair = isOver ? pairs.erase(pair) : std::next(pair);
  }
}

namespace {

bool IsThere(const Ref<Collider>& collider) { return collider && collider->IsRunning() && !collider->IsLeaving(); }

template <class F>
void TellSide(const Ref<Collider>& side, F tell) {
  std::vector<Ref<Component>> told;
  auto add = [&](SceneObject& object) {
    for (auto component : object.Components()) told.push_back(component);
  };
  add(*side->object);
  if (auto body = side->Body(); body && body->object != side->object) add(*body->object);
  for (auto& component : told)
    if (component && component->IsRunning() && !component->IsLeaving())
      Guarded("contact", [&] { tell(*component); });
}

}  // namespace

bool Space2D::Contact::IsLeaving() const {
  return (sides[0] && sides[0]->IsLeaving()) || (sides[1] && sides[1]->IsLeaving());
}

// Handlers may change anything: the state is looked at again for each side. What ends comes first, then older pairs.
void Space2D::Deliver(bool onlyLeaving) {
  if (contacts.empty()) return;
  std::vector<Contact> due;
  for (auto& contact : contacts)
    if (!onlyLeaving || contact.IsLeaving()) due.push_back(contact);
  std::erase_if(contacts, [&](auto& contact) { return !onlyLeaving || contact.IsLeaving(); });
  std::stable_sort(due.begin(), due.end(), [](auto& a, auto& b) {
    auto key = [](auto& c) { return std::tuple(c.kind != Contact::Left, c.sides[0].Serial(), c.sides[1].Serial()); };
    return key(a) < key(b);
  });
  for (auto& contact : due)
    for (int i : {0, 1}) {
      auto &side = contact.sides[i], &other = contact.sides[1 - i];
      bool hasLeft = contact.kind == Contact::Left;
      if (!contact.tells[i] || !IsThere(side) || (hasLeft ? !other : !IsThere(other))) continue;
      if (auto pair = pairs.find({contact.sides[0].Serial(), contact.sides[1].Serial()}); pair != pairs.end())
        pair->second.wasTold[i] = true;
      TellSide(side, [&](Component& component) {
        if (hasLeft) component.OnTriggerLeft(other);
        else if (contact.kind == Contact::Entered) component.OnTriggerEntered(other);
        else component.OnCollided(other);
      });
    }
}

bool Space2D::AreTouching(const Collider& a, const Collider& b) const { return pairs.contains(KeyOf(a, b)); }

bool Space2D::IsTouchingLayers(const Collider& collider, uint32_t mask) const {
  for (auto& [key, pair] : pairs) {
    auto& other = pair.sides[key.first == collider.Serial()];
    bool isPartner = key.first == collider.Serial() || key.second == collider.Serial();
    if (isPartner && other && mask >> other->object->layer & 1) return true;
  }
  return false;
}

List<Ref<Collider>> Space2D::Overlapping(const b2Shape& shape, const b2Transform& place, uint32_t mask, const Collider* except) {
  Synchronise();
  Candidates candidates;
  b2AABB area;
  shape.ComputeAABB(&area, place, 0);
  world->QueryAABB(&candidates, area);
  List<Ref<Collider>> found;
  for (auto fixture : candidates.found) {
    auto& collider = ColliderOf(fixture);
    if (&collider != except && mask >> collider.object->layer & 1 &&
        Overlap(shape, place, *fixture->GetShape(), fixture->GetBody()->GetTransform()))
      found.push_back(&collider);
  }
  SortByView(found);
  return found;
}

List<Ref<Collider>> Space2D::OverlapCircle(Vector2 centre, float radius, uint32_t mask) {
  b2CircleShape circle;
  circle.m_radius = radius / unitsPerMetre;
  return Overlapping(circle, b2Transform(ToB2(centre / unitsPerMetre), b2Rot(0)), mask, nullptr);
}

List<Ref<Collider>> Space2D::CollidersAt(Vector2 point, int max, uint32_t mask) {
  auto found = OverlapCircle(point, 0, mask);
  if (found.Count() > max) found.resize(static_cast<size_t>(max));
  return found;
}

Ref<Collider> Space2D::ColliderAt(Vector2 point, uint32_t mask) {
  auto found = CollidersAt(point, 1, mask);
  return found.empty() ? nullptr : found[0];
}

List<Ref<Collider>> Space2D::OverlapBox(Vector2 centre, Vector2 size, float angle, uint32_t mask) {
  constexpr float Thinnest = 0.003f;  // a line or point still finds what it lies in
  b2PolygonShape box;
  box.SetAsBox(std::max(std::fabs(size.x) / 2 / unitsPerMetre, Thinnest), std::max(std::fabs(size.y) / 2 / unitsPerMetre, Thinnest));
  return Overlapping(box, b2Transform(ToB2(centre / unitsPerMetre), b2Rot(angle * DegreesToRadians)), mask, nullptr);
}

List<Ref<Collider>> Space2D::OverlapArea(Vector2 a, Vector2 b, uint32_t mask) { return OverlapBox((a + b) / 2, b - a, 0, mask); }

List<Ref<Collider>> Space2D::OverlapCollider(Ref<Collider> collider) {
  Synchronise();
  if (!collider->fixture) return {};
  auto found = Overlapping(*collider->fixture->GetShape(), collider->handle->b2->GetTransform(), AllLayers, collider.Get());
  std::erase_if(found, [&](auto& other) { return other->handle == collider->handle && other->handle->body; });
  return found;
}

Ref<Space2D> PhysicsSpace2D::Space() {
  if (!space) space = SpaceRows::All().Make(std::max(unitsPerMetre, 1e-3f)), space->gravity = gravity;
  return space;
}

Ref<Space2D> PhysicsSpace2D::Of(Ref<SceneObject> object) {
  if (auto root = object->GetUp<PhysicsSpace2D>()) return root->Space();
  auto& canvas = SpaceRows::All().canvas;
  if (!canvas) canvas = SpaceRows::All().Make(CanvasUnitsPerMetre);
  return canvas;
}

bool Physics2D::DoLayersTouch(int a, int b) { return layerRules[a & 31] >> (b & 31) & 1; }
void Physics2D::SetLayersTouch(int a, int b, bool on) {
  for (auto [from, to] : {std::pair{a & 31, b & 31}, {b & 31, a & 31}})
    layerRules[from] = on ? layerRules[from] | 1u << to : layerRules[from] & ~(1u << to);
}

void Physics2D::IgnorePair(Ref<Collider> a, Ref<Collider> b, bool on) {
  if (!a || !b) return;
  if (on) Ignored().insert(KeyOf(*a, *b));
  else Ignored().erase(KeyOf(*a, *b));
  a->ForgetRules(), b->ForgetRules();
}

bool Physics2D::IsIgnored(const Collider& a, const Collider& b) { return Ignored().contains(KeyOf(a, b)); }

void Physics2D::Step() { SpaceRows::All().Step(); }
void Physics2D::DeliverLeaving() { SpaceRows::All().DeliverLeaving(); }

}  // namespace engine
