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
  _centerPosition = object->anchoredPosition;
  if (_frameType == FrameType::Circle && !_corners.empty()) _circleRadius = (_corners[0] - _centerPosition).Length();
}

bool FrameController::CheckBoundary(Vector2 inputPosition, Vector2& nearestPosition) const {
  nearestPosition = inputPosition;
  if (_frameType == FrameType::None) return true;
  if (_frameType == FrameType::Circle) {
    Vector2 way = inputPosition - _centerPosition;
    if (way.Length() <= _circleRadius) return true;
    nearestPosition = _centerPosition + way * (_circleRadius / way.Length());
    return false;
  }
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

void LineData::CutOffLoop() {
  constexpr float Near = 0.2f, SmallLoop = 0.6f;
  Vector2 last = FingerPoints.back();
  float loop = 0;
  int kept = FingerPoints.Count() - 1;
  for (int i = kept - 1; i > 0; --i) {
    loop += (FingerPoints[i + 1] - FingerPoints[i]).Length();
    if (loop > SmallLoop && DistanceToSegment(last, FingerPoints[i - 1], FingerPoints[i]) < Near) kept = i;
  }
  if (kept == FingerPoints.Count() - 1) return;
  FingerPoints.resize(static_cast<size_t>(kept));
  AddPoint(last);
}

bool LineData::IsHitBy(Vector2 from, Vector2 to) const {
  for (int i = 1; i < FingerPoints.Count(); ++i) {
    Vector2 a = FingerPoints[i - 1], b = FingerPoints[i];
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
