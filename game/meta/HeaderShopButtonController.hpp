#pragma once
#include "engine/ui/Widgets.hpp"

namespace Core::UI {

// The plus beside the coins, which leads to the shop.
class HeaderShopButtonController : public Component {
 public:
  Event<> OnClick;

  void SetIsInteractable(bool on);
  bool IsInteractable() const { return _button && _button->interactable; }
  // Where it never leads anywhere.
  void HidePlus(bool on) {
    if (_plusIcon) _plusIcon->object->SetActive(!on);
  }

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void RaiseClick() { OnClick.Raise(); }

  Ref<Image> _plusIcon;
  Ref<Button> _button;

  COMPONENT(HeaderShopButtonController, Component)
};

}  // namespace Core::UI
