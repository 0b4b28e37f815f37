/*
 * Gives the look of a cut rope to two new lines, moves them apart, fades them and then destroys
 * its own object. SpawnFrom splits the points and starts the coroutine, which reads nothing more
 * from the rope's line. The stored points stay unchanged, so each frame deforms them afresh and
 * the shifts don't add up.
 */
#include "game/minigames/ropes/VisualRopeSplit.hpp"

#include "engine/time/Time.hpp"

FIELDS(VisualRopeSplit)

namespace {

float EaseOutCubic(float x) { return 1 - (1 - x) * (1 - x) * (1 - x); }

}  // namespace

Ref<VisualRopeSplit> VisualRopeSplit::SpawnFrom(Ref<LineRenderer> ropeLine, const List<Vector3>& fullPts, int segIndex,
                                                float segT, Ref<SceneObject> parent) {
  Vector3 cut = Lerp(fullPts[segIndex], fullPts[segIndex + 1], Clamp(segT, 0, 1));
  // With 5 points and segIndex 1, left gets points 0, 1 and the cut, right gets the cut and points
  // 2, 3, 4. Each side thus has at least two points, which Normal relies on.
  List<Vector3> left(fullPts.begin(), fullPts.begin() + segIndex + 1), right{cut};
  left.push_back(cut);
  right.insert(right.end(), fullPts.begin() + segIndex + 1, fullPts.end());
  auto split = NewObject("VisualRopeSplit", parent)->Add<VisualRopeSplit>();
  split->InitFromTemplate(ropeLine, std::move(left), std::move(right));
  return split;
}

void VisualRopeSplit::InitFromTemplate(Ref<LineRenderer> ropeLine, List<Vector3> left, List<Vector3> right) {
  leftPts = std::move(left), rightPts = std::move(right);
  leftLine = CreateChildLR("Left", ropeLine), rightLine = CreateChildLR("Right", ropeLine);
  leftLine->points = leftPts, rightLine->points = rightPts;
  Start(CR_SplitAndFade());
}

Ref<LineRenderer> VisualRopeSplit::CreateChildLR(const std::string& name, Ref<LineRenderer> ropeLine) const {
  auto line = NewObject(name, object)->Add<LineRenderer>();
  line->CopyFrom(ropeLine);
  line->object->layer = ropeLine->object->layer;
  return line;
}

// The nearer to the cut, the more a point gives way.
void VisualRopeSplit::ApplyDeform(float pop, Vector2 normal, float relaxU) {
  auto deform = [&](Ref<LineRenderer> line, const List<Vector3>& pts, float side, auto distanceFromFarEnd) {
    for (int i = 0; i < pts.Count(); ++i) {
      // The weight is squared, so the far end hardly moves: with 4 points it runs 1/16, 1/4, 9/16
      // and 1.
      float share = static_cast<float>(distanceFromFarEnd(i)) / static_cast<float>(pts.Count()), weight = share * share;
      line->points[i] = pts[i] + normal * (side * pop * weight) - Vector2{0, extraSag * relaxU * weight};
    }
  };
  // The cut is the last point on the left but the first on the right, so the two sides count in
  // opposite directions.
  deform(leftLine, leftPts, -1, [](int i) { return i + 1; });
  deform(rightLine, rightPts, 1, [this](int i) { return rightPts.Count() - i; });
}

Vector2 VisualRopeSplit::Normal() const {
  constexpr float NoLength = 0.00001f;
  // Taken from the neighbours of the cut, as the cut itself is in both lists. A rope running along
  // (1, 0) gives (0, 1): the right piece goes up, the left one down.
  Vector2 way = rightPts[1] - leftPts[leftPts.Count() - 2];
  float length = way.Length();
  return length > NoLength ? Vector2{-way.y, way.x} / length : Vector2();
}

Routine VisualRopeSplit::CR_SplitAndFade() {
  // A separationTime of 0 skips the loop, and with it the division.
  for (float t = 0; t < separationTime; t += Time::dt) {
    float u = t / separationTime;
    ApplyDeform(EaseOutCubic(u) * separationDistance, Normal(), u);
    co_await NextFrame{};
  }
  for (float t = 0; t < fadeTime; t += Time::dt) {
    for (auto& line : {leftLine, rightLine}) line->startColor.a = line->endColor.a = 1 - t / fadeTime;
    co_await NextFrame{};
  }
  Destroy(object);
}
