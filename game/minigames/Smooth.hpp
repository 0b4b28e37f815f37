#pragma once
#include "engine/core/Vectors.hpp"

// 0 to 1, slow at both ends; what lies outside is held to them.
inline float SmoothStep(float share) {
  share = Clamp(share, 0, 1);
  return share * share * (3 - 2 * share);
}

// How far a value has come from one number to another, 0 to 1. Nothing lies between equal ones.
inline float ShareBetween(float from, float to, float value) {
  return from == to ? 0 : Clamp((value - from) / (to - from), 0, 1);
}
