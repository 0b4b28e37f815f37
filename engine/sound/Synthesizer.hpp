#pragma once
#include "engine/sound/SoundClip.hpp"

namespace engine {

namespace Synthesizer {

// All notes of a clip, those of its music among them.
struct Sheet {
  List<Note> notes;
  size_t samples = 0;
  bool loops = false;
};
Sheet Write(const SoundClip& clip);
// What they sound like. It touches nothing else, so any thread may do it.
std::vector<float> Render(const Sheet& sheet);

}  // namespace Synthesizer

}  // namespace engine
