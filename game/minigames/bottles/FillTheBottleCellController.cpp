#include "engine/text/Text.hpp"
#include "game/minigames/WorldGameCellController.hpp"
#include "game/minigames/bottles/FillTheBottleDrawWorld.hpp"

// Measuring with bottles of other sizes.
class FillTheBottleCellController : public WorldGameCellController {
 public:
  void CheckLevelCompleted() {
    constexpr float EndPause = 1;
    if (!HasWon() && _fillTheBottleDrawWorld->CheckBottles()) Win(EndPause);
  }
  void ResetGame() override {
    if (HasWon() || !_fillTheBottleDrawWorld) return;
    BaseCellManager::ResetGame();
    _fillTheBottleDrawWorld->Reset();
  }

  void OnValidate() override {
    WorldGameCellController::OnValidate();
    ExpectHintType(Core::HintType::FillTheBottles, "fill the bottles");
  }
  void OnStarted() override {
    WorldGameCellController::OnStarted();
    _fillTheBottleDrawWorld = worldController.As<FillTheBottleDrawWorld>();
    _fillTheBottleDrawWorld->OnLevelCheck.Add(this, &FillTheBottleCellController::CheckLevelCompleted);
  }
  void OnFrame() override {
    auto& bottles = _fillTheBottleDrawWorld->Bottles();
    for (int i = 0; i < std::min(_literTexts.Count(), bottles.Count()); ++i)
      _literTexts[i]->text = std::to_string(bottles[i]->CurrentLiterAmount());
  }

 private:
  List<Ref<TextGraphic>> _literTexts;  // how much is in each bottle
  Ref<FillTheBottleDrawWorld> _fillTheBottleDrawWorld;

  COMPONENT(FillTheBottleCellController, WorldGameCellController)
};
FIELDS(FillTheBottleCellController, _literTexts)
