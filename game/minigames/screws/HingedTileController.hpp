#pragma once
#include "engine/physics2d/Collider.hpp"
#include "game/minigames/screws/HoledTileController.hpp"

// A plank, plate or toy that hangs from its screws. Without any it falls off.
class HingedTileController : public HoledTileController {
 public:
  List<int> HolesOnBoard;  // through which it is screwed on in the beginning
  Ref<Collider> ColliderComp;

  Ref<Body2D> Body() const { return _body2D; }

  void OnCreated() override;
  void OnPhysicsStep() override;

 private:
  float _gravityModifierPercentage = 0.01f;  // of its weight: what hangs from one screw never rests balanced
  Vector3 _gravityModifier;
  Ref<Body2D> _body2D;

  COMPONENT(HingedTileController, HoledTileController)
};
