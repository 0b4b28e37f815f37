#pragma once
#include "engine/core/Copies.hpp"
#include "engine/scene/Component.hpp"
#include "engine/touch/PointerTarget.hpp"

namespace engine {

// Moves an object with the finger.
class Drag : public Component, public PointerTarget {
 public:
  Ref<SceneObject> target;  // none: its own object
  bool interactable = true;
  bool isDragging = false;
  bool clampX = false, clampY = false;
  float minX = 0, maxX = 0, minY = 0, maxY = 0;  // of the anchored position
  Event<> begin, end;

  // As if the finger had lifted.
  void EndDrag();
  void CopyFrom(Ref<Drag> other) { CopySettings(*other, *this); }

  // Hidden or removed, it ends without a word.
  void OnDisabled() override { isDragging = false; }
  void OnLeaving() override { isDragging = false; }
  void OnBeginDrag(PointerEvent& event) override;
  void OnDrag(PointerEvent& event) override;
  void OnEndDrag(PointerEvent& event) override;

 protected:
  virtual bool MayDrag(PointerEvent& event) { return (void)event, interactable; }
  // Moves by one event.
  virtual void Step(PointerEvent& event);
  SceneObject& Target() const { return target ? *target : *object; }

  // The anchored position that the finger asks for. It runs on beyond the clamps, so that the object comes back with
  // the finger.
  Vector2 currentPosition;

 private:
  bool WasTakenFrom(const Finger& other) const;

  Ref<Finger> finger;       // that drags it; others on it change nothing
  Ref<SceneObject> heldIn;  // the parent that currentPosition counts in
  double moveTime = -1;     // when one last did

  COMPONENT(Drag, Component)
};

// Calls with the finger that pressed the object and lifted again at the same place.
class TapGesture : public Component, public PointerTarget {
 public:
  float slip = 0;  // it may go so far, at its leisure; 0: as any tap
  Event<Ref<Finger>> tapped;
  void OnPointerDown(PointerEvent&) override {}
  void OnPointerClick(PointerEvent& event) override;

  COMPONENT(TapGesture, Component)
};

// Calls with any finger that swipes at whatever pace, as soon as it has come far enough; what it may drag is dragged by
// then.
class SwipeGesture : public Component {
 public:
  bool fromHere = false;  // only fingers that went down on it while it was enabled
  Event<Ref<Finger>> swiped;
  // The finger goes on in another one of the four directions: told as one that went down near the corner. Not every
  // corner is meant, so a wrong one must do no harm.
  Event<Ref<Finger>> turned;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;

 private:
  // After its first swipe it pulls an end behind it, as if on a string.
  struct Stroke {
    Ref<Finger> finger;
    Vector2 end, axis;  // where the last swipe went
  };
  static bool HasTurned(Stroke& stroke);

  void OnFingerDown(Ref<Finger> finger);
  void Forget(const Ref<Finger>& finger);
  void FollowTurns();

  List<Ref<Finger>> fingers;  // that haven't swiped yet
  List<Stroke> strokes;

  COMPONENT(SwipeGesture, Component)
};

}  // namespace engine
