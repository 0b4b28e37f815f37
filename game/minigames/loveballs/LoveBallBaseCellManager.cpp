#include "game/levels/framework/toolkit/ThreeDimWorldBaseCellManager.hpp"
#include "game/minigames/loveballs/LoveBallGameController.hpp"

// The level around the two balls, with a button to let them go.
class LoveBallBaseCellManager : public ThreeDimWorldBaseCellManager {
 public:
  void StartGame() { Game()->StartGame(); }
  void ResetGame() override { Game()->ResetGame(); }

 private:
  Ref<LoveBallGameController> Game() const { return worldController.As<LoveBallGameController>(); }

  COMPONENT(LoveBallBaseCellManager, ThreeDimWorldBaseCellManager)
};
FIELDS(LoveBallBaseCellManager, StartGame)
