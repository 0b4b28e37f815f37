/*
 * Stands in for the phone's accelerometer: Hold sets the gravity of a pose, and Shake starts a
 * countdown during which Frame shows a fixed force instead.
 */
#include "engine/touch/Device.hpp"

#include "engine/core/Table.hpp"
#include "engine/time/Time.hpp"

namespace engine {

ENUMERATION(Orientation, Unknown, Portrait, UpsideDown, Left, Right, FaceUp, FaceDown)

namespace {

constexpr Vector2 ShakeForce{0.6f, 3.5f};
constexpr float ShakeTime = 0.1f;
float shakeLeft = 0;
bool isShaking = false;

Vector3 GravityOf(Orientation held) {
  switch (held) {
    case Orientation::UpsideDown: return {0, 1, 0};
    case Orientation::Left: return {-1, 0, 0};
    case Orientation::Right: return {1, 0, 0};
    case Orientation::FaceUp: return {0, 0, -1};
    case Orientation::FaceDown: return {0, 0, 1};
    default: return {0, -1, 0};
  }
}

}  // namespace

void Device::Hold(Orientation as) {
  orientation = as;
  // During a shake only the orientation is noted; Frame sets its gravity when the jerk is over.
  if (!isShaking) acceleration = GravityOf(as);
}

// Another shake restarts the countdown; the times don't add up.
void Device::Shake() { shakeLeft = ShakeTime; }

void Device::Frame() {
  if (shakeLeft > 0) {
    isShaking = true;
    acceleration = ShakeForce;
    shakeLeft -= Time::unscaledDt;
  } else if (isShaking) {
    isShaking = false;
    acceleration = GravityOf(orientation);
  }
}

}  // namespace engine
