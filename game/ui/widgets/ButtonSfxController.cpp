/*
 * Answers a tap with a sound and a short pulse, for its own button or, through the static methods,
 * for a place that the caller names. They all end in Answer, which ties the pulse routine to the
 * life of that place. The own button pulses from the scale remembered at the start, so quick taps
 * don't add up.
 */
#include "game/ui/widgets/ButtonSfxController.hpp"

#include "engine/ui/Widgets.hpp"
#include "game/foundation/dreskel/AudioManager.hpp"
#include "game/foundation/dreskel/ClipNames.hpp"
#include "game/ui/widgets/UIExtensions.hpp"

namespace Core::UI {

FIELDS(ButtonSfxController, cachedScale, pulseAmount, resetOnEnable, playSoundOnClick)

namespace {

constexpr float PulseSeconds = 0.2f, InactivePulseSeconds = 0.1f;

void Answer(Ref<SceneObject> place, Vector2 scale, const char* sound, float seconds, float pulse) {
  // Null means silence; the pulse runs all the same.
  if (sound) Managers::AudioManager::Instance()->PlaySfx(sound);
  Routines::Start(UIExtensions::ScalePulse(place, {scale.x, scale.y, 0}, seconds, pulse), place, Bind::Life);
}

}  // namespace

void ButtonSfxController::OnEnabled() {
  // Clears away a scale left over from a pulse. Before OnStarted has run, this applies the stored
  // field value, {1, 1, 1} by default.
  if (resetOnEnable) object->localScale = cachedScale;
}

void ButtonSfxController::OnStarted() {
  if (auto button = object->Get<Button>()) button->click.Add(this, [this] { PlayEffect(); });
  cachedScale = object->localScale;
}

void ButtonSfxController::PlayEffect() {
  PlayEffect(object, {cachedScale.x, cachedScale.y}, playSoundOnClick, pulseAmount);
}
void ButtonSfxController::PlayEffect(Ref<SceneObject> place, Vector2 startScale, bool playSound, float pulseAmount) {
  // With an amount of 1.1 a scale of 1 grows to 1.1 in 0.1 seconds and is back after 0.2.
  Answer(place, startScale, playSound ? ClipNames::Click : nullptr, PulseSeconds, pulseAmount);
}
void ButtonSfxController::PlayInactiveEffect(Ref<SceneObject> place, Vector2 startScale, bool playSound,
                                             float pulseAmount) {
  Answer(place, startScale, playSound ? ClipNames::Failure : nullptr, InactivePulseSeconds, pulseAmount);
}

}  // namespace Core::UI
