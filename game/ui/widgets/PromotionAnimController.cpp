/*
 * Starts an endless wobble and, if _isPulsing is set, an endless pulse beside it. Each is a
 * sequence of its own, so their rhythms are independent: the wobble repeats every 3 seconds, rest
 * included, the pulse every 2.
 */
#include "game/ui/widgets/PromotionAnimController.hpp"

#include "engine/animation/Tween.hpp"

namespace Core::UI::Utility {

FIELDS(PromotionAnimController, _isPulsing, _pulsingScale)

namespace {

constexpr float WobbleAngle = 10, WobbleSeconds = 1, RestSeconds = 2, PulseSeconds = 1;
constexpr int Swings = 8;

}  // namespace

void PromotionAnimController::OnStarted() {
  Sequence::Make(this)
      ->Append(Tweens::PunchRotation(object, {0, 0, WobbleAngle}, WobbleSeconds, Swings))
      ->AppendInterval(RestSeconds)
      ->SetLoops(-1);
  if (!_isPulsing) return;
  // Ends at 1 again, so that the next loop starts without a jump.
  Sequence::Make(this)
      ->Append(Tweens::ScaleFlat(object, {_pulsingScale, _pulsingScale}, PulseSeconds))
      ->Append(Tweens::ScaleFlat(object, {1, 1}, PulseSeconds))
      ->SetLoops(-1);
}

}  // namespace Core::UI::Utility
