/*
 * Ties a level to the hint button's event while it is enabled, and lets a win lead to the next
 * step once, after a delay.
 */
#include "game/minigames/WorldGameCellController.hpp"

#include "game/ui/gameplay/GameScreenController.hpp"

using Core::UI::GameScreenController;

FIELDS(WorldGameCellController)

void WorldGameCellController::OnEnabled() {
  CanvasCellController::OnEnabled();
  GameScreenController::OnCustomHint.Add(this, &WorldGameCellController::HintPressed);
}

void WorldGameCellController::OnDisabled() {
  GameScreenController::OnCustomHint.Remove(this, &WorldGameCellController::HintPressed);
  CanvasCellController::OnDisabled();
}

void WorldGameCellController::Win(float delay) {
  // HasWon is true as soon as the delay runs, so a second call cannot schedule another NextStep.
  if (!HasWon()) ending = LaterScaled(this, delay, [this] { NextStep(); });
}

void WorldGameCellController::ExpectHintType(Core::HintType type, const std::string& kind) const {
  if (_hintType != type)
    Log::Error(LogName(), "Hint type for " + object->name + " should set to be " + kind + " level!.");
}
