/*
 * Turns a list of shapes into pixels by measuring how far each pixel lies from a shape's edge.
 * DrawPixels makes a Sheet and, for each copy and mirror image of a shape, a Form that holds its
 * place and sides. A Filler then walks the sheet in squares and asks a paint, first Shadow and
 * then Coat, for the colour at each distance. Results are blended straight into the sheet, so the
 * order of shapes is the order of layers. SpreadColors has to come last, as it relies on the edge
 * marks that all the fillers left behind.
 */
#include "engine/draw/Shapes.hpp"

#include <array>
#include <cmath>
#include <span>

namespace engine {

ENUMERATION(ShapeKind, Box, Ellipse, Polygon, Star, Line)
RECORD(Shape, kind, at, size, turn, radius, corners, points, smooth, fill, fillTo, line, outline, shadow, soft, copies,
       mirror, inside)
FIELDS(Picture, size, pivot, border, pixelsPerUnit, shapes)

namespace {

constexpr Color ShadowColor{0, 0, 0, 0.35f};
// Straight pieces between two neighbouring points; a closed curve through 4 points gets 40 sides.
constexpr int CurveSteps = 10;

float Dot(Vector2 a, Vector2 b) { return a.x * b.x + a.y * b.y; }
float Length(Vector2 a) { return std::sqrt(Dot(a, a)); }  // the safe way for huge numbers takes far longer

// All distances are negative inside.
float BoxDistance(Vector2 p, Vector2 half, float radius) {
  // The radius may not exceed half a side, or the corner circles would overlap. By symmetry one
  // quadrant is enough, and q is the place seen from the centre of its corner circle. With half
  // 50, radius 10 and p {55, 0}, q is {15, -40} and the distance 15 - 10 = 5.
  radius = std::min({radius, half.x, half.y});
  Vector2 q{std::fabs(p.x) - half.x + radius, std::fabs(p.y) - half.y + radius};
  return Length({std::max(q.x, 0.0f), std::max(q.y, 0.0f)}) + std::min(std::max(q.x, q.y), 0.0f) - radius;
}

float EllipseDistance(Vector2 p, Vector2 half) {
  if (half.x == half.y) return Length(p) - half.x;
  // An estimate from the ellipse's equation and its slope, good near the edge. With half {20, 10}
  // and p {30, 0}, length is 1.5 and steepness 0.075, which gives 1.5 * 0.5 / 0.075 = 10. At the
  // middle the slope vanishes, so the smaller half is returned instead of dividing by zero.
  Vector2 unit{p.x / half.x, p.y / half.y}, slope{p.x / (half.x * half.x), p.y / (half.y * half.y)};
  float length = Length(unit), steepness = Length(slope);
  return steepness < 1e-6f ? -std::min(half.x, half.y) : length * (length - 1) / steepness;
}

// A side of a polygon or line as it lies in the picture.
struct Side {
  Vector2 from, way;
  float inverse;  // of its length's square; nothing for a mere point

  // Squared, so that the root is taken only once, for the nearest side. The share along the side
  // is held between 0 and 1, so beyond an end the end itself counts: from {0, 0} along {10, 0},
  // the place {13, 4} has share 1.3, cut to 1, and gives 9 + 16 = 25.
  float SquareTo(Vector2 p) const {
    p = p - from;
    float share = Dot(p, way) * inverse;
    share = share < 0 ? 0 : share;
    p = p - way * (share > 1 ? 1 : share);
    return Dot(p, p);
  }
};

// A curve through all points.
List<Vector2> Smoothed(const List<Vector2>& points, bool isClosed) {
  List<Vector2> curve;
  int count = points.Count(), spans = isClosed ? count : count - 1;
  // A closed curve wraps around; an open one repeats its end points, since each span also needs
  // the point before and the one after it.
  auto at = [&](int i) { return points[isClosed ? (i + count) % count : std::clamp(i, 0, count - 1)]; };
  for (int i = 0; i < spans; ++i)
    for (int step = 0; step < CurveSteps; ++step) {
      float t = static_cast<float>(step) / CurveSteps;
      // A Catmull-Rom spline: it runs from b to c, while a and d only shape the bend.
      Vector2 a = at(i - 1), b = at(i), c = at(i + 1), d = at(i + 2);
      curve.push_back(
          (b * 2 + (c - a) * t + (a * 2 - b * 5 + c * 4 - d) * (t * t) + (b * 3 - a - c * 3 + d) * (t * t * t)) * 0.5f);
    }
  // Spans stop one step short of their end, which the next one begins with. An open curve has no
  // next one at its last point.
  if (!isClosed && count > 0) curve.push_back(points[count - 1]);
  return curve;
}

List<Vector2> StarPoints(const Shape& shape) {
  List<Vector2> points;
  for (int i = 0; i < 2 * shape.corners; ++i) {
    // Starts at the top and alternates outer and inner points: 5 corners make 10 points, 36
    // degrees apart.
    float angle = (90 + 180.0f * static_cast<float>(i) / static_cast<float>(shape.corners)) * DegreesToRadians;
    float reach = i % 2 ? shape.radius : 1;
    points.push_back({std::cos(angle) * reach * shape.size.x / 2, std::sin(angle) * reach * shape.size.y / 2});
  }
  return points;
}

// Where rows of pixels enter and leave a polygon.
class Crossings {
 public:
  // Stores all rows in one array by a counting sort, so the sides are visited twice and both
  // visits must find the same rows. Rounding both ends up makes a side own its lower end but not
  // its upper: with bottom 0.5, a side from y 2 to 5 crosses rows 2, 3 and 4. So a corner between
  // two rising sides counts once, and a level side has no rows and never divides by zero.
  Crossings(const std::vector<Side>& sides, float bottom, int rows) : starts(static_cast<size_t>(rows) + 1) {
    auto visit = [&](auto take) {
      auto rowAt = [&](float y) { return static_cast<int>(Clamp(std::ceil(y - bottom), 0, static_cast<float>(rows))); };
      for (auto& side : sides) {
        float end = side.from.y + side.way.y;
        int last = rowAt(std::max(side.from.y, end));
        for (int row = rowAt(std::min(side.from.y, end)); row < last; ++row)
          take(static_cast<size_t>(row),
               side.from.x + side.way.x * (bottom + static_cast<float>(row) - side.from.y) / side.way.y);
      }
    };
    visit([&](size_t row, float) { ++starts[row]; });
    int sum = 0;
    // Each start first becomes the end of its row, and filling counts it back down to the
    // beginning. Counts 2, 0, 2 become 2, 2, 4 and finally 0, 2, 2.
    for (int& start : starts) start = sum += start;
    places.resize(static_cast<size_t>(sum));
    visit([&](size_t row, float place) { places[static_cast<size_t>(--starts[row])] = place; });
  }

  // The places are in no order; callers only count how many lie to the right.
  std::span<const float> Of(int row) const {
    auto index = static_cast<size_t>(row);
    return {places.data() + starts[index], places.data() + starts[index + 1]};
  }

 private:
  std::vector<int> starts;  // of each row, and the end
  std::vector<float> places;
};

// One of the copies of a shape, as it lies in the picture.
class Form {
 public:
  // Half sizes stay above zero because the ellipse's formulas divide by them. The shape is turned
  // by its own angle, then around the picture's middle, and mirrored last, by turning the sign of
  // x.
  Form(const Shape& shape, float around, bool isMirrored)
      : kind(shape.kind),
        radius(shape.radius),
        half{std::max(shape.size.x, 0.01f) / 2, std::max(shape.size.y, 0.01f) / 2} {
    auto points = kind == ShapeKind::Star ? StarPoints(shape) : shape.points;
    if (shape.smooth && points.Count() > 2) points = Smoothed(points, kind != ShapeKind::Line);
    if (kind == ShapeKind::Line) growth = shape.line / 2;
    if (kind == ShapeKind::Polygon) growth = shape.radius;
    Vector2 farthest = HasSides() ? Vector2() : half;
    for (auto& point : points)
      farthest = {std::max(farthest.x, std::fabs(point.x)), std::max(farthest.y, std::fabs(point.y))};
    float angle = (shape.turn + around) * DegreesToRadians, side = isMirrored ? -1 : 1;
    right = {std::cos(angle) * side, std::sin(angle)}, up = {-std::sin(angle) * side, std::cos(angle)};
    // Half the width and height of the upright box around the turned form; Coat stretches its
    // colour gradient over it.
    reach = {std::fabs(right.x) * farthest.x + std::fabs(up.x) * farthest.y + growth,
             std::fabs(right.y) * farthest.x + std::fabs(up.y) * farthest.y + growth};
    float c = std::cos(around * DegreesToRadians), s = std::sin(around * DegreesToRadians);
    // With at {0, 50} and a copy turned by 90 degrees the middle is {-50, 0}, and {50, 0} for its
    // mirror image.
    middle = {(shape.at.x * c - shape.at.y * s) * side, shape.at.x * s + shape.at.y * c};
    if (HasSides()) MakeSides(points);
  }

  bool HasSides() const { return kind != ShapeKind::Box && kind != ShapeKind::Ellipse; }
  bool IsClosed() const { return HasSides() && kind != ShapeKind::Line; }
  const std::vector<Side>& Sides() const { return sides; }
  Vector2 Middle() const { return middle; }
  Vector2 Reach() const { return reach; }
  // What surrounds its sides. Without any it may be seen everywhere: the fade of a flat ellipse goes far.
  Vector2 Lowest() const { return lowest; }
  Vector2 Highest() const { return highest; }

  // Of a place in the picture from the edge.
  float Distance(Vector2 p) const {
    p = ToLocal(p);
    return kind == ShapeKind::Box ? BoxDistance(p, half, radius) : EllipseDistance(p, half);
  }
  float Distance(float squareToSides, bool isInside) const {
    float distance = std::sqrt(squareToSides);
    return (isInside ? -distance : distance) - growth;
  }
  // No farther than the edge is: the distance from an ellipse is exact only near it.
  float Clearance(Vector2 p) const {
    if (kind == ShapeKind::Box) return Distance(p);
    p = ToLocal(p);
    // Filler skips or fills whole squares by this value, so it may be too small but not too large.
    // With half {20, 10} and a place {30, 0} it gives 5 where the edge is 10 away.
    return (Length({p.x / half.x, p.y / half.y}) - 1) * std::min(half.x, half.y);
  }

 private:
  Vector2 ToLocal(Vector2 p) const {
    p = p - middle;
    // right and up are perpendicular and of length 1, so these products undo both turn and
    // mirroring.
    return {Dot(p, right), Dot(p, up)};
  }
  void MakeSides(const List<Vector2>& points) {
    size_t count = points.size();
    auto placed = [&](size_t i) {
      Vector2 point = points.data()[i % count];
      return middle + right * point.x + up * point.y;
    };
    if (count > 0) lowest = highest = placed(0);
    // A closed form has as many sides as points, the last leading back to the first by the modulo
    // in placed; an open line has one fewer.
    for (size_t i = 0; i + !IsClosed() < count; ++i) {
      Vector2 from = placed(i), to = placed(i + 1), way = to - from;
      float square = Dot(way, way);
      sides.push_back({from, way, square > 0 ? 1 / square : 0});
      lowest = {std::min(lowest.x, to.x), std::min(lowest.y, to.y)};
      highest = {std::max(highest.x, to.x), std::max(highest.y, to.y)};
    }
    lowest = lowest - Vector2{growth, growth}, highest = highest + Vector2{growth, growth};
  }

  ShapeKind kind;
  float radius, growth = 0;
  Vector2 half, right, up, middle, reach, lowest{-1e6f, -1e6f}, highest{1e6f, 1e6f};
  std::vector<Side> sides;
};

uint8_t ToByte(float value) { return static_cast<uint8_t>(std::max(0.0f, std::min(1.0f, value)) * 255 + 0.5f); }
Pixel ToPixel(Color color) { return {ToByte(color.r), ToByte(color.g), ToByte(color.b), ToByte(color.a)}; }

void Over(Pixel& under, Pixel top) {
  if (top.a == 0) return;
  if (top.a == 255 || under.a == 0) {
    under = top;
    return;
  }
  // Colours are not multiplied by their opacity, so each is weighted by its share of the result.
  // Over an opaque pixel the sum is always 255 * 255 = 65025, and dividing by that constant rounds
  // just the same. The sum can't be zero here, as a top without opacity has already returned.
  uint32_t above = top.a * 255u, below = under.a * (255u - top.a), sum = above + below;
  auto mix = [&](uint32_t high, uint32_t low) {
    uint32_t value = high * above + low * below;
    return static_cast<uint8_t>(under.a == 255 ? (value + 32512) / 65025 : (value + sum / 2) / sum);
  };
  under = {mix(top.r, under.r), mix(top.g, under.g), mix(top.b, under.b), static_cast<uint8_t>((sum + 127) / 255)};
}

// Covers what is there and changes no edge.
void Inside(Pixel& under, Pixel top) {
  // The pixel counts as opaque while blending, so only the opacity of top decides the mix; its own
  // is put back afterwards.
  uint8_t opacity = std::exchange(under.a, 255);
  if (opacity > 0) Over(under, top);
  under.a = opacity;
}

// Which colour a form has at a distance from its edge. Farther outside than `outside` nothing is seen, and deeper
// inside than `inside` each row has one colour.
class Coat {
 public:
  Coat(const Shape& shape, const Form& form)
      : outside(std::max(shape.soft, 1.0f) / 2),
        inside(std::max(outside, shape.line + 0.5f)),
        isInside(shape.inside),
        shape(shape),
        middle(form.Middle().y),
        height(std::max(1.0f, 2 * form.Reach().y)),
        line(shape.kind == ShapeKind::Line ? 0 : shape.line),
        color(shape.fill),
        fill(ToPixel(shape.fill)),
        outline(ToPixel(shape.outline)) {}

  // Has to run before Inside and At are asked for a row, as it sets the row's fill. In a form 100
  // high, 25 above its middle gives a share of 0.25 towards fillTo.
  void BeginRow(float y) {
    if (shape.fillTo.a < 0) return;
    color = Lerp(shape.fill, shape.fillTo, Clamp(0.5f - (y - middle) / height, 0, 1));
    fill = ToPixel(color);
  }
  Pixel Inside() const { return fill; }
  Pixel At(float distance) const {
    // With a line of 8, border is 0 at a distance of -8.5 and 1 at -7.5: the fill passes into the
    // outline over one pixel. cover falls from 1 at -outside through a half on the edge to 0 at
    // outside.
    float border = line > 0 ? distance + line + 0.5f : 0, cover = 0.5f - distance / (2 * outside);
    Pixel pixel = border <= 0 ? fill : border >= 1 ? outline : Mixed(border);
    if (cover < 1) pixel.a = static_cast<uint8_t>(static_cast<float>(pixel.a) * std::max(cover, 0.0f) + 0.5f);
    return pixel;
  }

  // Coat's inside is computed from outside, and members are initialised in this order.
  const float outside, inside;
  const bool isInside;

 private:
  Pixel Mixed(float border) const {
    float alpha = Lerp(color.a, shape.outline.a, border);
    if (alpha <= 0) return {};
    // The outline's share is weighted by opacity, so that an invisible fill lends no colour.
    // Halfway between a fill of opacity 0 and an opaque outline, alpha is 0.5 but the share is 1.
    return ToPixel(Lerp(color, shape.outline, border * shape.outline.a / alpha).WithAlpha(alpha));
  }

  const Shape& shape;
  float middle, height, line;
  Color color;
  Pixel fill, outline;
};

class Shadow {
 public:
  // The reach must be above zero, since At divides by it; Draw makes no shadow otherwise.
  explicit Shadow(const Shape& shape) : outside(shape.shadow), inside(shape.shadow), isInside(shape.inside) {}

  void BeginRow(float) {}
  Pixel Inside() const { return ToPixel(ShadowColor); }
  Pixel At(float distance) const {
    // Squaring softens the outer end: on the edge depth is 0.5, which leaves a quarter of the full
    // opacity.
    float depth = Clamp(0.5f - distance / (2 * outside), 0, 1);
    return ToPixel(ShadowColor.WithAlpha(ShadowColor.a * depth * depth));
  }

  const float outside, inside;
  const bool isInside;
};

// A picture that is being drawn, and through which of its smallest squares some edge runs.
constexpr int Smallest = 8;
struct Sheet {
  Sheet(int width, int height)
      : width(width),
        height(height),
        columns((width + Smallest - 1) / Smallest),
        pixels(static_cast<size_t>(width) * static_cast<size_t>(height)),
        edges(static_cast<size_t>(columns * ((height + Smallest - 1) / Smallest))) {}
  Pixel* RowOf(int y) { return pixels.data() + static_cast<size_t>(y) * static_cast<size_t>(width); }
  // Takes any pixel and finds the square around it. Columns are rounded up, so a width of 20 has 3
  // and the cut last square has a mark too.
  std::vector<bool>::reference HasEdge(int x, int y) {
    return edges[static_cast<size_t>(x / Smallest + y / Smallest * columns)];
  }

  int width, height, columns;
  std::vector<Pixel> pixels;
  std::vector<bool> edges;
};

// Squares that lie all outside or all inside a form are done at once. Others are quartered, and each quarter asks only
// the sides that are near, down to squares whose pixels are asked one by one.
template <class Paint>
class Filler {
 public:
  // Pixel centres lie on halves: in a picture 200 wide the first is at -99.5. Taking the offset
  // from the corner moves the form the other way round, so {0, -5} draws it 5 lower. Crossings
  // starts at the same height, so its rows match those of the sheet. An open line passes no sides
  // and therefore has no inside.
  Filler(Sheet& sheet, const Form& form, Vector2 offset, const Paint& paint)
      : sheet(sheet),
        form(form),
        paint(paint),
        // Of the middle of the first pixel, as the form sees it.
        corner(Vector2{0.5f, 0.5f} - Vector2{static_cast<float>(sheet.width), static_cast<float>(sheet.height)} / 2 -
               offset),
        crossings(form.IsClosed() ? form.Sides() : std::vector<Side>(), corner.y, sheet.height) {}

  void Run() {
    auto squareAt = [](float place, int side) {
      // Clamped before the conversion, because forms without sides reach a million pixels either
      // way. In a picture 200 wide, 150 becomes 128, the start of its square.
      return static_cast<int>(Clamp(place, 0, static_cast<float>(side - 1))) / Largest * Largest;
    };
    Vector2 from = form.Lowest() - corner - Vector2{paint.outside, paint.outside};
    Vector2 to = form.Highest() - corner + Vector2{paint.outside, paint.outside};
    for (int y = squareAt(from.y, sheet.height); y <= squareAt(to.y, sheet.height); y += Largest)
      for (int x = squareAt(from.x, sheet.width); x <= squareAt(to.x, sheet.width); x += Largest)
        Fill({x, y, Largest}, form.Sides(), 0);
  }

 private:
  // Halving 64 down to Smallest takes the sizes 64, 32, 16 and 8, one list in near for each;
  // changing either size means changing that array.
  static constexpr int Largest = 64;
  using Sides = std::span<const Side>;
  struct Square {
    int x, y, size;
  };

  void Fill(Square square, Sides sides, size_t depth) {
    auto [x, y, size] = square;
    if (x >= sheet.width || y >= sheet.height) return;
    int middleX = std::min(x + size / 2, sheet.width - 1), middleY = std::min(y + size / 2, sheet.height - 1);
    // Slightly more than half the diagonal, so no pixel of the square is farther from its middle.
    // The middle is kept on the sheet because FindNear looks up its row in crossings.
    float around = static_cast<float>(size) * 0.7072f, distance;
    if (form.HasSides()) {
      distance = FindNear(middleX, middleY, around, sides, near[depth]);
      // Quarters read this list while they fill the one of the next depth, so it stays whole until
      // all four are done.
      sides = near[depth];
    } else {
      distance = form.Clearance(PlaceOf(middleX, middleY));
    }
    if (distance >= paint.outside + around) return;
    if (distance <= -paint.inside - around) return FillWhole(square);
    if (size == Smallest) return FillPixels(square, sides);
    int half = size / 2;
    for (int part = 0; part < 4; ++part) Fill({x + part % 2 * half, y + part / 2 * half, half}, sides, depth + 1);
  }

  // Gives the distance, and the sides that may be the nearest one for some pixel around.
  float FindNear(int x, int y, float around, Sides sides, std::vector<Side>& found) {
    constexpr float Far = 1e12f;
    Vector2 place = PlaceOf(x, y);
    float nearest = Far;
    squares.clear();
    for (auto& side : sides) {
      squares.push_back(side.SquareTo(place));
      nearest = std::min(nearest, squares.back());
    }
    // A pixel up to around away may have another nearest side, which lies at most nearest + 2 *
    // around from the middle. With nearest 10 and a square of 16, sides beyond about 32.6 are
    // dropped.
    float limit = std::sqrt(nearest) + 2 * around;
    found.clear();
    for (size_t i = 0; i < sides.size(); ++i)
      if (squares[i] <= limit * limit) found.push_back(sides[i]);
    auto all = crossings.Of(y);
    // An odd number of crossings to the right means inside, so where a polygon overlaps itself
    // twice there is a hole.
    bool isInside = std::count_if(all.begin(), all.end(), [&](float end) { return place.x < end; }) % 2 == 1;
    return form.Distance(nearest, isInside);
  }

  void FillWhole(Square square) {
    int right = std::min(square.x + square.size, sheet.width), top = std::min(square.y + square.size, sheet.height);
    for (int y = square.y; y < top; ++y) {
      // Done for each row, as a gradient changes the colour from one row to the next.
      paint.BeginRow(PlaceOf(0, y).y);
      Pixel color = paint.Inside(), *row = sheet.RowOf(y);
      if (color.a == 255 && !paint.isInside) std::fill(row + square.x, row + right, color);
      else
        for (int x = square.x; x < right; ++x) Put(row[x], color);
    }
  }

  void FillPixels(Square square, Sides sides) {
    // Only squares measured pixel by pixel are marked, which tells SpreadColors where to look.
    sheet.HasEdge(square.x, square.y) = true;
    int count = std::min(Smallest, sheet.width - square.x), top = std::min(square.y + Smallest, sheet.height);
    for (int y = square.y; y < top; ++y) {
      std::array<float, Smallest> distances;
      // Always measures eight pixels, even past the right border; count keeps the extra ones from
      // being written.
      Measure(square.x, y, sides, distances);
      paint.BeginRow(PlaceOf(0, y).y);
      Pixel* row = sheet.RowOf(y) + square.x;
      for (int i = 0; i < count; ++i) {
        float distance = distances[static_cast<size_t>(i)];
        if (distance < paint.outside) Put(row[i], distance <= -paint.inside ? paint.Inside() : paint.At(distance));
      }
    }
  }

  void Put(Pixel& under, Pixel top) const { paint.isInside ? Inside(under, top) : Over(under, top); }

  // Written so that the compiler takes several pixels at a time.
  void Measure(int x, int y, Sides sides, std::array<float, Smallest>& distances) const {
    std::array<float, Smallest> across, nearest;
    Vector2 first = PlaceOf(x, y);
    for (size_t i = 0; i < Smallest; ++i) across[i] = first.x + static_cast<float>(i), nearest[i] = 1e12f;
    if (!form.HasSides()) {
      for (size_t i = 0; i < Smallest; ++i) distances[i] = form.Distance({across[i], first.y});
      return;
    }
    for (auto side : sides)
      for (size_t i = 0; i < Smallest; ++i) {
        float square = side.SquareTo({across[i], first.y});
        nearest[i] = square < nearest[i] ? square : nearest[i];
      }
    std::array<int, Smallest> passed{};
    for (float end : crossings.Of(y))
      for (size_t i = 0; i < Smallest; ++i) passed[i] += across[i] < end;
    for (size_t i = 0; i < Smallest; ++i) distances[i] = form.Distance(nearest[i], passed[i] % 2 == 1);
  }

  Vector2 PlaceOf(int x, int y) const { return corner + Vector2{static_cast<float>(x), static_cast<float>(y)}; }

  Sheet& sheet;
  const Form& form;
  // A copy, because BeginRow changes it. Coat still refers to its shape, which has to outlive the
  // filler.
  Paint paint;
  Vector2 corner;
  Crossings crossings;
  std::array<std::vector<Side>, 4> near;  // of the squares that are being quartered
  std::vector<float> squares;
};

void Draw(Sheet& sheet, const Shape& shape, const Form& form) {
  // The shadow comes first, half its reach lower, so that the form covers it.
  if (shape.shadow > 0) Filler(sheet, form, {0, -shape.shadow / 2}, Shadow(shape)).Run();
  Filler(sheet, form, {}, Coat(shape, form)).Run();
}

// Empty pixels take the colour of a neighbour, or smoothing would darken the edges.
void SpreadColors(Sheet& sheet) {
  auto fill = [&](int x, int y, Pixel& pixel) {
    for (int ny = std::max(0, y - 1); ny < std::min(sheet.height, y + 2); ++ny)
      for (int nx = std::max(0, x - 1); nx < std::min(sheet.width, x + 2); ++nx)
        if (auto near = sheet.RowOf(ny)[nx]; near.a > 0) pixel = near, pixel.a = 0;
  };
  for (int y = 0; y < sheet.height; ++y)
    for (int x = 0; x < sheet.width; ++x)
      if (!sheet.HasEdge(x, y)) x |= Smallest - 1;
      else if (auto& pixel = sheet.RowOf(y)[x]; pixel.a == 0) fill(x, y, pixel);
}

}  // namespace

// Six copies are 60 degrees apart, and with mirror each is drawn twice. Without copies nothing is
// drawn.
std::vector<Pixel> DrawPixels(int width, int height, const List<Shape>& shapes) {
  Sheet sheet(width, height);
  for (auto& shape : shapes)
    for (int copy = 0; copy < shape.copies; ++copy)
      for (int side = 0; side <= shape.mirror; ++side)
        Draw(sheet, shape, Form(shape, 360 * static_cast<float>(copy) / static_cast<float>(shape.copies), side == 1));
  SpreadColors(sheet);
  // A member isn't moved out by a plain return, which would copy all pixels.
  return std::move(sheet.pixels);
}

Ref<Texture> DrawShapes(int width, int height, const List<Shape>& shapes) {
  auto texture = New<Texture>(width, height);
  texture->pixels = DrawPixels(width, height, shapes);
  return texture;
}

}  // namespace engine
