/*
 * Passes taps on as OnClick while the component is enabled, and greys the plus while the button is
 * locked.
 */
#include "game/meta/HeaderShopButtonController.hpp"

namespace Core::UI {

FIELDS(HeaderShopButtonController, OnClick, _plusIcon, _button)

void HeaderShopButtonController::SetIsInteractable(bool on) {
  if (_button) _button->interactable = on;
  if (_plusIcon) _plusIcon->color = on ? Color(1, 1, 1) : Color(0.78125f, 0.78125f, 0.78125f, 0.5f);
}

void HeaderShopButtonController::OnEnabled() {
  if (_button) _button->click.Add(this, &HeaderShopButtonController::RaiseClick);
}
void HeaderShopButtonController::OnDisabled() {
  // Without this, each new enabling would add the handler again.
  if (_button) _button->click.Remove(this, &HeaderShopButtonController::RaiseClick);
}

}  // namespace Core::UI
