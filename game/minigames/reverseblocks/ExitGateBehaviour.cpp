/*
 * Pushes a caught shape out to the right frame by frame, then switches it off and raises Exited.
 * The list flying keeps a shape with several target cells from being thrown twice. It is also the
 * stop sign: when Reset has emptied it, the routine ends without Exited.
 */
#include "game/minigames/reverseblocks/ExitGateBehaviour.hpp"

#include "engine/animation/Tween.hpp"
#include "engine/app/Screen.hpp"
#include "engine/time/Time.hpp"

FIELDS(ExitGateBehaviour, targetTag, throwSpeed, offscreenPaddingPx, maxThrowTime)

void ExitGateBehaviour::OnTriggerEntered(Ref<Collider> other) {
  auto shape = other && other->object->tag == targetTag ? other->object->Parent() : nullptr;
  if (!shape || flying.Contains(shape)) return;
  flying.Add(shape);
  Start(ThrowOut(shape));
}

// Also while the game is slowed down. One that gets stuck counts as gone in the end.
Routine ExitGateBehaviour::ThrowOut(Ref<SceneObject> shape) {
  constexpr float BoostTime = 0.12f, Boost = 1.35f;
  if (auto input = shape->GetUp<PuzzleUIDragInput>()) input->Release(shape);
  // Has to follow Release, whose listeners may start a tween that snaps the shape to the grid and
  // would pull against the throw.
  Tweens::KillAll(shape);
  if (auto body = shape->Get<Body2D>()) {
    body->type = BodyType::Static;
    body->velocity = {};
    body->angularVelocity = 0;
  }
  Caught.Raise(shape);
  float edge = static_cast<float>(Screen::width) + offscreenPaddingPx;
  auto isFlying = [&] { return shape && flying.Contains(shape); };
  for (float t = 0; t < maxThrowTime && isFlying() && shape->WorldPosition().x <= edge; t += Time::unscaledDt) {
    shape->anchoredPosition.x += throwSpeed * (t < BoostTime ? Boost : 1) * Time::unscaledDt;
    co_await NextFrame{};
  }
  if (!isFlying()) co_return;
  flying.Remove(shape);
  // Switched off before the event, since a listener may look for the shapes that are still active,
  // as AnimalsLeft does.
  shape->SetActive(false);
  Exited.Raise(shape);
}
