/*
 * Turns a held drag into cuts: each frame the stretch between the last pointer position and the
 * present one is cast as a line through the physics space. The first collider hit is handed to the
 * RopeController found from its object upwards. A press must come first, as it sets the starting
 * point.
 */
#include "engine/touch/Touch.hpp"
#include "game/foundation/UtilityExtensions.hpp"
#include "game/minigames/ropes/RopeController.hpp"

// Cuts ropes of segments where the pointer crosses them on the screen, one at a time.
class SwipeSlicer : public Component {
 public:
  void OnFrame() override {
    if (Pointer::wentDown) {
      slicing = true;
      lastScreenPos = Pointer::position;
    } else if (Pointer::isHeld && slicing) {
      // The old position is handed over as the new one is stored, so the stretches join without
      // gaps and a quick swipe can't jump over a rope.
      TrySlice(std::exchange(lastScreenPos, Pointer::position), Pointer::position);
    } else if (Pointer::wentUp) {
      slicing = false;
    }
  }

 private:
  void TrySlice(Vector2 screenStart, Vector2 screenEnd) {
    if (!camera) return LogOf(*this).Info("Camera Not found!");
    // The camera's distance from the plane z = 0, on whichever side it is: a z of -10 gives 10.
    float depth = std::fabs(camera->object->WorldPosition().z);
    auto collider = PhysicsSpace2D::Of(object)
                        ->LineCastFirst(camera->ScreenToWorld(screenStart, depth),
                                        camera->ScreenToWorld(screenEnd, depth), ropeLayerMask)
                        .collider;
    auto rope = collider ? collider->object->GetUp<RopeController>() : nullptr;
    if (!rope) return;
    LogOf(*this).Info("Rope Hit !");
    rope->CutRopeAt(collider);
  }

  uint32_t ropeLayerMask = DefaultLayers;  // Layer mask used to detect rope colliders during slicing.
  Ref<Camera> camera;
  Vector2 lastScreenPos;
  bool slicing = false;

  COMPONENT(SwipeSlicer, Component)
};
FIELDS(SwipeSlicer, ropeLayerMask, camera)
