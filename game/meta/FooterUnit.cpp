/*
 * Moves one tab between its low and its lifted place, by a tween or at once, and sends its taps to
 * one of two events. Both ways kill the running tween first, so an older move can't pull the
 * button away from a newer place.
 */
#include "game/meta/FooterUnit.hpp"

namespace Core::UI {

FIELDS(FooterUnit, _textPart, _icon, _buttonPart)

namespace {
constexpr float Grey = 159.0f / 256;
}

void FooterUnit::OnCreated() {
  // The lock is read at the tap, not here, and a locked tab still tells its type.
  _buttonPart->click.Add(this, [this] { (IsInteractable ? OnButtonClick : OnDisabledButtonClick).Raise(_type); });
}

void FooterUnit::SetInteractable(bool on) {
  IsInteractable = on;
  _icon->color = on ? Color{} : Color{Grey, Grey, Grey, 1};
}

void FooterUnit::SetWidth(float width) {
  for (auto& part : {object, _buttonPart->object, _textPart}) part->SetWidth(width);
}

void FooterUnit::KillTween() {
  if (_activeTween) _activeTween->Kill();
  _activeTween = nullptr;
}

void FooterUnit::StartTween(bool isUp, float originalHeight, float liftAmount, float duration) {
  KillTween();
  _textPart->SetActive(false);
  float height = originalHeight + (isUp ? liftAmount : 0);
  _activeTween = Tweens::MoveLocalAxis(_buttonPart->object, Axis::Y, height, duration);
  // From 0 with a lift of 50, the name comes only once the button is at 50.
  if (isUp) _activeTween->OnComplete([text = _textPart] { text->SetActive(true); });
}

void FooterUnit::Set(bool isUp, float originalHeight, float liftAmount) {
  KillTween();
  _textPart->SetActive(isUp);
  _buttonPart->object->SetLocalPosition(
      {_buttonPart->object->LocalPosition().x, originalHeight + (isUp ? liftAmount : 0), 0});
}

}  // namespace Core::UI
