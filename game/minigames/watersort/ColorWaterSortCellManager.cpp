/*
 * Ties the water sort board to its level: it hands over the level to be built, passes hints and
 * restarts on, and lets the board's events announce and end the level.
 */
#include "engine/core/Needed.hpp"
#include "game/levels/framework/BaseCellManager.hpp"
#include "game/levels/gameplay/GameScreenController.hpp"
#include "game/minigames/watersort/WaterSortGameController.hpp"

using Core::UI::GameScreenController;

// A level of the water sort game.
class ColorWaterSortCellManager : public BaseCellManager {
 public:
  void GiveHint() { waterSortController->OnHint(); }
  void ResetGame() override { waterSortController->ResetGame(); }

  void OnValidate() override {
    BaseCellManager::OnValidate();
    _hintType = Core::HintType::None;
  }
  void OnCreated() override {
    BaseCellManager::OnCreated();
    waterSortController->OnSuccessDelegate.Add(this, &ColorWaterSortCellManager::EndWithSuccess);
    waterSortController->OnDecided.Add(this, &ColorWaterSortCellManager::AnnounceSuccess);
    // With 3 and -1 the board gets plain level 3; with 3 and 0 it gets level 0 of those with a
    // recipe.
    bool isExtended = selectedLevelExtended != -1;
    waterSortController->SetLevelData(isExtended ? selectedLevelExtended : selectedLevel, isExtended);
  }
  void OnEnabled() override {
    BaseCellManager::OnEnabled();
    // The event belongs to the class and not to this level, so OnDisabled must take the handler
    // off again, or a disabled level would still answer hints.
    GameScreenController::OnCustomHint.Add(this, &ColorWaterSortCellManager::GiveHint);
  }
  void OnDisabled() override {
    BaseCellManager::OnDisabled();
    GameScreenController::OnCustomHint.Remove(this, &ColorWaterSortCellManager::GiveHint);
  }

 private:
  int selectedLevel = 0, selectedLevelExtended = -1;  // -1: no recipe
  Ref<WaterSortGameController> waterSortController;

  COMPONENT(ColorWaterSortCellManager, BaseCellManager)
};
FIELDS(ColorWaterSortCellManager, selectedLevel, selectedLevelExtended, (waterSortController, Needed()), GiveHint)
