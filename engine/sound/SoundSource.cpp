/*
 * Plays clips through voices it shares with Sounds: one main voice, which Play replaces, and
 * one-shots that overlap. It starts, stops and moves them there, and reads from them whether they
 * have ended.
 */
#include "engine/sound/SoundSource.hpp"

#include "engine/core/Log.hpp"
#include "engine/time/Time.hpp"

namespace engine {

ENUMERATION(Rolloff, Logarithmic, Linear, Custom)
FIELDS(SoundSource, clip, mixer, group, volume, pitch, pan, loop, mute, playOnActivation, bypassEffects,
       bypassListenerEffects, bypassReverbZones, priority, spatialBlend, reverbZoneMix, dopplerLevel, spread,
       minDistance, maxDistance, rolloff, Play, Stop, PROPERTY(Time))

void SoundSource::Play() {
  if (main) Sounds::Stop(*main);
  main = clip && IsRunning() ? Sounds::Begin({.source = this, .clip = clip}) : nullptr;
  // Remembers a Play that came before this source was running. If OnEnabled follows in the same
  // frame, the sound starts then; a frame later the wish has lapsed.
  awaitedIn = !IsRunning() && IsEnabled() && object && object->IsActiveInHierarchy() ? Time::frame : -1;
}

void SoundSource::Stop() {
  if (main) Sounds::Stop(*main);
  for (auto& shot : shots) Sounds::Stop(*shot);
  main = nullptr;
  shots.clear();
  awaitedIn = -1;
}

void SoundSource::PlayOneShot(Ref<SoundClip> shot, float loudness) {
  // Ended shots are cleared out here, so the list does not grow with each shot.
  std::erase_if(shots, [](auto& voice) { return voice->hasEnded; });
  if (shot && IsRunning())
    shots.push_back(Sounds::Begin({.source = this, .clip = shot, .loudness = loudness, .isShot = true}));
}

bool SoundSource::IsPlaying() const {
  return (main && !main->hasEnded) ||
         std::any_of(shots.begin(), shots.end(), [](auto& shot) { return !shot->hasEnded; });
}

float SoundSource::Time() const {
  // The place counts samples of the clip, so 24,000 is half a second, and at pitch 2 it runs twice
  // as fast as the clock.
  return main && !main->hasEnded ? static_cast<float>(main->place / SoundClip::Rate) : 0;
}

void SoundSource::SetTime(float seconds) {
  // A time past the end is cut to the end, where the next Advance ends the voice or, if it loops,
  // wraps it to the start.
  if (main && !main->hasEnded)
    Sounds::Move(*main, Clamp(seconds * SoundClip::Rate, 0, static_cast<float>(main->count)));
}

void SoundSource::OnValidate() {
  if (mixer && !mixer->FindGroup(group))
    LogOf("Sound").Error("mixer " + mixer->name + " has no group \"" + group + "\"", object);
}

void SoundSource::OnEnabled() {
  if (playOnActivation || awaitedIn == Time::frame) Play();
}

}  // namespace engine
