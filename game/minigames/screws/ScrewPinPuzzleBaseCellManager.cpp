#include "game/minigames/WorldGameCellController.hpp"
#include "game/minigames/screws/ScrewPinController.hpp"

// Everything has to come off the board.
class ScrewPinPuzzleBaseCellManager : public WorldGameCellController {
 public:
  void HintPressed(const std::string&) override {
    if (!HasWon()) worldController.As<ScrewPinController>()->DisplayHint(0);
  }
  // The whole world is built anew; lids that were opened open again.
  void ResetGame() override {
    if (HasWon()) return;
    WorldGameCellController::ResetGame();
    Initialize();
  }
  void OnSuccess() override { NextStep(); }

  void OnValidate() override {
    WorldGameCellController::OnValidate();
    ExpectHintType(Core::HintType::ScrewPin, "screw pin");
  }

  COMPONENT(ScrewPinPuzzleBaseCellManager, WorldGameCellController)
};
FIELDS(ScrewPinPuzzleBaseCellManager)
