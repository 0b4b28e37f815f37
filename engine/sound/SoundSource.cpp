#include "engine/sound/SoundSource.hpp"

#include <SDL.h>

#include <cmath>
#include <mutex>

#include "engine/app/App.hpp"
#include "engine/core/Log.hpp"
#include "engine/time/Time.hpp"

namespace engine {

RECORD(MixerGroup, name, volume)
RECORD(MixerSnapshot, name, volumes)
FIELDS(Mixer, name, groups, snapshots, parameters)
ENUMERATION(Rolloff, Logarithmic, Linear, Custom)
FIELDS(SoundSource, clip, mixer, group, volume, pitch, pan, loop, mute, playOnActivation, bypassEffects, bypassListenerEffects,
       bypassReverbZones, priority, spatialBlend, reverbZoneMix, dopplerLevel, spread, minDistance, maxDistance, rolloff, Play, Stop,
       PROPERTY(Time))

// One sound that is heard. The place is the game's; the device reads on by itself and is put right only when it is set.
struct Voice {
  Ref<SoundClip> clip;
  Ref<SoundSource> source;
  float loudness = 1;
  double place = 0;  // seconds, of the game
  double heard = 0;  // samples, of the device
  float left = 0, right = 0, pitch = 1;
  bool isLooping = false, hasEnded = false, isSilenced = false;
};

namespace {

struct Player {
  std::mutex lock;
  std::vector<std::shared_ptr<Voice>> voices;
  SDL_AudioDeviceID device = 0;
};

Player& ThePlayer() {
  static auto& player = *new Player;
  return player;
}

void SetLoudness(Voice& voice) {
  auto& source = *voice.source;
  float factor = source.mute ? 0 : Clamp(source.volume, 0, 1) * voice.loudness;
  if (auto group = source.mixer ? source.mixer->FindGroup(source.group) : nullptr) factor *= Mixer::Factor(group->volume);
  voice.left = factor * std::min(1.0f, 1 - source.pan);
  voice.right = factor * std::min(1.0f, 1 + source.pan);
  voice.pitch = source.pitch;
}

void Mix(Voice& voice, std::span<float> stereo) {
  auto& samples = voice.clip->samples;
  auto count = static_cast<double>(samples.size());
  for (size_t i = 0; i + 1 < stereo.size(); i += 2) {
    if (voice.heard >= count) {
      if (!voice.isLooping || count == 0) return;
      voice.heard = std::fmod(voice.heard, count);
    }
    auto index = static_cast<size_t>(voice.heard);
    float next = samples[index + 1 < samples.size() ? index + 1 : voice.isLooping ? 0 : index];
    float value = Lerp(samples[index], next, static_cast<float>(voice.heard - static_cast<double>(index)));
    stereo[i] += value * voice.left, stereo[i + 1] += value * voice.right;
    voice.heard += std::max(0.0f, voice.pitch);
  }
}

void Fill(void*, Uint8* bytes, int size) {
  Sounds::Render({reinterpret_cast<float*>(bytes), static_cast<size_t>(size) / sizeof(float)});
}

}  // namespace

float Mixer::Factor(float decibels) { return decibels <= -80 ? 0 : std::pow(10.0f, std::min(decibels, 20.0f) / 20); }

MixerGroup* Mixer::FindGroup(const std::string& group) {
  for (auto& candidate : groups)
    if (candidate.name == group) return &candidate;
  return nullptr;
}

bool Mixer::SetFloat(const std::string& parameter, float decibels) {
  auto group = parameters.Find(parameter);
  auto found = group ? FindGroup(*group) : nullptr;
  if (found) found->volume = Clamp(decibels, -80, 20);
  return found;
}

bool Mixer::GetFloat(const std::string& parameter, float& decibels) const {
  auto group = parameters.Find(parameter);
  auto found = group ? const_cast<Mixer*>(this)->FindGroup(*group) : nullptr;
  if (found) decibels = found->volume;
  return found;
}

bool Mixer::Show(const std::string& snapshot) {
  for (auto& candidate : snapshots) {
    if (candidate.name != snapshot) continue;
    for (auto& [name, volume] : candidate.volumes)
      if (auto group = FindGroup(name)) group->volume = volume;
    return true;
  }
  return false;
}

std::shared_ptr<Voice> SoundSource::Begin(Ref<SoundClip> shot, float loudness, bool isLooping) {
  if (!shot || !IsRunning()) return nullptr;
  auto voice = std::make_shared<Voice>();
  voice->clip = shot, voice->source = this, voice->loudness = loudness, voice->isLooping = isLooping;
  SetLoudness(*voice);
  auto& player = ThePlayer();
  std::lock_guard guard(player.lock);
  player.voices.push_back(voice);
  return voice;
}

void SoundSource::Play() {
  if (main) main->hasEnded = true;
  main = Begin(clip, 1, loop);
}

void SoundSource::Stop() {
  if (main) main->hasEnded = true;
  for (auto& shot : shots) shot->hasEnded = true;
  main = nullptr;
  shots.clear();
}

void SoundSource::PlayOneShot(Ref<SoundClip> shot, float loudness) {
  std::erase_if(shots, [](auto& voice) { return voice->hasEnded; });
  if (auto voice = Begin(shot, loudness, false)) shots.push_back(voice);
}

bool SoundSource::IsPlaying() const {
  for (auto& shot : shots)
    if (!shot->hasEnded) return true;
  return main && !main->hasEnded;
}

float SoundSource::Time() const { return main ? static_cast<float>(main->place) : 0; }

void SoundSource::SetTime(float seconds) {
  if (!main) return;
  std::lock_guard guard(ThePlayer().lock);
  main->place = Clamp(seconds, 0, main->clip->length);
  main->heard = main->place * SoundClip::Rate;
}

void SoundSource::OnEnabled() {
  if (playOnActivation) Play();
}

void Sounds::Open() {
  auto& player = ThePlayer();
  if (player.device || SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return;
  SDL_AudioSpec wanted{};
  wanted.freq = SoundClip::Rate, wanted.format = AUDIO_F32SYS, wanted.channels = 2, wanted.samples = 1024;
  wanted.callback = &Fill;
  player.device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
  if (!player.device) return Log::Info("Sound", "there is no sound device: the game is silent");
  SDL_PauseAudioDevice(player.device, 0);
  App::pauseChanged.Add(NoOwner, [](bool isPaused) { SDL_PauseAudioDevice(ThePlayer().device, isPaused); });
}

void Sounds::Advance() {
  auto& player = ThePlayer();
  if (player.voices.empty()) return;
  std::lock_guard guard(player.lock);
  for (auto& voice : player.voices) {
    if (!voice->source) voice->hasEnded = true;
    if (voice->hasEnded) continue;
    SetLoudness(*voice);
    if (voice->source->main == voice) voice->isLooping = voice->source->loop;
    voice->place += engine::Time::unscaledDt * std::max(0.0f, voice->pitch);
    if (voice->place < voice->clip->length) continue;
    if (voice->isLooping && voice->clip->length > 0)
      voice->place = std::fmod(voice->place, static_cast<double>(voice->clip->length));
    else
      voice->hasEnded = true;
  }
  std::erase_if(player.voices, [](auto& voice) { return voice->hasEnded; });
}

void Sounds::Render(std::span<float> stereo) {
  std::fill(stereo.begin(), stereo.end(), 0.0f);
  auto& player = ThePlayer();
  std::lock_guard guard(player.lock);
  for (auto& voice : player.voices)
    if (!voice->hasEnded) Mix(*voice, stereo);
  // Many loud sounds at once are pressed together instead of crackling.
  for (float& value : stereo)
    if (std::fabs(value) > 0.8f) value = std::copysign(0.8f + 0.2f * std::tanh((std::fabs(value) - 0.8f) / 0.2f), value);
}

}  // namespace engine
