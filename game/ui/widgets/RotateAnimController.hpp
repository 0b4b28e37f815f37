#pragma once
#include "engine/scene/Component.hpp"

namespace Core::UI::Utility {

// Turns without end.
class RotateAnimController : public Component {
 public:
  void OnFrame() override;

 private:
  float _rotateSpeed = 20;  // degrees a second
  bool _rotateLeft = false;

  COMPONENT(RotateAnimController, Component)
};

}  // namespace Core::UI::Utility
