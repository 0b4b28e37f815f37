/*
 * Holds the geometry of the two dots game: the frame draws a finger's place back to its border,
 * and a line keeps its points, shortens itself and finds crossings. Points go through AddPoint,
 * which also hands the whole list to the graphics, so what is tested and what is seen stay the
 * same.
 */
#include <algorithm>

#include "game/foundation/TransformUtil.hpp"
#include "game/minigames/twodots/DrawTwoDotsController.hpp"

using Core::Utility::TransformUtil::DistanceToSegment, Core::Utility::TransformUtil::LineSegmentsIntersection;

// What a line of the two dots is, and where it may be.
namespace DrawTwoDots {

ENUMERATION(FrameType, None, Circle, Square, Triangle, Pentagon, Hexagon)
FIELDS(FrameController, _frameType, _corners)

void FrameController::OnValidate() {
  if (_frameType != FrameType::None && _corners.empty()) LogOf(object).Error("Insufficient corners.");
}

void FrameController::OnCreated() {
  // Read once: the tests go on using this centre even if the frame is moved later.
  _centerPosition = object->anchoredPosition;
  if (_frameType == FrameType::Circle && !_corners.empty()) _circleRadius = (_corners[0] - _centerPosition).Length();
}

bool FrameController::CheckBoundary(Vector2 inputPosition, Vector2& nearestPosition) const {
  nearestPosition = inputPosition;
  if (_frameType == FrameType::None) return true;
  if (_frameType == FrameType::Circle) {
    Vector2 way = inputPosition - _centerPosition;
    if (way.Length() <= _circleRadius) return true;
    // The centre itself has returned above, so the length is not 0. With radius 4 and a finger 5
    // away, the way is scaled by 0.8.
    nearestPosition = _centerPosition + way * (_circleRadius / way.Length());
    return false;
  }
  // Whoever is outside crosses an edge on the way from the centre, so the centre must lie within
  // the corners. The remainder joins the last corner to the first.
  for (int i = 0; i < _corners.Count(); ++i)
    if (LineSegmentsIntersection(_centerPosition, inputPosition, _corners[i], _corners[(i + 1) % _corners.Count()],
                                 nearestPosition))
      return false;
  nearestPosition = inputPosition;
  return true;
}

LineData::LineData(int startIndex, Ref<SceneObject> line, Vector2 point)
    : StartIndex(startIndex), Line(std::move(line)) {
  AddPoint(point);
}

void LineData::AddPoint(Vector2 point) {
  FingerPoints.Add(point);
  for (auto& line : Line->GetAllDown<LineGraphic>(WithInactive)) line->points = FingerPoints;
}

// There and back again encloses hardly anything, unlike a loop around something.
void LineData::WindBack() {
  constexpr float Near = 0.2f, SmallLoop = 0.6f, Thin = 0.2f;
  Vector2 last = FingerPoints.back();
  float loop = 0, area = 0;
  int kept = FingerPoints.Count() - 1;
  for (int i = kept - 1; i > 0; --i) {
    Vector2 from = FingerPoints[i] - last, to = FingerPoints[i + 1] - last;
    loop += (to - from).Length();
    area += (from.x * to.y - from.y * to.x) / 2;
    // A way of 1 there and back, 0.1 apart, has a loop of about 2 and an area of about 0.1, below
    // 0.4, and is cut. A circle 4 around encloses about 1.27, more than 0.8, and stays.
    bool isWayBack = loop > SmallLoop && std::fabs(area) < Thin * loop;
    if (isWayBack && DistanceToSegment(last, FingerPoints[i - 1], FingerPoints[i]) < Near) kept = i;
  }
  if (kept == FingerPoints.Count() - 1) return;
  FingerPoints.resize(static_cast<size_t>(kept));
  AddPoint(last);
}

// A finger that hesitates or trembles crosses nothing: such a loop is no wider than the line.
bool LineData::CheckCollisionInside(Vector2& intersection) const {
  constexpr float SmallLoop = 1;
  int count = FingerPoints.Count();
  float loop = 0;
  // The part just before the newest shares a point with it and is left out; its length still
  // counts for the loop.
  for (int i = count - 4; i >= 0; --i) {
    loop += (FingerPoints[i + 2] - FingerPoints[i + 1]).Length();
    if (loop > SmallLoop && LineSegmentsIntersection(FingerPoints[count - 2], FingerPoints[count - 1], FingerPoints[i],
                                                     FingerPoints[i + 1], intersection))
      return true;
  }
  return false;
}

bool LineData::IsHitBy(Vector2 from, Vector2 to) const {
  for (int i = 1; i < FingerPoints.Count(); ++i) {
    Vector2 a = FingerPoints[i - 1], b = FingerPoints[i];
    // Two stretches that do not cross are nearest at one of their four ends.
    float nearest = std::min({DistanceToSegment(from, a, b), DistanceToSegment(to, a, b),
                              DistanceToSegment(a, from, to), DistanceToSegment(b, from, to)});
    if (nearest <= ObstacleRadius || LineSegmentsIntersection(from, to, a, b)) return true;
  }
  return false;
}

void LineData::Reset() {
  StartIndex = EndIndex = -1;
  if (Line) Destroy(Line);
  FingerPoints.clear();
}

}  // namespace DrawTwoDots
