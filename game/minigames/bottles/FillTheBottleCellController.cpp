/*
 * Links the pouring board to the level's win and shows the bottles' litres as text. When a pour of
 * the player's is over, the board raises OnLevelCheck, CheckBottles is asked, and a solved board
 * leads to Win. OnStarted has to fetch the world before OnFrame can read its bottles.
 */
#include "engine/text/Text.hpp"
#include "game/levels/framework/toolkit/CanvasCellController.hpp"
#include "game/minigames/bottles/FillTheBottleDrawWorld.hpp"

using WorldToCanvasModule::CanvasCellController;

// Measuring with bottles of other sizes.
class FillTheBottleCellController : public CanvasCellController {
 public:
  void CheckLevelCompleted() {
    constexpr float EndPause = 1;
    // HasWon is asked first, because CheckBottles starts the hopping anew whenever it finds the
    // board solved.
    if (!HasWon() && _fillTheBottleDrawWorld->CheckBottles()) Win(EndPause);
  }
  void ResetGame() override {
    if (HasWon() || !_fillTheBottleDrawWorld) return;
    BaseCellManager::ResetGame();
    _fillTheBottleDrawWorld->Reset();
  }

  void OnValidate() override {
    CanvasCellController::OnValidate();
    ExpectHintType(Core::HintType::FillTheBottles, "fill the bottles");
  }
  void OnStarted() override {
    CanvasCellController::OnStarted();
    _fillTheBottleDrawWorld = worldController.As<FillTheBottleDrawWorld>();
    _fillTheBottleDrawWorld->OnDecided.Add(this, &FillTheBottleCellController::AnnounceSuccess);
    _fillTheBottleDrawWorld->OnLevelCheck.Add(this, &FillTheBottleCellController::CheckLevelCompleted);
  }
  void OnFrame() override {
    auto& bottles = _fillTheBottleDrawWorld->Bottles();
    // The shorter list sets the bound: with 3 texts and 4 bottles, 3 are written.
    for (int i = 0; i < std::min(_literTexts.Count(), bottles.Count()); ++i)
      _literTexts[i]->text = std::to_string(bottles[i]->CurrentLiterAmount());
  }

 private:
  List<Ref<TextGraphic>> _literTexts;  // how much is in each bottle
  Ref<FillTheBottleDrawWorld> _fillTheBottleDrawWorld;

  COMPONENT(FillTheBottleCellController, CanvasCellController)
};
FIELDS(FillTheBottleCellController, _literTexts)
