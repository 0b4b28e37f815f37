#include "engine/animation/Transition.hpp"
#include "engine/touch/Gestures.hpp"
#include "game/levels/framework/BaseCellManager.hpp"

// Two fingers make something larger or smaller until it is enough. It has a PinchGesture; the ending calls NextStep.
class PinchCellManager : public BaseCellManager {
 public:
  void OnFrame() override {
    if (solvedBool) return;
    for (auto& follower : followers) follower->localScale = shield->localScale;
    float scale = shield->localScale.x;
    if (largerThan > 0 ? scale <= largerThan : scale >= smallerThan) return;
    solvedBool = true;
    if (auto pinch = shield->Get<PinchGesture>()) Destroy(pinch);
    Transitions::BeginSet(finalTransitions);
  }

 private:
  Ref<SceneObject> shield;
  List<Ref<SceneObject>> followers;       // become as large
  float largerThan = 0, smallerThan = 0;  // either of the two
  Ref<SceneObject> finalTransitions;
  bool solvedBool = false;

  COMPONENT(PinchCellManager, BaseCellManager)
};
FIELDS(PinchCellManager, shield, followers, largerThan, smallerThan, finalTransitions)
