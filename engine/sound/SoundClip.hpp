#pragma once
#include <string>
#include <vector>

#include "engine/core/Table.hpp"

namespace engine {

enum class Wave { Sine, Triangle, Square, Saw, Noise };

// One tone of a generated sound. Pitches in hertz, times in seconds.
struct Note {
  Wave wave = Wave::Sine;
  float at = 0, length = 0.2f;
  float from = 440, to = 0;  // the pitch glides; 0: it stays
  float attack = 0.005f, release = 0.05f;
  float volume = 0.5f;
};

// A sound in memory: one channel, 48,000 values a second. A WAV file, or notes in "<name>.sound":
//   { "notes": [ { "from": 520, "length": 0.08 }, { "at": 0.08, "from": 780, "length": 0.15 } ] }
class SoundClip : public Shared {
 public:
  static constexpr int Rate = 48000;

  List<Note> notes;
  float length = 0;  // seconds
  std::string name;
  std::vector<float> samples;

  void OnValidate() override;

  COMPONENT(SoundClip, Shared)
};

}  // namespace engine
