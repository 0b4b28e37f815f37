/*
 * Turns its object about the z axis, by the speed times the frame's length, so the frame rate
 * doesn't matter.
 */
#include "game/ui/widgets/RotateAnimController.hpp"

#include "engine/time/Time.hpp"

namespace Core::UI::Utility {

FIELDS(RotateAnimController, _rotateSpeed, _rotateLeft)

void RotateAnimController::OnFrame() {
  auto angles = object->LocalAngles();
  angles.z += (_rotateLeft ? -_rotateSpeed : _rotateSpeed) * Time::dt;
  object->SetLocalAngles(angles);
}

}  // namespace Core::UI::Utility
