/*
 * Computes values from keys for clips and curves, and the eased share of a movement for tweens of
 * all sorts.
 */
#include "engine/animation/Curve.hpp"

#include <cmath>

namespace engine {

RECORD(CurveKey, time, value, in, out)
RECORD(Curve, keys)
ENUMERATION(Ease, OutQuad, Linear, InSine, OutSine, InOutSine, InQuad, InOutQuad, InCubic, OutCubic, InCirc, OutCirc,
            InBack, OutBack, Smooth)

float ValueAt(const List<CurveKey>& keys, float time) {
  if (keys.empty()) return 0;
  // Past these two tests the time lies strictly between the first and last key, so the search
  // below ends. The keys must be in order of time.
  if (time <= keys.front().time) return keys.front().value;
  if (time >= keys.back().time) return keys.back().value;
  size_t next = 1;
  while (keys.data()[next].time < time) ++next;
  auto &a = keys.data()[next - 1], &b = keys.data()[next];
  // Slopes are per unit of time, so they are scaled by the length. It is above 0, since a lies
  // before the time and b does not. With level slopes, half the time gives half the way.
  float length = b.time - a.time, t = (time - a.time) / length, t2 = t * t, t3 = t2 * t;
  return (2 * t3 - 3 * t2 + 1) * a.value + (t3 - 2 * t2 + t) * length * a.out + (3 * t2 - 2 * t3) * b.value +
         (t3 - t2) * length * b.in;
}

float Eased(Ease ease, float p) {
  constexpr float Pi = 3.14159265f, Overshoot = 1.70158f;
  if (p <= 0 || p >= 1) return p <= 0 ? 0 : 1;  // exactly
  float q = 1 - p;
  switch (ease) {
    case Ease::Linear: return p;
    case Ease::InSine: return 1 - std::cos(p * Pi / 2);
    case Ease::OutSine: return std::sin(p * Pi / 2);
    case Ease::InOutSine: return (1 - std::cos(p * Pi)) / 2;
    case Ease::InQuad: return p * p;
    case Ease::OutQuad: return 1 - q * q;
    case Ease::InOutQuad: return p < 0.5f ? 2 * p * p : 1 - 2 * q * q;
    case Ease::InCubic: return p * p * p;
    case Ease::OutCubic: return 1 - q * q * q;
    case Ease::InCirc: return 1 - std::sqrt(1 - p * p);
    case Ease::OutCirc: return std::sqrt(1 - q * q);
    // Draws back first: at 0.5 it gives about -0.088, so callers must bear values outside 0 to 1.
    case Ease::InBack: return p * p * ((Overshoot + 1) * p - Overshoot);
    case Ease::OutBack: return 1 - q * q * ((Overshoot + 1) * q - Overshoot);
    case Ease::Smooth: return p * p * (3 - 2 * p);
  }
  return p;
}

}  // namespace engine
