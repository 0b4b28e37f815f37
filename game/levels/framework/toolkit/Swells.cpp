#include "engine/animation/Transition.hpp"
#include "engine/animation/Tween.hpp"
#include "engine/assets/Assets.hpp"
#include "engine/touch/Drag.hpp"
#include "engine/touch/Gestures.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/levels/framework/toolkit/TapAnswers.hpp"

// Answers a tap or a pull by swelling for a moment, also where it has nothing to do with the riddle. What fingers make
// larger or smaller lets its picture swell, the first thing below it: its own size counts.
class Swells : public Button {
 public:
  void OnStarted() override {
    isPinchable = static_cast<bool>(object->Get<PinchGesture>());  // which is gone once the riddle is solved
    click.Add(this, &Swells::Swell);
  }
  void OnBeginDrag(PointerEvent& event) override {
    event.isPassedOn = true;
    bool isPinched = isPinchable && Touch::Fingers().Count() > 1;
    if (isPinched || object->GetUp<Drag>() || object->Get<TwistGesture>()) return;
    Swell();
    if (!IsAlsoPulled(*object)) Transitions::PlaySound(Assets::Load<SoundClip>("Sounds/TapSoft"));
  }

 private:
  void Swell() {
    constexpr float Rise = 0.08f, Fall = 0.15f;
    if (swelling && swelling->IsPlaying()) return;
    auto swelled = isPinchable ? object->Child(0) : object;
    auto rest = swelled->localScale;
    swelling = Sequence::Make(swelled)
                   ->Append(Tweens::Scale(swelled, rest * larger, Rise))
                   ->Append(Tweens::Scale(swelled, rest, Fall)->SetEase(Ease::OutBack));
  }

  float larger = 1.07f;
  bool isPinchable = false;
  Ref<Tween> swelling;

  COMPONENT(Swells, Button)
};
FIELDS(Swells, larger)
