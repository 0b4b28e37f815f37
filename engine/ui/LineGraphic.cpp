/*
 * Turns the points into pixels and draws them as one line or in pairs.
 */
#include "engine/ui/LineGraphic.hpp"

#include <vector>

#include "engine/draw/Lines.hpp"

namespace engine {

FIELDS(LineGraphic, points, thickness, isPairs, roundCaps)

void LineGraphic::Draw(const DrawState& state, Color tint) {
  constexpr int CornerVertices = 4;
  static std::vector<LinePoint> path;  // kept for its memory
  path.clear();
  // The length of a transformed unit edge scales the thickness along with the canvas.
  float width = thickness * state.Edge({1, 0}).Length();
  for (auto& point : points) path.push_back({state.ToPixel(point), width, tint});
  size_t step = isPairs ? 2 : path.size();
  // With an odd number of pairs' points, the last span holds a single point.
  for (size_t from = 0; from < path.size(); from += step)
    DrawLine(std::span(path).subspan(from, std::min(step, path.size() - from)), roundCaps, CornerVertices);
}

}  // namespace engine
