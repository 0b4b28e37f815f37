/*
 * Carries a knife through one flight and tells the KnifeHitController how it ended.
 * SetGameController must come before the first contact, since both endings report through it.
 */
#include "game/minigames/knives/KnifeBehaviour.hpp"

#include "game/minigames/knives/KnifeHitController.hpp"

FIELDS(KnifeBehaviour, throwForce, splinters)

void KnifeBehaviour::Throw() {
  auto body = object->Get<Body2D>();
  body->type = BodyType::Dynamic;
  body->AddImpulse(throwForce);
  body->gravityScale = 1;
}

void KnifeBehaviour::OnCollided(Ref<Collider> other) {
  constexpr float Fall = -2, Spin = 260;
  // The flag is cleared while it is read, so later contacts of the same knife report nothing.
  if (!std::exchange(isActive, false)) return;
  if (other->object->tag == KnifeHit::LogTag) return StickIn(other->object);
  if (other->object->tag != KnifeHit::KnifeTag) return;
  auto body = object->Get<Body2D>();
  body->velocity.y = Fall, body->freezeRotation = false, body->angularVelocity = Spin;
  GameController->OnKnifeStruck();
}

// From now on only the handle is in the way of others.
void KnifeBehaviour::StickIn(Ref<SceneObject> log) {
  constexpr float HandleMiddle = -0.4f, HandleLength = 1.2f;
  if (splinters) splinters->Play();
  auto body = object->Get<Body2D>();
  body->velocity = {}, body->type = BodyType::Kinematic;
  // It keeps the place and angle in which it hit, and from here on turns with the log.
  object->SetParent(log, Keep::World);
  auto box = object->Get<BoxCollider>();
  // The box now reaches from -0.4 - 0.6 = -1 to -0.4 + 0.6 = 0.2.
  box->offset.y = HandleMiddle, box->size.y = HandleLength;
  GameController->OnKnifeStuck(this);
}
