#include "engine/animation/Transition.hpp"
#include "engine/core/Needed.hpp"
#include "engine/time/Time.hpp"
#include "engine/touch/Gestures.hpp"
#include "game/levels/framework/BaseCellManager.hpp"

// Two fingers make something larger or smaller until it is right. It has a PinchGesture; the ending calls NextStep.
class PinchCellManager : public BaseCellManager {
 public:
  void OnStarted() override {
    BaseCellManager::OnStarted();
    untilCheck = interval;
    if (auto pinch = shield->Get<PinchGesture>(); pinch && beginsAfter > 0) {
      pinch->SetEnabled(false);
      LaterScaled(this, beginsAfter, [pinch] { pinch->SetEnabled(true); });
    }
  }
  void OnFrame() override {
    if (solvedBool) return;
    for (auto& follower : followers) follower->localScale = shield->localScale;
    if ((untilCheck -= Time::dt) > 0) return;
    untilCheck = interval;
    float scale = shield->localScale.x;
    if (scale <= largerThan || (smallerThan > 0 && scale >= smallerThan)) return;
    solvedBool = true;
    if (auto pinch = shield->Get<PinchGesture>()) Destroy(pinch);
    Transitions::BeginSet(finalTransitions);
  }

 private:
  Ref<SceneObject> shield;
  List<Ref<SceneObject>> followers;       // become as large
  float largerThan = 0, smallerThan = 0;  // 0: no limit
  float interval = 0, untilCheck = 0;     // seconds between two looks at it
  float beginsAfter = 0;                  // seconds in which fingers can't change it yet
  Ref<SceneObject> finalTransitions;
  bool solvedBool = false;

  COMPONENT(PinchCellManager, BaseCellManager)
};
FIELDS(PinchCellManager, (shield, Needed()), followers, largerThan, smallerThan, interval, beginsAfter,
       finalTransitions)
