/*
 * Gives a plank a frictionless surface and a slight steady push to the right, and switches it off
 * once it has fallen below the ground height.
 */
#include "game/minigames/screws/HingedTileController.hpp"

#include "game/minigames/worlds/Feel.hpp"

FIELDS(HingedTileController, HolesOnBoard, ColliderComp, _gravityModifierPercentage)

void HingedTileController::OnCreated() {
  constexpr float Gravity = -9.81f;
  _body2D = object->Get<Body2D>();
  if (!ColliderComp) ColliderComp = object->Get<Collider>();
  auto smooth = New<PhysicsMaterial>();
  smooth->friction = 0;
  if (ColliderComp) ColliderComp->material = smooth;
  if (!_body2D) return;
  _body2D->material = smooth;
  // Worked out once, so a later change of mass isn't followed. At mass 2 the push is 0.01 * 9.81 *
  // 2 = 0.196 to the right.
  _gravityModifier = Vector3(1, 0) * (_gravityModifierPercentage * -Gravity * _body2D->mass);
}

void HingedTileController::OnPhysicsStep() {
  constexpr float Ground = -22;  // of the box that catches everything
  if (!_body2D) return;
  _body2D->AddForce(_gravityModifier);
  if (object->LocalPosition().y > Ground) return;
  Feel::Sound("KnockWood");
  object->SetActive(false);
}
