/*
 * Plays the background music, short effects and vibrations, each behind a player's switch that is
 * kept in the preferences. LoadSwitches reads the switches once; the setters store a change, keep
 * it in a field and pass it on to whatever obeys it. Music has to wait for the audio module: after
 * Initialize has seen it report, StartMusic takes one source into mainMusic, and SetBgMusic starts
 * or stops that source from then on. A change of tune fades, and heardUpTo carries a tune's
 * position from one play to the next.
 */
#include "game/foundation/dreskel/AudioManager.hpp"

#include "engine/animation/Transition.hpp"
#include "engine/animation/Tween.hpp"
#include "engine/assets/Assets.hpp"
#include "engine/data/Random.hpp"
#include "game/foundation/AppConstants.hpp"
#include "game/foundation/PrefsExt.hpp"
#include "game/foundation/dreskel/Dreskel.hpp"
#include "game/foundation/vibrator/Vibrator.hpp"

namespace Core::Managers {

FIELDS(AudioManager)

using PellucorGames::DreskelModule::AudioSourcePreset;
using PellucorGames::DreskelModule::Dreskel;
using PellucorGames::VibratorModule::UIVibrationType;
using PellucorGames::VibratorModule::Vibrator;
using Utility::PrefsExt::GetBool;
using Utility::PrefsExt::SetBool;

namespace {

constexpr float FadeSeconds = 0.8f;
constexpr const char* MusicGroup = "Music";

}  // namespace

void AudioManager::LoadSwitches() {
  // The flag goes up before the work, so a SoundFxEvent listener that asks IsSfxOn from within
  // ApplySfx gets the loaded value and starts no second load.
  if (std::exchange(isSettingsReady, true)) return;
  isBgMusicOn = GetBool(AppConstants::PlayerPrefKeyMusic, true);
  isSfxOn = GetBool(AppConstants::PlayerPrefKeySound, true);
  isVibrationOn = GetBool(AppConstants::PlayerPrefKeyVibrate, true);
  if (!isVibrationOn) Vibrator::SetEnabled(false);  // also for those who call it directly
  ApplySfx();
}

void AudioManager::ApplySfx() {
  Transition::playSounds = isSfxOn;
  // The rule holds a copy of isSfxOn, so a changed switch takes effect here only when ApplySfx
  // runs again. Sources of the music group are exempt.
  SoundSource::isSilenced = [isOn = isSfxOn](const SoundSource& source) { return !isOn && source.group != MusicGroup; };
  SoundFxEvent.RaiseGuarded(isSfxOn);
}

void AudioManager::SetIsBgMusicOn(bool on) {
  SetBool(AppConstants::PlayerPrefKeyMusic, on);
  isBgMusicOn = on;
  SetBgMusic(on);
}
void AudioManager::SetIsSfxOn(bool on) {
  SetBool(AppConstants::PlayerPrefKeySound, on);
  isSfxOn = on;
  ApplySfx();
}
void AudioManager::SetIsVibrationOn(bool on) {
  SetBool(AppConstants::PlayerPrefKeyVibrate, on);
  // Enabled before the sample buzz below, which would otherwise be asked of a vibrator that is
  // still off.
  Vibrator::SetEnabled(on);
  isVibrationOn = on;
  if (on) Vibrator::Vibrate(UIVibrationType::Heavy);
}

void AudioManager::Initialize(IBaseManagerService*) {
  LoadSwitches();
  Dreskel::Instance().WhenReady([self = Ref<AudioManager>(this)](InitializationResult) {
    if (self) self->StartMusic();
  });
}

void AudioManager::StartMusic() {
  mainMusic = Dreskel::GetEmptyAudioSource();
  // Counts down because RemoveAt shifts the tunes behind i, and those have been checked already.
  // The probe goes straight back to the pool.
  for (int i = bgList.Count(); i-- > 0;) {
    Ref<SoundSource> probe;
    if (Dreskel::TryGetAudioSource(bgList[i], probe)) Dreskel::ReleaseAudioSource(probe);
    else bgList.RemoveAt(i);
  }
  SetBgMusic(isBgMusicOn);
}

// A tune goes on where it was left.
void AudioManager::PlayMusic() {
  // Has to come before the preset replaces the clip, whose name and position are noted here.
  RememberTime();
  AudioSourcePreset preset;
  if (!Dreskel::TryGetAudioSourcePreset(bgList[Random::Below(bgList.Count())], preset)) return;
  Dreskel::ApplyPresetToSource(mainMusic, preset);
  // Replaces the clip chosen by the preset; if the file does not load, the preset's clip stays.
  if (!placeMusic.empty())
    if (auto clip = Assets::Load<SoundClip>("Sounds/" + placeMusic)) mainMusic->clip = clip;
  mainMusic->loop = true;
  Tweens::KillAll(mainMusic->object);
  PlaySoftly(mainMusic);
  if (mainMusic->clip) mainMusic->SetTime(heardUpTo.Get(mainMusic->clip->name, 0));
}
void AudioManager::RememberTime() {
  if (mainMusic->clip && mainMusic->IsPlaying()) heardUpTo.Set(mainMusic->clip->name, mainMusic->Time());
}

void AudioManager::SetPlaceMusic(const std::string& clipName) {
  // The name is kept even when nothing plays, and the next PlayMusic picks it up.
  if (std::exchange(placeMusic, clipName) == clipName || !mainMusic || !mainMusic->IsPlaying()) return;
  Tweens::KillAll(mainMusic->object);
  Tweens::Field(mainMusic, &SoundSource::volume, 0, FadeSeconds)->Unscaled()->OnComplete([this] {
    if (mainMusic->IsPlaying()) PlayMusic();  // it may have been switched off meanwhile
  });
}

void AudioManager::PlaySoftly(Ref<SoundSource> music) {
  music->volume = 0;
  music->Play();
  Tweens::Field(music, &SoundSource::volume, 1, FadeSeconds)->Unscaled();
}

// Before the audio module has reported there is nothing to play on; the switch is kept for then.
void AudioManager::SetBgMusic(bool on) {
  if (mainMusic && !bgList.empty()) {
    if (on) PlayMusic();
    else RememberTime(), mainMusic->Stop();
  }
  BgFxEvent.RaiseGuarded(on);
}

void AudioManager::PlaySfx(const std::string& clipName) {
  // At most one source is held for a name. The old one goes back even when effects are switched
  // off.
  if (auto playing = sfxSources.Find(clipName)) {
    Dreskel::ReleaseAudioSource(*playing);
    sfxSources.Remove(clipName);
  }
  Ref<SoundSource> source;
  if (!isSfxOn || !Dreskel::Instance().Ready() || !Dreskel::TryGetAudioSource(clipName, source)) return;
  sfxSources.Set(clipName, source);
  source->Play();
}

void AudioManager::StopSfxs() {
  for (auto& [name, source] : sfxSources)
    if (source) source->Stop();
}

void AudioManager::Vibrate(UIVibrationType type) {
  if (isVibrationOn) Vibrator::Vibrate(type);
}

void AudioManager::SetMusicBlock(const std::string& name) {
  // isBgMusicOn stays untouched, so the player's choice is still known when the last block goes.
  bgMusicTemporaryBlock.push_back(name);
  if (isBgMusicOn) SetBgMusic(false);
}
void AudioManager::RemoveMusicBlock(const std::string& name) {
  bgMusicTemporaryBlock.Remove(name);
  if (isBgMusicOn && bgMusicTemporaryBlock.empty()) SetBgMusic(true);
}

}  // namespace Core::Managers
