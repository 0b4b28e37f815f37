#pragma once
#include "engine/scene/Component.hpp"

namespace Core::UI {

// The tab bar below the home screen.
class FooterPanelController : public Component {
 public:
  Event<bool> OnFooterEnabledChanged;
  bool isFooterButtonsPanelActive = false;

  void OnCreated() override;

  COMPONENT(FooterPanelController, Component)
};

}  // namespace Core::UI
