#include "engine/animation/Tween.hpp"
#include "engine/touch/Touch.hpp"
#include "engine/ui/Widgets.hpp"

// Shows a hesitating player how to begin, over and over, until a finger comes down.
class GuidingHand : public Component {
 public:
  void OnStarted() override {
    start = object->anchoredPosition;
    Start(Guide());
  }
  void OnEnabled() override { Touch::FingerDown.Add(this, &GuidingHand::OnFingerDown); }
  void OnDisabled() override { Touch::FingerDown.Remove(this, &GuidingHand::OnFingerDown); }

 private:
  void OnFingerDown(Ref<Finger>) { object->SetActive(false); }

  Routine Guide() {
    constexpr float Hesitation = 1.6f, FadeTime = 0.25f, PressTime = 0.2f, WayTime = 0.9f, Pressed = 0.85f;
    auto picture = object->Get<Image>();
    for (;;) {
      co_await Seconds{Hesitation};
      object->anchoredPosition = start;
      Tweens::Fade(picture, 1, FadeTime);
      co_await Seconds{FadeTime};
      Tweens::Scale(object, Pressed, PressTime);
      co_await Seconds{PressTime};
      if (way != Vector2()) {
        Tweens::MoveAnchored(object, start + way, WayTime)->SetEase(Ease::InOutSine);
        co_await Seconds{WayTime};
      }
      Tweens::Scale(object, 1, PressTime);
      co_await Seconds{PressTime};
      Tweens::Fade(picture, 0, FadeTime);
    }
  }

  Vector2 way, start;  // none: it taps

  COMPONENT(GuidingHand, Component)
};
FIELDS(GuidingHand, way)
