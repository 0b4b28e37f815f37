#pragma once
#include "engine/physics2d/Collider.hpp"
#include "game/levels/framework/toolkit/CanvasCellController.hpp"

// A world that stands upright, with its root and its camera over the origin: the finger moves across x and y.
class FlatWorldController : public WorldToCanvasModule::WorldController {
 public:
  void TranslateInput(Vector2 fingerPosition) override;

 protected:
  Ref<Collider> ColliderUnderFinger(uint32_t mask) const;

  COMPONENT(FlatWorldController, WorldToCanvasModule::WorldController)
};
