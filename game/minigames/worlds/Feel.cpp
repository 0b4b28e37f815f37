#include "game/minigames/worlds/Feel.hpp"

#include "engine/animation/Transition.hpp"
#include "engine/assets/Assets.hpp"
#include "game/startup/AudioManager.hpp"

void Feel::Sound(const std::string& name) { Transitions::PlaySound(Assets::Load<SoundClip>("Sounds/" + name)); }
void Feel::Vibrate(UIVibrationType type) { Core::Managers::AudioManager::Instance()->Vibrate(type); }
