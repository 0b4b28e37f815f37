#pragma once
#include "engine/touch/Device.hpp"

enum class DeviceRoll { RolledLeft, NotRolled, RolledRight, RolledUpsideDown };
enum class DeviceDirection { FaceUpwards, FaceSide, FaceDownwards };

// How the player holds the phone, read from where gravity pulls. A sensitivity of 0 accepts the most, then up to 1 the
// phone must be held ever more exactly.
namespace GyroUtility {

engine::Orientation GetOrientationFromAccelerometer(float sensitivity);

// In a known way, but in neither of these.
bool IsHeldOtherwise(engine::Orientation way, engine::Orientation otherWay = engine::Orientation::Unknown);

inline bool IsNotRolled(float s) { return GetOrientationFromAccelerometer(s) == engine::Orientation::Portrait; }
inline bool IsRolledLeft(float s) { return GetOrientationFromAccelerometer(s) == engine::Orientation::Left; }
inline bool IsRolledRight(float s) { return GetOrientationFromAccelerometer(s) == engine::Orientation::Right; }
inline bool IsRolledUpsideDown(float s) {
  return GetOrientationFromAccelerometer(s) == engine::Orientation::UpsideDown;
}
inline bool IsFacedUpwards(float s) { return GetOrientationFromAccelerometer(s) == engine::Orientation::FaceUp; }
inline bool IsFacedDownwards(float s) { return GetOrientationFromAccelerometer(s) == engine::Orientation::FaceDown; }
inline bool IsFacedToTheSide(float s) { return !IsFacedUpwards(s) && !IsFacedDownwards(s); }

DeviceRoll CurrentDeviceRoll();
DeviceDirection CurrentDeviceDirection();

}  // namespace GyroUtility
