/*
 * Runs the 2D physics: each space owns a world of the library, copies poses, settings and shapes
 * into it before a step or a query, and afterwards lets the bodies take the results back. Solid
 * contacts are read from the library, while trigger contacts are searched for here. What touches
 * at present is kept in pairs, and changes to it are queued in contacts. SpaceRows steps all
 * spaces first and then delivers the queues, ends before beginnings, so handlers run after the
 * worlds have been stepped. Because handlers may change the scene, delivery works on copies and
 * checks the state again.
 */
#include "engine/physics2d/Space2D.hpp"

#include <box2d/b2_distance.h>

#include <algorithm>
#include <cmath>

#include "engine/physics2d/BodyHandle.hpp"
#include "engine/physics2d/Joint2D.hpp"
#include "engine/scene/Lifecycle.hpp"

namespace engine {

FIELDS(PhysicsSpace2D, gravity, unitsPerMetre)

namespace {

constexpr int VelocityIterations = 8, PositionIterations = 3;
constexpr float CanvasUnitsPerMetre = 100;
constexpr float ThinnestShape = 0.005f, ThinnestShare = 1e-5f;  // of its length; thinner ones end the program
// A change of a body's type ends its contacts for two steps, though nothing has parted.
constexpr int64_t StepsApart = 3;

b2Vec2 ToB2(Vector2 v) { return {v.x, v.y}; }

// Kept symmetric by SetLayersTouch, so reading one direction is enough. All zero at the start:
// every layer touches every other.
uint32_t layersApart[32];  // bits of those that do not touch
// Goes into each collider's rules number, so that one change makes all of them be filtered again.
int64_t layerChanges = 0;

// The smaller serial comes first, so a pair has the same key whichever side asks.
std::pair<int64_t, int64_t> KeyOf(const Collider& a, const Collider& b) { return std::minmax(a.Serial(), b.Serial()); }

bool MayTouch(const Collider& a, const Collider& b) {
  // Asking one side suffices, as IgnorePair writes to both lists.
  return !a.queryOnly && !b.queryOnly && Physics2D::DoLayersTouch(a.object->layer, b.object->layer) && !a.Ignores(b);
}

bool IsThin(const ShapePoints& shape) {
  if (shape.count == 1) return shape.radius < ThinnestShape;
  if (shape.count == 2) return (shape.points[1] - shape.points[0]).Length() < ThinnestShape;
  Vector2 side = shape.points[1] - shape.points[0], next = shape.points[2] - shape.points[1];
  // The cross product divided by the longer side is the height. A box of 10 by 0.004 has 0.04, not
  // above 10 * 0.005, and is thin. Beyond a length of 500 the share takes over: at 1000 the height
  // must exceed 0.01.
  float length = std::max(side.Length(), next.Length()), area = std::fabs(side.x * next.y - side.y * next.x);
  return area <= length * std::max(ThinnestShape, length * ThinnestShare);
}

bool IsNumber(const ShapePoints& shape) {
  // Comparisons with NaN are false, so it fails here just as infinity does.
  auto isNumber = [](float number) { return std::fabs(number) <= Farthest; };
  return isNumber(shape.radius) && std::all_of(shape.points, shape.points + shape.count,
                                               [&](Vector2 point) { return isNumber(point.x) && isNumber(point.y); });
}

bool IsAlike(const ShapePoints& a, const ShapePoints& b) {
  // The tolerance keeps rounding in the matrices from rebuilding fixtures. Comparison is with what
  // was last built, so slow drift adds up until it is noticed.
  auto near = [](float a, float b) { return std::fabs(a - b) < 1e-4f; };
  bool isAlike = a.count == b.count && near(a.radius, b.radius);
  for (int i = 0; isAlike && i < a.count; ++i)
    isAlike = near(a.points[i].x, b.points[i].x) && near(a.points[i].y, b.points[i].y);
  return isAlike;
}

b2Fixture* AddFixture(b2Body& body, const ShapePoints& piece, b2FixtureDef made) {
  // The shapes may live on the stack, since the library clones the one it is given in
  // CreateFixture.
  b2CircleShape circle;
  b2EdgeShape edge;
  b2PolygonShape polygon;
  if (piece.count == 1) {
    circle.m_p = ToB2(piece.points[0]), circle.m_radius = piece.radius;
    made.shape = &circle;
  } else if (piece.count == 2) {
    edge.SetTwoSided(ToB2(piece.points[0]), ToB2(piece.points[1])), edge.m_radius = piece.radius;
    made.shape = &edge;
  } else {
    b2Vec2 corners[4];
    for (int i = 0; i < piece.count; ++i) corners[i] = ToB2(piece.points[i]);
    // Set arranges the corners itself, so a mirrored placement that turns their order round does
    // no harm.
    polygon.Set(corners, piece.count);
    made.shape = &polygon;
  }
  return body.CreateFixture(&made);
}

struct Candidates : b2QueryCallback {
  std::vector<b2Fixture*> found;
  // Returning true lets the query go on to the next fixture.
  bool ReportFixture(b2Fixture* fixture) override { return found.push_back(fixture), true; }
};

void SortByView(List<Ref<Collider>>& row) {
  if (row.size() < 2) return;
  std::stable_sort(row.begin(), row.end(), [](auto& a, auto& b) {
    // Smaller z comes first, and equal z falls back to the serial to keep the order fixed.
    float nearA = a->object->WorldPosition().z, nearB = b->object->WorldPosition().z;
    return nearA != nearB ? nearA < nearB : a.Serial() < b.Serial();
  });
}

}  // namespace

// A place in the library's units, to be tested exactly: its own test counts polygons as overlapping before they touch.
struct Probe {
  explicit Probe(b2Fixture& fixture) : place(fixture.GetBody()->GetTransform()) {
    auto& shape = *fixture.GetShape();
    proxy.Set(&shape, 0);
    // The library gives polygons a thin skin as their radius, which is left out here. Circles and
    // edges keep theirs, as it is part of their size.
    reach = shape.GetType() == b2Shape::e_polygon ? 0 : shape.m_radius;
    shape.ComputeAABB(&area, place, 0);
  }
  explicit Probe(const ShapePoints& shape) : place(b2Vec2(0, 0), b2Rot(0)), reach(shape.radius) {
    for (int i = 0; i < shape.count; ++i) corners[i] = ToB2(shape.points[i]);
    proxy.Set(corners, shape.count, 0);
    // The area starts at a corner, not at its default, so that the origin is not drawn into it.
    area = {corners[0], corners[0]};
    for (auto corner = corners; corner < corners + shape.count; ++corner) area.Combine({*corner, *corner});
    area.lowerBound -= {reach, reach}, area.upperBound += {reach, reach};
  }
  // The proxy points at the corners without holding them, so a copied probe would go on reading
  // the corners of the first.
  Probe(const Probe&) = delete;
  Probe& operator=(const Probe&) = delete;

  bool Overlaps(const Probe& other) const {
    b2DistanceInput input;
    input.proxyA = proxy, input.proxyB = other.proxy;
    input.transformA = place, input.transformB = other.place;
    // The distance is measured between the bare corners or middles, and the radii are compared by
    // hand. Circles of 0.5 and 0.3 with middles 0.8 apart just overlap, the small addition
    // absorbing rounding.
    input.useRadii = false;
    b2SimplexCache cache;
    cache.count = 0;
    b2DistanceOutput output;
    b2Distance(&output, &cache, &input);
    return output.distance <= reach + other.reach + 1e-5f;
  }

  b2Vec2 corners[4];
  b2DistanceProxy proxy;
  b2Transform place;
  float reach;
  b2AABB area;
};

struct SpaceFilter : b2ContactFilter {
  bool ShouldCollide(b2Fixture* a, b2Fixture* b) override {
    auto &first = ColliderOf(*a), &second = ColliderOf(*b);
    // Refusing triggers keeps them out of the library's contact list, which therefore holds solid
    // pairs only.
    return !first.isTrigger && !second.isTrigger && MayTouch(first, second);
  }
};

struct SpaceRows {
  std::vector<Ref<Space2D>> rows;
  // This second reference keeps the canvas space from being dropped in Step, which removes spaces
  // that nothing but the row refers to.
  Ref<Space2D> canvas;
  int64_t structure = -1;

  static SpaceRows& All() {
    // Allocated once and not freed, so it is still there while other static objects are destroyed
    // at the end of the program.
    static auto& all = *new SpaceRows;
    return all;
  }
  Ref<Space2D> Make(float unitsPerMetre) {
    auto space = New<Space2D>(unitsPerMetre);
    rows.push_back(space);
    return space;
  }
  void Step() {
    // A space ends with its last collider and its root, when all have been told.
    std::erase_if(rows, [](auto& space) { return space->life->references == 1 && space->contacts.empty(); });
    // Counted by index because stepping may settle objects into a space made just then, which
    // lengthens the row.
    for (size_t i = 0; i < rows.size(); ++i) rows[i]->Step();
    // What ends comes first, also for what went from one space to another.
    Deliver(&Space2D::Contact::IsEnd);
    Deliver(&Space2D::Contact::IsBeginning);
  }
  // Tells whether there was any.
  bool Deliver(bool (Space2D::Contact::*isDue)() const) {
    bool isAny = false;
    // The copied reference holds the space while its handlers run, even if they make the row grow
    // and move.
    for (size_t i = 0; i < rows.size(); ++i) isAny |= Ref<Space2D>(rows[i])->Deliver(isDue);
    return isAny;
  }
  // Who belongs to whom changes rarely.
  void Settle() {
    // The new count is stored before anything is moved; while it stays the same, later calls end
    // here.
    if (std::exchange(structure, Lifecycle::changes) == Lifecycle::changes) return;
    for (size_t i = 0; i < rows.size(); ++i) Ref<Space2D>(rows[i])->SendAway();
  }
  // Who is told may end further things.
  void DeliverLeaving() {
    while (Deliver(&Space2D::Contact::IsLeaving)) {
    }
  }
};

Space2D::Space2D(float unitsPerMetre)
    : unitsPerMetre(unitsPerMetre),
      filter(std::make_unique<SpaceFilter>()),
      world(std::make_unique<b2World>(b2Vec2(0, 0))) {
  // The world keeps a bare pointer, so the filter has to outlive it.
  world->SetContactFilter(filter.get());
}
// Defined here because the filter's type is known in this place alone.
Space2D::~Space2D() = default;

// The collider is only listed for now. It gets its body in AssignBodies and its fixtures in Build,
// at the next synchronisation.
void Space2D::Add(Collider& collider) { colliders.push_back(&collider), isAssigned = false; }

void Space2D::Add(Body2D& body) {
  // The handles are allocated one by one, so pointers to them stay valid when the row grows or is
  // sorted.
  bodies.push_back(std::make_unique<BodyHandle>(*world, unitsPerMetre, *body.object, &body));
  body.handle = bodies.back().get();
  isAssigned = false;
}

// Takes the collider's fixtures out of the library and separates it from its body. A handle
// without a Body2D was made for this one collider and ends with it, so it must not be used after
// the last line. A collider not built yet has no handle and is left alone.
void Space2D::Unbuild(Collider& collider) {
  auto handle = std::exchange(collider.handle, nullptr);
  if (!handle) return;
  for (auto fixture : std::exchange(collider.fixtures, {})) handle->b2->DestroyFixture(fixture);
  handle->isMassChanged = true;
  collider.built.clear();
  if (!handle->body) std::erase_if(bodies, [&](auto& row) { return row.get() == handle; });
}

// Its partners learn of it at the next step, or before it is destroyed.
void Space2D::Remove(Collider& collider) {
  for (auto pair = pairs.begin(); pair != pairs.end();) {
    bool isPartner = pair->first.first == collider.Serial() || pair->first.second == collider.Serial();
    // The end is queued before the pair is erased, as it takes along the list of those who were
    // told.
    if (isPartner) End(pair->second);
    pair = isPartner ? pairs.erase(pair) : std::next(pair);
  }
  Unbuild(collider);
  std::erase(colliders, &collider);
}

void Space2D::Remove(Body2D& body) {
  auto handle = std::exchange(body.handle, nullptr);
  // Fixtures and joints go before the body, because the library destroys both together with it and
  // would leave these pointers dangling. The colliders and joints stay listed, to be assigned and
  // joined again at the next synchronisation.
  for (auto collider : colliders)
    if (collider->handle == handle) Unbuild(*collider);
  for (auto joint : joints)
    if (joint->sides[0] == handle || joint->sides[1] == handle) Part(*joint);
  std::erase_if(bodies, [&](auto& row) { return row.get() == handle; });
  isAssigned = false;
}

void Space2D::Add(Joint2D& joint) { joints.push_back(&joint); }

void Space2D::Remove(Joint2D& joint) {
  Part(joint);
  std::erase(joints, &joint);
}

void Space2D::Part(Joint2D& joint) {
  if (auto made = std::exchange(joint.joint, nullptr)) world->DestroyJoint(made);
  joint.sides[0] = joint.sides[1] = nullptr;
}

// What it ties may have changed.
void Space2D::Join(Joint2D& joint) {
  // Gives nothing for a body that is missing, not signed in, or in another space, since the
  // library can only join bodies of one world.
  auto handleOf = [&](const Ref<Body2D>& body) {
    return body && body->handle && body->space.Get() == this ? body->handle : nullptr;
  };
  auto own = handleOf(joint.object->Get<Body2D>()), other = handleOf(joint.connectedBody);
  // While both sides are the same the joint is kept, and only changed settings are taken over.
  if (joint.joint && own == joint.sides[0] && other == joint.sides[1]) return joint.Adjust(*joint.joint, unitsPerMetre);
  Part(joint);
  // An incomplete joint stays listed and is tried again at each synchronisation.
  if (!own || !other || own == other) return;
  joint.joint = joint.Make(*own->b2, *other->b2, unitsPerMetre);
  joint.sides[0] = own, joint.sides[1] = other;
  // Creating a joint does not wake the bodies in the library.
  own->b2->SetAwake(true), other->b2->SetAwake(true);
}

void Space2D::SetAwake(Body2D& body, bool on) {
  Synchronise();  // else what was changed before would wake it again
  if (body.handle) body.handle->b2->SetAwake(on);
}
bool Space2D::IsAwake(const Body2D& body) const { return body.handle && body.handle->b2->IsAwake(); }

// What was moved below another root belongs to that one's space.
void Space2D::SendAway() {
  // Even without a change of space, a moved object may now have another body above it.
  isAssigned = false;
  auto settle = [this](auto& thing) {
    if (PhysicsSpace2D::Of(thing.object).Get() != this) thing.OnDisabled(), thing.OnEnabled();
  };
  // Copies are walked, because settling takes things out of these lists. The handles cannot be
  // copied, so their bodies are gathered first.
  for (auto collider : std::vector(colliders)) settle(*collider);
  for (auto joint : std::vector(joints)) settle(*joint);
  std::vector<Body2D*> owners;
  for (auto& handle : bodies)
    if (handle->body) owners.push_back(handle->body);
  for (auto body : owners) settle(*body);
}

void Space2D::AssignBodies() {
  if (std::exchange(isAssigned, true)) return;
  for (auto collider : colliders) {
    auto body = collider->Body();
    auto handle = body ? body->handle : nullptr;
    // With a body above, the handle must be that body's. Without one, a handle that has no Body2D
    // is right, being the collider's own.
    bool isRight = collider->handle && (handle ? collider->handle == handle : !collider->handle->body);
    if (isRight) continue;
    Unbuild(*collider);
    if (!handle) {
      // Each collider without a body gets a fixed one of its own, placed at its object.
      bodies.push_back(std::make_unique<BodyHandle>(*world, unitsPerMetre, *collider->object, nullptr));
      handle = bodies.back().get();
    }
    collider->handle = handle;
  }
  for (auto& handle : bodies) {
    handle->depth = 0;
    for (auto place = handle->object->ParentPointer(); place; place = place->ParentPointer()) ++handle->depth;
    handle->isCarried = handle->body && handle->object->GetUp<Body2D>(SkipSelf);
  }
  // Bodies higher in the tree come first, so each loop over the row deals with a parent before
  // what it carries.
  std::stable_sort(bodies.begin(), bodies.end(), [](auto& a, auto& b) { return a->depth < b->depth; });
}

// Brings one collider up to date, in one of three ways: an impossible place is refused, an
// unchanged shape has its rules and material refreshed, and anything else is built anew. It runs
// at each synchronisation, so the unchanged case has to be cheap and must not wake anything.
void Space2D::Build(Collider& collider, PoseReader& poses) {
  static std::vector<ShapePoints> pieces;  // kept for its memory
  auto& handle = *collider.handle;
  pieces.clear();
  collider.AddPieces(handle.PlaceOf(*collider.object, poses), pieces);
  if (!std::all_of(pieces.begin(), pieces.end(), IsNumber)) {
    // The fixtures built before stay in use. The error is logged once, and again only after a good
    // place has come between.
    if (!std::exchange(collider.isRefused, true))
      LogOf("Physics").Error("a place or size that is no number, or endless, is not taken over", collider.object);
    return;
  }
  collider.isRefused = false;

  // Packs all that decides about contacts into one number. With one layer change, layer 5 and a
  // trigger it is ((32 + 5) * 2 + 1) * 2 = 150. It is not negative, so a stored -1 differs from it
  // and forces a new filtering.
  int64_t rules =
      ((layerChanges * 32 + (collider.object->layer & 31)) * 2 + collider.isTrigger) * 2 + collider.queryOnly;
  bool hasNewRules = std::exchange(collider.builtRules, rules) != rules;
  // The collider's own material goes before that of its body. With neither, the friction is 0.4
  // and nothing bounces.
  auto material = collider.material ? collider.material : handle.body ? handle.body->material : nullptr;
  float friction = material ? material->friction : 0.4f, restitution = material ? material->restitution : 0;
  if (std::equal(pieces.begin(), pieces.end(), collider.built.begin(), collider.built.end(), IsAlike)) {
    bool hasNewMaterial = false;
    for (auto fixture : collider.fixtures) {
      if (hasNewRules) fixture->Refilter();
      hasNewMaterial |= fixture->GetFriction() != friction || fixture->GetRestitution() != restitution;
      fixture->SetFriction(friction), fixture->SetRestitution(restitution);
    }
    if (hasNewRules) handle.WakeAround();
    // Existing contacts keep the friction and restitution mixed when they began, so they have to
    // be reset to notice new values.
    for (auto edge = hasNewMaterial ? handle.b2->GetContactList() : nullptr; edge; edge = edge->next)
      edge->contact->ResetFriction(), edge->contact->ResetRestitution();
    return;
  }

  // Thin pieces are recorded too, though they get no fixture below; otherwise the comparison would
  // fail each time and rebuild the collider for ever.
  collider.built = pieces;
  handle.isMassChanged = true;
  for (auto fixture : std::exchange(collider.fixtures, {})) handle.b2->DestroyFixture(fixture);
  b2FixtureDef made;
  // A threshold of zero lets slow impacts bounce too, where the library's default would swallow
  // them.
  made.friction = friction, made.restitution = restitution, made.restitutionThreshold = 0;
  // ColliderOf reads this pointer back, so the fixtures must be gone before the collider is;
  // Unbuild sees to that.
  made.userData.pointer = reinterpret_cast<uintptr_t>(&collider);
  for (auto& piece : pieces)
    if (!IsThin(piece)) collider.fixtures.push_back(AddFixture(*handle.b2, piece, made));
  if (!collider.fixtures.empty()) handle.WakeAround();
}

// Brings the library up to date with the scene. The order matters: spaces are settled before
// bodies are assigned, poses are taken before shapes are placed relative to them, mass follows the
// fixtures, and joints come last because Make measures the bodies where they now stand.
void Space2D::Synchronise() {
  SpaceRows::All().Settle();
  AssignBodies();
  PoseReader poses;
  for (auto& handle : bodies) handle->TakePose(poses.Of(*handle->object)), handle->TakeSettings(steps);
  for (auto collider : colliders) Build(*collider, poses);
  for (auto& handle : bodies) handle->TakeMass();
  for (auto joint : joints) Join(*joint);
}

bool Space2D::IsAsleep() const {
  auto isAsleep = [](auto& part) { return part->object->IsAsleep(); };
  // One sleeping object is enough to hold up the whole space.
  return std::any_of(colliders.begin(), colliders.end(), isAsleep) ||
         std::any_of(bodies.begin(), bodies.end(), isAsleep);
}

void Space2D::Step() {
  if (IsAsleep()) return;
  // Raised before synchronising, so that changes of type and pairs seen in this step carry the
  // same number.
  ++steps;
  // Settling may bring things in or take them out, so it comes before the test for emptiness.
  SpaceRows::All().Settle();
  if (colliders.empty() && bodies.empty()) return;
  // Gravity is given in world units: -981 at 100 units per metre becomes -9.81.
  world->SetGravity(ToB2(gravity / unitsPerMetre));
  Synchronise();
  for (auto& handle : bodies) handle->BeforeStep();
  world->Step(StepTime, VelocityIterations, PositionIterations);
  PoseReader poses;
  for (auto& handle : bodies) handle->AfterStep(poses);

  for (auto contact = world->GetContactList(); contact; contact = contact->GetNext())
    if (contact->IsTouching()) See(ColliderOf(*contact->GetFixtureA()), ColliderOf(*contact->GetFixtureB()), true);
  for (auto collider : colliders)
    if (collider->handle->Moves())
      for (auto fixture : collider->fixtures) FindTriggers(*collider, *fixture);
  // Has to follow all calls of See, as any pair without this step's number is taken as parted.
  ForgetUnseen();
}

// Every trigger contact is found here: the library knows none between things that are only placed.
void Space2D::FindTriggers(Collider& mover, b2Fixture& piece) {
  static Candidates candidates;  // kept for its memory
  candidates.found.clear();
  Probe probe(piece);
  world->QueryAABB(&candidates, probe.area);
  for (auto fixture : candidates.found) {
    auto& other = ColliderOf(*fixture);
    // Parts of one body do not meet each other, and pairs without a trigger are left to the
    // library.
    if (other.handle == mover.handle || (!mover.isTrigger && !other.isTrigger)) continue;
    // When both move, each would find the other; the one with the smaller serial reports the pair.
    if (other.handle->Moves() && other.Serial() < mover.Serial()) continue;  // found from the other side
    // The query compares only boxes, which the library keeps a little larger than the shapes, so
    // the exact test is needed.
    if (MayTouch(mover, other) && probe.Overlaps(Probe(*fixture))) See(mover, other, false);
  }
}

void Space2D::See(Collider& a, Collider& b, bool isSolid) {
  auto [place, isNew] = pairs.try_emplace(KeyOf(a, b));
  auto& pair = place->second;
  pair.seenIn = steps;
  // Several fixtures may report the same pair in one step, and it begins just once. If a collider
  // has become a trigger or stopped being one, the old contact is ended and a new one begins.
  if (!isNew && pair.isSolid == isSolid) return;
  if (!isNew) End(pair);
  // The sides lie in the order of the key, which IsTouchingLayers relies on to find the partner.
  bool isOrdered = a.Serial() < b.Serial();
  pair.sides[0] = isOrdered ? &a : &b, pair.sides[1] = isOrdered ? &b : &a, pair.isSolid = isSolid;
  contacts.push_back({isSolid ? Contact::Collided : Contact::Entered, {pair.sides[0], pair.sides[1]}, {}});
}

void Space2D::ForgetUnseen() {
  // For a type changed in step 10, a solid pair may go unseen in steps 10, 11 and 12 and ends in
  // 13 if it is still missing. Trigger pairs end in the first step that misses them.
  auto hasNewType = [this](const Ref<Collider>& side) { return steps - side->handle->typeChangedIn < StepsApart; };
  for (auto pair = pairs.begin(); pair != pairs.end();) {
    auto& [sides, seenIn, isSolid, told] = pair->second;
    bool isOver = seenIn != steps && !(isSolid && (hasNewType(sides[0]) || hasNewType(sides[1])));
    if (isOver) End(pair->second);
    pair = isOver ? pairs.erase(pair) : std::next(pair);
  }
}

// Only who was told of the beginning hears of the end.
void Space2D::End(Pair& pair) {
  // Solid pairs end silently, as there is a call for colliding but none for parting.
  if (!pair.isSolid) contacts.push_back({Contact::Left, {pair.sides[0], pair.sides[1]}, std::exchange(pair.told, {})});
}

namespace {

bool IsThere(const Ref<Collider>& collider) { return collider && collider->IsRunning() && !collider->IsLeaving(); }

// All on the collider's object, and on that of its body.
std::vector<Ref<Component>> ListenersOf(const Collider& collider) {
  // A list of its own, since handlers may add or remove components while it is being walked.
  std::vector<Ref<Component>> listeners;
  auto add = [&](const SceneObject& object) {
    listeners.insert(listeners.end(), object.Components().begin(), object.Components().end());
  };
  add(*collider.object);
  if (auto body = collider.Body(); body && body->object != collider.object) add(*body->object);
  return listeners;
}

}  // namespace

bool Space2D::Contact::IsLeaving() const {
  return (sides[0] && sides[0]->IsLeaving()) || (sides[1] && sides[1]->IsLeaving());
}

// Older pairs first.
bool Space2D::Deliver(bool (Contact::*isDue)() const) {
  // What is due leaves the queue before anybody is told. Contacts that handlers cause are queued
  // for a later round and cannot disturb this one.
  std::vector<Contact> due;
  for (auto& contact : contacts)
    if ((contact.*isDue)()) due.push_back(contact);
  if (due.empty()) return false;
  std::erase_if(contacts, [&](auto& contact) { return (contact.*isDue)(); });
  // Being stable, the sort keeps several contacts of the same pair in the order in which they
  // happened.
  std::stable_sort(due.begin(), due.end(), [](auto& a, auto& b) {
    auto key = [](auto& c) { return std::pair(c.sides[0].Serial(), c.sides[1].Serial()); };
    return key(a) < key(b);
  });
  for (auto& contact : due) Tell(contact, 0), Tell(contact, 1);
  return true;
}

// Handlers may change anything, so the state is looked at again before each.
void Space2D::Tell(const Contact& contact, int i) {
  auto &side = contact.sides[i], &other = contact.sides[1 - i];
  auto key = std::pair(contact.sides[0].Serial(), contact.sides[1].Serial());
  // An end is told as long as the listener is there and the other side still exists, even if that
  // one is leaving. A beginning needs both there and still touching, so it lapses if an earlier
  // handler parted them.
  auto isDue = [&] {
    if (!IsThere(side)) return false;
    if (contact.kind == Contact::Left) return static_cast<bool>(other);
    return IsThere(other) && pairs.contains(key);
  };
  if (!isDue()) return;
  for (auto& component : contact.kind == Contact::Left ? contact.told[i] : ListenersOf(*side)) {
    if (!component || !component->IsRunning() || component->IsLeaving() || !isDue()) continue;
    // Noted before the call: if the handler itself ends the contact, this component is already
    // among those who hear of it. The check just made ensures that the pair exists, so nothing is
    // inserted.
    if (contact.kind == Contact::Entered) pairs[key].told[i].push_back(component);
    Guarded("contact", [&] {
      if (contact.kind == Contact::Left) component->OnTriggerLeft(other);
      else if (contact.kind == Contact::Entered) component->OnTriggerEntered(other);
      else component->OnCollided(other);
    });
  }
}

// Answers from the pairs of the last step without synchronising, so a move made since then shows
// after the next step.
bool Space2D::AreTouching(const Collider& a, const Collider& b) const { return pairs.contains(KeyOf(a, b)); }

bool Space2D::IsTouchingLayers(const Collider& collider, uint32_t mask) const {
  for (auto& [key, pair] : pairs) {
    // The comparison serves as the index: if the collider is the first of the key, its partner is
    // side 1, else side 0.
    auto& other = pair.sides[key.first == collider.Serial()];
    bool isPartner = key.first == collider.Serial() || key.second == collider.Serial();
    if (isPartner && other && mask >> (other->object->layer & 31) & 1) return true;
  }
  return false;
}

List<Ref<Collider>> Space2D::Overlapping(const Probe& probe, uint32_t mask, const Collider* except) {
  Candidates candidates;
  world->QueryAABB(&candidates, probe.area);
  List<Ref<Collider>> found;
  for (auto fixture : candidates.found) {
    auto& collider = ColliderOf(*fixture);
    // Everything on the same body is left out, not only the collider itself.
    bool isOwn = except && collider.handle == except->handle;
    // Only the mask decides here; triggers, colliders for queries only and ignored ones are found
    // as well. One with several fixtures is listed once.
    if (!isOwn && mask >> (collider.object->layer & 31) & 1 && !found.Contains(&collider) &&
        probe.Overlaps(Probe(*fixture)))
      found.push_back(&collider);
  }
  SortByView(found);
  return found;
}

List<Ref<Collider>> Space2D::OverlapCircle(Vector2 centre, float radius, uint32_t mask) {
  Synchronise();
  return Overlapping(Probe({{centre / unitsPerMetre}, 1, std::fabs(radius) / unitsPerMetre}), mask);
}

List<Ref<Collider>> Space2D::CollidersAt(Vector2 point, int max, uint32_t mask) {
  auto found = OverlapCircle(point, 0, mask);
  // A negative maximum counts as zero. The row is already sorted, so those with the smallest z
  // remain.
  if (found.Count() > max) found.resize(static_cast<size_t>(std::max(0, max)));
  return found;
}

Ref<Collider> Space2D::ColliderAt(Vector2 point, uint32_t mask) {
  auto found = OverlapCircle(point, 0, mask);
  return found.empty() ? nullptr : found[0];
}

List<Ref<Collider>> Space2D::OverlapBox(Vector2 centre, Vector2 size, float angle, uint32_t mask) {
  Synchronise();
  auto turn = Matrix::Turn({0, 0, angle});
  // Half the width and height along the turned axes. Negative sizes merely change the order of the
  // corners, which the probe does not depend on.
  Vector2 right = turn.x * (size.x / 2), up = turn.y * (size.y / 2);
  ShapePoints box{{centre - right - up, centre + right - up, centre + right + up, centre - right + up}, 4, 0};
  for (auto& point : box.points) point = point / unitsPerMetre;
  return Overlapping(Probe(box), mask);
}

List<Ref<Collider>> Space2D::OverlapArea(Vector2 a, Vector2 b, uint32_t mask) {
  // Any two opposite corners will do, in either order.
  return OverlapBox((a + b) / 2, b - a, 0, mask);
}

List<Ref<Collider>> Space2D::OverlapCollider(Ref<Collider> collider) {
  Synchronise();
  List<Ref<Collider>> found;
  for (auto fixture : collider->fixtures)
    for (auto& other : Overlapping(Probe(*fixture), AllLayers, collider.Get()))
      if (!found.Contains(other)) found.push_back(other);
  // Each piece brings its own sorted row, so several of them joined need sorting again.
  if (collider->fixtures.size() > 1) SortByView(found);
  return found;
}

namespace {

constexpr float Never = 2;  // a share of a line that it does not reach

float EntryIntoCircle(Vector2 middle, float radius, Vector2 from, Vector2 way) {
  Vector2 back = from - middle;
  // Solves a * t * t + 2 * b * t + c = 0 for the share t. From (-3, 0) by (4, 0) towards a circle
  // of radius 1 at the origin, a is 16, b is -12 and c is 8, so t is (12 - 4) / 16 = 0.5.
  float a = way.x * way.x + way.y * way.y, b = back.x * way.x + back.y * way.y,
        c = back.x * back.x + back.y * back.y - radius * radius;
  // The line starts inside. Past this, a positive b means that it leads away from the circle.
  if (c <= 0) return 0;
  float root = b * b - a * c;
  return root < 0 || b > 0 ? Never : (-b - std::sqrt(root)) / a;
}

// The corners go round in either sense; two of them are a line without width.
float EntryIntoCorners(const Vector2* corners, int count, Vector2 from, Vector2 way) {
  auto cross = [](Vector2 a, Vector2 b) { return a.x * b.y - a.y * b.x; };
  if (count == 2) {
    Vector2 side = corners[1] - corners[0], to = corners[0] - from;
    float area = cross(way, side);
    // Parallel lines do not count as meeting, even when one lies on the other.
    if (area == 0) return Never;
    float share = cross(to, side) / area, place = cross(to, way) / area;
    return share >= 0 && place >= 0 && place <= 1 ? share : Never;
  }
  // Narrows the span of the way that lies inside all sides of a convex shape. For a unit square at
  // the origin, from (-1, 0.5) by (4, 0), the left side sets enters to 0.25 and the right one sets
  // leaves to 0.5, so the answer is 0.25.
  float sense = cross(corners[1] - corners[0], corners[2] - corners[1]) < 0 ? -1 : 1, enters = 0, leaves = 1;
  for (int i = 0; i < count; ++i) {
    Vector2 side = corners[(i + 1) % count] - corners[i];
    float inside = sense * cross(side, from - corners[i]), change = sense * cross(side, way);
    // Running along a side on its outer face, the line cannot get in.
    if (change == 0 && inside < 0) return Never;
    if (change > 0) enters = std::max(enters, -inside / change);
    if (change < 0) leaves = std::min(leaves, -inside / change);
  }
  return enters <= leaves ? enters : Never;
}

// Which share of the way a line has gone when it meets the shape.
float EntryInto(const ShapePoints& shape, Vector2 from, Vector2 way) {
  auto& points = shape.points;
  if (shape.count == 1) return EntryIntoCircle(points[0], shape.radius, from, way);
  if (shape.count > 2 || shape.radius <= 0) return EntryIntoCorners(points, shape.count, from, way);
  // A thick line is a rectangle with a circle at each end, and the earliest entry into any of the
  // three counts. The division needs a side with length, which holds because LineCast leaves thin
  // pieces out.
  Vector2 side = points[1] - points[0], out = Vector2{-side.y, side.x} * (shape.radius / side.Length());
  Vector2 corners[] = {points[0] - out, points[1] - out, points[1] + out, points[0] + out};
  return std::min({EntryIntoCircle(points[0], shape.radius, from, way),
                   EntryIntoCircle(points[1], shape.radius, from, way), EntryIntoCorners(corners, 4, from, way)});
}

}  // namespace

List<LineHit> Space2D::LineCast(Vector2 from, Vector2 to, uint32_t mask) {
  List<LineHit> hits;
  // Whatever contains the start is hit at distance zero. This call also synchronises, so the world
  // can be read directly below.
  for (auto& collider : CollidersAt(from, 1000, mask)) hits.push_back({collider, from, 0});
  Vector2 start = from / unitsPerMetre, way = (to - from) / unitsPerMetre;
  // A way without length, or one that is no number, ends with the hits at the start.
  if (way == Vector2() || !std::isfinite(way.x + way.y + start.x + start.y)) return hits;
  Candidates candidates;
  // The line may run in any direction, so the corners of its box are sorted out for each axis.
  b2AABB area{b2Min(ToB2(start), ToB2(start + way)), b2Max(ToB2(start), ToB2(start + way))};
  world->QueryAABB(&candidates, area);
  List<Ref<Collider>> seen;
  for (auto& hit : hits) seen.push_back(hit.collider);
  for (auto fixture : candidates.found) {
    auto& collider = ColliderOf(*fixture);
    if (!(mask >> (collider.object->layer & 31) & 1) || seen.Contains(&collider)) continue;
    // Marked at its first fixture, because all pieces of the collider are tested together below.
    seen.push_back(&collider);
    auto& place = fixture->GetBody()->GetTransform();
    auto turned = [&](b2Vec2 v) { return Vector2{v.x, v.y}; };
    // The pieces are stored as seen from the body, so the line is brought there: its start is
    // moved and turned, its way only turned. That leaves shares unchanged, so they apply to the
    // world line as they are.
    Vector2 localStart = turned(b2MulT(place, ToB2(start))), localWay = turned(b2MulT(place.q, ToB2(way)));
    float share = Never;
    for (auto& piece : collider.built)
      if (!IsThin(piece)) share = std::min(share, EntryInto(piece, localStart, localWay));
    // From (0, 0) to (400, 0), a share of 0.25 gives the point (100, 0) at distance 100. Shares
    // above 1 lie past the end.
    if (share <= 1) hits.push_back({&collider, from + (to - from) * share, (to - from).Length() * share});
  }
  std::stable_sort(hits.begin(), hits.end(), [](auto& a, auto& b) { return a.distance < b.distance; });
  return hits;
}

LineHit Space2D::LineCastFirst(Vector2 from, Vector2 to, uint32_t mask) {
  auto hits = LineCast(from, to, mask);
  return hits.empty() ? LineHit() : hits[0];
}

// The space's own setting may be changed too: the later change holds.
void PhysicsSpace2D::OnPhysicsStep() {
  if (gravity != takenGravity) Space()->gravity = takenGravity = gravity;
}

// From now on all below it belong to another space.
void PhysicsSpace2D::OnLeaving() { ++Lifecycle::changes; }

Ref<Space2D> PhysicsSpace2D::Space() {
  // Made at the first request, with the scale as it is then. The lower limit keeps later divisions
  // by it from reaching zero.
  if (!space) space = SpaceRows::All().Make(std::max(unitsPerMetre, 1e-3f)), space->gravity = takenGravity = gravity;
  return space;
}

Ref<Space2D> PhysicsSpace2D::Of(Ref<SceneObject> object) {
  if (auto root = object->GetUp<PhysicsSpace2D>()) return root->Space();
  auto& canvas = SpaceRows::All().canvas;
  // Objects with no PhysicsSpace2D above them share this one space.
  if (!canvas) canvas = SpaceRows::All().Make(CanvasUnitsPerMetre);
  return canvas;
}

bool Physics2D::DoLayersTouch(int a, int b) { return !(layersApart[a & 31] >> (b & 31) & 1); }
void Physics2D::SetLayersTouch(int a, int b, bool on) {
  // Both directions are written, as DoLayersTouch reads only one. Layer numbers wrap at 32, so 33
  // means 1.
  for (auto [from, to] : {std::pair{a & 31, b & 31}, {b & 31, a & 31}})
    layersApart[from] = on ? layersApart[from] & ~(1u << to) : layersApart[from] | 1u << to;
  ++layerChanges;
}

void Physics2D::IgnorePair(Ref<Collider> a, Ref<Collider> b, bool on) {
  if (!a || !b || a->Ignores(*b) == on) return;
  for (auto [from, to] : {std::pair(a, b), {b, a}}) {
    on ? from->ignored.Add(to.Serial()) : void(from->ignored.Remove(to.Serial()));
    // Differs from any real rules number, so the next Build filters the existing fixtures again.
    from->builtRules = -1;
  }
}

void Physics2D::Step() { SpaceRows::All().Step(); }
void Physics2D::DeliverLeaving() { SpaceRows::All().DeliverLeaving(); }

}  // namespace engine
