/*
 * Plays seeded random rounds against the 2D physics. Play sets up two worlds and lets
 * ChangeSomething move, edit, copy, reparent and destroy what is in them, frame after frame. The
 * component hooks come back to ChangeSomething through MayChange, so the engine is also altered
 * while it is calling out. Witness2D counts who is inside, and CheckKnowledge compares that with
 * the space's own answers while changes are held back. Dice, objects and flags are shared by the
 * whole file, so each round has to clear up for the next.
 */
#include <cstdlib>
#include <limits>
#include <map>
#include <random>
#include <set>

#include "engine/physics2d/Collider.hpp"
#include "engine/scene/Lifecycle.hpp"
#include "tests/support/Test.hpp"

// Everything that can happen to bodies and colliders, in any order and from inside every hook.
//   ROUNDS=5000 SEED=1 build/asan/tests --gtest_filter='Physics.*'     plays on for as long as wanted

namespace {

std::mt19937 dice;
// The count must be above zero, as a remainder by zero is undefined; users of OneOf rule out an
// empty row first.
int Roll(int count) { return static_cast<int>(dice() % static_cast<unsigned>(count)); }
float Real(float from, float to) { return from + (to - from) * static_cast<float>(Roll(10001)) / 10000; }
Vector2 Place() { return {Real(-3, 3), Real(-3, 3)}; }
template <class Row>
auto OneOf(const Row& row) {
  return row[static_cast<size_t>(Roll(static_cast<int>(row.size())))];
}

// Seven calls in twelve give an ordinary 0.3 to 2, the others mostly zero, a tiny or negative
// number, or 1. A value up to 1000 comes once in 48 calls, and NaN, infinity and the other
// extremes once in 120.
float Odd() {
  constexpr float none = std::numeric_limits<float>::quiet_NaN(), endless = std::numeric_limits<float>::infinity();
  switch (Roll(12)) {
    case 0: return 0;
    case 1: return 0.004f;
    case 2: return -Real(0, 2);
    case 3: return Roll(4) ? 1 : Real(0, 1000);
    case 4: return Roll(10) ? 1 : OneOf(std::array{none, endless, 1e30f, -1e4f, -60.0f, 1e-30f});
    default: return Real(0.3f, 2);
  }
}

constexpr size_t MostObjects = 25;
std::vector<Ref<SceneObject>> objects;
Ref<SceneObject> worlds[2];
bool isNested = false;  // anything may lie below anything
bool isQuiet = false;
int depth = 0;

void ChangeSomething();
void MayChange(int chance) {
  // With a chance of 6, one call in six goes on. The depth limit ends the recursion, since a
  // change can set off a hook that changes something again.
  if (isQuiet || depth >= 3 || Roll(chance)) return;
  ++depth;
  ChangeSomething();
  --depth;
}

// Knows who is inside, and changes the world while it is told.
class Witness2D : public Component {
 public:
  std::map<int64_t, int> inside;  // by the other's serial
  // It is not emptied again, so a serial once in doubt stays excused for the life of this witness.
  std::set<int64_t> unsure;       // may leave or stay: this side was away for a while

  void Doubt() {
    for (auto& [serial, count] : inside) unsure.insert(serial);
    inside.clear();
  }
  void OnCreated() override { MayChange(30); }
  void OnEnabled() override { MayChange(30); }
  void OnPhysicsStep() override { MayChange(60); }
  void OnDisabled() override { Doubt(), MayChange(30); }
  void OnDestroyed() override { MayChange(30); }
  void OnTriggerEntered(Ref<Collider> other) override {
    EXPECT_TRUE(IsRunning() && other);
    EXPECT_TRUE(++inside[other.Serial()] == 1 || isNested) << "who is inside enters";
    MayChange(6);
  }
  void OnTriggerLeft(Ref<Collider> other) override {
    EXPECT_TRUE(IsRunning() && other);
    // Reads the old count while lowering it; a missing serial starts at 0. From 2 it falls to 1
    // and stays, from 1 or 0 the entry is erased, so no count below 1 remains. MayChange comes
    // last because it can lead back into this map.
    int count = inside[other.Serial()]--;
    EXPECT_TRUE(count > 0 || unsure.contains(other.Serial())) << "who never entered leaves";
    if (count <= 1) inside.erase(other.Serial());
    MayChange(6);
  }
  void OnCollided(Ref<Collider> other) override {
    EXPECT_TRUE(IsRunning() && other);
    MayChange(6);
  }
  COMPONENT(Witness2D, Component)
};
FIELDS(Witness2D)

void Doubt(SceneObject& object) {
  for (auto place = &object; place; place = place->ParentPointer())
    for (auto& witness : place->GetAll<Witness2D>()) witness->Doubt();
  for (auto component : Lifecycle::ComponentsOf(object))
    if (auto witness = dynamic_cast<Witness2D*>(component)) witness->Doubt();
}

Ref<SceneObject> Any() {
  std::erase_if(objects, [](auto& object) { return !object; });
  return objects.empty() ? nullptr : OneOf(objects);
}
Ref<SceneObject> AnyParent() {
  // Flat rounds roll 0 to 3: the first world for 0 and 2, the second for 1, no parent for 3.
  // Nested rounds add 4 to 7, where any listed object may be picked, even the one being moved.
  int choice = Roll(isNested ? 8 : 4);
  return choice < 3 ? worlds[choice % 2] : choice == 3 ? nullptr : Any();
}

void AddParts(Ref<SceneObject> object) {
  // Flat rounds keep to one collider an object, on which the strict count in OnTriggerEntered
  // relies. With two of its own, a witness could be told of the same other twice.
  if (isNested ? Roll(4) > 0 : !object->Get<Collider>()) {
    if (Roll(2)) object->Add<BoxCollider>()->size = {Odd(), Odd()};
    else object->Add<CircleCollider>()->radius = Odd() / 2;
    for (auto& added : object->GetAll<Collider>()) added->isTrigger = Roll(3) > 0;
  }
  if (Roll(2) && !object->Get<Body2D>()) object->Add<Body2D>()->type = static_cast<BodyType>(Roll(3));
  if (!object->Get<Witness2D>()) object->Add<Witness2D>();
}

void AddObject() {
  auto object = NewObject("object", AnyParent());
  // Listed before it gets its parts, so a hook set off by adding them can already pick it.
  objects.push_back(object);
  object->SetWorldPosition(Place());
  AddParts(object);
}

void Ask(SceneObject& object) {
  auto space = PhysicsSpace2D::Of(&object);
  auto collider = object.Get<Collider>();
  for (auto& found : {space->CollidersAt(Place()), space->OverlapCircle(Place(), Odd()),
                      space->OverlapBox(Place(), {Odd(), Odd()}, Real(0, 360)),
                      collider ? space->OverlapCollider(collider) : List<Ref<Collider>>()})
    for (auto& one : found) EXPECT_TRUE(one && one->IsRunning() && !one->IsLeaving()) << "found, though it is gone";
}

void ChangeCollider(Collider& collider) {
  collider.isTrigger = Roll(2), collider.queryOnly = Roll(5) == 0, collider.offset = Place() / 3;
  if (auto box = dynamic_cast<BoxCollider*>(&collider)) box->size = {Odd(), Odd()};
  collider.material = New<PhysicsMaterial>();
  collider.material->friction = Odd(), collider.material->restitution = Odd();
}

void ChangeBody(Body2D& body) {
  switch (Roll(6)) {
    case 0: body.type = static_cast<BodyType>(Roll(3)); return;
    case 1: body.mass = Odd(), body.gravityScale = Odd(), body.damping = Odd(), body.angularDamping = Odd(); return;
    case 2: body.freezeX = Roll(2), body.freezeY = Roll(2), body.freezeRotation = Roll(2), body.continuous = Roll(2);
    case 3: body.velocity = {Odd() * 10, Odd()}, body.angularVelocity = Odd() * 100; return;
    case 4: body.AddForce(Place() * 1000), body.AddImpulse(Place()), body.MoveTo(Place()); return;
    default: Roll(2) ? body.Sleep() : body.WakeUp();
  }
}

void ChangeTree(Ref<SceneObject> object) {
  auto& components = object->Components();
  Ref<Component> component = components.empty() ? nullptr : OneOf(components);
  // Doubt goes before the change, because hooks may run while the change is still under way.
  Doubt(*object);
  switch (Roll(9)) {
    case 0: return Destroy(object);
    case 1: return Destroy(component);
    case 2: return component ? component->SetEnabled(!component->IsEnabled()) : void();
    case 3: return object->SetActive(!object->IsActive());
    case 4: return AddParts(object);
    case 5: return objects.size() < MostObjects ? objects.push_back(Copy(object, AnyParent())) : void();
    case 6: return Freeze(object);
    default: return object->SetParent(AnyParent(), Roll(2) ? Keep::World : Keep::Local);
  }
}

void ChangeSpaces(Ref<SceneObject> object) {
  auto place = isNested && Roll(2) ? object : OneOf(std::to_array(worlds));
  Doubt(*place);
  // A quarter of the rolls switch the place on or off, another quarter (3/4 times 1/3) set
  // gravity, and the remaining half take the space away or put one back.
  if (Roll(4) == 0) place->SetActive(!place->IsActive());
  else if (Roll(3) == 0) PhysicsSpace2D::Of(place)->gravity = {Odd(), Odd()};
  else if (auto space = place->Get<PhysicsSpace2D>()) Destroy(space);
  else place->Add<PhysicsSpace2D>();
}

void ChangeSomething() {
  if (objects.size() < MostObjects / 2) AddObject();
  auto object = Any();
  if (!object) return;
  auto collider = object->Get<Collider>();
  auto body = object->Get<Body2D>();
  try {
    switch (Roll(16)) {
      case 0:
      case 1: return object->SetWorldPosition(Place());
      case 2: return object->SetLocalAngles({0, !isNested || Roll(9) ? 0 : Real(0, 360), Real(0, 360)});
      case 3: object->localScale = {Odd(), Odd(), Real(0, 1)}; return;
      case 4: object->layer = Roll(4); return;
      case 5: return Physics2D::SetLayersTouch(Roll(4), Roll(4), Roll(4) > 0);
      case 6: return Physics2D::IgnorePair(collider, Any()->Get<Collider>(), Roll(2));
      case 7: return collider ? ChangeCollider(*collider) : void();
      case 8:
      case 9: return body ? ChangeBody(*body) : void();
      case 10:
      case 11: return Ask(*object);
      case 12: return ChangeSpaces(object);
      default: return ChangeTree(object);
    }
  } catch (const InvalidOperation&) {
    // It cannot move below itself, nor while it ends.
  }
}

// Once nothing changes any more, all know exactly who touches whom.
void CheckKnowledge() {
  isQuiet = true;
  // With the hooks held still, these steps let outstanding entries and exits be told before
  // anything is compared.
  Engine::Step(4);
  std::vector<Ref<Collider>> colliders;
  for (auto& object : objects)
    if (object)
      for (auto& collider : object->GetAll<Collider>())
        if (collider->IsRunning()) colliders.push_back(collider);
  auto typeOf = [](const Ref<Collider>& one) { return one->Body() ? one->Body()->type : BodyType::Static; };
  for (auto& one : colliders) {
    auto space = PhysicsSpace2D::Of(one->object);
    std::set<int64_t> touched;
    for (auto& other : colliders) {
      if (one == other || space != PhysicsSpace2D::Of(other->object)) continue;
      if (space->AreTouching(*one, *other)) touched.insert(other.Serial());
      // Pairs of solid colliders are noted in touched, but only pairs with a trigger are held
      // against the overlap query.
      if (!one->isTrigger && !other->isTrigger) continue;
      bool mayTouch = !one->queryOnly && !other->queryOnly && !one->Ignores(*other) &&
                      Physics2D::DoLayersTouch(one->object->layer, other->object->layer) &&
                      (typeOf(one) != BodyType::Static || typeOf(other) != BodyType::Static);
      EXPECT_EQ(touched.contains(other.Serial()), mayTouch && space->OverlapCollider(one).Contains(other));
    }
    // Checked one way only: whoever is inside must be touching. The reverse need not hold, as
    // Doubt empties the map although the other may have stayed.
    if (auto witness = one->object->Get<Witness2D>(); witness && witness->IsRunning())
      for (auto& [serial, count] : witness->inside) EXPECT_TRUE(touched.contains(serial)) << "nobody told that it left";
  }
  isQuiet = false;
}

void Play() {
  for (auto& world : worlds) world = NewObject("world", nullptr), world->Add<PhysicsSpace2D>();
  for (int frame = 1; frame <= 150 && !testing::Test::HasFailure(); ++frame) {
    for (int i = Roll(6); i > 0; --i) ChangeSomething();
    Engine::Frame(Time::ToTicks(Real(0, 0.05f)));
    if (frame % 30 == 0 && !isNested) CheckKnowledge();
  }
  // Quiet comes first, or a hook could push a new object into the vector that the next loop walks.
  isQuiet = true;
  for (auto& object : objects) Destroy(object);
  for (auto& world : worlds) Destroy(world);
  Engine::Step(2);
  objects.clear(), isQuiet = false;
  // The layer table does not belong to the worlds, so pairs switched off in one round would carry
  // over into the next.
  for (int a = 0; a < 4; ++a)
    for (int b = 0; b < 4; ++b) Physics2D::SetLayersTouch(a, b, true);
}

TEST(Physics, SurvivesWhateverHooksDo) {
  AllowLog("no number");
  auto numberFrom = [](const char* name, int fallback) {
    auto text = std::getenv(name);
    return text ? std::atoi(text) : fallback;
  };
  int first = numberFrom("SEED", 1);
  for (int seed = first; seed < first + numberFrom("ROUNDS", 20) && !HasFailure(); ++seed) {
    SCOPED_TRACE("SEED=" + std::to_string(seed));
    // Seeding anew lets a round be replayed alone: for a failure under SEED=13, set SEED=13
    // ROUNDS=1. Odd seeds play nested, even ones flat.
    dice.seed(static_cast<unsigned>(seed));
    isNested = seed % 2;
    Play();
  }
}

}  // namespace
