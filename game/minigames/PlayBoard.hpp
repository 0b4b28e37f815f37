#pragma once
#include "game/levels/framework/toolkit/CanvasCellController.hpp"

// A board on the canvas that is played with one finger. Places are in the board's own units, as what lies on it has
// them. A quick finger visits all that lies on its way from one frame to the next.
class PlayBoard : public WorldToCanvasModule::SimpleSingleTouchController {
 public:
  void HandleFingerDown(Vector2 localScreenPosition) final;
  void HandleFingerDrag(Vector2 localScreenPosition) final;
  void HandleFingerUp(Vector2 localScreenPosition) final;

 protected:
  virtual void OnPress(Vector2 place) = 0;
  virtual void OnMove(Vector2 place) = 0;  // also without a way, in each frame
  virtual void OnLift(Vector2 place) = 0;

 private:
  Vector2 lastPlace;

  COMPONENT(PlayBoard, WorldToCanvasModule::SimpleSingleTouchController)
};
