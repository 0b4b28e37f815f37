/*
 * Runs a wolf's attack in stages: a puff, a moment out of sight at scale zero, a return beside the
 * rabbit, then a tween onto it that calls onComplete at its end. Init has to come before
 * StartMoving and ResetPosition, as it finds the mover and stores the place and scale they use.
 */
#include "game/minigames/zones/Wolf.hpp"

FIELDS(WolfMover, _teleportParticle, _arrivalDistance)
FIELDS(Wolf, _animation)

void WolfMover::Move(Ref<SceneObject> rabbit, Vector3 initScale, std::function<void()> onComplete) {
  StopMove();
  _rabbit = rabbit, _initScale = initScale;
  move = Start(MoveCo(std::move(onComplete)));
}

Routine WolfMover::MoveCo(std::function<void()> onComplete) {
  constexpr float Pause = 0.25f, RunTime = 0.5f;
  if (_teleportParticle) _teleportParticle->Play();
  co_await Seconds{Pause};
  object->localScale = {};
  co_await Seconds{Pause};
  object->localScale = {std::fabs(_initScale.x), _initScale.y, _initScale.z};  // looking left, at the rabbit
  object->SetWorldPosition(_rabbit->WorldPosition() + Vector3{_arrivalDistance, 0});
  co_await Seconds{Pause};
  _currentTween = Tweens::Move(object, _rabbit->WorldPosition(), RunTime)->OnComplete(std::move(onComplete));
}

void WolfMover::StopMove() {
  move.Stop();
  // The run is a tween that outlives the routine that started it, so stopping the routine alone
  // would let the wolf run on and onComplete still be called.
  if (auto tween = std::exchange(_currentTween, nullptr)) tween->Kill();
}

void Wolf::Init() {
  _initPosition = object->WorldPosition(), _initScale = object->localScale;
  _wolfMover = object->Get<WolfMover>();
}

void Wolf::StartMoving(Ref<SceneObject> desiredRabbit, std::function<void()> onComplete) {
  _wolfMover->Move(desiredRabbit, _initScale, std::move(onComplete));
}

void Wolf::ResetPosition() {
  _wolfMover->StopMove();
  object->SetWorldPosition(_initPosition);
  object->localScale = _initScale;
}

void Wolf::Play(const std::string& animation) {
  _animation->Initialize();
  _animation->SetAnimation(1, animation, true);
}
