#pragma once
#include <vector>

#include "engine/core/Table.hpp"

namespace engine {

// Corners and the triangles between them.
class Mesh : public Shared {
 public:
  std::vector<Vector3> vertices, normals;
  std::vector<int> triangles;  // three a triangle

  void Clear() { vertices.clear(), normals.clear(), triangles.clear(); }
  // Smooth: each corner has the mean of its triangles.
  void RecomputeNormals();
};

}  // namespace engine
