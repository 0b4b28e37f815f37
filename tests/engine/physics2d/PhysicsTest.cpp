#include "engine/physics2d/Collider.hpp"
#include "tests/support/Test.hpp"

namespace {

std::string told;

class Reporter : public Component {
 public:
  void OnTriggerEntered(Ref<Collider> other) override {
    told += object->name + ">" + other->object->name + " ";
    if (freezes) Freeze(object);
    if (destroys) Destroy(other->object);
  }
  void OnTriggerLeft(Ref<Collider> other) override { told += object->name + "<" + other->object->name + " "; }
  void OnCollided(Ref<Collider> other) override { told += object->name + "*" + other->object->name + " "; }
  bool freezes = false, destroys = false;
  COMPONENT(Reporter, Component)
};
FIELDS(Reporter, freezes, destroys)

struct PhysicsTest : testing::Test {
  Ref<SceneObject> world = NewObject("world", nullptr);
  void SetUp() override { world->Add<PhysicsSpace2D>(); }

  Ref<SceneObject> Box(const std::string& name, Vector2 at, Vector2 size, bool isTrigger = false) {
    auto object = NewObject(name, world);
    object->SetWorldPosition(at);
    auto box = object->Add<BoxCollider>();
    box->size = size, box->isTrigger = isTrigger;
    object->Add<Reporter>();
    return object;
  }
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
  EXPECT_NEAR(body->velocity.y, -9.81f / 2, 0.01);
  Engine::Run(2);
  EXPECT_NEAR(body->object->WorldPosition().y, 0.5f, 0.03);
  EXPECT_FALSE(body->IsAwake());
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
  dragged->object->Get<Reporter>()->freezes = true;
  Engine::Step(3);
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
  EXPECT_EQ(told, "");
}

TEST_F(PhysicsTest, QueriesSeePresentPoses) {
  auto space = PhysicsSpace2D::Of(world);
  auto box = Box("box", {0, 0}, {2, 1});
  EXPECT_TRUE(space->ColliderAt({0.99f, 0.49f}));
  EXPECT_FALSE(space->ColliderAt({1.01f, 0}));
  box->SetWorldPosition({10, 0}), box->SetLocalAngles({0, 0, 90}), box->localScale = {2, 2, 0};
  EXPECT_TRUE(space->ColliderAt({10, 1.9f}));
  EXPECT_FALSE(space->ColliderAt({0, 0}));
  EXPECT_NEAR(box->Get<Collider>()->BoundsHalfSize().y, 2, 1e-4);
  auto nearer = Box("nearer", {10, 0}, {1, 1});
  nearer->SetWorldPosition({10, 0, -1});
  EXPECT_EQ(space->CollidersAt({10, 0})[0]->object, nearer);
  EXPECT_EQ(space->OverlapCollider(box->Get<Collider>()).Count(), 1);
  EXPECT_EQ(space->OverlapCircle({13, 0}, 2.1f).Count(), 1);
  EXPECT_EQ(space->OverlapArea({20, 5}, {9, 5}).Count(), 0);
  EXPECT_EQ(space->OverlapArea({20, 0}, {9, 0}).Count(), 2);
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
  EXPECT_NEAR(body->velocity.x, 1, 1e-3);
  body->AddImpulse({2, 0});
  Engine::Step();
  EXPECT_NEAR(body->velocity.x, 2, 1e-3);
  Box("wall", {5, 0}, {1, 20});
  body->MoveTo({1.5f, 1});
  Engine::Step();
  EXPECT_NEAR(body->object->WorldPosition().x, 1.5f, 0.05);
  EXPECT_NEAR(body->object->WorldPosition().y, 1, 0.05);
  EXPECT_NEAR(body->velocity.x, 2, 1e-3);
  for (int i = 0; i < 30; ++i) body->MoveTo({8, 1}), Engine::Step();
  EXPECT_LT(body->object->WorldPosition().x, 4.2f);
  auto rail = Body("rail", {0, 10});
  rail->freezeY = true, rail->velocity = {1, 1};
  Engine::Step(60);
  EXPECT_NEAR(rail->object->WorldPosition().x, 1, 0.02);
  EXPECT_EQ(rail->object->WorldPosition().y, 10);
}

TEST_F(PhysicsTest, ChildrenAndLayers) {
  auto parent = Body("parent", {0, 5});
  auto knife = Box("knife", {1, 5}, {0.2f, 1});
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
  EXPECT_NEAR(falling->WorldPosition().y, -605, 2);
}

}  // namespace
