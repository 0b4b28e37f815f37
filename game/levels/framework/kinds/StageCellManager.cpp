#include "engine/animation/Transition.hpp"
#include "engine/time/Time.hpp"
#include "game/levels/framework/BaseCellManager.hpp"

// The same thing is done several times, and each time more of it happens. The last stage calls NextStep.
class StageCellManager : public BaseCellManager {
 public:
  void NextStage() {
    if (stage >= stages.Count() || Time::now < readyAt) return;
    readyAt = Time::now + pause;
    Transitions::BeginSet(stages[stage++]);
  }
  // The stages stay: the player goes on where it went wrong.
  void Failure() override {
    if (stage < stages.Count() && Time::now >= readyAt) BaseCellManager::Failure();
  }

 private:
  List<Ref<SceneObject>> stages;
  float pause = 0.2f;  // seconds in which nothing counts, until the next stage can be seen
  int stage = 0;
  double readyAt = 0;

  COMPONENT(StageCellManager, BaseCellManager)
};
FIELDS(StageCellManager, stages, pause, NextStage)
