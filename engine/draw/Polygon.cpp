/*
 * Cuts a shape without dents along a straight line, walking its sides once in order.
 */
#include "engine/draw/Polygon.hpp"

namespace engine {

Polygon CutOff(const Polygon& shape, Vector2 direction, float limit) {
  Polygon rest;
  for (size_t i = 0; i < shape.size(); ++i) {
    Vector2 from = shape[i], to = shape[(i + 1) % shape.size()];
    float before = Along(from, direction) - limit, after = Along(to, direction) - limit;
    if (before <= 0) rest.push_back(from);
    // Strict signs keep a corner on the limit from appearing twice; -1 and 3 cross at 0.25.
    if ((before < 0 && after > 0) || (before > 0 && after < 0))
      rest.push_back(Lerp(from, to, before / (before - after)));
  }
  return rest;
}

}  // namespace engine
