#pragma once
#include "game/levels/framework/BaseCellManager.hpp"

// The level script of a small game that plays its own hint and is won once. From the winning move to the end of the
// level it takes no more orders: the scripts ask HasWon() in each of them.
class GameCellManager : public BaseCellManager {
 public:
  // The text that other levels show stands for nothing here.
  virtual void HintPressed(const std::string& text) { (void)text; }
  bool HasWon() const { return ending.IsActive() || stepSize >= questionStepSize; }

  void OnEnabled() override;
  void OnDisabled() override;

 protected:
  // The next step comes after the game's closing scene. It is dropped when the player leaves meanwhile.
  void Win(float delay);
  // The level counts as solved at once; the closing scene takes so long.
  void WinAtOnce(float scene);
  void ExpectHintType(Core::HintType type, const std::string& kind) const;

 private:
  Routine StepAfter(float delay);

  Handle ending;

  COMPONENT(GameCellManager, BaseCellManager)
};

// One after another they jump for joy. Begun by the script that has them.
Routine JumpInTurn(List<Ref<SceneObject>> things, float interval);
