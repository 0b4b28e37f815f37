#pragma once
#include <vector>

#include "game/minigames/zones/BindData.hpp"

// Who is fenced in: ropes that lead from post to post and back again are a fence.
namespace ZoneCheckerUtility {

struct Graph {
  std::vector<Vector2> posts;                // each place once
  std::vector<std::vector<int>> neighbours;  // of each post, in the order of their ropes
};
using Fence = std::vector<Vector2>;

Graph BuildGraph(const BindDataCointainer& ropes);
// Each way round that touches no post twice, wherever it begins and whichever way it goes, is in the list once. Their
// number grows quickly with that of the ropes: find them once for everybody.
std::vector<Fence> FindAllSimpleCycles(const Graph& graph);
// One that crosses itself has its inside and outside in turn.
bool IsPointInPolygon(Vector2 point, const Fence& polygon);
bool IsEnclosed(Vector2 place, const std::vector<Fence>& fences);

}  // namespace ZoneCheckerUtility
