#include "engine/animation/Tween.hpp"
#include "engine/ui/Widgets.hpp"

// Has nothing to do with the riddle, and answers a tap all the same: it swells for a moment.
class Swells : public Button {
 public:
  void OnStarted() override { click.Add(this, &Swells::Swell); }

 private:
  void Swell() {
    constexpr float Larger = 1.07f, Rise = 0.08f, Fall = 0.15f;
    if (swelling && swelling->IsPlaying()) return;
    auto rest = object->localScale;
    swelling = Sequence::Make(object)
                   ->Append(Tweens::Scale(object, rest * Larger, Rise))
                   ->Append(Tweens::Scale(object, rest, Fall)->SetEase(Ease::OutBack));
  }

  Ref<Tween> swelling;

  COMPONENT(Swells, Button)
};
FIELDS(Swells)
