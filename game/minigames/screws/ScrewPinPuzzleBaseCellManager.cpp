#include "game/levels/framework/toolkit/CanvasCellController.hpp"
#include "game/minigames/screws/ScrewPinController.hpp"

using WorldToCanvasModule::CanvasCellController;

// Everything has to come off the board.
class ScrewPinPuzzleBaseCellManager : public CanvasCellController {
 public:
  void HintPressed(const std::string&) override {
    if (!HasWon()) worldController.As<ScrewPinController>()->DisplayHint(0);
  }
  // The whole world is built anew; lids that were opened open again.
  void ResetGame() override {
    if (HasWon()) return;
    CanvasCellController::ResetGame();
    Initialize();
  }
  void OnSuccess() override { NextStep(); }

  void OnValidate() override {
    CanvasCellController::OnValidate();
    ExpectHintType(Core::HintType::ScrewPin, "screw pin");
  }

  COMPONENT(ScrewPinPuzzleBaseCellManager, CanvasCellController)
};
FIELDS(ScrewPinPuzzleBaseCellManager)
