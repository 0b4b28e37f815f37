#include "engine/animation/Transition.hpp"
#include "game/levels/framework/BaseCellManager.hpp"
#include "game/levels/framework/toolkit/SingleTouchController.hpp"
#include "game/levels/framework/toolkit/SwipeListener.hpp"

// One swipe in the right direction ends the level, any other is a mistake. A SwipeGesture beside it calls
// OnFingerSwipe.
class SwipeCellManager : public BaseCellManager {
 public:
  void OnFingerSwipe(Ref<Finger> finger) {
    if (isFinalized || ScreenLocationUtility::IsCovered(*object, finger->startPosition)) return;
    isFinalized = std::string(1, SwipeListener::GetSwipeDirection(finger->Travel())) == direction;
    Transitions::BeginSet(isFinalized ? finalTransitions : failTransitions);
    if (isFinalized) EndWithSuccess(finalTransitionTime);
    else EndWithFailure();
  }

 private:
  std::string direction = "N";  // N, E, S or W
  Ref<SceneObject> finalTransitions, failTransitions;
  float finalTransitionTime = 1;
  bool isFinalized = false;

  COMPONENT(SwipeCellManager, BaseCellManager)
};
FIELDS(SwipeCellManager, direction, finalTransitions, failTransitions, finalTransitionTime, OnFingerSwipe)
