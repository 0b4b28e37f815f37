/*
 * Swings the scale between two factors and turns round after each _loopDuration.
 */
#include "game/ui/widgets/PulseAnimController.hpp"

#include "engine/time/Time.hpp"

namespace Core::UI::Utility {

FIELDS(PulseAnimController, _upScaleMultiplier, _downScaleMultiplier, _loopDuration)

void PulseAnimController::OnFrame() {
  time += Time::dt;
  if (time > _loopDuration) time = 0, isGrowing = !isGrowing;
  float share = time / _loopDuration;
  // A quarter into the way back, factors of 1 and 1.1 give 1.075.
  SetScale(Lerp(_downScaleMultiplier, _upScaleMultiplier, isGrowing ? share : 1 - share));
}

}  // namespace Core::UI::Utility
