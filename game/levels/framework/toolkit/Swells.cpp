#include "game/levels/framework/toolkit/Swells.hpp"

FIELDS(Swells, larger)

void Swells::Swell() {
  constexpr float Rise = 0.08f, Fall = 0.15f;
  if (swelling && swelling->IsPlaying()) return;
  auto rest = object->localScale;
  swelling = Sequence::Make(object)
                 ->Append(Tweens::Scale(object, rest * larger, Rise))
                 ->Append(Tweens::Scale(object, rest, Fall)->SetEase(Ease::OutBack));
}
