#pragma once
#include "engine/ui/Widgets.hpp"

namespace Core::UI {

// The bar above the screens, with the back and the shop button, and the tabs below the home screen.
class HeaderFooterController : public Component {
 public:
  bool IsLocked = false;
  Ref<SceneObject> IconMoveTarget;  // where flying icons go

  // The button shows while any screen asks for it.
  bool TrySetBackButtonActive(const std::string& uiName, bool active);
  bool TrySetShopButtonActive(const std::string& uiName, bool active, bool interactable);
  bool IsFooterActive() const { return false; }

  void OnCreated() override;

 private:
  Ref<Button> backButton, shopButton;
  List<std::string> backRequests;
  OrderedMap<std::string, bool> shopRequests;  // whether the button may be tapped

  COMPONENT(HeaderFooterController, Component)
};

}  // namespace Core::UI
