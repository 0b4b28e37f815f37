#include "engine/animation/Tween.hpp"
#include "engine/touch/Drag.hpp"
#include "engine/touch/Gestures.hpp"
#include "engine/ui/Widgets.hpp"

// Answers a tap or a pull by swelling for a moment, also where it has nothing to do with the riddle.
class Swells : public Button {
 public:
  void OnStarted() override { click.Add(this, &Swells::Swell); }
  void OnBeginDrag(PointerEvent& event) override {
    event.isPassedOn = true;
    if (!object->GetUp<Drag>() && !object->Get<TwoFingerGesture>()) Swell();
  }

 private:
  void Swell() {
    constexpr float Rise = 0.08f, Fall = 0.15f;
    if (swelling && swelling->IsPlaying()) return;
    auto rest = object->localScale;
    swelling = Sequence::Make(object)
                   ->Append(Tweens::Scale(object, rest * larger, Rise))
                   ->Append(Tweens::Scale(object, rest, Fall)->SetEase(Ease::OutBack));
  }

  float larger = 1.07f;
  Ref<Tween> swelling;

  COMPONENT(Swells, Button)
};
FIELDS(Swells, larger)
