/*
 * Plays the level's stored pours on the board as a hint and then resets it. StartHint clears the
 * board and starts Demonstrate, and as long as IsHintActive is set the board finds no bottle under
 * the finger.
 */
#include "game/minigames/bottles/FillTheBottleHintController.hpp"

#include "game/levels/gameplay/GameScreenController.hpp"
#include "game/minigames/bottles/FillTheBottleDrawWorld.hpp"

using Core::UI::GameScreenController;

RECORD(HintData, SourceBottle, TargetBottle)
RECORD(HintDataContainer, HintDatas)
FIELDS(FillTheBottleHintController, _hintDataContainer)

void FillTheBottleHintController::OnEnabled() {
  GameScreenController::OnCustomHint.Add(this, &FillTheBottleHintController::StartHint);
}
void FillTheBottleHintController::OnDisabled() {
  GameScreenController::OnCustomHint.Remove(this, &FillTheBottleHintController::StartHint);
  StopHint();
}

void FillTheBottleHintController::StartHint(const std::string&) {
  if (IsHintActive || !_drawWorld || _drawWorld->IsSolved()) return;
  // The stored steps count on the amounts at the start, so the player's pours are undone first.
  _drawWorld->ResetBoard();
  IsHintActive = true;
  demonstration = Start(Demonstrate());
}

void FillTheBottleHintController::StopHint() {
  demonstration.Stop();
  IsHintActive = false;
}

Routine FillTheBottleHintController::Demonstrate() {
  constexpr float PauseAtTheEnd = 0.5f;
  for (auto& step : _hintDataContainer.HintDatas) {
    step.SourceBottle->SetSortingOrder(true);
    // Waits until the source is back, so steps do not overlap; one with nothing to pour is passed
    // over.
    co_await _drawWorld->FillForHint(step.SourceBottle, step.TargetBottle);
    step.SourceBottle->SetSortingOrder(false);
  }
  co_await Seconds{PauseAtTheEnd};
  _drawWorld->ResetBoard();
  IsHintActive = false;
}
