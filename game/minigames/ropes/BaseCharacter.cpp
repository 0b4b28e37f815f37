/*
 * Takes a person through one attempt, from hanging on a rope to landing, fighting and being put
 * back. Collisions come in at OnCollided, which sorts them by tag; ground leads to the virtual
 * FreedFromRope, whose overrides stand the person up and raise an event for the level. Initialize
 * must have run before anything else, as it finds the skeleton and notes the place to which
 * RestartCharacter returns.
 */
#include "game/minigames/ropes/BaseCharacter.hpp"

#include "engine/animation/Tween.hpp"
#include "engine/physics2d/Collider.hpp"
#include "game/foundation/UtilityExtensions.hpp"

FIELDS(BaseCharacter)
FIELDS(FemaleCharacterBehaviour)
FIELDS(MaleCharacterBehaviour)

void BaseCharacter::Initialize() {
  skeleton = object->GetDown<Skeleton>(WithInactive);
  if (skeleton) skeleton->Initialize();
  shadow = object->Child("Shadow");
  _initialPos = object->LocalPosition();
}

void BaseCharacter::PlayAnim(const std::string& indexName, bool isLooping) {
  LogOf(*this).Info("Trying to play anim + " + indexName);
  if (skeleton) skeleton->SetAnimation(0, indexName, isLooping);
}

// Also ends a fight, and the run to it.
void BaseCharacter::RestartCharacter() {
  // Goes before the position is put back, because a run still alive would go on moving him away
  // from it.
  Tweens::KillAll(object);
  // Undoes the freeze that RunTowardsBrideAndFight puts on the lady.
  object->Get<Body2D>()->freezeX = false;
  object->SetLocalPosition(_initialPos);
  if (shadow) shadow->SetActive(false);
  PlayAnim("idle", true);
}

void BaseCharacter::OnCollided(Ref<Collider> other) {
  if (other->object->tag == "Ground") FreedFromRope();
  else if (other->object->tag == "Seat") Stand();
  else if (other->object->Get<BaseCharacter>()) StepAside(other->object->WorldPosition());
}

// Nobody stays on another's head. There is always room towards the middle.
void BaseCharacter::StepAside(Vector3 from) {
  constexpr float Speed = 2;
  Vector3 place = object->WorldPosition();
  // Only the upper one of the two is pushed, and x = 0 counts as the middle: at x = 1.5 the speed
  // changes by -2, at x = -1.5 or exactly 0 by +2.
  if (place.y > from.y) object->Get<Body2D>()->velocity.x += place.x > 0 ? -Speed : Speed;
}

void BaseCharacter::FreedFromRope() {
  LogOf(*this).Info("Ground touched");
  if (shadow) shadow->SetActive(true);
}

void BaseCharacter::Stand() { PlayAnim("idle_stand", true); }

void FemaleCharacterBehaviour::FreedFromRope() {
  BaseCharacter::FreedFromRope();
  Stand();
  OnFemaleTouchedGround.Raise(this);
}

void MaleCharacterBehaviour::Initialize() {
  BaseCharacter::Initialize();
  PlayAnim("idle", true);
}

void MaleCharacterBehaviour::FreedFromRope() {
  BaseCharacter::FreedFromRope();
  Stand();
  // Raised last, since the listener may start his run to a lady at once, and a later Stand would
  // replace the run animation.
  OnMaleTouchedGround.Raise(this);
}

void MaleCharacterBehaviour::RunTowardsBrideAndFight(Ref<FemaleCharacterBehaviour> female) {
  constexpr float RunTime = 0.5f;
  PlayAnim("run", true);
  female->object->Get<Body2D>()->freezeX = true;  // he doesn't push her away
  // Her position is read once, at the start of the run; the freeze above keeps her x from changing
  // meanwhile.
  Tweens::MoveLocal(object, female->object->LocalPosition(), RunTime)->OnComplete([this, female] {
    OnMaleStartedFighting.Raise(object);
    PlayAnim("stun", true);
    if (female) female->StartFightingAnim();
  });
}
