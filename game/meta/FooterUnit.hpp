#pragma once
#include "engine/animation/Tween.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/meta/FooterElementTypeExtensions.hpp"

namespace Core::UI {

// One tab. The one that is in use is lifted and shows its name.
class FooterUnit : public Component {
 public:
  Event<FooterElementType> OnButtonClick, OnDisabledButtonClick;
  bool IsInteractable = true;

  void Initialize(FooterElementType type) { _type = type; }
  void SetInteractable(bool on);
  // No wider than its place, or a tap would open the neighbour.
  void SetWidth(float width);
  float HorizontalLocalPosition() const { return object->LocalPosition().x; }

  // By and by, or at once.
  void StartTween(bool isUp, float originalHeight, float liftAmount, float duration);
  void Set(bool isUp, float originalHeight, float liftAmount);

  void OnCreated() override;

 private:
  void KillTween();

  Ref<SceneObject> _textPart;
  Ref<Image> _icon;
  Ref<Button> _buttonPart;
  FooterElementType _type = FooterElementType::None;
  Ref<Tween> _activeTween;

  COMPONENT(FooterUnit, Component)
};

}  // namespace Core::UI
