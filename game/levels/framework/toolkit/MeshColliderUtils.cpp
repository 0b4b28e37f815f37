/*
 * Gives a polygon collider the outline of a flat mesh. The edges that two triangles share are
 * dropped, the rest become a map from each corner to the next, and that map is walked into closed
 * loops. One entry point adds a collider for the whole mesh; the other refills the existing one
 * from the edges at one depth.
 */
#include "game/levels/framework/toolkit/MeshColliderUtils.hpp"

#include <functional>
#include <map>

#include "engine/physics2d/Collider.hpp"

namespace {

using Edge = std::pair<int, int>;

// An edge of two triangles lies inside. Gives what follows each corner of the others.
std::map<int, int> OutlineOf(const Mesh& mesh, const std::function<bool(Edge)>& counts) {
  std::map<Edge, Edge> edges;
  for (size_t i = 0; i + 2 < mesh.triangles.size(); i += 3)
    for (size_t side = 0; side < 3; ++side) {
      Edge edge{mesh.triangles[i + side], mesh.triangles[i + (side + 1) % 3]};
      if (!counts(edge)) continue;
      Edge key = std::minmax(edge.first, edge.second);
      // Sorted, 2-0 and 0-2 are one key, so the second sight of an edge removes the first.
      // Triangles 0 1 2 and 0 2 3 lose that diagonal and leave 0, 1, 2, 3, 0.
      if (!edges.erase(key)) edges[key] = edge;
    }
  std::map<int, int> next;
  for (auto& [key, edge] : edges) next.insert(edge);
  return next;
}

// A loop that does not close gives no path.
List<List<Vector2>> PathsOf(const Mesh& mesh, const std::map<int, int>& next) {
  List<List<Vector2>> paths;
  int largest = -1;
  // After a loop of corners 0 to 3 the next start is 4; the first start without an edge ends the
  // search.
  for (int start = 0; next.contains(start); start = largest + 1) {
    List<Vector2> path;
    int corner = start;
    // The limit on the path's length ends a walk that is caught in a loop without its start.
    do {
      path.Add(mesh.vertices[static_cast<size_t>(corner)]);
      largest = std::max(largest, corner);
      auto found = next.find(corner);
      corner = found == next.end() ? -1 : found->second;
    } while (corner != start && corner >= 0 && path.size() <= next.size());
    if (corner == start) paths.Add(path);
  }
  return paths;
}

}  // namespace

void MeshColliderUtils::CreateColliderFromMesh(const Ref<SceneObject>& aTransform, const Mesh& aMesh) {
  aTransform->Add<PolygonCollider>()->SetPaths(PathsOf(aMesh, OutlineOf(aMesh, [](Edge) { return true; })));
}

void MeshColliderUtils::UpdateColliderOfMesh(const Ref<SceneObject>& aTransform, const Mesh& aMesh, float zPosition) {
  // Compared exactly, so zPosition must be the very value that the corners hold.
  auto lies = [&](int corner) { return aMesh.vertices[static_cast<size_t>(corner)].z == zPosition; };
  auto outline = OutlineOf(aMesh, [&](Edge edge) { return lies(edge.first) && lies(edge.second); });
  aTransform->Get<PolygonCollider>()->SetPaths(PathsOf(aMesh, outline));
}
