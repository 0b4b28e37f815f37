/*
 * Cuts the lines of a figure into curved paths between neighbouring nodes, and shows a share of
 * such a path. GenerateConnections has to run before Paths is read; each PathDrawer then keeps its
 * own copy of a path and reveals all its layers alike.
 */
#include "game/minigames/drawing/SplineShape.hpp"

#include <algorithm>

FIELDS(SplineShape, nodes, splines)

const std::string& SplineShape::FindClosestNode(Vector2 point) const {
  // Needs at least one node, since the element found is dereferenced.
  return std::min_element(nodes.begin(), nodes.end(),
                          [&](auto& a, auto& b) { return (a.second - point).Length() < (b.second - point).Length(); })
      ->first;
}

void SplineShape::GenerateConnections() {
  _paths.clear();
  for (auto& spline : splines) ExtractConnections(spline);
}

// Between two nodes there is one path at most.
void SplineShape::ExtractConnections(const std::string& spline) {
  constexpr int Steps = 12;
  int count = static_cast<int>(spline.size());
  // Beyond either end of the line the end node itself serves as neighbour.
  auto name = [&](int i) { return spline.substr(static_cast<size_t>(std::clamp(i, 0, count - 1)), 1); };
  for (int i = 0; i + 1 < count; ++i) {
    Path path{name(i), name(i + 1), {}};
    if (std::any_of(_paths.begin(), _paths.end(), [&](auto& other) { return other.Match(path.A, path.B); })) continue;
    Vector2 from = PlaceOf(path.A), to = PlaceOf(path.B);
    // Curves pass each node along the line between its neighbours.
    Vector2 start = (to - PlaceOf(name(i - 1))) / 2, end = (PlaceOf(name(i + 2)) - from) / 2;
    for (int step = 0; step <= Steps; ++step) {
      float t = static_cast<float>(step) / Steps, s = 1 - t;
      // At t = 0 this yields from, at t = 1 to.
      path.way.Add(from * (s * s * (1 + 2 * t)) + to * (t * t * (1 + 2 * s)) + start * (s * s * t) - end * (t * t * s));
    }
    _paths.Add(path);
  }
}

PathDrawer::PathDrawer(SplineShape::Path path, const List<Ref<RevealedLine>>& layers) : Path(std::move(path)) {
  for (auto& layer : layers) {
    auto line = Copy(layer, layer->object->Parent());
    line->object->name = Path.Id();
    line->way = Path.way;
    lines.Add(line);
  }
  Clear();
}

void PathDrawer::DrawPercent(float share) {
  drawn = Clamp(share, 0, 1);
  // Drawn from B, a share of 0.3 shows the stretch from 0.7 to 1; ProjectPercent turns shares
  // round in the same way.
  for (auto& line : lines) isFromA ? line->Show(0, drawn) : line->Show(1 - drawn, 1);
}

float PathDrawer::ProjectPercent(Vector2 point) const {
  float share = lines[0]->ShareNearestTo(point);
  return isFromA ? share : 1 - share;
}
