#include "engine/draw/Shapes.hpp"

#include <cmath>

namespace engine {

ENUMERATION(ShapeKind, Box, Ellipse, Polygon, Star, Line)
RECORD(Shape, kind, at, size, turn, radius, corners, points, smooth, fill, fillTo, line, outline, shadow)
FIELDS(Picture, size, pivot, border, pixelsPerUnit, shapes)

namespace {

constexpr Color ShadowColor{0, 0, 0, 0.35f};
constexpr int CurveSteps = 10;

float Dot(Vector2 a, Vector2 b) { return a.x * b.x + a.y * b.y; }

// All distances are negative inside.
float BoxDistance(Vector2 p, Vector2 half, float radius) {
  radius = std::min({radius, half.x, half.y});
  Vector2 q{std::fabs(p.x) - half.x + radius, std::fabs(p.y) - half.y + radius};
  return Vector2{std::max(q.x, 0.0f), std::max(q.y, 0.0f)}.Length() + std::min(std::max(q.x, q.y), 0.0f) - radius;
}

float EllipseDistance(Vector2 p, Vector2 half) {
  if (half.x == half.y) return p.Length() - half.x;
  Vector2 unit{p.x / half.x, p.y / half.y}, slope{p.x / (half.x * half.x), p.y / (half.y * half.y)};
  float length = unit.Length(), steepness = slope.Length();
  return steepness < 1e-6f ? -std::min(half.x, half.y) : length * (length - 1) / steepness;
}

float SegmentDistance(Vector2 p, Vector2 a, Vector2 b) {
  Vector2 way = b - a;
  float square = Dot(way, way), share = square > 0 ? Clamp(Dot(p - a, way) / square, 0, 1) : 0;
  return (p - a - way * share).Length();
}

float PathDistance(Vector2 p, const List<Vector2>& points, bool isClosed) {
  float nearest = 1e9f;
  bool isInside = false;
  size_t count = points.size();
  for (size_t i = 0; i < count; ++i) {
    if (!isClosed && i + 1 == count) break;
    Vector2 a = points.data()[i], b = points.data()[(i + 1) % count];
    nearest = std::min(nearest, SegmentDistance(p, a, b));
    if ((a.y > p.y) != (b.y > p.y) && p.x < (b.x - a.x) * (p.y - a.y) / (b.y - a.y) + a.x) isInside = !isInside;
  }
  return isClosed && isInside ? -nearest : nearest;
}

// A curve through all points.
List<Vector2> Smoothed(const List<Vector2>& points, bool isClosed) {
  List<Vector2> curve;
  int count = points.Count(), spans = isClosed ? count : count - 1;
  auto at = [&](int i) { return points[isClosed ? (i + count) % count : std::clamp(i, 0, count - 1)]; };
  for (int i = 0; i < spans; ++i)
    for (int step = 0; step < CurveSteps; ++step) {
      float t = static_cast<float>(step) / CurveSteps;
      Vector2 a = at(i - 1), b = at(i), c = at(i + 1), d = at(i + 2);
      curve.push_back((b * 2 + (c - a) * t + (a * 2 - b * 5 + c * 4 - d) * (t * t) + (b * 3 - a - c * 3 + d) * (t * t * t)) * 0.5f);
    }
  if (!isClosed && count > 0) curve.push_back(points[count - 1]);
  return curve;
}

List<Vector2> StarPoints(const Shape& shape) {
  List<Vector2> points;
  for (int i = 0; i < 2 * shape.corners; ++i) {
    float angle = (90 + 180.0f * static_cast<float>(i) / static_cast<float>(shape.corners)) * DegreesToRadians;
    float reach = i % 2 ? shape.radius : 1;
    points.push_back({std::cos(angle) * reach * shape.size.x / 2, std::sin(angle) * reach * shape.size.y / 2});
  }
  return points;
}

class Form {
 public:
  explicit Form(const Shape& shape) : shape(shape), points(shape.points) {
    if (shape.kind == ShapeKind::Star) points = StarPoints(shape);
    if (shape.smooth && points.Count() > 2) points = Smoothed(points, shape.kind != ShapeKind::Line);
    cosine = std::cos(shape.turn * DegreesToRadians), sine = std::sin(shape.turn * DegreesToRadians);
    half = shape.size / 2;
    for (auto& point : points) half = {std::max(half.x, std::fabs(point.x)), std::max(half.y, std::fabs(point.y))};
  }

  float Distance(Vector2 p) const {
    p = p - shape.at;
    p = {p.x * cosine + p.y * sine, p.y * cosine - p.x * sine};
    switch (shape.kind) {
      case ShapeKind::Box: return BoxDistance(p, shape.size / 2, shape.radius);
      case ShapeKind::Ellipse: return EllipseDistance(p, shape.size / 2);
      case ShapeKind::Line: return PathDistance(p, points, false) - shape.line / 2;
      default: return PathDistance(p, points, true);
    }
  }
  float Reach() const { return half.Length() + shape.line + 2 * shape.shadow + 2; }
  float Height() const { return half.y; }

 private:
  const Shape& shape;
  List<Vector2> points;
  float cosine, sine;
  Vector2 half;
};

void Over(Pixel& under, Color color) {
  float below = static_cast<float>(under.a) / 255 * (1 - color.a), alpha = color.a + below;
  if (alpha <= 0) return;
  auto mix = [&](float top, uint8_t old) {
    return static_cast<uint8_t>(std::lround(Clamp((top * color.a + static_cast<float>(old) / 255 * below) / alpha, 0, 1) * 255));
  };
  under = {mix(color.r, under.r), mix(color.g, under.g), mix(color.b, under.b), static_cast<uint8_t>(std::lround(alpha * 255))};
}

Color ShadeAt(const Shape& shape, const Form& form, Vector2 p, float distance) {
  float inside = Clamp(0.5f - distance, 0, 1);
  if (shape.kind == ShapeKind::Line) return shape.fill.WithAlpha(shape.fill.a * inside);
  Color color = shape.fill;
  if (shape.fillTo.a >= 0) color = Lerp(shape.fill, shape.fillTo, Clamp(0.5f - (p.y - shape.at.y) / (2 * form.Height()), 0, 1));
  if (shape.line > 0) {
    float border = Clamp(distance + shape.line + 0.5f, 0, 1);
    float alpha = Lerp(color.a, shape.outline.a, border);
    color = alpha > 0 ? Lerp(color, shape.outline, border * shape.outline.a / std::max(alpha, 1e-4f)).WithAlpha(alpha) : color;
  }
  return color.WithAlpha(color.a * inside);
}

void Draw(Texture& texture, const Shape& shape) {
  Form form(shape);
  Vector2 middle{static_cast<float>(texture.Width()) / 2, static_cast<float>(texture.Height()) / 2};
  float reach = form.Reach();
  Vector2 centre = middle + shape.at;
  int left = std::max(0, static_cast<int>(centre.x - reach)), right = std::min(texture.Width(), static_cast<int>(centre.x + reach) + 1);
  int bottom = std::max(0, static_cast<int>(centre.y - reach)), top = std::min(texture.Height(), static_cast<int>(centre.y + reach) + 1);
  for (int y = bottom; y < top; ++y)
    for (int x = left; x < right; ++x) {
      Vector2 p = Vector2{static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f} - middle;
      auto& pixel = texture.pixels[static_cast<size_t>(x + y * texture.Width())];
      if (shape.shadow > 0) {
        float depth = Clamp(0.5f - form.Distance(p + Vector2{0, shape.shadow * 0.5f}) / (2 * shape.shadow), 0, 1);
        Over(pixel, ShadowColor.WithAlpha(ShadowColor.a * depth * depth));
      }
      Color color = ShadeAt(shape, form, p, form.Distance(p));
      if (color.a > 0) Over(pixel, color);
    }
}

// Empty pixels take the colour of their neighbours, or smoothing would darken the edges.
void SpreadColors(Texture& texture) {
  auto before = texture.pixels;
  auto at = [&](int x, int y) { return static_cast<size_t>(x + y * texture.Width()); };
  for (int y = 0; y < texture.Height(); ++y)
    for (int x = 0; x < texture.Width(); ++x) {
      auto& pixel = texture.pixels[at(x, y)];
      if (pixel.a > 0) continue;
      for (auto [dx, dy] : {std::pair{-1, 0}, {1, 0}, {0, -1}, {0, 1}, {-1, -1}, {1, -1}, {-1, 1}, {1, 1}}) {
        int nx = x + dx, ny = y + dy;
        if (nx < 0 || ny < 0 || nx >= texture.Width() || ny >= texture.Height() || before[at(nx, ny)].a == 0) continue;
        pixel = before[at(nx, ny)];
        pixel.a = 0;
        break;
      }
    }
}

}  // namespace

Ref<Texture> DrawShapes(int width, int height, const List<Shape>& shapes) {
  auto texture = New<Texture>(width, height);
  for (auto& shape : shapes) Draw(*texture, shape);
  SpreadColors(*texture);
  return texture;
}

}  // namespace engine
