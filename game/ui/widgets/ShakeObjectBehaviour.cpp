/*
 * Punches the object's position along shakeDirection times shakePower, and calls back when the
 * tween completes, if a callback was given.
 */
#include "game/ui/widgets/ShakeObjectBehaviour.hpp"

#include "engine/animation/Tween.hpp"

namespace Core::UI::Utility {

FIELDS(ShakeObjectBehaviour, shakeDirection, shakePower, shakeDuration)

void ShakeObjectBehaviour::ShakeTransform(std::function<void()> callback) {
  auto shaking = Tweens::PunchPosition(object, shakeDirection * shakePower, shakeDuration);
  if (callback) shaking->OnComplete(std::move(callback));
}

}  // namespace Core::UI::Utility
