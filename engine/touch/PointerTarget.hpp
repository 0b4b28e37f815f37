#pragma once
#include "engine/touch/Touch.hpp"

namespace engine {

class Camera;

struct PointerEvent {
  Ref<Finger> finger;
  Vector2 position;
  Vector2 delta;  // since the last event, in pixels; the first drag has the whole way since the press
  Vector2 pressPosition;
  Ref<Camera> camera;       // of the press; none on overlays
  bool isPassedOn = false;  // to the parent
  bool isScroll = false;    // set by what scrolls: no click will follow
};

// A component that takes pointer events derives from this as well. What it does not override goes on to its parent, so
// that a row's button gets the press and the list around it the drag.
// Fingers find it by the images and texts on its object or below; without any it gets nothing.
class PointerTarget {
 public:
  virtual ~PointerTarget() = default;
  virtual void OnPointerEnter(PointerEvent& event) { event.isPassedOn = true; }
  virtual void OnPointerExit(PointerEvent& event) { event.isPassedOn = true; }
  virtual void OnPointerDown(PointerEvent& event) { event.isPassedOn = true; }
  virtual void OnPointerUp(PointerEvent& event) { event.isPassedOn = true; }
  virtual void OnPointerClick(PointerEvent& event) { event.isPassedOn = true; }
  virtual void OnBeginDrag(PointerEvent& event) { event.isPassedOn = true; }
  virtual void OnDrag(PointerEvent& event) { event.isPassedOn = true; }
  virtual void OnEndDrag(PointerEvent& event) { event.isPassedOn = true; }
};

}  // namespace engine
