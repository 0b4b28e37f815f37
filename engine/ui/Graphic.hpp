#pragma once
#include "engine/draw/Colored.hpp"

namespace engine {

// What a canvas shows: images and texts.
class Graphic : public Colored {
 public:
  // Independent of visibility, colour and opacity.
  bool takesTouches = true;
  // Of a lock: a finger that goes down on it gives nothing to anything below.
  bool blocksFingers = false;

  // Draws itself onto the present target; the matrix brings local units to its pixels, the tint is that of all above.
  virtual void Draw(const Matrix& toPixels, Color tint) { (void)toPixels, (void)tint; }
  // Whether the local point catches a touch; the rect has been tested.
  virtual bool Catches(Vector2 local) const { return (void)local, true; }

  COMPONENT(Graphic, Colored)
};

}  // namespace engine
