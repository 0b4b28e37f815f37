/*
 * Turns angles in degrees into axes, and axes back into angles. Angles undoes Turn, so the signs
 * and the order of the turns in both must change together.
 */
#include "engine/core/Matrix.hpp"

namespace engine {

float WrapAngle(float degrees) {
  if (degrees >= 0 && degrees < 360) return degrees;
  float wrapped = std::fmod(degrees, 360.0f);
  if (wrapped < 0) wrapped += 360;
  // A tiny negative such as -0.000001 plus 360 rounds to exactly 360 as a float, which is out of
  // range.
  return wrapped >= 360 ? 0 : wrapped;
}

Matrix Matrix::Turn(Vector3 degrees) {
  Matrix turn;
  if (degrees.z != 0) {
    float c = std::cos(degrees.z * DegreesToRadians), s = std::sin(degrees.z * DegreesToRadians);
    turn = {{c, s, 0}, {-s, c, 0}, {0, 0, 1}, {}};
  }
  if (degrees.x != 0) {
    float c = std::cos(degrees.x * DegreesToRadians), s = std::sin(degrees.x * DegreesToRadians);
    // The new turn stands on the left, so it acts after the one already there.
    turn = Matrix{{1, 0, 0}, {0, c, s}, {0, -s, c}, {}} * turn;
  }
  if (degrees.y != 0) {
    float c = std::cos(degrees.y * DegreesToRadians), s = std::sin(degrees.y * DegreesToRadians);
    turn = Matrix{{c, 0, -s}, {0, 1, 0}, {s, 0, c}, {}} * turn;
  }
  return turn;
}

Matrix Matrix::Place(Vector3 position, Vector3 degrees, Vector3 scale) {
  Matrix place = Turn(degrees);
  place.x *= scale.x, place.y *= scale.y, place.z *= scale.z;
  place.origin = position;
  return place;
}

Vector3 Matrix::Angles() const {
  constexpr float Radians = 1 / DegreesToRadians;
  // The third axis is (sin y cos x, -sin x, cos y cos x).
  float tilt = std::asin(Clamp(-z.y, -1, 1));
  // With x near 90 or 270 degrees, the z and y turns share one axis and cannot be told apart, so y
  // takes the whole turn and z is 0.
  if (std::fabs(z.y) > 0.99999f) return {WrapAngle(tilt * Radians), WrapAngle(std::atan2(-x.z, x.x) * Radians), 0};
  return {WrapAngle(tilt * Radians), WrapAngle(std::atan2(z.x, z.z) * Radians),
          WrapAngle(std::atan2(x.y, y.y) * Radians)};
}

}  // namespace engine
