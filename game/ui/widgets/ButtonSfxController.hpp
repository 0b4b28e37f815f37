#pragma once
#include "engine/scene/Component.hpp"

namespace Core::UI {

// How a button answers a tap: a sound and a short pulse. Its object must not be scaled by anything else.
class ButtonSfxController : public Component {
 public:
  void PlayEffect();
  static void PlayEffect(Ref<SceneObject> place, Vector2 startScale, bool playSound, float pulseAmount);
  // Of a locked one.
  static void PlayInactiveEffect(Ref<SceneObject> place, Vector2 startScale, bool playSound, float pulseAmount);

  void OnEnabled() override;
  void OnStarted() override;

 private:
  Vector3 cachedScale{1, 1, 1};
  float pulseAmount = 1.1f;
  bool resetOnEnable = true, playSoundOnClick = true;

  COMPONENT(ButtonSfxController, Component)
};

}  // namespace Core::UI
