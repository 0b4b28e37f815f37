/*
 * Builds small physics scenes, lets the engine step and checks places, speeds, queries and the
 * exact order of contact reports. Box makes a collider with a Reporter on it, and Body adds a
 * Body2D to such a box. Reporters append what they hear to one shared text, which a test compares
 * and empties before the next stage. Contacts are told during a step, so a test changes the scene,
 * steps and then reads the text, while queries answer for the present state without a step.
 */
#include <functional>
#include <limits>

#include "engine/physics2d/Joint2D.hpp"
#include "tests/support/Test.hpp"

namespace {

// Grows with each report until it is cleared. The order of entries is part of what the tests
// check.
std::string told;
// Hands over the text and leaves it empty, so two calls in a row give the second only what came in
// between.
std::string Told() { return std::exchange(told, {}); }

class Reporter : public Component {
 public:
  void OnTriggerEntered(Ref<Collider> other) override { Report(">", other); }
  void OnTriggerLeft(Ref<Collider> other) override { Report("<", other); }
  void OnCollided(Ref<Collider> other) override { Report("*", other); }
  // Runs inside the report, so a test can move, switch off or destroy things while contacts are
  // still being told.
  std::function<void(const std::string&, Ref<Collider>)> then;

 private:
  // Writes listener, sign and partner, as in "place>dragged " for a beginning, "<" for an end and
  // "*" for a collision. The text is added before the handler runs, so the entry stands even if
  // the handler ends one of the two.
  void Report(const std::string& what, Ref<Collider> other) {
    told += object->name + what + other->object->name + " ";
    if (then) then(what, other);
  }
  COMPONENT(Reporter, Component)
};
FIELDS(Reporter)

class Owner : public Component {
 public:
  Ref<SceneObject> owned;
  // Ends a second object while the first is ending, which lets a test cause one end out of
  // another.
  void OnDestroyed() override { Destroy(owned); }
  COMPONENT(Owner, Component)
};
FIELDS(Owner)

struct PhysicsTest : testing::Test {
  Ref<SceneObject> world = NewObject("world", nullptr);
  void SetUp() override { world->Add<PhysicsSpace2D>(); }

  // Without a Body2D on it or above it the box counts as fixed, and two fixed ones do not meet.
  Ref<SceneObject> Box(const std::string& name, Vector2 at, Vector2 size, bool isTrigger = false) {
    auto object = NewObject(name, world);
    object->SetWorldPosition(at);
    auto box = object->Add<BoxCollider>();
    box->size = size, box->isTrigger = isTrigger;
    object->Add<Reporter>();
    return object;
  }
  // The box is 1 x 1 around its place, so a body at y = 0.5 stands exactly on a floor whose top is
  // at 0.
  Ref<Body2D> Body(const std::string& name, Vector2 at, BodyType type = BodyType::Dynamic, bool isTrigger = false) {
    auto body = Box(name, at, {1, 1}, isTrigger)->Add<Body2D>();
    body->type = type;
    return body;
  }
};

TEST_F(PhysicsTest, ThingsFallAndRest) {
  Box("floor", {0, -0.5f}, {10, 1});
  auto body = Body("ball", {0, 3});
  Engine::Step(30);
  // Thirty steps are half a second, that is 60 steps a second; many numbers below rest on this.
  EXPECT_NEAR(body->velocity.y, -9.81f / 2, 0.01);
  Engine::Run(2);
  EXPECT_NEAR(body->object->WorldPosition().y, 0.5f, 0.03);
  EXPECT_FALSE(body->IsAwake());
  // Both sides report once, although the ball lay on the floor for many steps.
  EXPECT_EQ(told, "floor*ball ball*floor ");
  // A floor that moves away lets go of what slept on it.
  world->Child("floor")->SetWorldPosition({0, -3});
  Engine::Run(1);
  EXPECT_LT(body->object->WorldPosition().y, -1);
}

TEST_F(PhysicsTest, TriggersMeetWhateverMoves) {
  auto place = Box("place", {0, 0}, {2, 2}, true);
  auto dragged = Body("dragged", {5, 0}, BodyType::Kinematic);
  Engine::Step();
  EXPECT_EQ(told, "");
  // The dragged box now begins at 1.2 - 0.5 = 0.7, inside the place that ends at 1.
  dragged->object->SetWorldPosition({1.2f, 0});
  Engine::Step();
  EXPECT_EQ(told, "place>dragged dragged>place ");
  EXPECT_TRUE(place->Get<Collider>()->IsTouching(dragged->object->Get<Collider>()));
  told.clear();
  dragged->object->SetWorldPosition({5, 0});
  Engine::Step(2);
  EXPECT_EQ(told, "place<dragged dragged<place ");
  told.clear();
  // Two fixed ones never meet; something that appears over another is met at the first step.
  Box("fixed", {0, 0}, {1, 1});
  Body("late", {0, 0.5f}, BodyType::Kinematic, true);
  Engine::Step();
  EXPECT_EQ(told, "place>late late>place fixed>late late>fixed ");
}

TEST_F(PhysicsTest, WhatIsPlacedCountsOnce) {
  Box("one", {0, 0}, {2, 2}, true), Box("two", {0, 0}, {2, 2}, true);
  auto dragged = Body("fly", {0, 0}, BodyType::Kinematic);
  // The handler freezes the fly at its first report, while its meeting with the second place is
  // still to be told.
  dragged->object->Get<Reporter>()->then = [&](auto&, auto) { Freeze(dragged->object); };
  Engine::Step(3);
  // "two" reports nothing, since the fly was gone before its turn. "one" was told of the beginning
  // and so hears the end; the fly itself no longer does.
  EXPECT_EQ(told, "one>fly fly>one one<fly ");
  EXPECT_FALSE(dragged);
}

TEST_F(PhysicsTest, PartnersOfWhatEndsAreTold) {
  Box("flower", {0, 0}, {2, 2}, true);
  auto jet = Body("jet", {0, 0}, BodyType::Kinematic), drop = Body("drop", {0, 0}, BodyType::Kinematic);
  Engine::Step();
  told.clear();
  jet->object->SetActive(false);
  Engine::Step();
  // The hidden one is not told of its own parting, only the partner that is still there.
  EXPECT_EQ(told, "flower<jet ");
  told.clear();
  Destroy(drop->object);
  Engine::Step();
  EXPECT_EQ(told, "flower<drop ");
  told.clear();
  jet->object->SetActive(true);
  Engine::Step();
  EXPECT_EQ(told, "flower>jet jet>flower ");
  told.clear();
  world->SetActive(false);
  Engine::Step();
  // When the whole world is hidden, both sides of every contact go together and nobody is left to
  // tell.
  EXPECT_EQ(told, "");
}

TEST_F(PhysicsTest, QueriesSeePresentPoses) {
  auto space = PhysicsSpace2D::Of(world);
  auto box = Box("box", {0, 0}, {2, 1});
  EXPECT_TRUE(space->ColliderAt({0.99f, 0.49f}));
  EXPECT_FALSE(space->ColliderAt({1.01f, 0}));
  // No step follows, so the queries must read the new pose themselves. The length 2 times the
  // scale 2 is 4, turned upright: the box reaches from -2 to 2 in y and from 9 to 11 in x. The
  // scale of 0 in z does not matter.
  box->SetWorldPosition({10, 0}), box->SetLocalAngles({0, 0, 90}), box->localScale = {2, 2, 0};
  EXPECT_TRUE(space->ColliderAt({10, 1.9f}));
  EXPECT_FALSE(space->ColliderAt({0, 0}));
  EXPECT_NEAR(box->Get<Collider>()->Bounds().halfSize.y, 2, 1e-4);
  auto nearer = Box("nearer", {10, 0}, {1, 1});
  nearer->SetWorldPosition({10, 0, -1});
  // The smaller z comes first in the list, as it is nearer to the viewer.
  EXPECT_EQ(space->CollidersAt({10, 0})[0]->object, nearer);
  EXPECT_EQ(space->OverlapCollider(box->Get<Collider>()).Count(), 1);
  // The circle reaches back to 13 - 2.1 = 10.9. That meets the box, which ends at 11, but not the
  // nearer one, which ends at 10.5.
  EXPECT_EQ(space->OverlapCircle({13, 0}, 2.1f).Count(), 1);
  // The corners may come in any order, and an area without height still works as a line: at y = 5
  // it passes over both, at y = 0 it meets both.
  EXPECT_EQ(space->OverlapArea({20, 5}, {9, 5}).Count(), 0);
  EXPECT_EQ(space->OverlapArea({20, 0}, {9, 0}).Count(), 2);
  // Layer 2 is left out of this query, so one collider remains.
  nearer->layer = 2;
  EXPECT_EQ(space->CollidersAt({10, 0}).Count(), 1);
}

TEST_F(PhysicsTest, ForcesTravelsAndFreezes) {
  PhysicsSpace2D::Of(world);
  world->Get<PhysicsSpace2D>()->gravity = {};
  auto body = Body("a", {0, 0});
  body->mass = 2;
  body->AddForce({120, 0});
  Engine::Step();
  // A force of 120 on a mass of 2 over 1/60 second adds a speed of 1.
  EXPECT_NEAR(body->velocity.x, 1, 1e-3);
  body->AddImpulse({2, 0});
  Engine::Step();
  // The impulse adds 2 / 2 = 1. The earlier force must be used up by now, or the speed would be 3.
  EXPECT_NEAR(body->velocity.x, 2, 1e-3);
  Box("wall", {5, 0}, {1, 20});
  body->MoveTo({1.5f, 1});
  Engine::Step();
  EXPECT_NEAR(body->object->WorldPosition().x, 1.5f, 0.05);
  EXPECT_NEAR(body->object->WorldPosition().y, 1, 0.05);
  // The journey of MoveTo takes one step and leaves the body's own speed as it was.
  EXPECT_NEAR(body->velocity.x, 2, 1e-3);
  for (int i = 0; i < 30; ++i) body->MoveTo({8, 1}), Engine::Step();
  // The wall begins at 4.5, so a body of half width 0.5 is held near x = 4 however often it is
  // sent to 8.
  EXPECT_LT(body->object->WorldPosition().x, 4.2f);
  auto rail = Body("rail", {0, 10});
  rail->freezeY = true, rail->velocity = {1, 1};
  Engine::Step(60);
  EXPECT_NEAR(rail->object->WorldPosition().x, 1, 0.02);
  // Compared exactly: a frozen axis may not drift even by rounding.
  EXPECT_EQ(rail->object->WorldPosition().y, 10);
}

TEST_F(PhysicsTest, ChildrenAndLayers) {
  auto parent = Body("parent", {0, 5});
  auto knife = Box("knife", {1, 5}, {0.2f, 1});
  // A box without a body of its own joins the body above it, so the knife falls with the parent
  // and keeps its distance of 1.
  knife->SetParent(parent->object, Keep::World);
  Engine::Step(20);
  EXPECT_NEAR(knife->LocalPosition().x, 1, 1e-4);
  EXPECT_NEAR(knife->WorldPosition().y, parent->object->WorldPosition().y, 1e-3);
  told.clear();
  auto ghost = Box("ghost", {20, 0}, {1, 1}, true), target = Body("target", {20, 0}, BodyType::Kinematic)->object;
  ghost->layer = 9;
  Physics2D::SetLayersTouch(9, 0, false);
  Engine::Step();
  EXPECT_EQ(told, "");
  Physics2D::SetLayersTouch(9, 0, true);
  // The layers may touch again, so what keeps the two apart now is the ignored pair alone.
  Physics2D::IgnorePair(ghost->Get<Collider>(), target->Get<Collider>());
  Engine::Step();
  EXPECT_EQ(told, "");
  Physics2D::IgnorePair(ghost->Get<Collider>(), target->Get<Collider>(), false);
  Engine::Step();
  EXPECT_EQ(told, "ghost>target target>ghost ");
  // On a canvas all lengths are pixels.
  auto falling = NewObject("falling", nullptr);
  falling->Add<CircleCollider>();
  falling->Add<Body2D>()->velocity = {0, -600};
  Engine::Step(60);
  // 600 pixels from the speed and about 5 from gravity in one second: gravity is not enlarged to
  // fit pixels.
  EXPECT_NEAR(falling->WorldPosition().y, -605, 2);
}

TEST_F(PhysicsTest, HandlersMayChangeAnything) {
  auto place = Box("place", {0, 0}, {2, 2}, true);
  auto one = Body("one", {0, 0}, BodyType::Kinematic), two = Body("two", {0, 0}, BodyType::Kinematic);
  place->Add<Reporter>();  // another listener on the same object
  place->Get<Reporter>()->then = [&](auto&, Ref<Collider> other) {
    // Off and on again during the report ends this meeting: neither the second listener on the
    // place nor "one" itself is told of it.
    if (other->object->name == "one") other->SetEnabled(false), other->SetEnabled(true);
    if (other->object->name == "two") Destroy(place);
  };
  // A collider that was switched off is met anew at the next step, and who is gone hears no more.
  Engine::Step();
  // The place is destroyed at its report about "two", so the remaining listeners stay silent and
  // "one" finds nothing to meet at the next step.
  EXPECT_EQ(Told(), "place>one place>two ");
  Engine::Step(2);
  EXPECT_EQ(Told(), "");

  auto seed = Box("seed", {9, 0}, {1, 1}, true), bud = Box("bud", {9, 0}, {1, 1}, true);
  auto sun = Body("sun", {9, 0}, BodyType::Kinematic);
  auto bee = Body("bee", {9.9f, 0}, BodyType::Kinematic);
  bud->Get<Reporter>()->then = [&](auto& what, auto) {
    if (what == "<") Destroy(bud);
  };
  Engine::Step();
  // The bee begins at 9.4 and both triggers end at 9.5, so it meets them. It overlaps the sun too,
  // but two solid kinematic bodies report nothing to each other.
  EXPECT_EQ(Told(), "seed>sun sun>seed seed>bee bee>seed bud>sun sun>bud bud>bee bee>bud ");
  // One end may cause the next in the same frame; each is told while it can still be read.
  Destroy(sun->object);
  Engine::Step();
  // The bud destroys itself when it hears of the sun's end, and the bee is told of that within the
  // same step. Neither the sun nor the bud hears of its own end.
  EXPECT_EQ(Told(), "seed<sun bud<sun bee<bud ");
  seed->SetActive(false), seed->SetActive(true);
  Engine::Step();
  // The seed is active again when the step comes, so unlike a hidden object it hears the end as
  // well, before the meeting starts anew.
  EXPECT_EQ(Told(), "seed<bee bee<seed seed>bee bee>seed ");
}

// Each component that was told of a beginning hears its end, and no other.
TEST_F(PhysicsTest, EveryListenerHearsBothEnds) {
  auto place = Box("place", {0, 0}, {2, 2}, true);
  auto fly = Body("fly", {0, 0}, BodyType::Kinematic);
  place->Add<Reporter>();
  place->Get<Reporter>()->then = [&](auto& what, auto) {
    // Moves the fly away and restarts it while the first listener is being told. The second
    // listener and the fly have not heard of the beginning, so they must not hear of the end.
    if (what == ">") fly->object->SetWorldPosition({9, 0}), fly->object->SetActive(false), fly->object->SetActive(true);
  };
  Engine::Step(2);
  EXPECT_EQ(Told(), "place>fly place<fly ");

  // The cart hears of what its box meets, also when it is a cart no longer.
  auto cart = Body("cart", {20, 0}, BodyType::Kinematic);
  Destroy(cart->object->Get<Collider>());
  auto box = Box("box", {20, 0}, {1, 1});
  Destroy(box->Get<Reporter>());
  box->SetParent(cart->object, Keep::World);
  auto goal = Box("goal", {20, 0}, {2, 2}, true);
  Engine::Step();
  // The listener sits on the cart, which holds the body, while the partner's report names the
  // object with the collider, the box.
  EXPECT_EQ(Told(), "cart>goal goal>box ");
  // Takes away the body alone; the cart object and its box stay. The old contact must still end
  // for the cart, and the box, now fixed, does not meet the fixed goal again.
  Destroy(cart);
  Engine::Step();
  EXPECT_EQ(Told(), "cart<goal goal<box ");
}

TEST_F(PhysicsTest, WhatGoesWithOthersIsMissed) {
  auto space = PhysicsSpace2D::Of(world);
  auto basket = NewObject("basket", world), table = NewObject("table", world);
  Box("tree", {0, 0}, {4, 4}, true);
  auto apple = Body("apple", {0, 0}, BodyType::Kinematic)->object,
       pear = Body("pear", {1, 0}, BodyType::Kinematic)->object;
  Engine::Step();
  Told();
  // Into what is destroyed and out of it again; the other one stays there.
  Destroy(basket);
  apple->SetParent(basket, Keep::World), pear->SetParent(basket, Keep::World);
  // What lies under a destroyed parent is missing from queries at once. The tree remains; the pear
  // covers 0.5 to 1.5 and does not reach this point.
  EXPECT_EQ(space->CollidersAt({0, 0}).Count(), 1);
  apple->SetParent(world, Keep::World);
  EXPECT_EQ(space->CollidersAt({0, 0}).Count(), 2);
  Engine::Step();
  // The apple left and came back, so it is told of both the end and the new beginning. The pear is
  // gone, so only the tree hears of that parting.
  EXPECT_EQ(Told(), "tree<apple apple<tree tree<pear tree>apple apple>tree ");
  // What ends last may be ended by the end of another.
  table->Add<Owner>()->owned = apple;
  Destroy(table);
  Engine::Step(2);
  // The apple is destroyed only while the table ends, yet its partner is still told.
  EXPECT_EQ(Told(), "tree<apple ");
  EXPECT_EQ(space->CollidersAt({0, 0}).Count(), 1);
}

TEST_F(PhysicsTest, SpacesEndBeforeTheirBodies) {
  PhysicsSpace2D::Of(world);
  auto later = NewObject("later", nullptr);
  later->Add<PhysicsSpace2D>();
  auto place = Box("place", {0, 0}, {2, 2}, true), fly = Body("fly", {0, 0}, BodyType::Kinematic)->object;
  place->SetParent(later), fly->SetParent(later);
  Engine::Step();
  EXPECT_EQ(Told(), "place>fly fly>place ");
  // Who goes to an older space leaves before it enters.
  place->SetParent(world), fly->SetParent(world);
  Engine::Step();
  // Both ends come before both beginnings, even though the space they enter is older than the one
  // they leave.
  EXPECT_EQ(Told(), "place<fly fly<place place>fly fly>place ");
  Destroy(world->Get<PhysicsSpace2D>());
  // The space was just destroyed, but asking for the world's space still gives one that finds the
  // colliders, before any step.
  EXPECT_TRUE(PhysicsSpace2D::Of(world)->ColliderAt({0, 0}));
  Engine::Frame(0);
  Engine::Step();
  // A change of space ends the contacts of the old one and begins them again in the new one.
  EXPECT_EQ(Told(), "place<fly fly<place place>fly fly>place ");
}

TEST_F(PhysicsTest, SpacesEndBelowBodies) {
  auto ship = Body("ship", {0, 0}, BodyType::Kinematic);
  auto room = NewObject("room", ship->object);
  // Held on to past the end of the space, so that it can be asked once more below.
  auto space = PhysicsSpace2D::Of(room->Add<PhysicsSpace2D>().Get());
  auto chair = Body("chair", {0, 0}, BodyType::Kinematic);
  chair->object->SetParent(room);
  Engine::Step();
  Destroy(room->Get<PhysicsSpace2D>()), Destroy(chair);
  // The answer does not matter here; the call must merely return although the space has been
  // destroyed.
  space->ColliderAt({0, 0});
  // With the room's space gone, the chair's collider belongs to the world's space, together with
  // the ship's.
  EXPECT_EQ(PhysicsSpace2D::Of(world)->CollidersAt({0, 0}).Count(), 2);
  Destroy(ship->object);
  Engine::Step();
}

TEST_F(PhysicsTest, ThingsMoveBetweenSpaces) {
  auto other = NewObject("other", nullptr);
  other->Add<PhysicsSpace2D>();
  auto here = Box("here", {0, 0}, {2, 2}, true), there = Box("there", {0, 0}, {2, 2}, true);
  there->SetParent(other);
  auto body = Body("body", {0, 0});
  body->gravityScale = 0;
  Engine::Step();
  EXPECT_EQ(Told(), "here>body body>here ");
  body->object->SetParent(other);
  // Queries follow the new parent before any step, while the reports of parting and meeting wait
  // for the next one.
  EXPECT_EQ(PhysicsSpace2D::Of(other)->CollidersAt({0, 0}).Count(), 2);
  EXPECT_EQ(PhysicsSpace2D::Of(world)->CollidersAt({0, 0}).Count(), 1);
  Engine::Step();
  EXPECT_EQ(Told(), "here<body body<here there>body body>there ");
  body->velocity = {6, 0};
  Engine::Step(10);
  // Speed 6 for 10 steps of 1/60 second makes 1 unit.
  EXPECT_NEAR(body->object->WorldPosition().x, 1, 1e-3);
  // A hidden root takes everything along and brings it back as it was.
  other->SetActive(false);
  Engine::Step(10);
  EXPECT_FALSE(PhysicsSpace2D::Of(other)->ColliderAt({0, 0}));
  other->SetActive(true);
  Engine::Step(10);
  // One more unit: the speed outlasted the hiding, and the 10 hidden steps moved nothing.
  EXPECT_NEAR(body->object->WorldPosition().x, 2, 1e-3);
}

TEST_F(PhysicsTest, SleepersFeelWhatIsPlaced) {
  Box("floor", {0, -0.5f}, {20, 1});
  auto ball = Body("ball", {0, 0.5f});
  Engine::Run(2);
  ASSERT_FALSE(ball->IsAwake());
  auto wall = Box("wall", {-5, 0.5f}, {1, 1});
  Engine::Run(1);
  // A wall placed far off must not wake the ball.
  EXPECT_FALSE(ball->IsAwake());
  Told();
  // The wall now ends at -0.3 and the ball begins at -0.5, so the ball has to wake and be pushed
  // about 0.2 to the right.
  wall->SetWorldPosition({-0.8f, 0.5f});
  Engine::Run(1);
  EXPECT_EQ(Told(), "ball*wall wall*ball ");
  EXPECT_GT(ball->object->WorldPosition().x, 0.15f);
  Engine::Run(1);
  ASSERT_FALSE(ball->IsAwake());
  // A trigger meets it without waking it.
  wall->Get<BoxCollider>()->isTrigger = true, wall->SetWorldPosition({-9, 0});
  Engine::Run(1);
  wall->SetWorldPosition(ball->object->WorldPosition());
  Engine::Step();
  EXPECT_EQ(Told(), "ball>wall wall>ball ");
  EXPECT_FALSE(ball->IsAwake());
  // The order matters: Sleep comes last and wins over the speed that was set just before it.
  ball->WakeUp(), ball->velocity = {0, 1}, ball->Sleep();
  Engine::Step();
  EXPECT_FALSE(ball->IsAwake());
}

TEST_F(PhysicsTest, ChildrenSimulateUnderMovingParents) {
  world->Get<PhysicsSpace2D>()->gravity = {};
  auto lift = NewObject("lift", world);
  // Mirrors the x axis, so that turning and placing under a parent must take the sign into
  // account.
  lift->localScale = {-1, 1, 1};
  auto rider = Body("rider", {3, 0}), other = Body("other", {6, 0});
  rider->object->SetParent(lift), other->object->SetParent(rider->object);
  rider->angularVelocity = 90, rider->angularDamping = 0;
  Engine::Step(60);
  // Both keep their own places in the world; in the mirrored lift the rider's own angle runs backwards.
  EXPECT_NEAR(rider->object->LocalAngles().z, 270, 0.5f);
  EXPECT_NEAR(rider->object->WorldPosition().x, 3, 1e-3);
  // Were it carried along by the turning rider, it would have swung to (3, 3).
  EXPECT_NEAR(other->object->WorldPosition().x, 6, 1e-3);
  EXPECT_NEAR(other->object->WorldPosition().y, 0, 1e-3);
  EXPECT_FALSE(other->IsAwake());
  lift->SetWorldPosition({0, 10});
  Engine::Step(60);
  // Moving a parent that has no body does take the rider along, without disturbing its spin.
  EXPECT_NEAR(rider->object->WorldPosition().y, 10, 1e-3);
  EXPECT_NEAR(rider->angularVelocity, 90, 1e-2);
}

TEST_F(PhysicsTest, BodiesChangeTheirKind) {
  Box("floor", {0, -0.5f}, {20, 1});
  auto body = Body("body", {0, 0.5f}, BodyType::Kinematic);
  // A kinematic body follows MoveTo but ignores forces. Had this one been kept, it would hurl the
  // body off the floor once it turns dynamic.
  body->AddForce({0, 1e6f}), body->MoveTo({1, 0.5f});
  Engine::Step();
  EXPECT_NEAR(body->object->WorldPosition().x, 1, 1e-4);
  body->type = BodyType::Dynamic;
  Engine::Run(1);
  EXPECT_EQ(Told(), "floor*body body*floor ");
  // Nothing has parted, so nothing collides again.
  body->type = BodyType::Kinematic;
  Engine::Step();
  body->type = BodyType::Dynamic;
  Engine::Run(1);
  EXPECT_EQ(Told(), "");
  // Who is no longer simulated still goes where its picture goes.
  body->velocity = {3, 0}, body->type = BodyType::Kinematic;
  Engine::Step(60);
  // From x = 1 at speed 3 for one second to 4: the speed is kept through the change of kind.
  EXPECT_NEAR(body->object->WorldPosition().x, 4, 0.05f);
  EXPECT_TRUE(PhysicsSpace2D::Of(world)->ColliderAt(body->object->WorldPosition()));
  body->type = BodyType::Static;
  Engine::Step();
  EXPECT_EQ(body->velocity, Vector2());
}

TEST_F(PhysicsTest, ShapesAndRulesChange) {
  auto place = Box("place", {0, 0}, {2, 2}, true);
  auto body = Body("body", {2, 0}, BodyType::Kinematic);
  // The comma makes the step come first and returns what it reported.
  auto enters = [&] { return Engine::Step(), Told(); };
  EXPECT_EQ(enters(), "");
  // The half width becomes 0.5 * 2.5 = 1.25, so the body begins at 0.75 and enters the place that
  // ends at 1. The minus sign only mirrors it.
  body->object->localScale = {-2.5f, 1, 0};
  EXPECT_EQ(enters(), "place>body body>place ");
  body->object->localScale = {0, 1, 1};  // too thin to exist
  EXPECT_EQ(enters(), "place<body body<place ");
  // At its normal size the box would begin at 1.5 and miss; the offset puts its centre at x = 1,
  // over the edge of the place.
  body->object->localScale = {1, 1, 1}, body->object->Get<BoxCollider>()->offset = {-1, 0};
  EXPECT_EQ(enters(), "place>body body>place ");
  // Solids follow the layer table at any time.
  Box("floor", {20, -0.5f}, {4, 1})->layer = 9;
  auto ball = Body("ball", {20, 0.5f});
  Engine::Run(1);
  EXPECT_NEAR(ball->object->WorldPosition().y, 0.5f, 0.02f);
  // The ball already rests on the floor, so the change must also undo a contact that exists.
  Physics2D::SetLayersTouch(0, 9, false);
  Engine::Run(1);
  EXPECT_LT(ball->object->WorldPosition().y, -2);
}

TEST_F(PhysicsTest, NothingEndsTheProgram) {
  auto space = PhysicsSpace2D::Of(world);
  float none = std::numeric_limits<float>::quiet_NaN();
  auto lost = Body("lost", {0, 0}), fast = Body("fast", {5, 0});
  Engine::Step();
  // The messages are announced before the steps that log them.
  ExpectLog("a place or size that is no number"), ExpectLog("a velocity is no number");
  lost->object->SetWorldPosition({none, 0}), fast->velocity = {none, 0};
  Engine::Step(3);
  lost->object->SetWorldPosition({0, 0});
  Engine::Step();
  // A place that is no number takes the collider out for a while; a proper place brings it back.
  EXPECT_TRUE(space->ColliderAt({0, 0}));
  // A speck far from its body, a massless body, sizes of nothing and less.
  auto speck = Body("speck", {0, 0});
  auto box = speck->object->Get<BoxCollider>();
  box->size = {0.006f, 0.006f}, box->offset = {3000, 0}, speck->mass = 0;
  speck->AddForce({1, 0}), speck->AddImpulse({0, 0});
  ExpectLog("a velocity is no number");
  Engine::Step(3);
  box->size = {-1, 0};
  Engine::Step(3);
  speck->mass = std::numeric_limits<float>::infinity(), box->size = {1, 1};
  Engine::Step(3);
  // After all these settings the collider must still be rebuilt at its offset of 3000 from the
  // body.
  EXPECT_NEAR(box->Bounds().centre.x, speck->object->WorldPosition().x + 3000, 0.1f);
}

TEST_F(PhysicsTest, SettingsThatDivideByNothingMoveNothing) {
  auto ball = Body("ball", {1, 2}), heavy = Body("heavy", {9, 9});
  // With a step of 1/60 second, a damping of -60 gives 1 + (-60 / 60) = 0, a divisor of nothing.
  ball->damping = -60, ball->velocity = {1, 0};
  heavy->gravityScale = std::numeric_limits<float>::infinity();
  ExpectLog("a place that is no number");
  Engine::Step(5);
  // Two lines for two bodies, although five steps were made: the message is not repeated at each
  // step.
  EXPECT_EQ(Log::Lines().size(), 2u);
  EXPECT_EQ(ball->object->WorldPosition(), (Vector3{1, 2, 0}));
  ball->damping = 0, heavy->gravityScale = 1;
  Engine::Step(30);
  // Half a second of falling from rest is about 1.3 units, from 2 to 0.7. The bad steps left no
  // speed behind.
  EXPECT_NEAR(ball->object->WorldPosition().y, 0.7f, 0.1f);
  EXPECT_NEAR(heavy->object->WorldPosition().y, 7.7f, 0.1f);
}

TEST_F(PhysicsTest, FlatAndFarShapesEndNothing) {
  // A picture that is turned over by a tween, with something slanted on it.
  auto card = NewObject("card", world);
  auto mark = Box("mark", {0, 0}, {1, 20});
  mark->SetParent(card);
  for (float angle = 0; angle < 360; angle += 8)
    for (float height = 1; height > 1e-6f; height *= 0.8f) {
      mark->SetLocalAngles({0, 0, angle}), card->SetLocalAngles({0, 0, 3 * angle}), card->localScale = {250, height, 1};
      PhysicsSpace2D::Of(world)->ColliderAt({0, 0});
    }
  // In the end the mark is too flat to be found.
  EXPECT_FALSE(PhysicsSpace2D::Of(world)->ColliderAt({0, 0}));
  ExpectLog("a place or size that is no number");
  auto far = Body("far", {0, 0});
  EXPECT_TRUE(PhysicsSpace2D::Of(world)->ColliderAt({0, 0}));
  far->object->SetWorldPosition({1e30f, 0}), far->continuous = true;
  Box("endless", {0, 0}, {1e25f, 1e25f});
  // Shapes this far away or this large are left out, even where they would cover the point.
  EXPECT_FALSE(PhysicsSpace2D::Of(world)->ColliderAt({0, 0}));
  Engine::Step(3);
}

TEST_F(PhysicsTest, ForcesOnHiddenBodiesDoNotGather) {
  auto ball = Body("ball", {0, 0});
  ball->gravityScale = 0;
  ball->object->SetActive(false);
  for (int i = 0; i < 60; ++i) ball->AddForce({60, 0}), Engine::Step();
  ball->object->SetActive(true);
  Engine::Step();
  // A force of 60 over 1/60 second adds 1 at a mass of 1. Had all sixty been saved up, the speed
  // would be near 60.
  EXPECT_NEAR(ball->velocity.x, 1, 1e-3);
}

TEST_F(PhysicsTest, JointsHoldUntilOneSideEnds) {
  auto nail = Body("nail", {0, 5}, BodyType::Kinematic), ball = Body("ball", {0, 3}), plank = Body("plank", {6, 5});
  auto rope = ball->object->Add<DistanceJoint2D>();
  rope->connectedBody = nail, rope->distance = 2;
  // A trigger, so that the overlap with the plank does not push the plank away from its hinge.
  auto screw = Body("screw", {5.6f, 5}, BodyType::Kinematic, true);
  screw->object->Add<HingeJoint2D>()->connectedBody = plank;
  Engine::Run(1);
  EXPECT_TRUE(rope->IsJoined());
  EXPECT_NEAR(ball->object->WorldPosition().y, 3, 0.05);
  // The hinge sits at the screw, 6 - 5.6 = 0.4 from the plank's centre, and that distance stays
  // while the plank swings.
  EXPECT_NEAR((plank->object->WorldPosition() - Vector3(5.6f, 5)).Length(), 0.4f, 0.05);
  EXPECT_LT(plank->object->WorldPosition().y, 5) << "it hangs from the screw and swings";

  // The ball sleeps when the nail moves, so the joint has to wake it.
  ball->Sleep();
  nail->object->SetWorldPosition({1, 6});
  Engine::Run(2);
  EXPECT_NEAR((ball->object->WorldPosition() - Vector3(1, 6)).Length(), 2, 0.05) << "a moved nail takes the ball along";
  Destroy(screw->object), Destroy(rope);
  Engine::Run(1);
  EXPECT_LT(plank->object->WorldPosition().y, 1);
  EXPECT_LT(ball->object->WorldPosition().y, 1);
}

TEST_F(PhysicsTest, QueriesAreExact) {
  auto space = PhysicsSpace2D::Of(world);
  auto box = Box("box", {0, 0}, {2, 2});
  EXPECT_EQ(space->OverlapBox({2, 0}, {2, 2}, 0).Count(), 1);  // touching counts
  EXPECT_EQ(space->OverlapBox({2.005f, 0}, {2, 2}, 0).Count(), 0);
  // Turned by 45 degrees, the corner reaches 1.414 from the centre: 2.4 - 1.414 = 0.986, just
  // inside the box that ends at 1.
  EXPECT_EQ(space->OverlapBox({2.4f, 0}, {2, 2}, 45).Count(), 1);
  // An area without any extent works as a point.
  EXPECT_EQ(space->OverlapArea({0.5f, 0.5f}, {0.5f, 0.5f}).Count(), 1);
  EXPECT_EQ(space->OverlapArea({1.001f, -5}, {1.001f, 5}).Count(), 0);
  EXPECT_EQ(space->OverlapArea({0.999f, -5}, {0.999f, 5}).Count(), 1);
  // The area encloses the box entirely, so no edges cross, and it still counts.
  EXPECT_EQ(space->OverlapArea({-5, -4}, {5, 6}).Count(), 1);
  box->Get<Collider>()->SetEnabled(false);
  EXPECT_FALSE(space->ColliderAt({0, 0}));
  box->Get<Collider>()->SetEnabled(true);
  Destroy(box);
  EXPECT_FALSE(space->ColliderAt({0, 0}));
}

TEST_F(PhysicsTest, LinesMeetWhatLiesOnTheirWay) {
  Box("near", {2, 0}, {1, 1});
  auto disc = NewObject("disc", world)->Add<CircleCollider>();
  disc->object->SetWorldPosition({5, 0.5f}), disc->radius = 1;
  auto rope = NewObject("rope", world)->Add<EdgeCollider>();
  // Such a collider is still met by line casts.
  rope->points = {{8, -1}, {8, 1}, {11, 1}}, rope->queryOnly = true;
  auto space = PhysicsSpace2D::Of(world);
  auto names = [](const List<LineHit>& hits) {
    std::string names;
    for (auto& hit : hits) names += hit.collider->object->name + " ";
    return names;
  };
  auto hits = space->LineCast({0, 0}, {20, 0});
  // Hits come in the order of distance along the line, not of creation or name.
  ASSERT_EQ(names(hits), "near disc rope ");
  EXPECT_NEAR(hits[0].distance, 1.5f, 1e-3f);
  // The line passes 0.5 below the centre of a circle of radius 1, so it enters sqrt(1 - 0.25)
  // before x = 5.
  EXPECT_NEAR(hits[1].point.x, 5 - std::sqrt(0.75f), 1e-3f);
  EXPECT_NEAR(hits[2].point.x, 8, 1e-3f);
  rope->edgeRadius = 0.25f;
  EXPECT_NEAR(space->LineCast({0, 0}, {20, 0})[2].distance, 7.75f, 1e-3f);
  EXPECT_EQ(names(space->LineCast({2, 0}, {0, 5})), "near ") << "what contains the start counts";
  // A line without length is a point: it lies 0.2 above the rope's upper part, within the radius
  // of 0.25.
  EXPECT_EQ(names(space->LineCast({9, 1.2f}, {9, 1.2f})), "rope ");
  EXPECT_EQ(names(space->LineCast({0, 3}, {20, 3})), "");
  EXPECT_FALSE(space->LineCastFirst({0, 3}, {20, 3}).collider);
}

TEST_F(PhysicsTest, ThingsRestOnLinesAndDrawnAreas) {
  auto rope = NewObject("rope", world)->Add<EdgeCollider>();
  rope->points = {{-2, 0}, {0, 0}, {2, 0}}, rope->edgeRadius = 0.25f;
  auto area = NewObject("area", world)->Add<PolygonCollider>();
  // The first two triangles form a block from x = 4 to 8 with its top at 1; the third overlaps
  // them and must not disturb what rests there.
  area->SetTriangles(
      {{Vector2{4, 0}, {8, 0}, {4, 1}}, {Vector2{8, 0}, {8, 1}, {4, 1}}, {Vector2{5, 0}, {7, 0}, {6, 1}}});
  auto above = Body("a", {-1, 2}), beside = Body("b", {6, 3});
  Engine::Run(3);
  // The rope's radius 0.25 and half the box 0.5 add up to 0.75.
  EXPECT_NEAR(above->object->WorldPosition().y, 0.75f, 0.03f);
  EXPECT_NEAR(beside->object->WorldPosition().y, 1.5f, 0.03f);
  // New points move the rope away beneath the resting body, which must notice and fall to -2 +
  // 0.75 = -1.25.
  rope->points = {{-2, -2}, {2, -2}};
  Engine::Run(2);
  EXPECT_NEAR(above->object->WorldPosition().y, -1.25f, 0.03f);
}

}  // namespace
