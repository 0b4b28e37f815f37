#pragma once
#include "engine/scene/Component.hpp"

namespace Core::UI::Utility {

// Wobbles now and then, so that the player looks there.
class PromotionAnimController : public Component {
 public:
  void OnStarted() override;

 private:
  bool _isPulsing = false;
  float _pulsingScale = 1.1f;

  COMPONENT(PromotionAnimController, Component)
};

}  // namespace Core::UI::Utility
