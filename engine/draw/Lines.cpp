/*
 * Builds thick lines out of triangles in target pixels and hands them to Painter::Triangles.
 * DrawLine walks the points once and lays cross-sections of four corners, as caps at the ends and
 * arcs at the turns, and Band::Add joins each to the one before. DrawPattern cuts the way into
 * lengths of one picture and stretches the picture between these seams. Both build in static
 * vectors, so two threads must not call them at once.
 */
#include "engine/draw/Lines.hpp"

#include <algorithm>
#include <vector>

#include "engine/draw/Painter.hpp"
#include "engine/draw/Sprite.hpp"

namespace engine {
namespace {

constexpr float ShortestStep = 0.05f;  // pixels
constexpr float SlightTurn = 0.3f;     // radians; the joint needs no rounding
constexpr float QuarterTurn = 90 * DegreesToRadians;

Vector2 Turned(Vector2 v, float radians) {
  float c = std::cos(radians), s = std::sin(radians);
  return {v.x * c - v.y * s, v.x * s + v.y * c};
}
// Width 1 gives 3 steps, 100 gives 12, and from 196 on it stays at 16.
int StepsOfHalfTurn(float width) { return std::clamp(static_cast<int>(std::sqrt(width)) + 2, 3, 16); }
Vector2 LeftOf(Vector2 direction) { return {-direction.y, direction.x}; }

// Cross-sections joined to a band whose edges fade over one pixel. The vectors are built up once and kept.
struct Band {
  std::vector<Vertex> corners;
  std::vector<int> indices;

  // Left and right tell where its edges lie, in half widths.
  void Add(const LinePoint& point, Vector2 left, Vector2 right) {
    // The fade is centred on the edge: width 4 is full up to 1.5 and gone at 2.5. Below a width of
    // 1 the alpha shrinks with it.
    float half = point.width / 2, inner = std::max(half - 0.5f, 0.0f), outer = half + 0.5f;
    Color faded = point.color.WithAlpha(0), color = point.color.WithAlpha(point.color.a * Clamp(point.width, 0, 1));
    int first = static_cast<int>(corners.size());
    corners.push_back({point.place + left * outer, {}, faded});
    corners.push_back({point.place + left * inner, {}, color});
    corners.push_back({point.place + right * inner, {}, color});
    corners.push_back({point.place + right * outer, {}, faded});
    if (first == 0) return;
    for (int i = first; i < first + 3; ++i) indices.insert(indices.end(), {i - 4, i, i - 3, i - 3, i, i + 1});
  }

  void AddCap(const LinePoint& point, Vector2 direction, float from, float to) {
    int steps = StepsOfHalfTurn(point.width);
    for (int i = 0; i <= steps; ++i) {
      // At a quarter turn both sides meet in the tip, at 0 they lie straight across; a flat end
      // goes from 0 to 0.
      float turn = Lerp(from, to, static_cast<float>(i) / static_cast<float>(steps));
      Add(point, Turned(LeftOf(direction), turn), Turned(-LeftOf(direction), -turn));
    }
  }

  // Both sides meet at one point on the inside; outside they are joined by an arc.
  void AddCorner(const LinePoint& point, Vector2 before, Vector2 after, float shorterStep, int cornerVertices) {
    Vector2 from = LeftOf(before), to = LeftOf(after);
    float cosine = from.x * to.x + from.y * to.y, turn = std::atan2(from.x * to.y - from.y * to.x, cosine);
    // Where both edges meet: at a right angle, from (0, 1) and to (-1, 0) give (-1, 1). At a full
    // reversal the divisor would be 0, so the point itself serves.
    Vector2 inside = cosine > -0.999f ? (from + to) / (1 + cosine) : Vector2();
    if (std::fabs(turn) < SlightTurn) return Add(point, inside, -inside);
    // In half widths. It keeps the inside corner of a sharp turn from shooting far past the
    // neighbouring point.
    float half = std::max(point.width / 2, 0.5f), reach = std::max(half, shorterStep) / half;
    if (inside.Length() > reach) inside *= reach / inside.Length();
    int steps = cornerVertices > 0 ? std::max(cornerVertices + 1, StepsOfHalfTurn(point.width)) : 1;
    for (int i = 0; i <= steps; ++i) {
      Vector2 outside = Turned(from, turn * static_cast<float>(i) / static_cast<float>(steps));
      turn > 0 ? Add(point, inside, -outside) : Add(point, outside, -inside);
    }
  }
};

}  // namespace

void DrawLine(std::span<const LinePoint> points, bool roundCaps, int cornerVertices) {
  static std::vector<LinePoint> path;
  static Band band;
  path.clear(), band.corners.clear(), band.indices.clear();
  // A step of no length would have no direction and divide by zero below.
  for (auto& point : points)
    if (path.empty() || (point.place - path.back().place).Length() > ShortestStep) path.push_back(point);
  if (path.empty() || (path.size() == 1 && !roundCaps)) return;

  Vector2 before{1, 0};
  float lengthBefore = 0;
  for (size_t i = 0; i < path.size(); ++i) {
    bool isFirst = i == 0, isLast = i + 1 == path.size();
    // The last point has no step of its own and keeps the direction before it; a single point
    // takes (1, 0) and becomes a dot.
    Vector2 way = isLast ? before : path[i + 1].place - path[i].place;
    float length = way.Length();
    Vector2 direction = way / length;
    if (!isFirst && !isLast) band.AddCorner(path[i], before, direction, std::min(lengthBefore, length), cornerVertices);
    if (isFirst) band.AddCap(path[i], direction, roundCaps ? QuarterTurn : 0, 0);
    if (isLast) band.AddCap(path[i], direction, 0, roundCaps ? -QuarterTurn : 0);
    before = direction, lengthBefore = length;
  }
  Painter::Triangles(nullptr, band.corners, band.indices);
}

void DrawPattern(std::span<const LinePoint> points, const Sprite& pattern) {
  static std::vector<LinePoint> seams;  // where one picture ends and the next begins
  static std::vector<Vertex> corners;
  static std::vector<int> indices;
  seams.clear(), corners.clear(), indices.clear();
  float shape = pattern.area.width / std::max(pattern.area.height, 1.0f), next = 0;
  for (size_t i = 1; i < points.size(); ++i) {
    auto &from = points[i - 1], &to = points[i];
    float length = (to.place - from.place).Length();
    // What is left of a picture at a point carries over: steps of 20 along two ways of 30 put
    // seams at 0, 20 and 40. The minimum of 1 keeps the loop from standing still.
    for (; next < length; next += std::max(from.width * shape, 1.0f)) {
      float share = next / length;
      seams.push_back(
          {Lerp(from.place, to.place, share), Lerp(from.width, to.width, share), Lerp(from.color, to.color, share)});
    }
    next -= length;
  }
  if (seams.empty()) return;
  seams.push_back(points.back());

  Rect part = pattern.TexturePart();
  for (size_t i = 0; i < seams.size(); ++i) {
    // From the seam before to the one after, so that both pictures share one slanted edge in a
    // bend.
    Vector2 way = seams[std::min(i + 1, seams.size() - 1)].place - seams[i > 0 ? i - 1 : 0].place;
    Vector2 side = LeftOf(way) * (seams[i].width / 2 / std::max(way.Length(), ShortestStep));
    // The end of one and the beginning of the next; the last one may be cut short.
    for (float u : {part.width, 0.0f}) {
      corners.push_back({seams[i].place + side, {part.x + u, part.y + part.height}, seams[i].color});
      corners.push_back({seams[i].place - side, {part.x + u, part.y}, seams[i].color});
    }
    // Joins the second pair of the seam before with the first pair of this one.
    if (int end = static_cast<int>(corners.size()) - 4; i > 0)
      indices.insert(indices.end(), {end - 2, end - 1, end, end, end - 1, end + 1});
  }
  Painter::Triangles(pattern.texture, corners, indices);
}

}  // namespace engine
