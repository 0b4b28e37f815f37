#pragma once
#include <vector>

#include "engine/core/List.hpp"
#include "engine/draw/Graphic.hpp"

namespace engine {

// As high as it stands in the upright vessel.
struct LiquidLayer {
  Color color;
  float height = 0;
};

// Liquid in a vessel: its layers stay level however that is turned, and slosh when it is moved.
class LiquidGraphic : public Graphic {
 public:
  List<LiquidLayer> layers;  // the lowest first
  List<Vector2> outline;     // of the vessel's inside, without dents, as seen from the pivot
  float shade = 20;          // width of the darker part along the right side
  float shine = 14;          // height of the lighter part at the top

  void OnEnabled() override { isMoving = false; }
  void OnFrame() override;

 protected:
  void Draw(const DrawState& state, Color tint) override;

 private:
  float sway = 0, swaySpeed = 0;  // degrees, away from level
  Vector2 place, speed;           // of the vessel
  bool isMoving = false;          // both are known

  COMPONENT(LiquidGraphic, Graphic)
};

}  // namespace engine
