/*
 * Provides routines that scale or fade something over game time, and a lock that blocks touches
 * for a while. The public scale and fade routines share ScaleTo and FadeTo, which begin at the
 * current value and finish exactly on the end value. After each wait the routines check that their
 * target still exists, since it may be destroyed between frames.
 */
#include "game/ui/widgets/UIExtensions.hpp"

#include "engine/assets/Assets.hpp"
#include "engine/time/Time.hpp"

namespace Core::UI {

namespace {

// A change without length is done at once.
float ShareOf(float t, float duration) { return duration > 0 ? std::min(t / duration, 1.0f) : 1; }

Routine ScaleTo(Ref<SceneObject> place, Vector3 end, float duration) {
  if (!place) co_return;
  auto start = place->localScale;
  // With a duration of 0 the share is 1 from the beginning, so the loop is skipped and the end is
  // set at once.
  for (float t = 0; ShareOf(t, duration) < 1; t += Time::dt) {
    place->localScale = Lerp(start, end, ShareOf(t, duration));
    co_await NextFrame{};
    if (!place) co_return;
  }
  place->localScale = end;
}

Routine FadeTo(Ref<Colored> image, float end, float duration) {
  if (!image) co_return;
  float start = image->color.a;
  for (float t = 0; ShareOf(t, duration) < 1; t += Time::dt) {
    // Only the opacity changes; the colour itself stays.
    image->color.a = Lerp(start, end, ShareOf(t, duration));
    co_await NextFrame{};
    if (!image) co_return;
  }
  image->color.a = end;
}

}  // namespace

Routine UIExtensions::ScalePulse(Ref<SceneObject> place, Vector3 startScale, float duration, float pulse) {
  auto end = startScale * pulse;
  for (float t = Time::dt; t < duration; t += Time::dt) {
    // Runs from 0 to 2, growing up to 1 and falling back after it. From 1 with a pulse of 1.1 over
    // 0.2 seconds, the scale is 1.05 at 0.05, 1.1 at 0.1 and 1.05 again at 0.15.
    float share = 2 * t / duration;
    place->localScale = share < 1 ? Lerp(startScale, end, share) : Lerp(end, startScale, share - 1);
    co_await NextFrame{};
    if (!place) co_return;
  }
  // The last step falls short of the end, so the start scale is restored exactly.
  place->localScale = startScale;
}

Ref<SceneObject> UIExtensions::Shield(Ref<SceneObject> place, float seconds) {
  auto lock = Copy(Assets::Load<SceneObject>("Shared/Lock"), place);
  // Switched on here, whatever state the asset was saved in.
  lock->SetActive(true);
  Later(lock, seconds, [lock] { Destroy(lock); });
  return lock;
}

Routine UIRoutineExtensions::ScaleIn(Ref<SceneObject> place, float duration) {
  return ScaleTo(place, {1, 1, 1}, duration);
}
// The empty vector is a scale of zero.
Routine UIRoutineExtensions::ScaleOut(Ref<SceneObject> place, float duration) { return ScaleTo(place, {}, duration); }
Routine UIRoutineExtensions::FadeIn(Ref<Colored> image, float duration) { return FadeTo(image, 1, duration); }
Routine UIRoutineExtensions::FadeOut(Ref<Colored> image, float duration) { return FadeTo(image, 0, duration); }

}  // namespace Core::UI
