#pragma once
#include "engine/core/Vectors.hpp"

namespace engine {

enum class Orientation { Unknown, Portrait, UpsideDown, Left, Right, FaceUp, FaceDown };

// How the phone is held. On a desktop keys stand for it.
namespace Device {

// In g: upright (0, -1, 0), rolled left (-1, 0, 0), face up (0, 0, -1).
inline Vector3 acceleration{0, -1, 0};
inline Orientation orientation = Orientation::Portrait;
inline constexpr bool HasGyroscope = false;

// Turns the phone as if it were held so.
void Hold(Orientation as);
// A short jerk; the orientation stays.
void Shake();
// The frame's step.
void Frame();

}  // namespace Device

}  // namespace engine
