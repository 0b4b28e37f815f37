/*
 * Shrinks a button under the finger, raises its click event, and dims it or swaps its sprites
 * while it can't be used. The pointer handlers all ask _interactable first, and RefreshLooks
 * derives the looks from the same flag. Pressing and releasing both start from _normalScale, which
 * OnCreated records once.
 */
#include "game/ui/widgets/ButtonWithJumpAnimation.hpp"

namespace Core::UI {

FIELDS(ButtonWithJumpAnimation, _jumpScale, _duration, _interactable, _notInteractableImage, _sideImages,
       _notInteractableSprite, _notInteractableText, _onClick, _interactableSprite, _rect, _animationCurve,
       _showButtonAnimDuration)

namespace {
constexpr float DimOpacity = 0.25f;
}

void ButtonWithJumpAnimation::OnCreated() {
  if (!_rect) _rect = object;
  _normalScale = _rect->localScale;
  // Has to happen before RefreshLooks, which may replace the image's sprite with the one for the
  // locked state.
  if (_notInteractableImage && !_interactableSprite) _interactableSprite = _notInteractableImage->sprite;
  RefreshLooks();
}

void ButtonWithJumpAnimation::SetInteractable(bool on) {
  _interactable = on;
  RefreshLooks();
}

void ButtonWithJumpAnimation::RefreshLooks() {
  float opacity = _interactable ? 1 : DimOpacity;
  if (_notInteractableText) _notInteractableText->color.a = opacity;
  if (!_notInteractableImage) return;
  // A copy, or the main image would be added to _sideImages again at each refresh.
  auto images = _sideImages;
  images.push_back(_notInteractableImage);
  for (auto& image : images) {
    if (_notInteractableSprite) {
      image->sprite = _interactable ? _interactableSprite : _notInteractableSprite;
    } else {
      // Side images take on the main image's colour, then all get the same opacity.
      image->color = _notInteractableImage->color;
      image->color.a = opacity;
    }
  }
}

void ButtonWithJumpAnimation::OnPointerDown(PointerEvent&) {
  if (_interactable) Tweens::Scale(_rect, _normalScale * _jumpScale, _duration)->Unscaled();
}
void ButtonWithJumpAnimation::OnPointerUp(PointerEvent&) {
  if (!_interactable) return;
  // A shrink still under way would otherwise overwrite the scale set below.
  Tweens::KillAll(_rect);
  _rect->localScale = _normalScale;
}
void ButtonWithJumpAnimation::OnPointerClick(PointerEvent&) {
  if (_interactable) _onClick.Raise();
}

void ButtonWithJumpAnimation::ShowButtonWithAnim(std::function<void()> endAction) {
  // Zero before it becomes active, so that it never appears at full size first.
  _rect->localScale = {};
  object->SetActive(true);
  // Two running at once would both drive the scale.
  if (_buttonShowSequence) _buttonShowSequence->Kill();
  _buttonShowSequence =
      Tweens::Scale(_rect, 1, _showButtonAnimDuration)->SetEase(_animationCurve)->Unscaled()->OnComplete(endAction);
}

}  // namespace Core::UI
