#pragma once
#include <span>

#include "engine/core/Vectors.hpp"

namespace engine {

class Sprite;

// A point of a thick line, in pixels of the target.
struct LinePoint {
  Vector2 place;
  float width;
  Color color;
};

// One smooth band through the points, so that a translucent line shows no joints. Sharp corners are rounded by at least
// the given number of extra ones; 0 cuts them off.
void DrawLine(std::span<const LinePoint> points, bool roundCaps, int cornerVertices);

// The picture over and over along the points, as wide as they say: a rope, for instance.
void DrawPattern(std::span<const LinePoint> points, const Sprite& pattern);

}  // namespace engine
