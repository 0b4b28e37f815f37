#pragma once
#include <string>
#include <vector>

#include "engine/core/Table.hpp"

namespace engine {

enum class Wave { Sine, Triangle, Square, Saw, Noise, Air };

// One tone of a generated sound. Pitches in hertz, times in seconds.
struct Note {
  Wave wave = Wave::Sine;  // Air: noise around the pitch
  float at = 0;
  float length = 0;          // 0: twice the fade, and without one 0.2
  float from = 440, to = 0;  // the pitch glides; 0: it stays
  List<float> via;           // pitches on the way, in equal steps of time
  float attack = 0.005f, release = 0.05f;
  float fade = 0;  // like something struck, it falls to a tenth in this time
  float volume = 0.5f;

  float Length() const { return length > 0 ? length : fade > 0 ? 2 * fade : 0.2f; }
};

// A sound in memory: one channel, 48,000 values a second. A WAV file, or notes in "<name>.sound":
//   { "notes": [ { "from": 520, "length": 0.08 }, { "at": 0.08, "from": 780, "length": 0.15 } ] }
// Music is written in bars. An instrument is a list of notes as they sound at 440 Hz. A part has a line for each of its
// instruments, which begins anew until the longest one ends; the order names what sounds together, one after another:
//   { "bar": 2, "loops": true, "order": [ "Song", "Song Bass" ],
//     "instruments": { "Bell": [ { "fade": 0.5 } ], "Deep": [ { "wave": "Triangle" } ] },
//     "parts": { "Song": { "Bell": "C5 . E5+G5 c5 | D5 -" }, "Bass": { "Deep": "C3 | G2" } } }
// The words of a bar share its time: tones (small letters are soft), "." for silence, "-" to hold the last one, "X" for
// the instrument as it is written.
class SoundClip : public Shared {
 public:
  static constexpr int Rate = 48000;

  List<Note> notes;
  float bar = 0;
  bool loops = false;  // what still rings at the end is heard at the beginning
  List<std::string> order;
  OrderedMap<std::string, List<Note>> instruments;
  OrderedMap<std::string, OrderedMap<std::string, std::string>> parts;

  float length = 0;  // seconds
  std::string name;
  std::vector<float> samples;
  bool isBeingMade = false;

  // It is only made while it plays.
  bool IsMusic() const { return loops && !order.empty(); }
  void OnValidate() override;

  COMPONENT(SoundClip, Shared)
};

}  // namespace engine
