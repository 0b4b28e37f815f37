#pragma once
#include "engine/core/Table.hpp"

namespace engine {

struct CurveKey {
  float time = 0, value = 0, in = 0, out = 0;  // slopes
  bool operator==(const CurveKey&) const = default;
};

// A smooth line through keys, level outside them.
float ValueAt(const List<CurveKey>& keys, float time);

struct Curve {
  List<CurveKey> keys{{0, 0, 0, 0}, {1, 1, 0, 0}};
  float At(float time) const { return ValueAt(keys, time); }
  bool operator==(const Curve&) const = default;
};

enum class Ease {
  OutQuad,
  Linear,
  InSine,
  OutSine,
  InOutSine,
  InQuad,
  InOutQuad,
  InCubic,
  OutCubic,
  InCirc,
  OutCirc,
  InBack,
  OutBack,
  Smooth
};

// How far a movement is after a share of its time.
float Eased(Ease ease, float share);

}  // namespace engine
