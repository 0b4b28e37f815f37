#pragma once
#include "engine/scene/Component.hpp"
#include "engine/touch/Touch.hpp"

// Lets a tap or swipe take a second. Those who ask for it at the same time share what was before.
class LongTaps {
 public:
  void Allow();
  void Forbid();

 private:
  bool isAllowed = false;
  static inline int users = 0;
  static inline float previousTapThreshold = 0;
};

// Swipes that begin on one of some areas that are shown, as 'N', 'E', 'S' or 'W'. A SwipeGesture beside it calls
// OnFingerSwipe.
//   "SwipeListener": {"SwipeAreas": ["door"]},
//   "SwipeGesture": {"swiped": [{"to": "swipes", "call": "OnFingerSwipe"}]}
class SwipeListener : public Component {
 public:
  // With the number of the area.
  Event<char, int> OnFingerSwipeEvent;
  Event<> wrongWay;  // any but the only right one

  void OnFingerSwipe(Ref<Finger> finger);
  // 'U' for what is no direction.
  static char GetSwipeDirection(Vector2 vector);

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  List<Ref<SceneObject>> SwipeAreas;  // children of this object
  std::string rightWay;
  LongTaps longTaps;

  COMPONENT(SwipeListener, Component)
};
