/*
 * Moves a screw in two parts: the collider jumps to the target at once, and the visible screw
 * glides after it for half a second, then closes.
 */
#include "game/minigames/screws/ScrewController.hpp"

#include "engine/core/Needed.hpp"
#include "engine/time/Time.hpp"
#include "game/minigames/worlds/Feel.hpp"

FIELDS(ScrewController, (ColliderComp, Needed()), (_animatorComp, Needed()), (_head, Needed()), (_pin, Needed()),
       _headLooks, _pinLooks)

void ScrewController::OnCreated() {
  ColliderComp->object->SetLocalPosition({});
  _animatorComp->object->SetLocalPosition({});
}

void ScrewController::SetLook(int number) {
  // An empty list would divide by zero below. With 3 looks, number 4 wraps to look 1.
  if (_headLooks.empty() || _headLooks.Count() != _pinLooks.Count()) return;
  _head->sprite = _headLooks[number % _headLooks.Count()];
  _pin->sprite = _pinLooks[number % _pinLooks.Count()];
}

void ScrewController::SetOpen(bool isOpen) {
  static const int Open = Animator::Id("Open");
  _animatorComp->SetBool(Open, isOpen);
  Feel::Vibrate(Feel::UIVibrationType::Medium);
}

// One that was hidden on its way goes on.
void ScrewController::OnEnabled() {
  // The collider already stands at the target, so its place tells where to go; the glide gets its
  // full time again.
  if (isCarried) _screwRoutine = Start(Carry(ColliderComp->object->WorldPosition()));
}

void ScrewController::CarryScrew(Vector3 targetPosition) {
  _screwRoutine.Stop();
  isCarried = true, staysOpen = false;
  _screwRoutine = Start(Carry(targetPosition));
}

Routine ScrewController::Carry(Vector3 targetPosition) {
  constexpr float Duration = 0.5f;
  auto seen = _animatorComp->object;
  Vector3 start = seen->WorldPosition();
  ColliderComp->object->SetWorldPosition(targetPosition);
  for (float elapsed = 0; elapsed < Duration;) {
    elapsed += Time::dt;
    seen->SetWorldPosition(Lerp(start, targetPosition, std::min(elapsed / Duration, 1.0f)));
    co_await NextFrame{};
  }
  isCarried = false;
  // StartUnscrewAnim during the glide sets staysOpen, and closing here would undo that lift.
  if (!staysOpen) StartScrewAnim();
}
