#pragma once
#include "engine/core/List.hpp"
#include "engine/draw/Graphic.hpp"

namespace engine {

// A thick line on a canvas.
class LineGraphic : public Graphic {
 public:
  List<Vector2> points;  // as seen from the object's pivot
  float thickness = 10;
  bool isPairs = false;  // each two points are a line of their own
  bool roundCaps = true;

 protected:
  void Draw(const DrawState& state, Color tint) override;

  COMPONENT(LineGraphic, Graphic)
};

}  // namespace engine
