#include "engine/touch/Touch.hpp"
#include "engine/ui/Hit.hpp"
#include "engine/ui/Widgets.hpp"

// For pairs that are tapped one after the other: who drags one onto the other has tapped both.
class DragTapsBoth : public Component {
 public:
  Event<> before;  // forgets what has been tapped alone

  void OnEnabled() override { Touch::FingerUp.Add(this, &DragTapsBoth::OnFingerUp); }
  void OnDisabled() override { Touch::FingerUp.Remove(this, &DragTapsBoth::OnFingerUp); }

 private:
  void OnFingerUp(Ref<Finger> finger) {
    auto first = ButtonAt(finger->startPosition), second = ButtonAt(finger->position);
    if (!first || !second || first == second) return;
    before.RaiseGuarded();
    first->click.RaiseGuarded();
    second->click.RaiseGuarded();
  }
  // None of the screen around the level.
  Ref<Button> ButtonAt(Vector2 place) const {
    auto hits = HitTest(place);
    auto button = hits.empty() ? nullptr : hits[0]->object->GetUp<Button>();
    bool canBeTapped = button && button->IsRunning() && button->interactable && button->object->IsBelow(*object);
    return canBeTapped ? button : nullptr;
  }

  COMPONENT(DragTapsBoth, Component)
};
FIELDS(DragTapsBoth, before)
