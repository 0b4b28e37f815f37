#pragma once
#include "engine/draw/Colored.hpp"
#include "engine/draw/Painter.hpp"

namespace engine {

// What is handed down the tree while a canvas is drawn.
struct DrawState {
  Matrix toPixels;  // from the object's local units
  float opacity = 1;
  int clips = 0;   // areas that the object has pushed, taken back after its children
  Vector2 size;    // of the object
  Vector2 corner;  // its lower left corner as seen from the pivot

  Vector2 ToPixel(Vector2 local) const { return toPixels.Point(local); }
  // The way of an edge, without the origin.
  Vector2 Edge(Vector2 local) const { return toPixels.Direction(local); }
};

// What a canvas shows: images and texts.
class Graphic : public Colored {
 public:
  // Independent of visibility, colour and opacity.
  bool takesTouches = true;
  // Of a lock: a finger that goes down on it gives nothing to anything below.
  bool blocksFingers = false;

  // The size it would like to have, for groups and fitters.
  virtual Vector2 PreferredSize() { return object->Size(); }
  // Whether the place, 0 to 1 within the rect, catches a touch.
  virtual bool Catches(Vector2 place) const { return (void)place, true; }

  void OnDraw(DrawState& state) override;

 protected:
  virtual void Draw(const DrawState& state, Color tint) { (void)state, (void)tint; }

  COMPONENT(Graphic, Colored)
};

}  // namespace engine
