#pragma once
#include "engine/physics2d/Collider.hpp"
#include "game/minigames/puzzle/PuzzleUIDragInput.hpp"

// Throws shapes out to the right: those with a cell that has the target's tag.
class ExitGateBehaviour : public Component {
 public:
  engine::Event<Ref<SceneObject>> Caught, Exited;

  // Leaves what it has caught where it is.
  void Reset() { flying.clear(); }

  void OnTriggerEntered(Ref<Collider> other) override;
  void OnDisabled() override { Reset(); }

 private:
  Routine ThrowOut(Ref<SceneObject> shape);

  std::string targetTag = "Target";
  float throwSpeed = 1800, offscreenPaddingPx = 120, maxThrowTime = 1.25f;
  List<Ref<SceneObject>> flying;

  COMPONENT(ExitGateBehaviour, Component)
};
