/*
 * Small float types whose arithmetic mostly works component by component and returns a new value;
 * the compound operators assign the result of the plain ones. Vector2 and Vector3 turn into each
 * other without a cast, so either can be passed where the other is expected. The using directive
 * at the end lets whatever includes this header use the engine's names unqualified.
 */
#pragma once
#include <cmath>

// Points, directions, sizes and colours: plain values.
namespace engine {

struct Vector2 {
  float x = 0, y = 0;
  bool operator==(const Vector2&) const = default;
  Vector2 operator+(Vector2 o) const { return {x + o.x, y + o.y}; }
  Vector2 operator-(Vector2 o) const { return {x - o.x, y - o.y}; }
  Vector2 operator*(Vector2 o) const { return {x * o.x, y * o.y}; }
  Vector2 operator*(float f) const { return {x * f, y * f}; }
  Vector2 operator/(float f) const { return {x / f, y / f}; }
  Vector2 operator-() const { return {-x, -y}; }
  Vector2& operator+=(Vector2 o) { return *this = *this + o; }
  Vector2& operator-=(Vector2 o) { return *this = *this - o; }
  Vector2& operator*=(float f) { return *this = *this * f; }
  float Length() const { return std::hypot(x, y); }
};

struct Vector3 {
  float x = 0, y = 0, z = 0;
  Vector3() = default;
  Vector3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
  // Not explicit, so a Vector2 counts as a Vector3 with z 0 wherever one is expected.
  Vector3(Vector2 v, float z = 0) : x(v.x), y(v.y), z(z) {}
  // Drops z without a word: (1, 2, 3) becomes (1, 2).
  operator Vector2() const { return {x, y}; }
  bool operator==(const Vector3&) const = default;
  Vector3 operator+(Vector3 o) const { return {x + o.x, y + o.y, z + o.z}; }
  Vector3 operator-(Vector3 o) const { return {x - o.x, y - o.y, z - o.z}; }
  Vector3 operator*(Vector3 o) const { return {x * o.x, y * o.y, z * o.z}; }
  Vector3 operator*(float f) const { return {x * f, y * f, z * f}; }
  Vector3 operator/(float f) const { return {x / f, y / f, z / f}; }
  Vector3 operator-() const { return {-x, -y, -z}; }
  Vector3& operator+=(Vector3 o) { return *this = *this + o; }
  Vector3& operator-=(Vector3 o) { return *this = *this - o; }
  Vector3& operator*=(float f) { return *this = *this * f; }
  float Length() const { return std::sqrt(x * x + y * y + z * z); }
};

struct Vector4 {
  float x = 0, y = 0, z = 0, w = 0;
  bool operator==(const Vector4&) const = default;
};

// Red, green, blue and opacity, each 0 to 1, not premultiplied.
struct Color {
  // The default is opaque white, which leaves the other colour unchanged in a multiplication.
  float r = 1, g = 1, b = 1, a = 1;
  bool operator==(const Color&) const = default;
  // Opacity is multiplied too: 0.5 times 0.5 gives 0.25.
  Color operator*(Color o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
  Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
};

// An upright rectangle: lower left corner and size.
struct Rect {
  float x = 0, y = 0, width = 0, height = 0;
  bool operator==(const Rect&) const = default;
  Vector2 Centre() const { return {x + width / 2, y + height / 2}; }
  // All four edges count as inside, so a point on the border shared by two rectangles lies in
  // both. A negative width or height contains nothing.
  bool Contains(Vector2 p) const { return p.x >= x && p.x <= x + width && p.y >= y && p.y <= y + height; }
};

// What is no number becomes the lower bound.
inline float Clamp(float value, float low, float high) { return !(value > low) ? low : value > high ? high : value; }
// The share is not clamped: from 10 to 20, 0.25 gives 12.5 and 1.5 gives 25.
inline float Lerp(float a, float b, float share) { return a + (b - a) * share; }
inline Vector2 Lerp(Vector2 a, Vector2 b, float share) { return a + (b - a) * share; }
inline Vector3 Lerp(Vector3 a, Vector3 b, float share) { return a + (b - a) * share; }
inline Color Lerp(Color a, Color b, float s) {
  return {Lerp(a.r, b.r, s), Lerp(a.g, b.g, s), Lerp(a.b, b.b, s), Lerp(a.a, b.a, s)};
}
inline constexpr float DegreesToRadians = 3.14159265358979f / 180;

}  // namespace engine

using namespace engine;
