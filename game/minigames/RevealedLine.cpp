/*
 * Cuts a visible piece out of a polyline and converts between places and shares of its length.
 * Show writes the inherited points from way, so it has to be called again after way has changed.
 */
#include "game/minigames/RevealedLine.hpp"

#include <limits>

FIELDS(RevealedLine, way, Length)

float RevealedLine::Length() const {
  float length = 0;
  for (int i = 1; i < way.Count(); ++i) length += (way[i] - way[i - 1]).Length();
  return length;
}

void RevealedLine::Show(float from, float to) {
  points.clear();
  if (to <= from || way.empty()) return;
  float length = Length(), passed = 0;
  points.Add(PlaceAt(from));
  for (int i = 1; i < way.Count(); ++i) {
    passed += (way[i] - way[i - 1]).Length();
    // Corners strictly inside only, as PlaceAt gives both ends. With corners at 0, 10 and 20 on a
    // straight line, 0.25 to 0.75 shows 5, 10 and 15.
    if (passed > from * length && passed < to * length) points.Add(way[i]);
  }
  points.Add(PlaceAt(to));
}

Vector2 RevealedLine::PlaceAt(float share) const {
  float left = Clamp(share, 0, 1) * Length();
  for (int i = 1; i < way.Count(); ++i) {
    float length = (way[i] - way[i - 1]).Length();
    // Repeated points make a step without length, which must not be divided by.
    if (left <= length && length > 0) return Lerp(way[i - 1], way[i], left / length);
    left -= length;
  }
  // Reached when rounding leaves a little over or there is just one point. The way must not be
  // empty.
  return way.back();
}

float RevealedLine::ShareNearestTo(Vector2 place) const {
  float best = std::numeric_limits<float>::max(), share = 0, passed = 0;
  for (int i = 1; i < way.Count(); ++i) {
    Vector2 step = way[i] - way[i - 1], to = place - way[i - 1];
    float length = step.Length();
    if (length <= 0) continue;
    float along = Clamp((to.x * step.x + to.y * step.y) / length, 0, length);
    float distance = (to - step * (along / length)).Length();
    if (distance < best) best = distance, share = passed + along;
    passed += length;
  }
  // A way without length has no shares, so the answer is 0.
  return passed > 0 ? share / passed : 0;
}
