/*
 * Mixes all voices into one stereo stream. The game starts, updates and stops voices, while the
 * device's thread pulls samples through Fill and Render; the player's lock stands between them.
 * Each voice has two positions: place follows game time and decides when it has ended for the
 * game, heard follows the samples rendered. Sounds made of notes are rendered by a worker, and
 * Take hands them to their clip on the main thread.
 */
#include "engine/sound/Sounds.hpp"

#include <SDL.h>

#include <cmath>
#include <functional>
#include <mutex>

#include "engine/app/App.hpp"
#include "engine/core/Log.hpp"
#include "engine/sound/GeneratedSounds.hpp"
#include "engine/sound/SoundSource.hpp"
#include "engine/sound/Synthesizer.hpp"
#include "engine/time/Tasks.hpp"
#include "engine/time/Time.hpp"

namespace engine {
namespace {

// A volume changes over 4 ms, else it crackles.
constexpr float LargestChange = 1 / (0.004f * SoundClip::Rate);
// Above this many loud sounds at once are pressed together instead of being cut off.
constexpr float Knee = 0.8f;
constexpr float QuietestPeak = 0.02f;

// Render only walks the list of voices. Begin and Advance change it, and hold the lock while they
// do.
struct Player {
  std::mutex lock;  // the device reads on a thread of its own
  std::vector<std::shared_ptr<Voice>> voices;
  SDL_AudioDeviceID device = 0;
  bool isDeviceAwake = false;
};

Player& ThePlayer() {
  // Never deleted, since the device's thread may still ask for samples while the program exits.
  static auto& player = *new Player;
  return player;
}

// Counts each clip once, from Make until Take.
int soundsBeingMade = 0;

// Sets the volumes that are wanted; Mix moves towards them step by step. The source must live
// until its voice has ended, after which Advance no longer calls this.
void FollowSource(Voice& voice) {
  auto& source = *voice.source;
  bool isSilent = source.mute || (SoundSource::isSilenced && SoundSource::isSilenced(source));
  float factor = isSilent ? 0 : Clamp(source.volume, 0, 1) * Clamp(voice.loudness, 0, 1);
  if (auto group = source.mixer ? source.mixer->FindGroup(source.group) : nullptr)
    factor *= Mixer::Factor(group->volume);
  float pan = Clamp(source.pan, -1, 1);
  // Panning only lowers the far side: at 0.5 the left plays at half and the right in full.
  voice.left = factor * std::min(1.0f, 1 - pan);
  voice.right = factor * std::min(1.0f, 1 + pan);
  voice.pitch = std::max(0.0f, source.pitch);
  // Pitch 0 stops both positions, so a sleeper's sound goes on from the same place when it wakes.
  if (source.IsAsleep()) voice.left = voice.right = voice.pitch = 0;
  voice.isLooping = source.loop && !voice.isShot;
}

// The largest step is 1/192 a sample, so going from silence to full volume takes 192 samples.
float Approach(float value, float wanted) { return value + Clamp(wanted - value, -LargestChange, LargestChange); }

// Between two samples.
float ValueAt(const Voice& voice) {
  auto& samples = *voice.samples;
  auto index = static_cast<size_t>(voice.heard);
  // At 10.25 the result is three quarters of sample 10 and one quarter of sample 11. After the
  // last sample a loop blends into its first, while other sounds repeat the last. The position
  // must lie within the samples.
  float next = samples[index + 1 < samples.size() ? index + 1 : voice.isLooping ? 0 : index];
  return Lerp(samples[index], next, static_cast<float>(voice.heard - static_cast<double>(index)));
}

void Mix(Voice& voice, std::span<float> stereo) {
  auto& samples = *voice.samples;
  auto count = static_cast<double>(voice.count);
  for (size_t i = 0; i + 1 < stereo.size(); i += 2) {
    voice.leftNow = Approach(voice.leftNow, voice.left), voice.rightNow = Approach(voice.rightNow, voice.right);
    if (voice.isLooping && voice.heard >= count && count > 0) voice.heard = std::fmod(voice.heard, count);
    // A voice is silent once played out, or once stopped and faded to 0 on both sides. Advance
    // waits for this before it drops the voice.
    voice.isSilent = voice.heard >= count || (voice.isStopped && voice.leftNow == 0 && voice.rightNow == 0);
    if (voice.isSilent) return;
    if (voice.heard < static_cast<double>(samples.size())) {  // none yet of what is still being made
      float value = ValueAt(voice);
      stereo[i] += value * voice.leftNow, stereo[i + 1] += value * voice.rightNow;
    }
    // Moves on even without samples, so a loop that is still being made comes in where it would
    // have been by then.
    voice.heard += voice.pitch;
  }
}

// Values up to 0.8 pass unchanged. 1.0 becomes about 0.95, and no sum however large gets beyond 1.
float Press(float value) {
  float above = std::fabs(value) - Knee, room = 1 - Knee;
  return above <= 0 ? value : std::copysign(Knee + room * std::tanh(above / room), value);
}

// Minutes of music take as much memory as all other sounds together: only what plays is there. To give it back takes
// longer than a frame may.
void DropMusic(SoundClip& clip) {
  auto& voices = ThePlayer().voices;
  bool isPlaying = std::any_of(voices.begin(), voices.end(), [&](auto& voice) { return voice->clip.Get() == &clip; });
  if (!clip.IsMusic() || isPlaying || clip.samples.empty()) return;
  // The samples move into the task, so the worker frees them. The clip is left empty, which tells
  // Begin to make it again.
  Worker::Begin([gone = std::exchange(clip.samples, {})] {});
}

// While nothing sounds its thread sleeps. Never called while the voices are locked: the device waits for them.
void KeepDeviceAwake(bool on) {
  auto& player = ThePlayer();
  if (player.device && std::exchange(player.isDeviceAwake, on) != on) SDL_PauseAudioDevice(player.device, !on);
}

// SDL gives the size in bytes: 1,024 stereo frames are 8,192 bytes, or 2,048 floats.
void Fill(void*, Uint8* bytes, int size) {
  Sounds::Render({reinterpret_cast<float*>(bytes), static_cast<size_t>(size) / sizeof(float)});
}

// Notes that add up to more than a loudspeaker can give are cut off, which is heard as a rattle.
void CheckLevel(const SoundClip& clip) {
  float peak = 0;
  for (float sample : clip.samples) peak = std::max(peak, std::fabs(sample));
  if (peak >= 1) LogOf("Sound").Warn(clip.name + " is too loud: give its notes less volume");
  if (peak < QuietestPeak) LogOf("Sound").Warn(clip.name + " cannot be heard");
}

// Swaps the contents, so the lock is held briefly and the vector that voices point to keeps its
// address. The old samples leave in made and are freed outside the lock.
void Take(SoundClip& clip, std::vector<float>& made) {
  {
    std::lock_guard guard(ThePlayer().lock);
    clip.samples.swap(made);
  }
  clip.isBeingMade = false;
  --soundsBeingMade;
  if (!clip.loops) CheckLevel(clip);
}

}  // namespace

void Sounds::Open() {
  auto& player = ThePlayer();
  if (player.device) return;
  SDL_AudioSpec wanted{};
  wanted.freq = SoundClip::Rate, wanted.format = AUDIO_F32SYS, wanted.channels = 2, wanted.samples = 1024;
  wanted.callback = &Fill;
  // With no changes allowed, SDL converts for the device itself, and Render can rely on stereo
  // floats at the common rate.
  if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) player.device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
  if (!player.device) return LogOf("Sound").Info("there is no sound device: the game is silent");
}

void Sounds::Advance() {
  auto& player = ThePlayer();
  KeepDeviceAwake(!player.voices.empty());
  if (player.voices.empty()) return;
  std::lock_guard guard(player.lock);
  for (auto& voice : player.voices) {
    if (voice->hasEnded) continue;
    FollowSource(*voice);
    // At 60 frames a second and pitch 1 this adds 800. Sixty such steps may add up to slightly
    // less than 48,000, hence the margin of half a sample below.
    voice->place += engine::Time::unscaledDt * SoundClip::Rate * voice->pitch;
    auto count = static_cast<double>(voice->count);
    if (voice->place < count - 0.5) continue;  // a whole number of frames ends with the last of them
    if (voice->isLooping && count > 0) voice->place = std::fmod(voice->place, count);
    else voice->hasEnded = true;
  }
  // The device is a little behind and plays out what the game is done with.
  auto isOver = [&](auto& voice) { return voice->hasEnded && (voice->isSilent || !player.device); };
  auto over = std::stable_partition(player.voices.begin(), player.voices.end(), std::not_fn(isOver));
  std::vector<std::shared_ptr<Voice>> ended(over, player.voices.end());
  // Has to happen before DropMusic, which keeps the samples of a clip as long as some voice in the
  // list uses it.
  player.voices.erase(over, player.voices.end());
  for (auto& voice : ended)
    if (auto clip = voice->clip.Get()) DropMusic(*clip);
}

void Sounds::Render(std::span<float> stereo) {
  // Comes before the check for a pause, since SDL plays whatever the buffer holds.
  std::fill(stereo.begin(), stereo.end(), 0.0f);
  if (App::IsPaused()) return;
  auto& player = ThePlayer();
  std::lock_guard guard(player.lock);
  for (auto& voice : player.voices) Mix(*voice, stereo);
  // Pressed only after all voices are added, because it is their sum that can get too loud.
  for (float& value : stereo) value = Press(value);
}

std::shared_ptr<Voice> Sounds::Begin(Voice voice) {
  // Music that never played, or was dropped after it last did, has no samples and is made anew.
  if (voice.clip->samples.empty() && voice.clip->IsMusic() && !voice.clip->isBeingMade)
    GeneratedSounds::Make(voice.clip);
  // A short sound that is not ready is rendered here and holds up the caller; loops start silent
  // instead.
  GeneratedSounds::Finish(*voice.clip);
  auto& clip = *voice.clip;
  voice.samples = &clip.samples;
  // The samples are still empty while being made, so the count comes from the length.
  voice.count =
      clip.isBeingMade ? static_cast<size_t>(std::lround(clip.length * SoundClip::Rate)) : clip.samples.size();
  // Done before the voice joins the list, while the device's thread cannot see it yet.
  FollowSource(voice);
  auto& player = ThePlayer();
  std::lock_guard guard(player.lock);
  return player.voices.emplace_back(std::make_shared<Voice>(std::move(voice)));
}

// For the game the voice has ended at once, but it stays in the list until Mix has faded it out,
// so it does not click.
void Sounds::Stop(Voice& voice) {
  std::lock_guard guard(ThePlayer().lock);
  voice.left = voice.right = 0;
  voice.hasEnded = voice.isStopped = true;
}

void Sounds::Move(Voice& voice, double place) {
  std::lock_guard guard(ThePlayer().lock);
  // Both positions move together, else the game and the device would end the sound at different
  // times.
  voice.place = voice.heard = place;
}

void GeneratedSounds::Make(Ref<SoundClip> clip) {
  auto sheet = Synthesizer::Write(*clip);
  clip->length = static_cast<float>(sheet.samples) / SoundClip::Rate;
  // Making a clip again while it is still being made does not count it twice.
  if (!std::exchange(clip->isBeingMade, true)) ++soundsBeingMade;
  Worker::Begin([clip, sheet]() mutable {
    auto made = std::make_shared<std::vector<float>>(Synthesizer::Render(sheet));
    MainThread::Post([clip = std::move(clip), made] {
      // Finish may have been quicker; then the late result is thrown away and the counter is not
      // lowered twice.
      if (clip->isBeingMade) Take(*clip, *made);
    });
  });
}
void GeneratedSounds::Finish(SoundClip& clip) {
  // Loops are left to the worker even when they are to be heard now.
  if (!clip.isBeingMade || clip.loops) return;
  auto made = Synthesizer::Render(Synthesizer::Write(clip));
  Take(clip, made);
}
bool GeneratedSounds::AreReady() { return soundsBeingMade == 0; }

}  // namespace engine
