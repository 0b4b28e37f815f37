/*
 * Draws layered liquid that stays level in a turned vessel. OnFrame turns changes of the vessel's
 * speed into a sway angle, and Draw adds that to the object's rotation to find which way is up.
 * Each layer's area is measured in the upright outline and then found again along the tilted
 * direction, so tilting doesn't change the amount.
 */
#include "engine/ui/LiquidGraphic.hpp"

#include <algorithm>
#include <utility>

#include "engine/draw/Polygon.hpp"
#include "engine/time/Time.hpp"
#include "engine/ui/Canvas.hpp"

namespace engine {

RECORD(LiquidLayer, color, height)
FIELDS(LiquidGraphic, layers, outline, shade, shine)

namespace {

// The shoelace formula; the absolute value makes the winding order irrelevant.
float AreaOf(const Polygon& shape) {
  float area = 0;
  for (size_t i = 0; i < shape.size(); ++i) {
    Vector2 a = shape[i], b = shape[(i + 1) % shape.size()];
    area += a.x * b.y - a.y * b.x;
  }
  return std::fabs(area) / 2;
}

std::pair<float, float> Reach(const Polygon& shape, Vector2 direction) {
  auto [low, high] = std::minmax_element(
      shape.begin(), shape.end(), [&](Vector2 a, Vector2 b) { return Along(a, direction) < Along(b, direction); });
  return {Along(*low, direction), Along(*high, direction)};
}

// How high this much liquid stands.
float LevelOf(float area, const Polygon& shape, Vector2 up) {
  // Each step halves the range, so 16 of them bring 200 units down to about 0.003.
  constexpr int Steps = 16;
  auto [low, high] = Reach(shape, up);
  for (int i = 0; i < Steps; ++i) {
    float middle = (low + high) / 2;
    (AreaOf(CutOff(shape, up, middle)) < area ? low : high) = middle;
  }
  return (low + high) / 2;
}

void Fill(const DrawState& state, const Polygon& shape, Color color) {
  static std::vector<Vertex> corners;  // both kept for their memory
  static std::vector<int> indices;
  corners.clear(), indices.clear();
  for (auto& corner : shape) corners.push_back({state.ToPixel(corner), {}, color});
  // A fan from the first corner, which is right only for shapes without dents.
  for (int i = 2; i < static_cast<int>(shape.size()); ++i) indices.insert(indices.end(), {0, i - 1, i});
  if (!indices.empty()) Painter::Triangles(nullptr, corners, indices);
}

Vector2 UpAt(float degrees) { return {std::sin(degrees * DegreesToRadians), std::cos(degrees * DegreesToRadians)}; }

}  // namespace

// A spring that every change of the vessel's speed pushes.
void LiquidGraphic::OnFrame() {
  constexpr float Stiffness = 160, Damping = 5, Push = 0.22f, Most = 12;
  auto canvas = Canvas::Of(object);
  if (Time::dt <= 0 || !canvas) return;
  Vector2 now = Vector2(object->WorldPosition()) / canvas->ScaleFactor();
  Vector2 speedNow = isMoving ? (now - place) / Time::dt : Vector2();
  // The first frame after enabling only records the place; otherwise the jump from the old one
  // would count as a push.
  if (std::exchange(isMoving, true)) swaySpeed += Push * (speedNow.x - speed.x + (speedNow.y - speed.y) / 2);
  place = now, speed = speedNow;
  // The speed is updated before the angle that uses it, which keeps the spring steadier than the
  // reverse order.
  swaySpeed -= (Stiffness * sway + Damping * swaySpeed) * Time::dt;
  sway = Clamp(sway + swaySpeed * Time::dt, -Most, Most);
}

void LiquidGraphic::Draw(const DrawState& state, Color tint) {
  constexpr Color Shade{0.87f, 0.83f, 0.88f, 1}, Shine{1, 1, 1, 0.45f};
  if (outline.Count() < 3 || layers.empty()) return;
  float turn = object->WorldAngles().z;
  Vector2 up = UpAt(turn + sway);
  // Light comes from above, so a side that is turned upwards has no shade.
  float shadeWidth = shade * Clamp(1 - 2 * UpAt(turn).x, 0, 1), right = Reach(outline, {1, 0}).second;
  float height = Reach(outline, {0, 1}).first, from = Reach(outline, up).first;
  for (auto& layer : layers) {
    height += layer.height;
    // The height is cumulative, so this is the level of everything up to this layer, not of the
    // layer alone.
    float to = LevelOf(AreaOf(CutOff(outline, {0, 1}, height)), outline, up);
    // The first cut removes what lies above the layer's level, the second, with both signs turned,
    // what lies below the previous one.
    auto shape = CutOff(CutOff(outline, up, to), -up, -from);
    Fill(state, shape, layer.color * tint);
    if (shadeWidth > 0) Fill(state, CutOff(shape, {-1, 0}, shadeWidth - right), layer.color * tint * Shade);
    from = to;
  }
  // By now from is the surface of the topmost layer, so the band reaches from there down by shine.
  Fill(state, CutOff(CutOff(outline, up, from), -up, shine - from), Shine * tint);
}

}  // namespace engine
