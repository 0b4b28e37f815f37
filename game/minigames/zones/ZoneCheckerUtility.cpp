/*
 * Turns ropes into a graph, lists its closed loops as polygons and tests places against them.
 * BuildGraph numbers posts by position, so posts with equal positions become one, and doubled
 * ropes add no second neighbour. FindAllSimpleCycles walks on from each post in turn, and a place
 * is enclosed if at least one loop holds it.
 */
#include "game/minigames/zones/ZoneCheckerUtility.hpp"

#include <algorithm>

namespace ZoneCheckerUtility {
namespace {

int NumberOf(Vector2 post, Graph& graph) {
  auto found = std::find(graph.posts.begin(), graph.posts.end(), post);
  auto number = static_cast<int>(found - graph.posts.begin());
  if (found == graph.posts.end()) graph.posts.push_back(post), graph.neighbours.emplace_back();
  return number;
}

void AddOnce(std::vector<int>& row, int number) {
  if (std::find(row.begin(), row.end(), number) == row.end()) row.push_back(number);
}

// Each fence is found from its first post on, and only in the direction in which its second post comes before its last.
void GoOn(const Graph& graph, std::vector<int>& way, std::vector<Fence>& fences) {
  for (int next : graph.neighbours[static_cast<size_t>(way.back())]) {
    // In a triangle of posts 0, 1 and 2 both 0-1-2 and 0-2-1 close, but only the first has 1 < 2
    // and is kept. Fewer than three posts would be one rope walked there and back.
    if (next == way[0] && way.size() > 2 && way[1] < way.back()) {
      auto& fence = fences.emplace_back();
      for (int post : way) fence.push_back(graph.posts[static_cast<size_t>(post)]);
    }
    // Loops through a lower number were already found when the walk began there, and a post
    // already on the way would make the loop cross itself.
    if (next <= way[0] || std::find(way.begin(), way.end(), next) != way.end()) continue;
    way.push_back(next);
    GoOn(graph, way, fences);
    way.pop_back();
  }
}

}  // namespace

Graph BuildGraph(const BindDataCointainer& ropes) {
  Graph graph;
  for (auto& rope : ropes.BindDatas) {
    int first = NumberOf(rope.FirtsPoint->WorldPosition(), graph);
    int second = NumberOf(rope.SecondPoint->WorldPosition(), graph);
    AddOnce(graph.neighbours[static_cast<size_t>(first)], second);
    AddOnce(graph.neighbours[static_cast<size_t>(second)], first);
  }
  return graph;
}

std::vector<Fence> FindAllSimpleCycles(const Graph& graph) {
  std::vector<Fence> fences;
  for (int post = 0; post < static_cast<int>(graph.posts.size()); ++post) {
    std::vector<int> way{post};
    GoOn(graph, way, fences);
  }
  return fences;
}

bool IsPointInPolygon(Vector2 point, const Fence& polygon) {
  bool isInside = false;
  for (size_t i = 0, j = polygon.size() - 1; i < polygon.size(); j = i++) {
    Vector2 a = polygon[i], b = polygon[j];
    // Only an edge with its ends on different sides of the point's height can count. This also
    // skips level edges, for which the division below would be by zero.
    if ((point.y < b.y) == (point.y < a.y)) continue;
    // In the square from (0, 0) to (4, 4) the point (1, 2) has only the edge at x 4 to its right:
    // one flip, so it is inside.
    if (point.x < a.x + (point.y - a.y) * (b.x - a.x) / (b.y - a.y)) isInside = !isInside;
  }
  return isInside;
}

bool IsEnclosed(Vector2 place, const std::vector<Fence>& fences) {
  return std::any_of(fences.begin(), fences.end(), [&](auto& fence) { return IsPointInPolygon(place, fence); });
}

}  // namespace ZoneCheckerUtility
