#pragma once
#include "engine/core/Vectors.hpp"

namespace engine {

// Where a thing stands: its axes as seen by the world, and its origin. Angles are applied in the order z, x, y.
struct Matrix {
  Vector3 x{1, 0, 0}, y{0, 1, 0}, z{0, 0, 1}, origin;

  static Matrix Turn(Vector3 degrees);
  static Matrix Place(Vector3 position, Vector3 degrees, Vector3 scale);

  Vector3 Direction(Vector3 v) const { return x * v.x + y * v.y + z * v.z; }
  Vector3 Point(Vector3 p) const { return Direction(p) + origin; }
  Matrix operator*(const Matrix& inner) const {
    return {Direction(inner.x), Direction(inner.y), Direction(inner.z), Point(inner.origin)};
  }
  // Of a pure turn only.
  Vector3 Back(Vector3 v) const {
    return {v.x * x.x + v.y * x.y + v.z * x.z, v.x * y.x + v.y * y.y + v.z * y.z, v.x * z.x + v.y * z.y + v.z * z.z};
  }
  // Of a pure turn: each 0 <= a < 360.
  Vector3 Angles() const;
};

// Brings an angle into 0 <= a < 360.
float WrapAngle(float degrees);

}  // namespace engine
