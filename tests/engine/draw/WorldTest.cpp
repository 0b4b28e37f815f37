/*
 * Draws small scenes of sprites, lines and particles and checks the result, mostly by the colour
 * of single pixels. The fixture builds a root with a physics space and a camera beneath it; a test
 * adds squares or lines, changes their settings and asks Seen for the colour at a place in the
 * world. Seen renders afresh at every call, so a changed setting needs no further step before it
 * is checked. The particle test draws nothing and counts what lives while the engine runs.
 */
#include "engine/app/Screen.hpp"
#include "engine/draw/WorldGraphics.hpp"
#include "engine/physics2d/Space2D.hpp"
#include "engine/ui/Canvas.hpp"
#include "tests/support/Test.hpp"

namespace {

constexpr Color Red{1, 0, 0, 1}, Green{0, 1, 0, 1}, Blue{0, 0, 1, 1};

// A world of 4 x 4 units on a picture of 200 x 200 pixels.
class WorldTest : public testing::Test {
 protected:
  WorldTest() : world(NewObject("world", nullptr)), camera(MakeCamera(world)) { world->Add<PhysicsSpace2D>(); }

  static Ref<Camera> MakeCamera(Ref<SceneObject> place) {
    auto made = NewObject("camera", place)->Add<Camera>();
    made->object->SetLocalPosition({0, 0, -10});
    made->orthographicSize = 2;
    // Two units up and two down from the centre fill 200 pixels, so one unit is 50 pixels and a
    // square covers 50 x 50.
    made->target = New<RenderTexture>(200, 200);
    return made;
  }

  // A square of 1 x 1 unit.
  static Ref<SpriteRenderer> AddSquare(Ref<SceneObject> parent, Color color, Vector3 place = {}) {
    auto texture = New<Texture>(10, 10);
    std::fill(texture->pixels.begin(), texture->pixels.end(), Pixel{255, 255, 255, 255});
    auto square = NewObject("square", parent)->Add<SpriteRenderer>();
    square->sprite = Sprite::Create(texture, {0, 0, 10, 10}, {0.5f, 0.5f});
    // Ten pixels of texture at ten pixels per unit make the sprite one unit wide.
    square->sprite->pixelsPerUnit = 10;
    square->color = color;
    square->object->SetLocalPosition(place);
    return square;
  }

  static Color Seen(Ref<Camera> camera, Vector2 world) {
    camera->Render();
    camera->target->ReadBack();
    Vector2 place = camera->WorldToScreen(world);
    // The row length is fixed at 200, so the camera's target must be 200 pixels wide here. A place
    // outside the picture makes at() throw once the index passes the end.
    auto pixel = camera->target->pixels.at(static_cast<size_t>(place.x) + static_cast<size_t>(place.y) * 200);
    return {static_cast<float>(pixel.r) / 255, static_cast<float>(pixel.g) / 255, static_cast<float>(pixel.b) / 255,
            static_cast<float>(pixel.a) / 255};
  }
  Color Seen(Vector2 world) { return Seen(camera, world); }

  Ref<SceneObject> world;
  Ref<Camera> camera;
};

TEST_F(WorldTest, LayerThenOrderThenDistanceDecideWhatIsInFront) {
  auto near = AddSquare(world, Red, {0, 0, 1}), far = AddSquare(world, Green, {0, 0, 2});
  EXPECT_EQ(Seen({}), Red);
  far->sortingOrder = 1;
  EXPECT_EQ(Seen({}), Green);
  near->sortingLayer = SortingLayer::Front;
  EXPECT_EQ(Seen({}), Red);
  // From z = 10, looking back, the green square at z = 2 is 8 away and the red one at z = 1 is 9
  // away, so green is in front.
  camera->object->SetWorldPosition({0, 0, 10});
  camera->object->SetWorldAngles({0, 180, 0});
  near->sortingLayer = SortingLayer::Default, far->sortingOrder = 0;
  EXPECT_EQ(Seen({}), Green) << "seen from behind";
}

TEST_F(WorldTest, AGroupIsSortedAsOneThing) {
  auto outer = NewObject("outer", world), inner = NewObject("inner", outer);
  auto group = outer->Add<SortingGroup>();
  inner->Add<SortingGroup>();
  AddSquare(inner, Red)->sortingOrder = 9;
  auto above = AddSquare(outer, Green);
  above->sortingOrder = 1;
  AddSquare(world, Blue)->sortingOrder = 2;
  // The outer group counts as 0 in the world, below blue with 2; the red square's 9 does not reach
  // out of its groups.
  EXPECT_EQ(Seen({}), Blue);
  group->sortingOrder = 3;
  EXPECT_EQ(Seen({}), Green) << "the order of what lies in the inner group counts only there";
  above->visible = false;
  EXPECT_EQ(Seen({}), Red);
}

TEST_F(WorldTest, ACameraSeesItsOwnWorldOnly) {
  auto canvas = NewObject("canvas", nullptr);
  canvas->Add<Canvas>();
  auto outside = MakeCamera(canvas);
  outside->object->SetWorldPosition({});
  AddSquare(world, Red), AddSquare(nullptr, Green, {1, 0}), AddSquare(canvas, Blue)->object->SetWorldPosition({-1, 0});
  EXPECT_EQ(Seen({0, 0}), Red);
  EXPECT_EQ(Seen({1, 0}).a, 0);
  EXPECT_EQ(Seen(outside, {0, 0}).a, 0);
  EXPECT_EQ(Seen(outside, {1, 0}), Green);
}

TEST_F(WorldTest, LinesAreOneEvenBand) {
  auto line = NewObject("line", world)->Add<LineRenderer>();
  line->points = {{-1.5f, -1.5f}, {1.5f, -1.5f}, {-1.2f, 1}, {0, 1.2f}, {0.3f, 1.2f}, {0.6f, 1.1f}, {1.5f, 1.5f}};
  line->startWidth = 0.5f, line->endWidth = 0.1f;
  line->startColor = Red.WithAlpha(0.5f), line->endColor = Blue.WithAlpha(0.5f);
  camera->clearColor = {1, 1, 1, 1};
  // Half-transparent red or blue over white leaves green at 0.5. Where two segments covered a
  // joint twice it would sink to 0.25.
  for (auto point : line->points) EXPECT_NEAR(Seen(point).g, 0.5f, 0.02f) << point.x << " " << point.y;
  camera->target = New<RenderTexture>(600, 600);
  camera->Render();
  SavePicture("line", *camera->target);
  line->points = {{}, {}};
  camera->target = New<RenderTexture>(200, 200);
  // The start width of 0.5 gives the dot a radius of 0.25, which includes a point 0.2 away.
  EXPECT_NEAR(Seen({0.2f, 0}).g, 0.5f, 0.02f) << "a dot";
}

TEST_F(WorldTest, ParticlesStopAndGoOn) {
  auto particles = NewObject("particles", world)->Add<Particles>();
  particles->burst = 5, particles->rate = 0, particles->lifetime = {0.5f, 0.5f}, particles->loop = false;
  particles->Clear(), particles->Stop(), particles->Play();
  EXPECT_EQ(particles->Count(), 5);
  particles->Play();
  EXPECT_EQ(particles->Count(), 5) << "it plays already";
  particles->Pause();
  // The pause lasts longer than the lifetime of 0.5, so particles that aged meanwhile would be
  // gone.
  Engine::Run(2);
  EXPECT_EQ(particles->Count(), 5);
  particles->Play();
  Engine::Run(1.1f);
  EXPECT_FALSE(particles->IsAlive());
  particles->maxCount = 3;
  particles->Play();
  // The burst of 5 is cut to the maximum of 3.
  EXPECT_EQ(particles->Count(), 3);
}

}  // namespace
