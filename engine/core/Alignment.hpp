#pragma once

namespace engine {

// Where a text or a row of things stands in its room: three rows of three.
enum class Alignment {
  UpperLeft,
  UpperCentre,
  UpperRight,
  MiddleLeft,
  MiddleCentre,
  MiddleRight,
  LowerLeft,
  LowerCentre,
  LowerRight
};

}  // namespace engine
