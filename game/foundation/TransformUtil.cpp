/*
 * Geometry, layout and drawing helpers in independent groups that keep no state between calls. The
 * line tests rest on one function that solves where two lines cross; the layout helpers rest on
 * SetPivot, which moves a pivot without moving the rect. Welding rebuilds a mesh from merged
 * corners, and the rounded rectangle is painted pixel by pixel from the distance to an inner
 * rectangle. The rest copies component values and builds a rich text beside a plain one.
 */
#include "game/foundation/TransformUtil.hpp"

#include <algorithm>
#include <array>
#include <cmath>
#include <map>

#include "engine/core/Copies.hpp"
#include "engine/data/Format.hpp"
#include "engine/ui/Widgets.hpp"

namespace Core::Utility {

FIELDS(UpdateSplineSampleRate)

namespace {

constexpr float LineWidth = 23.618f;
constexpr int FineSampleRate = 240;
constexpr const char* RichSuffix = " (Rich)";

// How far along both lines they meet; false for parallel ones, also if they are so only but for rounding.
bool Meet(Vector2 p1, Vector2 p2, Vector2 p3, Vector2 p4, float& u, float& v) {
  constexpr float Rounding = 1e-5f;
  Vector2 r = p2 - p1, s = p4 - p3, way = p3 - p1;
  float d = r.x * s.y - r.y * s.x;
  // The cross product is both lengths times the sine of the angle, so the bound limits the angle
  // whatever the lengths. With <= a segment of no length is refused too, before the division by d.
  if (std::fabs(d) <= Rounding * r.Length() * s.Length()) return false;
  // For (0,0)-(2,2) and (0,2)-(2,0), d is -8 and both shares are 0.5, so they meet at (1,1).
  u = (way.x * s.y - way.y * s.x) / d;
  v = (r.y * way.x - r.x * way.y) / d;
  return true;
}

bool IsShare(float value) { return value >= 0 && value <= 1; }

}  // namespace

bool TransformUtil::LineSegmentsIntersection(Vector2 p1, Vector2 p2, Vector2 p3, Vector2 p4) {
  Vector2 ignored;
  return LineSegmentsIntersection(p1, p2, p3, p4, ignored);
}

bool TransformUtil::LineSegmentsIntersection(Vector2 p1, Vector2 p2, Vector2 p3, Vector2 p4, Vector2& intersection) {
  float u = 0, v = 0;
  bool meets = Meet(p1, p2, p3, p4, u, v) && IsShare(u) && IsShare(v);
  intersection = meets ? p1 + (p2 - p1) * u : Vector2();
  return meets;
}

bool TransformUtil::TryGetIntersection(Vector2 p1, Vector2 p2, Vector2 p3, Vector2 p4, Vector2& intersection,
                                       bool& isInsideSegment) {
  float u = 0, v = 0;
  bool meets = Meet(p1, p2, p3, p4, u, v);
  intersection = meets ? p1 + (p2 - p1) * u : Vector2();
  // Parallel lines set this to true although the call returns false, so look at the return value
  // first.
  isInsideSegment = !meets || (IsShare(u) && IsShare(v));
  return meets;
}

float TransformUtil::DistanceToSegment(Vector2 point, Vector2 from, Vector2 to) {
  Vector2 way = to - from, there = point - from;
  float square = way.x * way.x + way.y * way.y;
  // The share of the way at which the nearest point lies. From (0,0) to (10,0), the point (3,4)
  // gives 0.3 and distance 4; (-3,4) is clamped to 0 and gives 5. Without length, the distance to
  // the start counts.
  float share = square > 0 ? Clamp((there.x * way.x + there.y * way.y) / square, 0, 1) : 0;
  return (there - way * share).Length();
}

// Folds the source's own scale into the size and the offset: 100 x 50 at scale 2 becomes 200 x
// 100, and an offset of 10 moves by 20. The position comes last because SetPivot shifts it.
void TransformUtil::EquateUiRect(Ref<SceneObject> target, Ref<SceneObject> source, Vector2 offset) {
  Vector2 scale = source->localScale;
  SetPivot(target, source->pivot);
  target->SetSize(source->Size() * scale);
  target->SetWorldPosition(source->WorldPosition() + Vector3(offset * scale));
}

void TransformUtil::SetPivot(Ref<SceneObject> rect, Vector2 newPivot) {
  // The position is that of the pivot, so it must move along, and is worked out while the old
  // pivot is still known. From (0,0) to (0.5,0.5) on 100 x 40 it moves by (50,20).
  auto place = rect->LocalPosition() + Vector3((newPivot - rect->pivot) * rect->Size());
  rect->pivot = newPivot;
  rect->SetLocalPosition(place);
}

void TransformUtil::ResetAnchors(Ref<SceneObject> rect) {
  SetPivot(rect, {0.5f, 0.5f});
  SetAnchors(rect, {0.5f, 0.5f}, {0.5f, 0.5f});
}

void TransformUtil::SetAnchors(Ref<SceneObject> rect, Vector2 anchorMin, Vector2 anchorMax) {
  rect->anchorMin = anchorMin, rect->anchorMax = anchorMax;
}

void TransformUtil::MakeLine(Ref<SceneObject> rect, Vector2 from, Vector2 to, Ref<SceneObject> parent) {
  // First, because the scale and position set next are relative to the parent.
  rect->SetParent(parent);
  rect->localScale = {1, 1, 1};
  rect->SetLocalPosition((from + to) / 2);
  rect->SetSize({(to - from).Length(), LineWidth});
  Vector2 way = from - to;
  // Equal ends and upright lines are taken out first, as the slope would divide by zero. The arc
  // tangent covers only half a turn, which is enough for a bar that looks the same turned by 180
  // degrees.
  float angle = way == Vector2() ? 0
                : way.x == 0     ? std::copysign(90.0f, way.y)
                                 : std::atan(way.y / way.x) / DegreesToRadians;
  rect->SetWorldAngles({0, 0, angle});
}

Ref<SceneObject> TransformUtil::MakeLine(Vector2 from, Vector2 to, Ref<SceneObject> parent) {
  auto line = NewObject(Format("line from {0} to {1}", from.x, to.x), parent);
  auto image = line->Add<RawImage>();
  image->color = {0, 0, 0, 1};
  MakeLine(line, from, to, parent);
  return line;
}

Vector3 Geometry::Helpers::RotatePointAroundPivot(Vector3 point, Vector3 pivot, Vector3 angles) {
  return pivot + Matrix::Turn(angles).Direction(point - pivot);
}

Vector3 Geometry::Helpers::rotatePointAroundAxis(Vector3 point, float angle, Vector3 axis) {
  // The rotation formula below needs an axis of length 1; one of length zero is left alone to
  // avoid dividing by it. Turning (1,0,0) by 90 degrees around (0,0,2) gives (0,1,0).
  if (float length = axis.Length(); length > 0) axis = axis / length;
  float c = std::cos(angle * DegreesToRadians), s = std::sin(angle * DegreesToRadians);
  float along = point.x * axis.x + point.y * axis.y + point.z * axis.z;
  Vector3 across{axis.y * point.z - axis.z * point.y, axis.z * point.x - axis.x * point.z,
                 axis.x * point.y - axis.y * point.x};
  return point * c + across * s + axis * (along * (1 - c));
}

void MeshExtensions::AutoWeld(Mesh& mesh, float threshold, float bucketStep) {
  if (mesh.vertices.empty() || bucketStep <= 0) return;
  // Cells are counted from the lowest corner so that none is negative: the cast to int cuts
  // towards zero and would put -0.5 and 0.5 into the same cell.
  Vector3 low = mesh.vertices[0];
  for (auto& v : mesh.vertices) low = {std::min(low.x, v.x), std::min(low.y, v.y), std::min(low.z, v.z)};
  std::map<std::array<int, 3>, std::vector<int>> buckets;
  std::vector<Vector3> welded;
  std::vector<int> moved;
  for (auto& v : mesh.vertices) {
    Vector3 cell = (v - low) / bucketStep;
    auto& bucket = buckets[{static_cast<int>(cell.x), static_cast<int>(cell.y), static_cast<int>(cell.z)}];
    // Looks only in the corner's own cell, so two near corners on different sides of a cell border
    // stay apart. A threshold of 0.01 merges below a distance of 0.1.
    auto near = std::find_if(bucket.begin(), bucket.end(), [&](int i) {
      Vector3 way = welded[static_cast<size_t>(i)] - v;
      return way.x * way.x + way.y * way.y + way.z * way.z < threshold;
    });
    if (near != bucket.end()) {
      moved.push_back(*near);
      continue;
    }
    moved.push_back(static_cast<int>(welded.size()));
    bucket.push_back(moved.back());
    welded.push_back(v);
  }
  auto triangles = mesh.triangles;
  // moved holds the new index for each old one. An index past the vertices throws here, before the
  // mesh is cleared.
  for (int& index : triangles) index = moved.at(static_cast<size_t>(index));
  mesh.Clear();
  mesh.vertices = welded, mesh.triangles = triangles;
  mesh.RecomputeNormals();
}

namespace {

uint8_t Blended(uint8_t a, uint8_t b, float f) { return static_cast<uint8_t>(a + static_cast<float>(b - a) * f); }
Pixel Blended(Pixel a, Pixel b, float f) {
  // Keeps the mix between both colours, so that the cast back to a byte stays in range.
  f = Clamp(f, 0, 1);
  return {Blended(a.r, b.r, f), Blended(a.g, b.g, f), Blended(a.b, b.b, f), Blended(a.a, b.a, f)};
}

// By position (fx, fy), three colours put the first at (0,0), the last at (1,1) and the middle one
// at both other corners. Four go to (0,0), (0,1), (1,0) and (1,1) in that order. One colour, or
// more than four, gives the first.
Pixel BackgroundAt(const List<Pixel>& colors, float fx, float fy) {
  switch (colors.Count()) {
    case 2: return Blended(colors[0], colors[1], fx);
    case 3: return Blended(Blended(colors[0], colors[1], fy), Blended(colors[1], colors[2], fy), fx);
    case 4: return Blended(Blended(colors[0], colors[1], fy), Blended(colors[2], colors[3], fy), fx);
    default: return colors[0];
  }
}

struct Frame {
  int width, height, thickness, radius, shadow;
  float initialShadow, finalShadow;
};

// Measures how far the pixel is from an inner rectangle, inset by radius plus thickness, which
// rounds the corners without a case of their own. With radius 10 and thickness 4 on 100 x 100,
// (0,50) is 14 away and gets the border, while (0,0) is 19.8 away and lies outside.
Pixel ColorBorder(const Frame& frame, const List<Pixel>& colors, Pixel background, int x, int y) {
  int border = frame.radius + frame.thickness;
  auto cx = static_cast<float>(std::clamp(x, border, std::max(border, frame.width - border)));
  auto cy = static_cast<float>(std::clamp(y, border, std::max(border, frame.height - border)));
  float d = std::hypot(static_cast<float>(x) - cx, static_cast<float>(y) - cy);
  auto radius = static_cast<float>(frame.radius), shadow = static_cast<float>(frame.shadow);
  if (d == 0) return background;
  if (d > static_cast<float>(border) + 1) return {};
  if (d > radius + 1) {
    if (colors.Count() < 3) return colors.empty() ? background : colors[0];
    // The comparison takes whole pixels, the blend the exact half.
    float half = static_cast<float>(frame.thickness) / 2;
    // The border runs from the third colour inside over the second to the first outside. With
    // thickness 5 the switch is at 2 but the half is 2.5, so the second blend can start below 0
    // and relies on the clamp.
    return d - radius < static_cast<float>(frame.thickness / 2)
               ? Blended(colors[2], colors[1], (d - radius) / half)
               : Blended(colors[1], colors[0], (d - radius - half) / half);
  }
  if (frame.shadow > 0 && d > radius - shadow + 1) {
    // Rises from the final intensity inside to the initial one at the border. Radius 10, shadow 4,
    // initial 0.5 and final 0.1 give 0.3 at distance 8.
    float intensity = (frame.initialShadow - frame.finalShadow) * (d - (radius - shadow)) / shadow + frame.finalShadow;
    return Blended(background, Pixel{0, 0, 0, 255}, intensity);
  }
  return background;
}

}  // namespace

Ref<Texture> RectangleCreator::CreateRoundedRectangleTexture(int width, int height, int borderThickness,
                                                             int borderRadius, int borderShadow,
                                                             const List<Pixel>& backgroundColors,
                                                             const List<Pixel>& borderColors,
                                                             float initialShadowIntensity, float finalShadowIntensity) {
  if (backgroundColors.empty()) throw InvalidArgument("Must define at least one background color (up to four).");
  if (borderColors.empty()) throw InvalidArgument("Must define at least one border color (up to three).");
  if (borderRadius <= 0) throw InvalidArgument("Must define a border radius (rounds off edges).");
  if (borderThickness <= 0) throw InvalidArgument("Must define border thikness.");
  // Thickness 4 and radius 10 need at least 28 pixels each way.
  if (height / 2 < borderThickness + borderRadius || width / 2 < borderThickness + borderRadius)
    throw InvalidArgument("Border will be too thick and/or rounded to fit on the texture.");
  if (borderRadius < borderShadow)
    throw InvalidArgument(
        "Border shadow must be lesser in magnitude than the border radius (suggeted: shadow <= 0.25 * radius).");
  auto texture = New<Texture>(width, height);
  Frame frame{width, height, borderThickness, borderRadius, borderShadow, initialShadowIntensity, finalShadowIntensity};
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x) {
      // Dividing by the size less one lets the last pixel reach exactly 1.
      float fx = static_cast<float>(x) / static_cast<float>(std::max(1, width - 1)),
            fy = static_cast<float>(y) / static_cast<float>(std::max(1, height - 1));
      texture->pixels[static_cast<size_t>(x + width * y)] =
          ColorBorder(frame, borderColors, BackgroundAt(backgroundColors, fx, fy), x, y);
    }
  texture->Apply();
  return texture;
}

void ComponentUtility::CopyValues(const Component& source, Component& target) {
  CopySettings(source, target);
  // Properties follow the settings and go through their setters; those without one are passed
  // over.
  for (auto& member : Fields(source))
    if (member.role == Role::Property && member.set)
      Guarded("copying " + member.name, [&] { Write(target, member, Read(source, member)); });
}

// The new object takes the place of the old one among its siblings, but the old one is neither
// removed nor hidden.
Ref<RichText> TextUtility::CreateRichTextFromTextComponent(Ref<PlainText> text) {
  auto& from = *text->object;
  auto object = NewObject(from.name + RichSuffix, from.Parent());
  object->SetSiblingIndex(from.SiblingIndex());
  object->SetLocalAngles(from.LocalAngles());
  object->localScale = from.localScale;
  object->anchorMin = from.anchorMin, object->anchorMax = from.anchorMax, object->pivot = from.pivot;
  object->sizeOffset = from.sizeOffset, object->anchoredPosition = from.anchoredPosition;
  auto rich = object->Add<RichText>();
  rich->text = text->text, rich->rightToLeft = text->rightToLeft, rich->color = text->color,
  rich->alignment = ConvertAlignment(text->alignment);
  SyncTextSettings(text, rich);
  return rich;
}

Alignment TextUtility::ConvertAlignment(Alignment anchor) {
  return IsDefined(anchor) ? anchor : Alignment::MiddleCentre;
}

void TextUtility::SyncTextSettings(Ref<PlainText> sourceText, Ref<RichText> targetText) {
  if (!sourceText || !targetText) return;
  targetText->takesTouches = sourceText->takesTouches;
  targetText->autoSize = sourceText->bestFit;
  // Only the sizes that matter are copied: with best fit, the target's fixed font size stays as it
  // was.
  if (sourceText->bestFit)
    targetText->minSize = static_cast<float>(sourceText->minSize),
    targetText->maxSize = static_cast<float>(sourceText->maxSize);
  else targetText->fontSize = static_cast<float>(sourceText->fontSize);
  targetText->wraps = sourceText->wraps, targetText->cuts = sourceText->cuts;
}

void UpdateSplineSampleRate::OnStarted() {
  // Looks once, at the start; a spline added later keeps its own rate.
  for (auto& spline : object->GetAllDown<Spline>()) spline->sampleRate = FineSampleRate;
}

}  // namespace Core::Utility
