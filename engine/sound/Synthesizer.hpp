#pragma once
#include "engine/sound/SoundClip.hpp"

namespace engine {

namespace Synthesizer {

// What the clip's notes and music sound like. It changes nothing else, so any thread may do it.
std::vector<float> Render(const SoundClip& clip);

}  // namespace Synthesizer

}  // namespace engine
