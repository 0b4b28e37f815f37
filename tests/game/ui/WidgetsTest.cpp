/*
 * Checks how buttons answer presses and how the scaling routines run. Most tests build a bare
 * object, advance the engine by hand and read localScale at chosen moments, so they see the state
 * between two frames. The screen test instead loads the templates found in assets/Wexmoor and
 * inspects their buttons without running a frame.
 */
#include <filesystem>

#include "engine/assets/Assets.hpp"
#include "game/ui/widgets/ButtonSfxController.hpp"
#include "game/ui/widgets/ButtonWithJumpAnimation.hpp"
#include "game/ui/widgets/UIExtensions.hpp"
#include "tests/support/Finger.hpp"

using namespace Core::UI;

namespace {

TEST(ButtonSfx, ATapIsAnsweredByAPulse) {
  AllowLog("The pooled object has no sound source");  // the sounds are not started
  auto button = NewObject("Button", nullptr);
  button->Add<Button>();
  button->Add<ButtonSfxController>();
  Engine::Step(2);
  button->Get<Button>()->click.Raise();
  float largest = 0;
  // The scale is sampled after each of 14 frames, so the peak is caught without knowing its frame.
  // The tolerance below allows for a peak that falls between two samples. The pulse must also be
  // over by the last frame, since the scale then has to be exactly 1.
  for (int i = 0; i < 14; ++i) Engine::Step(), largest = std::max(largest, button->localScale.x);
  EXPECT_NEAR(largest, 1.1f, 0.02f);
  EXPECT_EQ(button->localScale.x, 1);
}

TEST(ButtonSfx, EveryButtonOfAScreenIsHeard) {
  // Prizes have sounds of their own, and nobody aims at what lies beside the win panel.
  const List<std::string> quiet{"Day", "Gift", "Beside"};
  for (auto& file : std::filesystem::directory_iterator("assets/Wexmoor"))
    for (auto& button :
         Assets::LoadTemplate("Wexmoor/" + file.path().stem().string())->GetAllDown<Button>(WithInactive)) {
      auto& name = button->object->name;
      // Only the start of the name counts: "Gift" also excuses a button called "GiftLeft".
      bool isQuiet = std::any_of(quiet.begin(), quiet.end(), [&](auto& start) { return name.starts_with(start); });
      EXPECT_TRUE(isQuiet || button->object->Get<ButtonSfxController>()) << file.path() << ": " << name;
    }
}

TEST(ButtonWithJumpAnimation, GivesWayOnlyWhileItCanBeUsed) {
  auto object = NewObject("Button", nullptr);
  auto button = object->Add<ButtonWithJumpAnimation>();
  int taps = 0;
  button->OnClick().Add(NoOwner, [&] { ++taps; });
  PointerEvent event;
  // Returns the scale while held, not after release. No frame runs once the finger is up, so the
  // check for exactly 1 after the first tap demands that the release restores the scale at once.
  auto tap = [&] {
    button->OnPointerDown(event);
    Engine::Run(0.3f);
    float pressed = object->localScale.x;
    button->OnPointerUp(event);
    button->OnPointerClick(event);
    return pressed;
  };
  EXPECT_NEAR(tap(), 0.95f, 0.001f);
  EXPECT_EQ(object->localScale.x, 1);
  button->SetInteractable(false);
  EXPECT_EQ(tap(), 1);
  EXPECT_EQ(taps, 1);
  bool isShown = false;
  button->ShowButtonWithAnim([&] { isShown = true; });
  // The object has to be at zero before any frame runs, or it would flash at full size.
  EXPECT_EQ(object->localScale.x, 0);
  Engine::Run(0.4f);
  EXPECT_TRUE(isShown);
}

TEST(UIRoutines, EndAtTheirEndAlsoWithoutLength) {
  auto object = NewObject("Thing", nullptr);
  // With 0.2 s, the first 0.1 s is half way and the scale is near 0.5. With 0 there is no half way
  // to check, but the routine must still land exactly on 0 and then on 1.
  for (float duration : {0.2f, 0.0f}) {
    UIRoutineExtensions::Start(UIRoutineExtensions::ScaleOut(object, duration));
    Engine::Run(0.1f);
    if (duration > 0) EXPECT_NEAR(object->localScale.x, 0.5f, 0.1f);
    Engine::Run(0.3f);
    EXPECT_EQ(object->localScale.x, 0);
    UIRoutineExtensions::Start(UIRoutineExtensions::ScaleIn(object, duration));
    Engine::Run(0.4f);
    EXPECT_EQ(object->localScale.x, 1);
  }
}

}  // namespace
