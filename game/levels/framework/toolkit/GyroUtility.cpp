/*
 * Reads the phone's pose from the acceleration: one axis must carry nearly all of gravity while
 * the other two stay small. Poses in between are Unknown. The roll alone comes from the device's
 * own orientation instead.
 */
#include "game/levels/framework/toolkit/GyroUtility.hpp"

#include <cmath>

using namespace engine;

Orientation GyroUtility::GetOrientationFromAccelerometer(float sensitivity) {
  constexpr float Still = 0.5f;
  // A sensitivity of 0.5 asks for more than 0.75 along the axis, 1 for more than 1, and 0 for more
  // than 0.8.
  float least = sensitivity > 0 ? 0.5f + 0.5f * sensitivity : 0.8f;
  auto [x, y, z] = Device::acceleration;
  // As the least is above this limit, no two poses can hold at once, and the order of the tests
  // doesn't matter.
  auto isStill = [](float a, float b) { return std::abs(a) < Still && std::abs(b) < Still; };
  auto held = Orientation::Unknown;
  if (isStill(x, y) && z < -least) held = Orientation::FaceUp;
  else if (isStill(x, y) && z > least) held = Orientation::FaceDown;
  if (isStill(x, z) && y < -least) held = Orientation::Portrait;
  else if (isStill(x, z) && y > least) held = Orientation::UpsideDown;
  if (isStill(y, z) && x < -least) held = Orientation::Left;
  else if (isStill(y, z) && x > least) held = Orientation::Right;
  return held;
}

bool GyroUtility::IsHeldOtherwise(Orientation way, Orientation otherWay) {
  auto now = GetOrientationFromAccelerometer(0);
  // Unknown doesn't count, so a phone on its way between two poses isn't yet held otherwise.
  return now != Orientation::Unknown && now != way && now != otherWay;
}

DeviceRoll GyroUtility::CurrentDeviceRoll() {
  switch (Device::orientation) {
    case Orientation::UpsideDown: return DeviceRoll::RolledUpsideDown;
    case Orientation::Left: return DeviceRoll::RolledLeft;
    case Orientation::Right: return DeviceRoll::RolledRight;
    // Lying flat or unknown counts as not rolled, too.
    default: return DeviceRoll::NotRolled;
  }
}

DeviceDirection GyroUtility::CurrentDeviceDirection() {
  constexpr float Sensitivity = 0.5f;
  if (IsFacedUpwards(Sensitivity)) return DeviceDirection::FaceUpwards;
  return IsFacedDownwards(Sensitivity) ? DeviceDirection::FaceDownwards : DeviceDirection::FaceSide;
}
