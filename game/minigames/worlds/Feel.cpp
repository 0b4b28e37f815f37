#include "game/minigames/worlds/Feel.hpp"

#include "engine/animation/Transition.hpp"
#include "engine/animation/Tween.hpp"
#include "engine/assets/Assets.hpp"
#include "game/startup/AudioManager.hpp"

void Feel::Sound(const std::string& name) { Transitions::PlaySound(Assets::Load<SoundClip>("Sounds/" + name)); }
void Feel::Vibrate(UIVibrationType type) { Core::Managers::AudioManager::Instance()->Vibrate(type); }
void Feel::Refuse(Ref<SceneObject> thing) {
  constexpr float Angle = 9, Time = 0.4f;
  constexpr int Swings = 4;
  Tweens::PunchRotation(thing, {0, 0, Angle}, Time, Swings);
  Sound("PlaceWrong");
  Vibrate(UIVibrationType::Soft);
}
