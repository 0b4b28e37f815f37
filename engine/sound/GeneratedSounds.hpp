#pragma once
#include "engine/sound/SoundClip.hpp"

namespace engine {

// Sounds made of notes take a moment. Another thread makes them while what needs them is still loading.
namespace GeneratedSounds {

void Make(Ref<SoundClip> clip);
// Now, since it is to be heard. Music only begins in silence until it is ready.
void Finish(SoundClip& clip);
bool AreReady();  // all of them

}  // namespace GeneratedSounds

}  // namespace engine
