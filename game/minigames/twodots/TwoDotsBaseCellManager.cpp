/*
 * Ties the two dots board to its level: restarts and hints go down to the board, and its OnSolved
 * comes back up and wins the level.
 */
#include "game/levels/framework/kinds/GameCellManager.hpp"
#include "game/minigames/twodots/DrawTwoDotsController.hpp"

namespace DrawTwoDots {

class TwoDotsBaseCellManager : public GameCellManager {
 public:
  void ResetGame() override {
    // A won board keeps its lines.
    if (HasWon()) return;
    GameCellManager::ResetGame();
    world->ResetGame();
    // The board's own ResetGame leaves a running hint alone.
    world->ResetHints();
  }
  void HintPressed(const std::string&) override { DisplayHint(); }
  void DisplayHint() {
    if (!HasWon()) world->DrawHint();
  }

  void OnCreated() override {
    GameCellManager::OnCreated();
    world = object->GetDown<DrawTwoDotsController>(WithInactive);
    world->OnSolved.Add(this, &TwoDotsBaseCellManager::OnSolved);
  }

 private:
  void OnSolved() {
    constexpr float Scene = 0.9f, Interval = 0.06f;
    WinAtOnce(Scene);
    Start(JumpInTurn(world->Dots(), Interval));
  }

  Ref<DrawTwoDotsController> world;

  COMPONENT(TwoDotsBaseCellManager, GameCellManager)
};
FIELDS(TwoDotsBaseCellManager, DisplayHint)

}  // namespace DrawTwoDots
