#pragma once
#include "game/levels/framework/toolkit/CanvasCellController.hpp"

// The level script of a small game in a world of its own. It is won once: from the winning move to the end of the level
// it takes no more orders.
class WorldGameCellController : public WorldToCanvasModule::CanvasCellController {
 public:
  // The text that other levels show stands for nothing here.
  virtual void HintPressed(const std::string& text) { (void)text; }

  void OnEnabled() override;
  void OnDisabled() override;

 protected:
  // The next step comes after the game's closing scene; not at all when the level is gone by then.
  void Win(float delay);
  bool HasWon() const { return ending.IsActive() || stepSize >= questionStepSize; }
  void ExpectHintType(Core::HintType type, const std::string& kind) const;

 private:
  Handle ending;

  COMPONENT(WorldGameCellController, WorldToCanvasModule::CanvasCellController)
};
