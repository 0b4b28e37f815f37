#include "engine/animation/Transition.hpp"
#include "game/levels/framework/kinds/NightmareLevelCellManager.hpp"

// Somebody balances over spikes, which are somebody else's backs.
class Level175CellManager : public NightmareLevelCellManager {
 public:
  void OnFalseClick() override {
    Transitions::BeginSet(slip);
    NightmareLevelCellManager::OnFalseClick();
  }
  void OnGameOver() override {
    Transitions::BeginSet(IsFail() ? fall : waking);
    NightmareLevelCellManager::OnGameOver();
  }

 private:
  Ref<SceneObject> slip, fall, waking;

  COMPONENT(Level175CellManager, NightmareLevelCellManager)
};
FIELDS(Level175CellManager, slip, fall, waking)
