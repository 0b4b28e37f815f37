#include "engine/sound/SoundClip.hpp"

#include <SDL.h>

#include <algorithm>
#include <cmath>
#include <random>

#include "engine/assets/Assets.hpp"
#include "engine/data/Files.hpp"
#include "engine/data/Json.hpp"

namespace engine {

ENUMERATION(Wave, Sine, Triangle, Square, Saw, Noise)
RECORD(Note, wave, at, length, from, to, attack, release, volume)
FIELDS(SoundClip, notes)

namespace {

constexpr float LongestSound = 60;

float Swing(Wave wave, float phase, std::minstd_rand& noise) {
  phase -= std::floor(phase);
  switch (wave) {
    case Wave::Sine: return std::sin(phase * 6.2831853f);
    case Wave::Triangle: return 1 - 4 * std::fabs(phase - 0.5f);
    case Wave::Square: return phase < 0.5f ? 0.6f : -0.6f;
    case Wave::Saw: return (2 * phase - 1) * 0.7f;
    case Wave::Noise: return static_cast<float>(noise()) / static_cast<float>(std::minstd_rand::max()) * 2 - 1;
  }
  return 0;
}

void AddNote(std::vector<float>& samples, const Note& note) {
  std::minstd_rand noise(7);  // the same hiss every time
  auto first = static_cast<size_t>(std::max(0.0f, note.at) * SoundClip::Rate);
  auto count = static_cast<size_t>(std::max(0.0f, note.length) * SoundClip::Rate);
  float phase = 0, glide = note.to > 0 ? note.to / std::max(note.from, 1.0f) : 1;
  for (size_t i = 0; i < count && first + i < samples.size(); ++i) {
    float time = static_cast<float>(i) / SoundClip::Rate, left = note.length - time;
    float swell = std::min({1.0f, time / std::max(note.attack, 0.001f), left / std::max(note.release, 0.001f)});
    samples[first + i] += Swing(note.wave, phase, noise) * swell * note.volume;
    phase += note.from * std::pow(glide, time / note.length) / SoundClip::Rate;
  }
}

Ref<Thing> ReadWave(const std::string& file) {
  SDL_AudioSpec spec{};
  Uint8* bytes = nullptr;
  Uint32 size = 0;
  if (!SDL_LoadWAV(file.c_str(), &spec, &bytes, &size)) throw BadFormat("\"" + file + "\" is no sound");
  std::string original(reinterpret_cast<char*>(bytes), size);
  SDL_FreeWAV(bytes);
  SDL_AudioCVT change{};
  auto clip = New<SoundClip>();
  if (SDL_BuildAudioCVT(&change, spec.format, spec.channels, spec.freq, AUDIO_F32SYS, 1, SoundClip::Rate) < 0)
    throw BadFormat("\"" + file + "\" has an unknown kind of sound");
  change.len = static_cast<int>(original.size());
  std::vector<Uint8> buffer(original.size() * static_cast<size_t>(std::max(1, change.len_mult)));
  std::copy(original.begin(), original.end(), buffer.begin());
  change.buf = buffer.data();
  if (change.needed) SDL_ConvertAudio(&change);
  auto values = reinterpret_cast<const float*>(buffer.data());
  clip->samples.assign(values, values + static_cast<size_t>(change.needed ? change.len_cvt : change.len) / sizeof(float));
  clip->OnValidate();
  return clip;
}

const bool clipsListed = Assets::AddKind<SoundClip>({".sound", ".wav"}, [](const std::string& file, const std::string& path) {
  Ref<Thing> thing;
  if (file.ends_with(".wav")) {
    thing = ReadWave(file);
  } else {
    auto clip = New<SoundClip>();
    JsonReader().ReadMembers(ParseJson(Files::Read(file)), *Table::Of(typeid(SoundClip)), clip.Get());
    clip->OnValidate();
    thing = clip;
  }
  thing.As<SoundClip>()->name = path.substr(path.rfind('/') + 1);
  return thing;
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
