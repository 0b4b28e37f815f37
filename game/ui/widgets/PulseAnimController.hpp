#pragma once
#include "engine/scene/Component.hpp"

namespace Core::UI::Utility {

// Grows and shrinks without end.
class PulseAnimController : public Component {
 public:
  void OnFrame() override;
  void OnEnabled() override { SetScale(1); }
  void OnDisabled() override { SetScale(1); }

 private:
  void SetScale(float scale) { object->localScale = {scale, scale, object->localScale.z}; }

  float _upScaleMultiplier = 1.1f, _downScaleMultiplier = 1, _loopDuration = 1;  // seconds of one way
  float time = 0;
  bool isGrowing = true;

  COMPONENT(PulseAnimController, Component)
};

}  // namespace Core::UI::Utility
