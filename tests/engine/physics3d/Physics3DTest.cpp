/*
 * Checks the 3D physics on small scenes of boxes, and in the last test the perspective of a
 * camera. The fixture gives each test a world with its own space; Box and Body fill it, and the
 * engine is then run for a number of steps or seconds before positions are read. Listen writes
 * trigger events into one string, which Told hands over and empties, so each expectation sees only
 * what is new.
 */
#include "engine/draw/Camera.hpp"
#include "engine/draw/Texture.hpp"
#include "engine/physics3d/Space3D.hpp"
#include "tests/support/Test.hpp"

namespace {

struct Physics3DTest : testing::Test {
  Ref<SceneObject> world = NewObject("world", nullptr);
  std::string told;

  void SetUp() override { world->Add<PhysicsSpace3D>(); }

  Ref<SceneObject> Box(const std::string& name, Vector3 at, Vector3 size = {1, 1, 1}) {
    auto object = NewObject(name, world);
    object->SetWorldPosition(at);
    object->Add<BoxCollider3D>()->size = size;
    return object;
  }
  Ref<Body3D> Body(const std::string& name, Vector3 at) { return Box(name, at)->Add<Body3D>(); }
  void Listen(const Ref<SceneObject>& trigger) {
    auto collider = trigger->Get<Collider3D>();
    collider->isTrigger = true;
    collider->entered.Add(NoOwner, [this](Ref<Collider3D> other) { told += ">" + other->object->name + " "; });
    collider->left.Add(NoOwner, [this](Ref<Collider3D> other) { told += "<" + other->object->name + " "; });
  }
  std::string Told() { return std::exchange(told, {}); }
};

TEST_F(Physics3DTest, ThingsFallAndRestOnEachOther) {
  Box("floor", {0, -0.5f, 0}, {10, 1, 10});
  auto low = Body("low", {0, 1, 0}), high = Body("high", {0.1f, 3, 0}), held = Body("held", {3, 3, 0});
  held->useGravity = false;
  Engine::Run(3);
  // The floor's top lies at 0, so the centre of a unit box rests at 0.5 and that of the one upon
  // it at 1.5.
  EXPECT_NEAR(low->object->WorldPosition().y, 0.5f, 0.1f);
  EXPECT_NEAR(high->object->WorldPosition().y, 1.5f, 0.15f);
  EXPECT_NEAR(held->object->WorldPosition().y, 3, 1e-4f);

  // What rests wakes up for whatever is done to it, and stays where it is frozen.
  low->object->SetWorldPosition({-3, 4, 0});
  held->freezeX = true, held->useGravity = true;
  // The push of 5 along x must be lost to the freeze, while 2 along z for 0.2 seconds carries it
  // about 0.4.
  held->AddVelocityChange({5, 0, 2});
  Engine::Run(0.2f);
  EXPECT_LT(low->object->WorldPosition().y, 3.9f);
  EXPECT_NEAR(held->object->WorldPosition().x, 3, 1e-3f);
  EXPECT_GT(held->object->WorldPosition().z, 0.2f);
  high->AddVelocityChange({0, 5, 0});
  Engine::Run(0.2f);
  EXPECT_GT(high->object->WorldPosition().y, 1);
}

TEST_F(Physics3DTest, FlatThingsTurnOnlyAsTheViewerSeesThem) {
  world->Get<PhysicsSpace3D>()->gravity = {0, 0, 20};
  Box("table", {0, 0, 2}, {10, 10, 1});
  // Reaches from x 0.45 to 0.95 while the toy ends at 0.5, so the falling toy catches it with one
  // edge and would tip over if it were free to.
  Box("stone", {0.7f, 0, 1}, {0.5f, 0.5f, 1});
  auto toy = Body("toy", {0, 0, -2});
  toy->staysFlat = true;
  toy->object->SetLocalAngles({90, 0, 0});
  Engine::Run(2);
  // Its y axis still points along the world's z axis.
  EXPECT_NEAR(toy->object->WorldMatrix().y.z, 1, 1e-3f);
}

TEST_F(Physics3DTest, TriggersTellWhatIsInThemAndWhatLeaves) {
  auto zone = Box("zone", {0, 0, 0}, {2, 2, 2});
  Listen(zone);
  auto block = Box("block", {0.5f, 0, 0}, {0.2f, 0.2f, 0.2f});
  auto ball = Body("ball", {0, 4, 0});
  Engine::Step(2);
  // Neither the zone nor the block has a body, and still the block is told.
  EXPECT_EQ(Told(), ">block ");
  Engine::Run(1.5f);
  EXPECT_EQ(Told(), ">ball <ball ");  // it falls through
  ball->object->SetActive(false);
  ball->object->SetWorldPosition({0, 0, 0}), ball->useGravity = false, ball->velocity = {};
  Engine::Step(2);
  EXPECT_EQ(Told(), "");
  ball->object->SetActive(true);
  Destroy(block);
  Engine::Step(3);
  // The destroyed block is not told as leaving.
  EXPECT_EQ(Told(), ">ball ");
}

TEST_F(Physics3DTest, AThickRayMeetsTheNearestFirst) {
  Box("far", {0, 0, 9}), Box("near", {1.2f, 0, 5}), Box("aside", {4, 0, 3});
  Listen(Box("zone", {0, 0, 2}));
  // The direction has length 3 but distances count in world units: the far box begins at 8.5, less
  // the radius 0.8 makes 7.7. The near box is grazed, as its side at 0.7 lies within the radius,
  // and the trigger in the way is no hit.
  auto hits = world->Get<PhysicsSpace3D>()->SphereCast({0, 0, 0}, {0, 0, 3}, 0.8f, 30);
  ASSERT_EQ(hits.Count(), 2);
  EXPECT_EQ(hits[0].collider->object->name, "near");
  EXPECT_EQ(hits[1].collider->object->name, "far");
  EXPECT_NEAR(hits[1].distance, 7.7f, 0.05f);
}

TEST_F(Physics3DTest, ACameraWithAFieldOfViewSeesFarThingsSmaller) {
  auto camera = world->Add<Camera>();
  camera->target = New<RenderTexture>(200, 300);
  camera->fieldOfView = 53.13f;  // half as high as it is far away
  EXPECT_NEAR(camera->HalfHeight(15), 7.5f, 1e-3f);
  for (float distance : {12.0f, 15.0f}) {
    // The picture is 2 wide to 3 high, so at distance 12 its upper right corner is (4, 6) and at
    // 15 it is (5, 7.5). Both must land on pixel (200, 300).
    Vector2 corner = camera->WorldToScreen({distance / 3, distance / 2, distance});
    EXPECT_NEAR(corner.x, 200, 0.1f);
    EXPECT_NEAR(corner.y, 300, 0.1f);
    EXPECT_NEAR(camera->ScreenToWorld({200, 300}, distance).y, distance / 2, 0.01f);
  }
}

}  // namespace
