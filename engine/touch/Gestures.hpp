#pragma once
#include "engine/scene/Component.hpp"
#include "engine/touch/PointerTarget.hpp"

// Gestures of several fingers, for levels that bind them.
namespace engine {

// Can be chosen with a finger. Pinches and twists on the same object then count only while it is.
class Selectable : public Component, public PointerTarget {
 public:
  bool deselectOnUp = false;
  bool isolateFingers = false;  // only those that chose it pinch and twist
  Event<Ref<Finger>> selected;

  bool IsSelected() const { return isSelected; }
  const List<Ref<Finger>>& Fingers() const { return fingers; }
  void Deselect() { isSelected = false; }

  void OnEnabled() override;
  void OnDisabled() override;
  void OnPointerDown(PointerEvent& event) override;

 private:
  void OnFingerUp(Ref<Finger> finger);

  List<Ref<Finger>> fingers;
  bool isSelected = false;

  COMPONENT(Selectable, Component)
};

class TwoFingerGesture : public Component {
 public:
  bool movesObject = true;

  void OnEnabled() override;
  void OnDisabled() override;

 protected:
  // Those that count now.
  List<Ref<Finger>> Fingers() const;
  // Whether a gesture made with the mouse at this place counts.
  bool Takes(Vector2 place) const;

 private:
  void OnFingerDown(Ref<Finger> finger) { fingers.Add(finger); }
  void OnFingerUp(Ref<Finger> finger) { fingers.Remove(finger); }

  List<Ref<Finger>> fingers;

  COMPONENT(TwoFingerGesture, Component)
};

// Two fingers part, or come together. Removed, it leaves the object as large as it is.
class PinchGesture : public TwoFingerGesture {
 public:
  float minScale = 0.1f, maxScale = 10;
  Event<float> pinched;  // by what ratio in this frame
  void OnFrame() override;

  COMPONENT(PinchGesture, TwoFingerGesture)
};

// Two fingers turn around each other, or one around the middle of what it doesn't drag.
class TwistGesture : public TwoFingerGesture {
 public:
  bool clamps = false;
  float minAngle = 0, maxAngle = 0;
  float stillMiddle = 0;  // so near to it one finger turns nothing: a wipe across isn't a turn
  Event<float> twisted;   // by how many degrees in this frame, counter-clockwise
  void OnFrame() override;

 private:
  float TurnedBy(const Finger& finger) const;

  COMPONENT(TwistGesture, TwoFingerGesture)
};

// Several fingers swipe together.
class MultiSwipeGesture : public Component {
 public:
  int fingerCount = 2;
  Event<float> swiped;  // where to: 0 up, 90 right, 180 down, 270 left

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void OnSwipe(Ref<Finger> finger);

  List<Vector2> ways;  // of those that have lifted already
  double since = 0;

  COMPONENT(MultiSwipeGesture, Component)
};

// What a mouse does in place of two fingers. It counts in the next frame.
namespace Gestures {
void Pinch(Vector2 place, float ratio);
void Twist(Vector2 place, float degrees);
}  // namespace Gestures

}  // namespace engine
