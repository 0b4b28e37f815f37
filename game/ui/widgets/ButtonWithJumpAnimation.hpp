/*
 * Declares a button that receives pointer events itself and passes a click on through OnClick.
 * SetInteractable changes the flag and the looks together, so the flag should not be set without
 * it.
 */
#pragma once
#include "engine/animation/Tween.hpp"
#include "engine/text/Text.hpp"
#include "engine/touch/PointerTarget.hpp"
#include "engine/ui/Widgets.hpp"

namespace Core::UI {

// A button that gives way under the finger, looks different while it can't be used, and may pop in.
class ButtonWithJumpAnimation : public Component, public PointerTarget {
 public:
  Event<>& OnClick() { return _onClick; }
  bool Interactable() const { return _interactable; }
  void SetInteractable(bool on);
  void ShowButtonWithAnim(std::function<void()> endAction);

  void OnCreated() override;
  // Ends the press and the pop-in tweens, so that neither goes on with _rect after the button.
  void OnDestroyed() override { Tweens::KillAll(_rect); }
  void OnPointerDown(PointerEvent& event) override;
  void OnPointerUp(PointerEvent& event) override;
  void OnPointerClick(PointerEvent& event) override;

 private:
  void RefreshLooks();

  // A factor on the normal scale, and seconds.
  float _jumpScale = 0.95f, _duration = 0.15f;
  bool _interactable = true;
  Ref<Image> _notInteractableImage;
  List<Ref<Image>> _sideImages;
  // If set, the images swap sprites; if not, they are dimmed instead.
  Ref<Sprite> _notInteractableSprite;
  Ref<RichText> _notInteractableText;
  Event<> _onClick;
  // Taken from the main image in OnCreated if unset.
  Ref<Sprite> _interactableSprite;
  // What is scaled; the button's own object if unset.
  Ref<SceneObject> _rect;
  Curve _animationCurve;
  float _showButtonAnimDuration = 0.3f;
  Ref<Tween> _buttonShowSequence;
  Vector3 _normalScale;

  COMPONENT(ButtonWithJumpAnimation, Component)
};

}  // namespace Core::UI
