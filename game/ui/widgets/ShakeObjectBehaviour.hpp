#pragma once
#include "engine/scene/Component.hpp"

namespace Core::UI::Utility {

// Shakes its object when something went wrong.
class ShakeObjectBehaviour : public Component {
 public:
  // The callback may be none.
  void ShakeTransform(std::function<void()> callback);

 private:
  Vector3 shakeDirection;
  float shakePower = 0, shakeDuration = 0;  // seconds

  COMPONENT(ShakeObjectBehaviour, Component)
};

}  // namespace Core::UI::Utility
