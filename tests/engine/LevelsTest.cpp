#include "engine/animation/Transition.hpp"
#include "engine/draw/WorldGraphics.hpp"
#include "engine/physics2d/Collider.hpp"
#include "engine/touch/Drag.hpp"
#include "engine/ui/Canvas.hpp"
#include "engine/ui/Widgets.hpp"
#include "tests/support/Finger.hpp"

namespace {

// The fly belongs into the web.
class SpiderLevel : public Component {
 public:
  void CheckPlace() {
    if (!fly->Get<Collider>()->IsTouching(web)) return;
    Freeze(fly);
    Transitions::BeginSet(fly);
  }
  void Solve() { isSolved = true; }
  bool isSolved = false;

 private:
  Ref<SceneObject> fly;
  Ref<Collider> web;

  COMPONENT(SpiderLevel, Component)
};
FIELDS(SpiderLevel, fly, web, CheckPlace, Solve)

// Balls jump when they are poked through the picture of their world.
class PokeGame : public Component {
 public:
  void OnCreated() override {
    camera->target = New<RenderTexture>(840, 840);
    screen->texture = camera->target;
    Touch::FingerDown.Add(this, &PokeGame::Poke);
  }
  int pokes = 0;

 private:
  void Poke(Ref<Finger> finger) {
    Vector2 local;
    if (!ScreenToLocal(*screen->object, finger->position, local)) return;
    auto hit = PhysicsSpace2D::Of(this)->ColliderAt(camera->ScreenToWorld(local - screen->object->LocalCorner()));
    if (auto body = hit ? hit->Body() : nullptr) body->velocity = {0, 9}, ++pokes;
  }
  Ref<Camera> camera;
  Ref<RawImage> screen;

  COMPONENT(PokeGame, Component)
};
FIELDS(PokeGame, camera, screen)

struct LevelsTest : testing::Test {
  void SetUp() override { Assets::AddRoot("tests/assets"); }
  Ref<SceneObject> Open(const std::string& scene) {
    auto root = Copy(Assets::Load<SceneObject>("Scenes/" + scene), nullptr);
    Engine::Step();
    return root;
  }
};

TEST_F(LevelsTest, AFlyIsDraggedIntoTheWeb) {
  auto level = Open("Spider")->Get<SpiderLevel>();
  LookAt("spider-start");
  finger.Drag("Fly", "Title");
  Engine::Run(1);
  EXPECT_FALSE(level->isSolved);
  finger.Drag("Fly", "Web");
  EXPECT_FALSE(level->isSolved);
  Engine::Run(0.5f);
  EXPECT_TRUE(level->isSolved);
  LookAt("spider-end");
}

TEST_F(LevelsTest, APopupLocksWhatLiesBelow) {
  Open("Popup");
  finger.Tap("Play");
  EXPECT_TRUE(Find("Window"));
  Engine::Run(0.5f);
  LookAt("popup");
  int downs = 0;
  Touch::FingerDown.Add(NoOwner, [&downs] { ++downs; });
  finger.Tap("Play");
  EXPECT_EQ(downs, 0);
  finger.Tap("Window/Panel/Close");
  EXPECT_FALSE(Scenes::Active().roots[0]->Child("Window")->IsActive());
}

TEST_F(LevelsTest, AWorldIsTouchedThroughItsPicture) {
  auto game = Open("World")->GetDown<PokeGame>();
  Engine::Run(3);
  auto ball = Find("Ball1");
  EXPECT_NEAR(ball->WorldPosition().y, 0, 2000);
  LookAt("world-rest");
  float before = ball->LocalPosition().y;
  auto screen = Find("Screen");
  Vector2 place = Find("Camera")->Get<Camera>()->WorldToScreen(ball->WorldPosition());
  finger.TapAt(screen->ToWorld(screen->LocalCorner() + place));
  EXPECT_EQ(game->pokes, 1);
  Engine::Run(0.5f);
  EXPECT_GT(ball->LocalPosition().y, before + 1);
  LookAt("world-jump");
}

}  // namespace
