/*
 * Turns a clip's notes and music into samples. Write lets Score spell out the music bar by bar as
 * timed notes, adds the clip's own notes and settles the length; Render makes each different tone
 * once through SoundOf and adds it wherever it is struck. Within a tone, Glide gives the pitch,
 * Tone the wave and Band the colour of breathy noise. The sheet carries all that Render needs, so
 * the clip is read only in Write.
 */
#include "engine/sound/Synthesizer.hpp"

#include <algorithm>
#include <cctype>
#include <cmath>
#include <random>
#include <tuple>

#include "engine/core/Log.hpp"
#include "engine/data/Format.hpp"

namespace engine {

ENUMERATION(Wave, Sine, Triangle, Square, Saw, Noise, Air)
RECORD(Note, wave, at, length, from, to, via, attack, release, fade, volume)

namespace {

constexpr float LongestSound = 120;
constexpr float ShortestRamp = 0.001f;  // a tone that begins or ends at once crackles
constexpr float ConcertPitch = 440;
constexpr float SoftVolume = 0.6f;
constexpr double Turn = 6.283185307179586;

float Hiss(std::minstd_rand& noise) {
  return static_cast<float>(noise()) / static_cast<float>(std::minstd_rand::max()) * 2 - 1;
}

// Lets through what lies around a pitch.
class Band {
 public:
  void Tune(double pitch) {
    constexpr double Highest = 8000, Quality = 2;
    double angle = Turn * std::min(pitch, Highest) / SoundClip::Rate, width = std::sin(angle) / (2 * Quality);
    in = std::sin(angle) / 2 / (1 + width), back1 = 2 * std::cos(angle) / (1 + width),
    back2 = -(1 - width) / (1 + width);
  }
  double Pass(double value) {
    double result = in * (value - before2) + back1 * result1 + back2 * result2;
    before2 = before1, before1 = value;
    result2 = result1, result1 = result;
    return result;
  }

 private:
  double in = 0, back1 = 0, back2 = 0, before1 = 0, before2 = 0, result1 = 0, result2 = 0;
};

// The pitch of a note from sample to sample, each glide even in musical intervals.
class Glide {
 public:
  // The way runs over from, each via and to, split into legs of equal length: from 440 via 880 to
  // 220 in 1000 samples makes two legs of 500. Without a to, the last via is put in twice, so that
  // the last leg holds it.
  Glide(const Note& note, size_t count) : pitches(note.via) {
    pitches.insert(pitches.begin(), std::max(note.from, 1.0f));
    if (note.to > 0 || !note.via.empty()) pitches.push_back(note.to > 0 ? note.to : pitches.back());
    steps = std::max<size_t>(1, count / std::max<size_t>(1, pitches.size() - 1));
    pitch = pitches[0];
  }
  bool IsStill() const { return pitches.size() == 1; }
  double Next() {
    if (IsStill()) return pitch;
    // A leg starts from its written pitch, so rounding does not pile up from leg to leg. An octave
    // in 500 steps multiplies by 2 to the power 1/500 per sample.
    if (sample++ % steps == 0 && place + 1 < pitches.size()) {
      pitch = pitches[place];
      growth = std::pow(std::max(pitches[place + 1], 1.0f) / pitch, 1.0 / static_cast<double>(steps));
      ++place;
    }
    double now = pitch;
    pitch *= growth;
    return now;
  }

 private:
  List<float> pitches;
  size_t steps = 1, place = 0, sample = 0;
  double pitch = 1, growth = 1;
};

float Swing(Wave wave, double phase) {
  auto share = static_cast<float>(phase - std::floor(phase));
  switch (wave) {
    case Wave::Triangle: return 1 - 4 * std::fabs(share - 0.5f);
    case Wave::Square: return share < 0.5f ? 0.6f : -0.6f;
    case Wave::Saw: return (2 * share - 1) * 0.7f;
    default: return std::sin(share * static_cast<float>(Turn));
  }
}

// A still sine is turned on from value to value, which costs a tenth.
class Tone {
 public:
  Tone(const Note& note, size_t count) : wave(note.wave), glide(note, count) {
    double angle = Turn * glide.Next() / SoundClip::Rate;
    isPure = wave == Wave::Sine && glide.IsStill();
    cosine = std::cos(angle), sine = std::sin(angle);
  }
  float Next() {
    if (isPure) {
      // The point (x, y) is turned by the angle of one sample, and y is the sine. The old y is
      // kept because the new x needs it too.
      double value = y;
      y = x * sine + y * cosine, x = x * cosine - value * sine;
      return static_cast<float>(value);
    }
    double pitch = glide.Next();
    if (wave == Wave::Noise) return Hiss(noise);
    if (wave == Wave::Air) return Breath(pitch);
    float value = Swing(wave, phase);
    phase += pitch / SoundClip::Rate;
    return value;
  }

 private:
  // About equally loud at every pitch.
  float Breath(double pitch) {
    constexpr int SamplesPerTuning = 32;
    constexpr double Loudness = 26;
    // Retuning costs a sine and a cosine, so it is done once in 32 samples, and first at sample 0,
    // since an untuned band is silent. A band widens with its pitch and lets more noise through,
    // hence the division by the root: 2.6 at a pitch of 100, 1.3 at 400.
    if (sample++ % SamplesPerTuning == 0) first.Tune(pitch), second.Tune(pitch), loudness = Loudness / std::sqrt(pitch);
    return static_cast<float>(second.Pass(first.Pass(Hiss(noise))) * loudness);
  }

  Wave wave;
  Glide glide;
  bool isPure = false;
  double x = 1, y = 0, cosine = 1, sine = 0, phase = 0, loudness = 1;
  std::minstd_rand noise{7};  // the same hiss every time
  Band first, second;
  int sample = 0;
};

// What a note sounds like at full volume.
std::vector<float> SoundOf(const Note& note) {
  float length = Clamp(note.Length(), 0, LongestSound);
  std::vector<float> sound(static_cast<size_t>(length * SoundClip::Rate));
  float rise = std::max(note.attack, ShortestRamp), fall = std::max(note.release, ShortestRamp);
  // The fade is the time in seconds after which a tenth is left: with 0.5 the strength is 0.1
  // after half a second and 0.01 after a whole one.
  float strength = 1, loss = note.fade > 0 ? std::pow(0.1f, 1 / (note.fade * static_cast<float>(SoundClip::Rate))) : 1;
  Tone tone(note, sound.size());
  for (size_t i = 0; i < sound.size(); ++i, strength *= loss) {
    float time = static_cast<float>(i) / SoundClip::Rate;
    // The lowest of the three counts, so in a short note the ramps cross before full volume: with
    // length, rise and fall all 0.1 it peaks at 0.5.
    sound[i] = tone.Next() * strength * std::min({1.0f, time / rise, (length - time) / fall});
  }
  return sound;
}

// A clip that loops hears at its beginning what rings on beyond its end.
void Add(const std::vector<float>& sound, const Note& note, std::vector<float>& samples, bool wraps) {
  if (samples.empty()) return;
  auto place = static_cast<size_t>(Clamp(note.at, 0, LongestSound) * SoundClip::Rate);
  // With 100 samples, 30 added from place 90 fill 90 to 99 and then, if it wraps, 0 to 19;
  // otherwise the rest is dropped.
  for (size_t added = 0; added < sound.size() && (wraps || place < samples.size());) {
    place %= samples.size();
    size_t count = std::min(sound.size() - added, samples.size() - place);
    for (size_t i = 0; i < count; ++i) samples[place + i] += sound[added + i] * note.volume;
    added += count, place += count;
  }
}

// All that makes its sound, but for its volume.
auto ToneOf(const Note& note) {
  // The start is left out too, as it only matters when adding. Whatever else SoundOf comes to
  // depend on belongs in this list, or Render would use one note's sound for a different one.
  return std::tie(note.wave, note.length, note.from, note.to, note.via, note.attack, note.release, note.fade);
}

// "C5", "F#3", "Bb4"; small letters are soft. 0 for anything else.
float PitchOf(const std::string& tone, float& volume) {
  constexpr int Steps[] = {9, 11, 0, 2, 4, 5, 7};  // of A to G, above C
  constexpr int ConcertStep = 57;                  // A4
  if (tone.size() < 2 || !std::isalpha(static_cast<unsigned char>(tone[0]))) return 0;
  int letter = std::toupper(static_cast<unsigned char>(tone[0])) - 'A';
  bool isSharp = tone[1] == '#', isFlat = tone[1] == 'b' && tone.size() > 2;
  int32_t octave = 0;
  if (letter > 6 || !ParseInt(tone.substr(isSharp || isFlat ? 2 : 1), octave)) return 0;
  if (std::islower(static_cast<unsigned char>(tone[0]))) volume *= SoftVolume;
  // "C5" is 0 + 60 = 60, three steps above A4, so about 523; "Bb4" is 11 - 1 + 48 = 58, about 466.
  int step = Steps[letter] + (isSharp ? 1 : 0) - (isFlat ? 1 : 0) + 12 * octave;
  return ConcertPitch * std::exp2(static_cast<float>(step - ConcertStep) / 12);
}

// Turns lines of words into notes.
class Score {
 public:
  explicit Score(const SoundClip& clip) : clip(clip) {
    for (auto& together : clip.order) {
      auto names = SplitEntries(together, " ");
      int bars = 0;
      for (auto& name : names) bars = std::max(bars, BarsOf(name));
      for (auto& name : names)
        if (auto part = clip.parts.Find(name))
          for (auto& [instrument, line] : *part) Write(instrument, Split(line, "|"), bars);
        else LogOf("Sound").Error("there is no part \"" + name + "\"");
      end += static_cast<float>(bars) * clip.bar;
    }
  }

  float end = 0;
  List<Note> notes;

 private:
  int BarsOf(const std::string& name) const {
    int bars = 0;
    if (auto part = clip.parts.Find(name))
      for (auto& [instrument, line] : *part) bars = std::max(bars, Split(line, "|").Count());
    return bars;
  }
  void Write(const std::string& instrument, const List<std::string>& line, int bars) {
    auto sound = clip.instruments.Find(instrument);
    if (!sound) return LogOf("Sound").Error("there is no instrument \"" + instrument + "\"");
    held.clear();
    // A line with fewer bars starts over: two bars in a stretch of four play as 1, 2, 1, 2. What
    // is held lasts beyond the bar, so a "-" at the start of a bar goes on with the note before.
    for (int i = 0; i < bars; ++i) {
      auto words = SplitEntries(line[i % line.Count()], " ");
      std::erase(words, "");
      float time = clip.bar / static_cast<float>(std::max(1, words.Count()));
      for (int word = 0; word < words.Count(); ++word)
        Play(*sound, words[word], end + static_cast<float>(i) * clip.bar + static_cast<float>(word) * time, time);
    }
  }
  void Play(const List<Note>& sound, const std::string& word, float at, float time) {
    if (word == "-") {
      for (auto index : held) notes[index].length += time;
      return;
    }
    held.clear();
    if (word != ".")
      for (auto& tone : Split(word, "+")) Strike(sound, tone, at, time);
  }
  void Strike(const List<Note>& sound, const std::string& tone, float at, float time) {
    float volume = tone == "x" ? SoftVolume : 1;
    float pitch = tone == "X" || tone == "x" ? ConcertPitch : PitchOf(tone, volume);
    if (pitch == 0) return LogOf("Sound").Error("\"" + tone + "\" is no tone");
    // Instruments are written as they sound at 440. All their pitches move by one ratio, so glides
    // keep their intervals, and a to of 0 stays 0.
    float ratio = pitch / ConcertPitch;
    for (auto note : sound) {
      note.at += at, note.from *= ratio, note.to *= ratio, note.volume *= volume;
      for (auto& way : note.via) way *= ratio;
      // Only a note with neither fade nor length of its own fills its word's time and can be held.
      // Its index is kept, since the list may move as it grows.
      if (note.fade <= 0 && note.length <= 0) {
        note.length = time;
        held.push_back(notes.size());
      }
      notes.push_back(note);
    }
  }

  const SoundClip& clip;
  std::vector<size_t> held;  // notes that a "-" makes longer
};

}  // namespace

Synthesizer::Sheet Synthesizer::Write(const SoundClip& clip) {
  Score score(clip);
  bool loops = clip.loops && score.end > 0;
  float end = score.end;
  score.notes.insert(score.notes.end(), clip.notes.begin(), clip.notes.end());
  // A loop must last exactly its bars to stay in time, and Add carries its tails to the beginning.
  // Anything else lasts until its last note has ended.
  if (!loops)
    for (auto& note : score.notes) end = std::max(end, note.at + note.Length());
  return {std::move(score.notes), static_cast<size_t>(Clamp(end, 0, LongestSound) * SoundClip::Rate), loops};
}

std::vector<float> Synthesizer::Render(const Sheet& sheet) {
  std::vector<float> samples(sheet.samples), sound;
  // Music strikes the same tones again and again: each is made once.
  auto notes = sheet.notes;
  // Equal tones now stand side by side, so keeping one sound at a time is enough.
  std::stable_sort(notes.begin(), notes.end(), [](auto& a, auto& b) { return ToneOf(a) < ToneOf(b); });
  for (auto note = notes.begin(); note != notes.end(); ++note) {
    if (note == notes.begin() || ToneOf(*note) != ToneOf(*std::prev(note))) sound = SoundOf(*note);
    Add(sound, *note, samples, sheet.loops);
  }
  for (float& sample : samples) sample = Clamp(sample, -1, 1);
  return samples;
}

}  // namespace engine
