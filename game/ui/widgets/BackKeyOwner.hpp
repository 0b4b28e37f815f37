#pragma once
#include "engine/scene/Component.hpp"

namespace Core::UI {

// Keeps the back button from the screen beneath while it is shown.
class BackKeyOwner : public Component {
 public:
  Event<> pressed;

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void OnBack(const std::string& activeUi);

  std::string formerOwner;

  COMPONENT(BackKeyOwner, Component)
};

}  // namespace Core::UI
