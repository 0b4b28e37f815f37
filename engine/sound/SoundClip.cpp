#include "engine/sound/SoundClip.hpp"

#include <SDL.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <random>

#include "engine/assets/Assets.hpp"
#include "engine/core/Log.hpp"

namespace engine {

ENUMERATION(Wave, Sine, Triangle, Square, Saw, Noise)
RECORD(Note, wave, at, length, from, to, attack, release, volume)
FIELDS(SoundClip, notes)

namespace {

constexpr float LongestSound = 60;
constexpr float ShortestRamp = 0.001f;  // a tone that begins or ends at once crackles
constexpr float QuietestPeak = 0.02f;

float Swing(Wave wave, double phase, std::minstd_rand& noise) {
  auto share = static_cast<float>(phase - std::floor(phase));
  switch (wave) {
    case Wave::Sine: return std::sin(share * 6.2831853f);
    case Wave::Triangle: return 1 - 4 * std::fabs(share - 0.5f);
    case Wave::Square: return share < 0.5f ? 0.6f : -0.6f;
    case Wave::Saw: return (2 * share - 1) * 0.7f;
    case Wave::Noise: return static_cast<float>(noise()) / static_cast<float>(std::minstd_rand::max()) * 2 - 1;
  }
  return 0;
}

void AddNote(std::vector<float>& samples, const Note& note) {
  std::minstd_rand noise(7);  // the same hiss every time
  auto first = static_cast<size_t>(Clamp(note.at, 0, LongestSound) * SoundClip::Rate);
  auto count = static_cast<size_t>(Clamp(note.length, 0, LongestSound) * SoundClip::Rate);
  double phase = 0, pitch = std::max(note.from, 1.0f);
  double glide = note.to > 0 ? std::pow(note.to / pitch, 1.0 / static_cast<double>(count)) : 1;
  for (size_t i = 0; i < count && first + i < samples.size(); ++i) {
    float time = static_cast<float>(i) / SoundClip::Rate, left = note.length - time;
    float swell =
        std::min({1.0f, time / std::max(note.attack, ShortestRamp), left / std::max(note.release, ShortestRamp)});
    samples[first + i] += Swing(note.wave, phase, noise) * swell * note.volume;
    phase += pitch / SoundClip::Rate;
    pitch *= glide;
  }
}

// One channel at the common rate, whatever the file has.
std::vector<float> ReadWave(const std::string& file) {
  SDL_AudioSpec spec{};
  Uint8* bytes = nullptr;
  Uint32 size = 0;
  if (!SDL_LoadWAV(file.c_str(), &spec, &bytes, &size))
    throw BadFormat("\"" + file + "\" is no sound: " + SDL_GetError());
  SDL_AudioCVT change{};
  int built = SDL_BuildAudioCVT(&change, spec.format, spec.channels, spec.freq, AUDIO_F32SYS, 1, SoundClip::Rate);
  std::vector<Uint8> buffer(built < 0 ? 0 : size * static_cast<size_t>(change.len_mult));
  if (!buffer.empty()) std::copy_n(bytes, size, buffer.begin());
  SDL_FreeWAV(bytes);
  change.buf = buffer.data(), change.len = change.len_cvt = static_cast<int>(size);
  if (buffer.empty() || (change.needed && SDL_ConvertAudio(&change) != 0))
    throw BadFormat("\"" + file + "\" is a kind of sound that cannot be read");
  std::vector<float> samples(static_cast<size_t>(change.len_cvt) / sizeof(float));
  std::memcpy(samples.data(), buffer.data(), samples.size() * sizeof(float));
  return samples;
}

// Notes that add up to more than a loudspeaker can give are cut off, which is heard as a rattle.
void CheckLevel(const SoundClip& clip, const std::string& path) {
  float peak = 0;
  for (float sample : clip.samples) peak = std::max(peak, std::fabs(sample));
  if (peak >= 1) Log::Warning("Sound", path + " is too loud: give its notes less volume");
  if (peak < QuietestPeak) Log::Warning("Sound", path + " cannot be heard");
}

const bool clipsAreLetGo = Assets::LetGo<SoundClip>();
const bool clipsListed =
    Assets::AddKind<SoundClip>({".sound", ".wav"}, [](const std::string& file, const std::string& path) {
      Ref<SoundClip> clip;
      if (file.ends_with(".wav")) {
        clip = New<SoundClip>();
        clip->samples = ReadWave(file);
        clip->OnValidate();
      } else {
        clip = Assets::ReadRecord<SoundClip>(file);
        CheckLevel(*clip, path);
      }
      clip->name = path.substr(path.rfind('/') + 1);
      return clip;
    });

}  // namespace

void SoundClip::OnValidate() {
  if (!notes.empty()) {
    float end = 0;
    for (auto& note : notes) end = std::max(end, note.at + note.length);
    samples.assign(static_cast<size_t>(Clamp(end, 0, LongestSound) * Rate), 0);
    for (auto& note : notes) AddNote(samples, note);
    for (float& sample : samples) sample = Clamp(sample, -1, 1);
  }
  length = static_cast<float>(samples.size()) / Rate;
}

}  // namespace engine
