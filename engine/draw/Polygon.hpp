#pragma once
#include <vector>

#include "engine/core/Vectors.hpp"

namespace engine {

// The corners of a shape without dents, one after another.
using Polygon = std::vector<Vector2>;

// How far a point lies in a direction.
inline float Along(Vector2 point, Vector2 direction) { return point.x * direction.x + point.y * direction.y; }

// What of the shape lies no farther along the direction than the limit.
Polygon CutOff(const Polygon& shape, Vector2 direction, float limit);

}  // namespace engine
