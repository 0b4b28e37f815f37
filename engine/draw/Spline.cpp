/*
 * Turns control points into a row of samples on a smooth curve and measures along that row.
 * Samples builds the row anew on each call for Length, Evaluate and Project, so changed points
 * count at once, at the price of a fresh list. Shares are measured along the straight pieces
 * between samples, not by point index.
 */
#include "engine/draw/Spline.hpp"

#include <algorithm>

namespace engine {

FIELDS(Spline, points, isClosed, sampleRate)

List<Vector3> Spline::Samples() const {
  List<Vector3> samples;
  int count = points.Count(), spans = isClosed ? count : count - 1;
  // Neighbours past the ends wrap around on a closed curve and repeat the end point on an open
  // one: with 4 points, index -1 gives 3 or 0.
  auto at = [&](int i) { return points[isClosed ? (i + count) % count : std::clamp(i, 0, count - 1)]; };
  for (int i = 0; i < spans; ++i)
    for (int step = 0; step < std::max(1, sampleRate); ++step) {
      float t = static_cast<float>(step) / static_cast<float>(std::max(1, sampleRate));
      Vector3 a = at(i - 1), b = at(i), c = at(i + 1), d = at(i + 2);
      // A Catmull-Rom span: t = 0 gives b and t = 1 would give c, so the curve passes through its
      // points.
      samples.push_back(
          (b * 2 + (c - a) * t + (a * 2 - b * 5 + c * 4 - d) * (t * t) + (b * 3 - a - c * 3 + d) * (t * t * t)) * 0.5f);
    }
  // Spans leave out their end, so it is added here: 3 open points at rate 10 give 2 * 10 + 1 = 21
  // samples.
  if (count > 0) samples.push_back(isClosed ? points[0] : points[count - 1]);
  return samples;
}

float Spline::Length(double from, double to) const {
  auto samples = Samples();
  double whole = 0;
  for (int i = 1; i < samples.Count(); ++i) whole += (samples[i] - samples[i - 1]).Length();
  return static_cast<float>(whole * (to - from));
}

SplineSample Spline::Evaluate(double percent) const {
  auto samples = Samples();
  if (samples.Count() < 2) return {samples.empty() ? Vector3() : samples[0], {}, 0};
  double left = std::clamp(percent, 0.0, 1.0) * Length();
  for (int i = 1; i < samples.Count(); ++i) {
    Vector3 way = samples[i] - samples[i - 1];
    float length = way.Length();
    // The last piece also takes what rounding leaves over, and the share below is capped at 1.
    if (left > length && i + 1 < samples.Count()) {
      left -= length;
      continue;
    }
    float share = length > 0 ? static_cast<float>(std::min(left / length, 1.0)) : 0;
    return {samples[i - 1] + way * share, length > 0 ? Vector3{-way.y, way.x, 0} / length : Vector3(),
            std::clamp(percent, 0.0, 1.0)};
  }
  return {};
}

SplineSample Spline::Project(Vector3 point) const {
  auto samples = Samples();
  double length = Length(), passed = 0, nearestAt = 0;
  float nearest = 1e30f;
  for (int i = 0; i < samples.Count(); ++i) {
    if (i > 0) passed += (samples[i] - samples[i - 1]).Length();
    if (float distance = (samples[i] - point).Length(); distance < nearest) nearest = distance, nearestAt = passed;
  }
  return Evaluate(length > 0 ? nearestAt / length : 0);
}

}  // namespace engine
