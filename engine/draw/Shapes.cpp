#include "engine/draw/Shapes.hpp"

#include <cmath>

namespace engine {

ENUMERATION(ShapeKind, Box, Ellipse, Polygon, Star, Line)
RECORD(Shape, kind, at, size, turn, radius, corners, points, smooth, fill, fillTo, line, outline, shadow, soft, copies,
       mirror)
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

float SegmentSquare(Vector2 p, Vector2 a, Vector2 b) {
  Vector2 way = b - a;
  float square = Dot(way, way), share = square > 0 ? Clamp(Dot(p - a, way) / square, 0, 1) : 0;
  Vector2 rest = p - a - way * share;
  return Dot(rest, rest);
}

float PathDistance(Vector2 p, const List<Vector2>& points, bool isClosed) {
  float nearest = 1e12f;
  bool isInside = false;
  size_t count = points.size();
  for (size_t i = 0; i < count; ++i) {
    if (!isClosed && i + 1 == count) break;
    Vector2 a = points.data()[i], b = points.data()[i + 1 < count ? i + 1 : 0];
    nearest = std::min(nearest, SegmentSquare(p, a, b));
    if ((a.y > p.y) != (b.y > p.y) && p.x < (b.x - a.x) * (p.y - a.y) / (b.y - a.y) + a.x) isInside = !isInside;
  }
  return isClosed && isInside ? -std::sqrt(nearest) : std::sqrt(nearest);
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
      curve.push_back(
          (b * 2 + (c - a) * t + (a * 2 - b * 5 + c * 4 - d) * (t * t) + (b * 3 - a - c * 3 + d) * (t * t * t)) * 0.5f);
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

// One of the copies of a shape, as it lies in the picture.
class Form {
 public:
  Form(const Shape& shape, float around, bool isMirrored)
      : shape(shape),
        points(shape.points),
        size{std::max(shape.size.x, 0.01f), std::max(shape.size.y, 0.01f)},
        isMirrored(isMirrored) {
    if (shape.kind == ShapeKind::Star) points = StarPoints(shape);
    if (shape.smooth && points.Count() > 2) points = Smoothed(points, shape.kind != ShapeKind::Line);
    Vector2 half = UsesPoints() ? Vector2() : size / 2;
    for (auto& point : points) half = {std::max(half.x, std::fabs(point.x)), std::max(half.y, std::fabs(point.y))};
    float growth = shape.kind == ShapeKind::Line ? shape.line / 2 : shape.kind == ShapeKind::Polygon ? shape.radius : 0;
    float angle = (shape.turn + around) * DegreesToRadians;
    cosine = std::cos(angle), sine = std::sin(angle);
    reach = {std::fabs(cosine) * half.x + std::fabs(sine) * half.y + growth,
             std::fabs(sine) * half.x + std::fabs(cosine) * half.y + growth};
    float c = std::cos(around * DegreesToRadians), s = std::sin(around * DegreesToRadians);
    middle = {shape.at.x * c - shape.at.y * s, shape.at.x * s + shape.at.y * c};
  }

  // Of a place in the picture from the edge, negative inside.
  float Distance(Vector2 p) const {
    p = ToLocal(p);
    switch (shape.kind) {
      case ShapeKind::Box: return BoxDistance(p, size / 2, shape.radius);
      case ShapeKind::Ellipse: return EllipseDistance(p, size / 2);
      case ShapeKind::Line: return PathDistance(p, points, false) - shape.line / 2;
      case ShapeKind::Polygon: return PathDistance(p, points, true) - shape.radius;
      case ShapeKind::Star: break;
    }
    return PathDistance(p, points, true);
  }
  // At least so far away is the edge; the distance from an ellipse is exact only near it.
  float Clearance(Vector2 p, float distance) const {
    if (shape.kind != ShapeKind::Ellipse || size.x == size.y) return std::fabs(distance);
    p = ToLocal(p);
    float length = Vector2{2 * p.x / size.x, 2 * p.y / size.y}.Length();
    return std::fabs(length - 1) * std::min(size.x, size.y) / 2;
  }
  Vector2 Middle() const { return isMirrored ? Vector2{-middle.x, middle.y} : middle; }
  Vector2 Reach() const { return reach; }

 private:
  bool UsesPoints() const { return shape.kind != ShapeKind::Box && shape.kind != ShapeKind::Ellipse; }
  Vector2 ToLocal(Vector2 p) const {
    if (isMirrored) p.x = -p.x;
    p = p - middle;
    return {p.x * cosine + p.y * sine, p.y * cosine - p.x * sine};
  }

  const Shape& shape;
  List<Vector2> points;
  Vector2 size;
  bool isMirrored;
  float cosine, sine;
  Vector2 middle, reach;
};

void Over(Pixel& under, Color color) {
  auto byte = [](float value) { return static_cast<uint8_t>(Clamp(value, 0, 1) * 255 + 0.5f); };
  float below = static_cast<float>(under.a) / 255 * (1 - color.a), alpha = color.a + below;
  if (alpha <= 0) return;
  auto mix = [&](float top, uint8_t old) {
    return byte((top * color.a + static_cast<float>(old) / 255 * below) / alpha);
  };
  under = {mix(color.r, under.r), mix(color.g, under.g), mix(color.b, under.b), byte(alpha)};
}

Color ShadeAt(const Shape& shape, const Form& form, Vector2 p, float distance) {
  Color color = shape.fill;
  float height = std::max(1.0f, 2 * form.Reach().y);
  if (shape.fillTo.a >= 0) color = Lerp(shape.fill, shape.fillTo, Clamp(0.5f - (p.y - form.Middle().y) / height, 0, 1));
  if (shape.line > 0 && shape.kind != ShapeKind::Line) {
    float border = Clamp(distance + shape.line + 0.5f, 0, 1), alpha = Lerp(color.a, shape.outline.a, border);
    if (alpha > 0) color = Lerp(color, shape.outline, border * shape.outline.a / alpha).WithAlpha(alpha);
  }
  return color.WithAlpha(color.a * Clamp(0.5f - distance / std::max(shape.soft, 1.0f), 0, 1));
}

// Calls for the colour only where it changes: nothing is seen farther outside than `outside`, and deeper inside than
// `inside` each row has one colour.
template <class F>
void Paint(Texture& texture, const Form& form, Vector2 offset, float outside, float inside, F colorAt) {
  float width = static_cast<float>(texture.Width()), height = static_cast<float>(texture.Height());
  Vector2 origin = Vector2{width, height} / 2 + offset, centre = origin + form.Middle(),
          reach = form.Reach() + Vector2{outside, outside};
  int left = static_cast<int>(Clamp(centre.x - reach.x, 0, width)),
      right = static_cast<int>(Clamp(centre.x + reach.x + 1, 0, width));
  int bottom = static_cast<int>(Clamp(centre.y - reach.y, 0, height)),
      top = static_cast<int>(Clamp(centre.y + reach.y + 1, 0, height));
  for (int y = bottom; y < top; ++y)
    for (int x = left; x < right;) {
      Vector2 p = Vector2{static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f} - origin;
      float distance = form.Distance(p), even = form.Clearance(p, distance) - (distance > 0 ? outside : inside);
      int end = x + static_cast<int>(Clamp(even, 1, static_cast<float>(right - x)));
      Color color = distance < outside ? colorAt(p, distance) : Color{0, 0, 0, 0};
      if (color.a > 0)
        for (int i = x; i < end; ++i) Over(texture.pixels[static_cast<size_t>(i + y * texture.Width())], color);
      x = end;
    }
}

void Draw(Texture& texture, const Shape& shape, const Form& form) {
  if (shape.shadow > 0)
    Paint(texture, form, {0, -shape.shadow / 2}, shape.shadow, shape.shadow, [&](Vector2, float distance) {
      float depth = Clamp(0.5f - distance / (2 * shape.shadow), 0, 1);
      return ShadowColor.WithAlpha(ShadowColor.a * depth * depth);
    });
  float fade = std::max(shape.soft, 1.0f) / 2;
  Paint(texture, form, {}, fade, std::max(fade, shape.line + 0.5f),
        [&](Vector2 p, float distance) { return ShadeAt(shape, form, p, distance); });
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
  for (auto& shape : shapes)
    for (int copy = 0; copy < shape.copies; ++copy)
      for (int side = 0; side <= shape.mirror; ++side)
        Draw(*texture, shape,
             Form(shape, 360 * static_cast<float>(copy) / static_cast<float>(shape.copies), side == 1));
  SpreadColors(*texture);
  return texture;
}

}  // namespace engine
