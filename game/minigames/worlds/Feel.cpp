/*
 * Answers touches with a sound, a vibration or a short tween of the touched object's scale or
 * rotation. Lift and PutDown belong together: the first leaves the object enlarged, and the second
 * brings it back to its resting scale.
 */
#include "game/minigames/worlds/Feel.hpp"

#include "engine/animation/Transition.hpp"
#include "engine/animation/Tween.hpp"
#include "engine/assets/Assets.hpp"
#include "game/foundation/dreskel/AudioManager.hpp"

void Feel::Sound(const std::string& name) { Transitions::PlaySound(Assets::Load<SoundClip>("Sounds/" + name)); }
void Feel::Vibrate(UIVibrationType type) { Core::Managers::AudioManager::Instance()->Vibrate(type); }

void Feel::Lift(Ref<SceneObject> thing, float larger) {
  constexpr float Time = 0.1f;
  Vibrate(UIVibrationType::Selection);
  Tweens::Scale(thing, larger, Time);
}

void Feel::PutDown(Ref<SceneObject> thing, float restScale) {
  constexpr float Time = 0.2f;
  Tweens::Scale(thing, restScale, Time)->SetEase(Ease::OutBack);
}

void Feel::Refuse(Ref<SceneObject> thing) {
  constexpr float Angle = 14, Time = 0.4f;
  constexpr int Swings = 6;
  Vibrate(UIVibrationType::Rigid);
  Tweens::PunchRotation(thing, {0, 0, Angle}, Time, Swings);
}

void Feel::Sparkle(const SceneObject& thing) {
  constexpr float LongestLife = 1.2f, Size = 0.7f;
  // The copy hangs under the thing's parent, not under the thing, so the thing's own scale and
  // turning do not reach the effect.
  auto sparkles = Copy(Assets::LoadTemplate("Shared/Effects/Sparkles"), thing.Parent());
  sparkles->SetLocalPosition(thing.LocalPosition());
  sparkles->localScale = {Size, Size, 1};
  Destroy(sparkles, LongestLife);
}
