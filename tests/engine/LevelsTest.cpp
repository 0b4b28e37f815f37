/*
 * Plays small levels with scripted fingers and checks whether their "Won" object becomes active.
 * The components RabbitLevel, BellLevel and HurryLevel hold the rules of three levels; their
 * references are listed as fields, and their operations can be called by name. The fixture adds
 * the test assets, opens a level and destroys all scenes afterwards, while LookAt is called at
 * chosen moments with a name for the view.
 */
#include "engine/animation/Transition.hpp"
#include "engine/data/Format.hpp"
#include "engine/physics2d/Collider.hpp"
#include "engine/sound/SoundSource.hpp"
#include "engine/text/Text.hpp"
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
    // A poke may hit no collider at all, so hit is tested before its object is compared.
    if (auto hit = picture->ColliderAt(finger->position); hit && hit->object == peg) Destroy(peg);
  }
  void OnCollided(Ref<Collider>) override { won->SetActive(true); }

 private:
  Ref<WorldPicture> picture;
  Ref<SceneObject> peg, won;

  COMPONENT(BellLevel, Component)
};
FIELDS(BellLevel, picture, peg, won, Poke)

// The rabbit wants its carrot before the clock has run down.
class HurryLevel : public Component {
 public:
  // Serves the first start as well as a new try, so it also hides the sign left by the last one.
  void Begin() {
    tooLate->SetActive(false);
    countdown = Start(CountDown());
  }
  void OnDropped() {
    constexpr float Near = 200;
    // Compares the anchored positions, and a distance of exactly 200 still counts as near.
    if ((carrot->anchoredPosition - rabbit->anchoredPosition).Length() > Near) return;
    // Without this the countdown would go on and show tooLate after the level is won.
    countdown.Stop();
    Destroy(carrot);
    won->SetActive(true);
    object->Get<SoundSource>()->Play();
  }

  void OnStarted() override { Begin(); }

 private:
  Routine CountDown() {
    // The number is shown before the wait: with 5 seconds the clock reads 5 at once, 3 from the
    // second second on, and 0 after the fifth. With 0 seconds it is too late immediately.
    for (int left = seconds; left > 0; --left) {
      clock->text = Format("{0}", left);
      co_await Seconds{1};
    }
    clock->text = "0";
    tooLate->SetActive(true);
  }

  int seconds = 5;
  Ref<SceneObject> carrot, rabbit, tooLate, won;
  Ref<RichText> clock;
  Handle countdown;

  COMPONENT(HurryLevel, Component)
};
FIELDS(HurryLevel, seconds, carrot, rabbit, tooLate, won, clock, Begin, OnDropped)

struct LevelsTest : testing::Test {
  void SetUp() override { Assets::AddRoot("tests/assets"); }
  void TearDown() override { Scenes::DestroyAll(); }
  Ref<SceneObject> Open(const std::string& path) {
    auto shown = Engine::Show(path);
    // One step lets the started hooks run before a test touches the level.
    Engine::Step();
    return shown;
  }
  bool IsWon(const Ref<SceneObject>& level) { return level->Child("Won")->IsActive(); }
};

TEST_F(LevelsTest, ACarrotLeadsTheRabbitHome) {
  auto level = Open("Levels/Rabbit/Level");
  LookAt("rabbit-start");
  finger.Drag("Carrot", "Burrow");
  Engine::Run(1);
  EXPECT_FALSE(IsWon(level));
  finger.Drag("Carrot", "Rabbit");
  // The drop only begins the way home; the level is won when that has played, within the next
  // second.
  EXPECT_FALSE(IsWon(level));
  Engine::Run(1);
  EXPECT_TRUE(IsWon(level));
  LookAt("rabbit-end");
}

TEST_F(LevelsTest, AGhostShowsWhileTwoFingersHoldTheCandles) {
  auto level = Open("Levels/Candles/Level");
  ScriptedFinger left, right;
  left.Press(MiddleOf("Left"));
  right.Press(MiddleOf("Right"));
  LookAt("candles-held");
  right.Lift();
  // Tapped by position, since the ghost should not be there to be found with only one candle held.
  finger.TapAt({540, 1160});
  EXPECT_FALSE(IsWon(level));
  right.Press(MiddleOf("Right"));
  finger.Tap("Ghost");
  EXPECT_TRUE(IsWon(level));
}

TEST_F(LevelsTest, ABallFallsOntoTheBellThroughItsPicture) {
  auto level = Open("Levels/Bell/Level");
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

TEST_F(LevelsTest, TheRabbitIsFedBeforeTheClockHasRunDown) {
  auto level = Open("Levels/Hurry/Level");
  Engine::Run(2.5f);
  EXPECT_EQ(Find("Clock")->Get<RichText>()->text, "3");
  // 2.5 + 2.6 seconds are just past the 5 of the countdown, so this drop comes too late.
  Engine::Run(2.6f);
  LookAt("hurry-late");
  finger.Drag("Carrot", "Rabbit");
  EXPECT_FALSE(IsWon(level));
  finger.Tap("Again");
  finger.Drag("Carrot", "Rabbit");
  EXPECT_TRUE(IsWon(level));
  EXPECT_TRUE(level->Get<SoundSource>()->IsPlaying());
  // Longer than the whole countdown, to show that winning has stopped it.
  Engine::Run(6);
  EXPECT_FALSE(level->Child("TooLate")->IsActive());
  LookAt("hurry-end");
}

TEST_F(LevelsTest, APopupLocksWhatLiesBelow) {
  auto popup = Open("Scenes/Popup");
  finger.Tap("Play");
  EXPECT_TRUE(Find("Window"));
  Engine::Run(0.5f);
  LookAt("popup");
  int downs = 0;
  // Counts touches that get past the popup; the tap on the covered button must not be among them.
  Touch::FingerDown.Add(popup, [&downs] { ++downs; });
  finger.Tap("Play");
  EXPECT_EQ(downs, 0);
  finger.Tap("Window/Panel/Close");
  EXPECT_FALSE(popup->Child("Window")->IsActive());
}

}  // namespace
