#pragma once
#include "engine/sound/SoundClip.hpp"

namespace engine {

// Sounds without end take a moment to make. They play at once, and are heard when another thread is done with them.
namespace Loops {

void Make(Ref<SoundClip> clip);
bool AreReady();  // all of them

}  // namespace Loops

}  // namespace engine
