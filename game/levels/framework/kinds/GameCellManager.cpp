/*
 * Connects a small game to the hint button while it is enabled and lets it be won once, either
 * through a delayed NextStep or by ending directly. HasWon guards both ways.
 */
#include "game/levels/framework/kinds/GameCellManager.hpp"

#include "engine/animation/Tween.hpp"
#include "game/levels/gameplay/GameScreenController.hpp"

using Core::UI::GameScreenController;

FIELDS(GameCellManager)

void GameCellManager::OnEnabled() {
  BaseCellManager::OnEnabled();
  GameScreenController::OnCustomHint.Add(this, &GameCellManager::HintPressed);
}

void GameCellManager::OnDisabled() {
  // Without this the delayed step could still come after the player has left.
  ending.Stop();
  GameScreenController::OnCustomHint.Remove(this, &GameCellManager::HintPressed);
  BaseCellManager::OnDisabled();
}

void GameCellManager::Win(float delay) {
  if (HasWon()) return;
  AnnounceSuccess();
  ending = Start(StepAfter(delay));
}

void GameCellManager::WinAtOnce(float scene) {
  if (HasWon()) return;
  // From here HasWon is true, so no second win can start during the closing scene.
  stepSize = questionStepSize;
  EndWithSuccess(scene);
}

Routine GameCellManager::StepAfter(float delay) {
  co_await Seconds{delay};
  NextStep();
}

void GameCellManager::ExpectHintType(Core::HintType type, const std::string& kind) const {
  if (_hintType != type)
    LogOf(object).Error("Hint type for " + object->name + " should set to be " + kind + " level!.");
}

Routine JumpInTurn(List<Ref<SceneObject>> things, float interval) {
  constexpr float JumpTime = 0.35f;
  for (auto& thing : things) {
    // The jump is a quarter of the shown height: 200 high at scale 0.5 gives 25. A null entry
    // still takes its interval.
    if (thing) Tweens::PunchPosition(thing, {0, thing->Size().y * thing->localScale.y / 4}, JumpTime, 1, 0);
    co_await Seconds{interval};
  }
}
