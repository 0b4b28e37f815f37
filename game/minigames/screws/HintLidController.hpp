#pragma once
#include "engine/physics2d/Collider.hpp"

// Covers a hole until the player gets a hint for it.
class HintLidController : public Component {
 public:
  // Whether a video opens it.
  void Initialize(bool isRwType);
  void Unlock(bool delayUnlock);

  void OnEnabled() override;

 private:
  Routine Drop(float delay);

  Ref<SceneObject> _hintImage, _rwImage;
  bool _isUnlocked = false;
  Handle drop;

  COMPONENT(HintLidController, Component)
};
