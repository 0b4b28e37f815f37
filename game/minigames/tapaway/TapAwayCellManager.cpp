/*
 * Ties the level to its block controller and writes the moves left into the text: at the start,
 * after a change of language and when the controller asks.
 */
#include "game/minigames/tapaway/TapAwayCellManager.hpp"

#include "engine/core/Needed.hpp"
#include "game/ui/LocalizationManager.hpp"

FIELDS(TapAwayUI, (remainingMoveText, Needed()), tapAwayCellManager)
FIELDS(TapAwayCellManager, isChallengeLevel, tapAwayUI)

void TapAwayUI::UpdateRemainingTapMoveCount() {
  if (!tapAwayCellManager->GetController()) return;
  int moves = tapAwayCellManager->GetController()->GetRemainingTapCount();
  remainingMoveText->text =
      Core::Managers::LocalizationManager::Instance()->GetFormatted("RemainingMoves", "Moves: {0}", {moves});
}

void TapAwayCellManager::OnCreated() {
  TallWorldCellManager::OnCreated();
  _tapAwayController = worldController.As<TapAwayGameController>();
  // From here the controller gets tapAwayUI and the manager whose NextStep and Failure it calls.
  _tapAwayController->SetCellManager(this);
}

void TapAwayCellManager::OnLocalizationChanged() {
  TallWorldCellManager::OnLocalizationChanged();
  if (tapAwayUI) tapAwayUI->UpdateRemainingTapMoveCount();
}
