/*
 * Computes smooth normals by summing the cross products of the triangles around each corner and
 * scaling the sums to length 1.
 */
#include "engine/draw/Mesh.hpp"

namespace engine {

void Mesh::RecomputeNormals() {
  normals.assign(vertices.size(), {});
  auto cross = [](Vector3 a, Vector3 b) {
    return Vector3{a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
  };
  for (size_t i = 0; i + 2 < triangles.size(); i += 3) {
    size_t a = static_cast<size_t>(triangles[i]), b = static_cast<size_t>(triangles[i + 1]),
           c = static_cast<size_t>(triangles[i + 2]);
    // Its length is twice the triangle's area, so larger triangles weigh more.
    Vector3 normal = cross(vertices[b] - vertices[a], vertices[c] - vertices[a]);
    for (size_t corner : {a, b, c}) normals[corner] += normal;
  }
  for (auto& normal : normals)
    if (float length = normal.Length(); length > 0) normal = normal / length;
}

}  // namespace engine
