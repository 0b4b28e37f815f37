#include "engine/animation/Transition.hpp"
#include "engine/physics2d/Collider.hpp"
#include "engine/ui/WorldPicture.hpp"
#include "tests/support/Finger.hpp"

namespace {

// The rabbit follows a carrot home.
class RabbitLevel : public Component {
 public:
  void OnDropped() {
    if (!carrot->IsTouching(rabbit)) return;
    Freeze(carrot->object);
    Transitions::BeginSet(rabbit->object);
  }

 private:
  Ref<Collider> carrot, rabbit;

  COMPONENT(RabbitLevel, Component)
};
FIELDS(RabbitLevel, carrot, rabbit, OnDropped)

// The bell rings when the ball, held back by a peg, falls onto it.
class BellLevel : public Component {
 public:
  void Poke(Ref<Finger> finger) {
    if (auto hit = picture->ColliderAt(finger->position); hit && hit->object == peg) Destroy(peg);
  }
  void OnCollided(Ref<Collider>) override { won->SetActive(true); }

 private:
  Ref<WorldPicture> picture;
  Ref<SceneObject> peg, won;

  COMPONENT(BellLevel, Component)
};
FIELDS(BellLevel, picture, peg, won, Poke)

struct LevelsTest : testing::Test {
  void SetUp() override { Assets::AddRoot("tests/assets"); }
  void TearDown() override { Scenes::DestroyAll(); }
  Ref<SceneObject> Open(const std::string& path) {
    auto shown = Engine::Show(path);
    Engine::Step();
    return shown;
  }
  bool IsWon(const Ref<SceneObject>& level) { return level->Child("Won")->IsActive(); }
};

TEST_F(LevelsTest, ACarrotLeadsTheRabbitHome) {
  auto level = Open("Levels/Rabbit");
  LookAt("rabbit-start");
  finger.Drag("Carrot", "Burrow");
  Engine::Run(1);
  EXPECT_FALSE(IsWon(level));
  finger.Drag("Carrot", "Rabbit");
  EXPECT_FALSE(IsWon(level));
  Engine::Run(1);
  EXPECT_TRUE(IsWon(level));
  LookAt("rabbit-end");
}

TEST_F(LevelsTest, AGhostShowsWhileTwoFingersHoldTheCandles) {
  auto level = Open("Levels/Candles");
  ScriptedFinger left, right;
  left.Press(MiddleOf("Left"));
  right.Press(MiddleOf("Right"));
  LookAt("candles-held");
  right.Lift();
  finger.TapAt({540, 1160});
  EXPECT_FALSE(IsWon(level));
  right.Press(MiddleOf("Right"));
  finger.Tap("Ghost");
  EXPECT_TRUE(IsWon(level));
}

TEST_F(LevelsTest, ABallFallsOntoTheBellThroughItsPicture) {
  auto level = Open("Levels/Bell");
  Engine::Run(2);
  finger.Tap("Ball");
  Engine::Run(1);
  EXPECT_FALSE(IsWon(level));
  LookAt("bell-start");
  finger.Tap("Peg");
  Engine::Run(3);
  EXPECT_TRUE(IsWon(level));
  LookAt("bell-end");
}

TEST_F(LevelsTest, APopupLocksWhatLiesBelow) {
  auto popup = Open("Scenes/Popup");
  finger.Tap("Play");
  EXPECT_TRUE(Find("Window"));
  Engine::Run(0.5f);
  LookAt("popup");
  int downs = 0;
  Touch::FingerDown.Add(popup, [&downs] { ++downs; });
  finger.Tap("Play");
  EXPECT_EQ(downs, 0);
  finger.Tap("Window/Panel/Close");
  EXPECT_FALSE(popup->Child("Window")->IsActive());
}

}  // namespace
