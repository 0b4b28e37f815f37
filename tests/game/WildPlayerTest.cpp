/*
 * Plays the game at random for 12000 frames, then checks that a player can still get into a level.
 * ActWildly upsets the state with taps, pauses, forced results and failing services, and GoOn then
 * presses buttons that lead on until IsPlaying holds. Both draw from one seeded Random, so the
 * seed named in a failure repeats its choices.
 */
#include <cstdlib>

#include "engine/app/App.hpp"
#include "engine/app/Screen.hpp"
#include "engine/data/Random.hpp"
#include "engine/ui/Hit.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/levels/gameplay/GameScreenController.hpp"
#include "tests/support/Ads.hpp"
#include "tests/support/LevelGame.hpp"

using namespace Core;
using Core::Managers::LevelManager;
using UI::UIManager;
using namespace LevelGame;

namespace {

bool Chance(int percent) { return Random::Below(100) < percent; }
Vector2 MiddleOf(const Ref<Button>& button) {
  // Starts from the rect's corner, so the result is the middle wherever the pivot lies.
  return button->object->ToWorld(button->object->LocalCorner() + button->object->Size() / 2);
}

// Taps, turns back, leaves the game for a moment, solves and fails without any sense.
void ActWildly() {
  if (Ads::AreShowing() && Chance(30)) Ads::Watch(Chance(60));
  if (Game::IsInLevel() && Chance(4)) LevelManager::Success(Random::Real01());
  if (Game::IsInLevel() && Chance(2)) LevelManager::Failure(Random::Real01());
  if (Chance(5)) Touch::Back();
  if (Chance(3)) MaxSdk::Instance().mode = Chance(70) ? ServiceMode::Normal : ServiceMode::Failing;
  if (Chance(2)) App::SetPaused(true), App::SetPaused(false);
  auto buttons = FindAll<Button>();
  Vector2 place{Random::Real(0, 1079), Random::Real(0, 1919)};
  if (Chance(75)) place = MiddleOf(buttons[Random::Below(buttons.Count())]);
  // A button may lie outside the visible area, where no finger could reach it; such a turn passes
  // without a tap.
  if (Screen::Area().Contains(place)) finger.TapAt(place);
  if (Chance(25)) Engine::Step(Random::Below(80));
}

bool IsPlaying() {
  auto screen = UIManager::Instance()->GameScreen();
  return Game::IsInLevel() && IsOpen(GuiState::None) && LevelManager::IsGamePlayActive &&
         !screen->LevelRoot()->IsAsleep() && !screen->View()->foregroundBlocker->IsActive();
}

// Only what leads on, and only where a finger gets to it.
void GoOn() {
  const List<std::string> ways{
      "Go",         "Leave",       "ContinueButton", "OK",   "Close", "NoThanks", "Play",   "NoThanksButton",
      "PlayButton", "ClaimButton", "NextButton",     "Home", "Back",  "No",       "Beside", "Stay"};
  List<Ref<Button>> found;
  for (auto& button : FindAll<Button>()) {
    if (!button->interactable || !ways.Contains(button->object->name)) continue;
    // The first hit at the button's middle has to lie below the button's object, so a button
    // covered by something else is left out.
    auto hits = HitTest(MiddleOf(button));
    if (!hits.empty() && hits[0]->object->IsBelow(*button->object)) found.push_back(button);
  }
  // Going back now and then leads out of a circle of screens whose buttons only open one another.
  // The check for an empty list comes first, so the draw below has something to choose from.
  if (found.empty() || Chance(25)) Touch::Back();
  else finger.TapAt(MiddleOf(found[Random::Below(found.Count())]));
}

// Whatever was done to the whole game, whoever then wants to play gets into a level. SEED=n plays otherwise.
TEST(WildPlayer, FindsNoDeadEnd) {
  uint64_t seed = WantedSeed(11);
  SCOPED_TRACE("SEED=" + std::to_string(seed));
  Play([seed] {
    Random::Seed(seed);
    // The end is set in frames, not in acts, since an act may let up to 79 frames pass or none.
    for (int64_t end = Time::frame + 12000; Time::frame < end;) ActWildly();
    // Services that still fail would be a reason of their own for not getting into a level.
    MaxSdk::Instance().mode = ServiceMode::Normal;
    constexpr int Patience = 150;
    // This allows at most 150 tries of 0.6 seconds, 90 seconds of play, and stops as soon as a
    // level is on.
    for (int i = 0; i < Patience && !IsPlaying(); ++i) GoOn(), Engine::Run(0.6f);
    EXPECT_TRUE(IsPlaying()) << "screen " << static_cast<int>(UIManager::CurrentState());
    LookAt("wild-player");
  });
}

}  // namespace
