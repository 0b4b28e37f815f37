/*
 * Opens a lid over a hole by letting its body fall a short way and then hiding it.
 */
#include "game/minigames/screws/HintLidController.hpp"

#include "engine/core/Needed.hpp"
#include "game/minigames/worlds/Feel.hpp"

FIELDS(HintLidController, (_hintImage, Needed()), (_rwImage, Needed()))

void HintLidController::Initialize(bool isRwType) {
  // An opened lid stays open: setting it up again must neither stop its fall nor show it.
  if (_isUnlocked) return;
  _hintImage->SetActive(!isRwType);
  _rwImage->SetActive(isRwType);
  object->Get<Body2D>()->type = BodyType::Kinematic;
  object->SetActive(true);
}

void HintLidController::Unlock(bool delayUnlock) {
  constexpr float Delay = 0.5f;
  _isUnlocked = true;
  drop.Stop();
  drop = Start(Drop(delayUnlock ? Delay : 0));
}

// One that was hidden while it opened goes on.
void HintLidController::OnEnabled() {
  if (_isUnlocked) Unlock(true);
}

Routine HintLidController::Drop(float delay) {
  constexpr float DropHeight = 1;
  co_await Seconds{delay};
  Feel::Sound("Pop");
  object->Get<Body2D>()->type = BodyType::Dynamic;
  // Measured once the wait is over: from height 3 the lid goes on falling until 2.
  float end = object->WorldPosition().y - DropHeight;
  while (object->WorldPosition().y > end) co_await FixedStep{};
  object->SetActive(false);
}
