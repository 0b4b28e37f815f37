/*
 * Plays named sounds through a pool of sources and keeps the volumes of mixer groups across runs.
 * A name leads to a preset in the config; TryGetAudioSource takes a source from the pool and
 * copies the preset onto it, and ReleaseAudioSource gives it back. OnInitialize must have built
 * the pool before a source can be had. Volumes go through AudioMixerGroupVolumePreset, which
 * clamps them, writes them to the mixer and saves them in Store on request. The counter in uses
 * tells one use of a pooled source from the next.
 */
#include "game/foundation/dreskel/Dreskel.hpp"

#include <cmath>

#include "engine/data/Random.hpp"
#include "game/foundation/MainThreadDispatcher.hpp"

namespace PellucorGames::DreskelModule {

using Jorbitt::InitializationResult;

RECORD(AudioMixerGroup, mixer, name)
RECORD(AudioSourcePreset, MixerGroup, AudioClips, bypassEffects, bypassListenerEffects, bypassReverbZones, priority,
       volume, pitch, stereoPan, customSpatialBlendCurve, spatialBlend, spatialBlendCurve, customReverbZoneMixCurve,
       reverbZoneMix, reverbZoneMixCurve, dopplerLevel, customSpreadCurve, spread, spreadCurve, volumeRolloff,
       minDistance, maxDistance, volumeCurve)
RECORD(AudioMixerGroupVolumePreset, MixerGroup, exposedParameter, CurrentVolume, MaxVolume,
       dontSetVolumeFromCrodleOnInit, initialVolume)
FIELDS(DreskelConfig, DefaultAudioSourceTemplate, AudioPoolInitSize, AudioPoolMaxSize, AudioSourcePresets,
       AudioMixerGroupVolumePresets, AudioMixerSnapshots)
FIELDS(AudioContainer)

namespace {

constexpr float Quietest = -80, Loudest = 20;
constexpr float AlmostZero = -0.05f;  // a stored 0 would read like nothing stored
// The same limits as above on the linear scale: -80 dB is 10^(-80/20) = 0.0001, and 20 dB is
// 10^(20/20) = 10.
constexpr float QuietestLinear = 0.0001f, LoudestLinear = 10;

float WithoutZero(float decibels) { return decibels == 0 ? AlmostZero : decibels; }
float ToLinear(float decibels) { return std::pow(10.0f, decibels / 20); }

}  // namespace

Ref<SoundClip> AudioSourcePreset::RandomClip() const {
  // Null for an empty list, as Random::Below would have nothing to choose from.
  return AudioClips.empty() ? nullptr : AudioClips[Random::Below(AudioClips.Count())];
}

void AudioSourcePreset::ApplyPresetToAudioSource(SoundSource& source) const {
  source.mixer = MixerGroup.mixer, source.group = MixerGroup.name;
  // Drawn anew at each call, so a preset with several clips can sound different from one use to
  // the next.
  source.clip = RandomClip();
  source.bypassEffects = bypassEffects, source.bypassListenerEffects = bypassListenerEffects,
  source.bypassReverbZones = bypassReverbZones;
  source.priority = priority, source.volume = volume, source.pitch = pitch, source.pan = stereoPan;
  // With the custom flag set, the curve's value at 0 stands in for the plain number. Reverb mix
  // and spread below follow the same pattern.
  source.spatialBlend = customSpatialBlendCurve ? spatialBlendCurve.At(0) : spatialBlend;
  source.reverbZoneMix = customReverbZoneMixCurve ? reverbZoneMixCurve.At(0) : reverbZoneMix;
  source.dopplerLevel = dopplerLevel;
  source.spread = customSpreadCurve ? spreadCurve.At(0) : spread;
  // With a custom rolloff the source keeps the minimum distance it had.
  if (!customVolumeRolloffCurve()) source.minDistance = minDistance;
  source.rolloff = volumeRolloff, source.maxDistance = maxDistance;
}

float AudioMixerGroupVolumePreset::CurrentVolumeLinear() const { return ToLinear(CurrentVolume); }
float AudioMixerGroupVolumePreset::MaxVolumeLinear() const { return ToLinear(MaxVolume); }
float AudioMixerGroupVolumePreset::InitialVolumeLinear() const { return ToLinear(initialVolume); }

float AudioMixerGroupVolumePreset::InitialVolume() const {
  if (Dreskel::Instance().Ready()) return initialVolume;
  LogOf("Dreskel").Error("Dreskel is not ready, returning default value");
  return AlmostZero;
}

void AudioMixerGroupVolumePreset::Write() {
  // A missing mixer is tested first, both here and in the message, because its name could not be
  // read.
  if (!MixerGroup.mixer || !MixerGroup.mixer->SetFloat(exposedParameter, CurrentVolume))
    LogOf("Dreskel").Error("\"" + exposedParameter + "\" not found in Exposed Parameters in " +
                           (MixerGroup.mixer ? MixerGroup.mixer->name : "no mixer"));
}

// Reads the mixer's own value before anything is written to it, since Write would replace it. That
// value becomes the initial volume and also the fallback when no volume has been stored yet. A
// mixer at 0 dB gives an initialVolume of -0.05.
void AudioMixerGroupVolumePreset::Initialize() {
  float value = 0;
  if (!MixerGroup.mixer || !MixerGroup.mixer->GetFloat(exposedParameter, value))
    return Write();  // tells what is missing
  initialVolume = WithoutZero(value);
  // Two entries belong to a parameter: its plain name holds the chosen volume, and the name with
  // the suffix holds the initial one.
  Dreskel::Store().Set(exposedParameter + "_Initial", initialVolume);
  CurrentVolume = Dreskel::Store().Get(exposedParameter, initialVolume);
  // With the flag set, CurrentVolume still takes the stored value, but the mixer is left as it is.
  if (!dontSetVolumeFromCrodleOnInit) Write();
}

// Clamps first and then steps around zero: 35 becomes 20, -100 becomes -80, and 0 becomes -0.05.
// Without autoSave the change reaches the mixer but not the store.
void AudioMixerGroupVolumePreset::SetVolume(float decibels, bool autoSave) {
  CurrentVolume = WithoutZero(Clamp(decibels, Quietest, Loudest));
  Write();
  if (autoSave) Dreskel::Store().Set(exposedParameter, CurrentVolume);
}

void AudioMixerGroupVolumePreset::SetVolumeLinear(float value, bool autoSave) {
  // The clamp keeps 0 away from the logarithm, which would give minus infinity. So 0 becomes
  // 0.0001 and thus -80 dB, 0.5 gives about -6 dB, and 1 gives 0 dB, which SetVolume turns into
  // -0.05.
  SetVolume(20 * std::log10(Clamp(value, QuietestLinear, LoudestLinear)), autoSave);
}

// Only reports and changes nothing; the value read is thrown away, as just the success of GetFloat
// matters.
void DreskelConfig::OnValidate() {
  for (auto& preset : AudioMixerGroupVolumePresets) {
    float value = 0;
    if (preset.exposedParameter.empty()) LogOf("Dreskel").Error("Parameter cannot be empty.");
    else if (!preset.MixerGroup.mixer || !preset.MixerGroup.mixer->GetFloat(preset.exposedParameter, value))
      LogOf("Dreskel").Error("\"" + preset.exposedParameter + "\" is not exposed by its mixer");
  }
}

CrodleModule::Crodle& Dreskel::Store() {
  // Created on the first call and shared from then on, by the volume presets too.
  static const auto store = CrodleModule::Crodle::Prefs("Dreskel", nullptr, true);
  return *store;
}

void Dreskel::OnInitialize(Jorbitt::ResultCallback setResult) {
  auto config = Config();
  // Without a template the pool has nothing to copy, so the module fails here, before hasPool is
  // set, and GetEmptyAudioSource goes on returning null.
  if (!config->DefaultAudioSourceTemplate) {
    SetFailureReason(Jorbitt::FailureReason::InvalidConfig);
    LogOf(*this).Error("DefaultAudioSourceTemplate is invalid!");
    return setResult(InitializationResult::FailedToInitialize);
  }
  auto onTake = [](Ref<SceneObject> object) {
    // Undoes the name given by the previous use, and keeps a source from starting to play merely
    // because it is activated.
    if (auto source = object->Get<SoundSource>()) source->playOnActivation = false, object->name = "Empty Audio Source";
  };
  auto onRelease = [](Ref<SceneObject> object) {
    // Drops the clip, and clears the loop flag that PlayLoopedAudio sets, so the next user does
    // not inherit it.
    if (auto source = object->Get<SoundSource>()) source->clip = nullptr, source->loop = false;
  };
  // The name is given before the object wakes up.
  pool.Initialize(config->DefaultAudioSourceTemplate, onTake, AudioContainer::Instance()->object, nullptr, onRelease,
                  nullptr, true, config->AudioPoolMaxSize, config->AudioPoolInitSize);
  hasPool = true;
  // A stored volume that cannot be read must not silence the game.
  for (auto& preset : config->AudioMixerGroupVolumePresets)
    Guarded(preset.exposedParameter, [&] { preset.Initialize(); });
  // Comes last, so whoever waits for the result finds the pool built and the volumes set.
  setResult(InitializationResult::Initialized);
}

bool Dreskel::TryGetAudioSourcePreset(const std::string& id, AudioSourcePreset& preset) {
  auto config = Config();
  auto found = config ? config->AudioSourcePresets.Find(id) : nullptr;
  // Copies the preset, so the caller may change its own freely. On a miss the argument keeps its
  // old content.
  if (found) preset = *found;
  return found;
}

Ref<SoundSource> Dreskel::GetEmptyAudioSource() { return hasPool ? pool.Get()->Get<SoundSource>() : nullptr; }

// Each condition rules out one failure and logs it. The preset and its clips are checked before
// the pool is asked, so a bad name takes no source out. On failure source is null, whatever it
// held before.
bool Dreskel::TryGetAudioSource(const std::string& id, Ref<SoundSource>& source) {
  source = nullptr;
  AudioSourcePreset preset;
  if (id.empty()) {
    LogOf("Dreskel").Error("Source name is invalid");
  } else if (!TryGetAudioSourcePreset(id, preset)) {
    LogOf("Dreskel").Error("No AudioSourcePreset found with name: " + id);
  } else if (preset.AudioClips.empty()) {
    LogOf("Dreskel").Error("AudioSourcePreset " + id + " has no clips");
  } else if (!(source = GetEmptyAudioSource())) {
    LogOf("Dreskel").Error("The pooled object has no sound source");
  } else {
    LogOf("Dreskel").Verbose(source->object->name + " is got from AudioSourcePools");
    source->object->name = id + " Audio Source";
    LogOf("Dreskel").Verbose(source->object->name + " is got from AudioSourcePools");
    preset.ApplyPresetToAudioSource(*source);
  }
  return static_cast<bool>(source);
}

void Dreskel::ReleaseAudioSource(Ref<SoundSource> source) {
  if (!source) return LogOf("Dreskel").Error("Audio source is null");
  auto name = source->object->name;
  // Marks the end of this use. If PlayAndRelease noted 3 and the source is released early, the
  // count is 4 when the routine wakes, and it leaves the source alone.
  ++uses[source->Serial()];
  pool.Release(source->object);
  LogOf("Dreskel").Verbose(name + " is released to AudioSourcePools");
}

// Takes the source by value because the routine outlives the call that started it; a reference
// could dangle after the wait.
Routine Dreskel::PlayAndRelease(Ref<SoundSource> source) {
  LogOf("Dreskel").Verbose(source->object->name + " is playing");
  source->Play();
  int use = uses[source->Serial()];
  co_await RealSeconds{source->clip->length};
  if (!source || uses[source->Serial()] != use) co_return;  // released early, and perhaps somebody else's by now
  LogOf("Dreskel").Verbose(source->object->name + " is stopped playing");
  ReleaseAudioSource(source);
}

Ref<SoundSource> Dreskel::PlaySingleAudio(const std::string& id, Ref<SceneObject> parent) {
  Ref<SoundSource> source;
  if (!TryGetAudioSource(id, source)) return nullptr;
  source->object->SetParent(parent);
  Jorbitt::RoutineExtensions::Start(PlayAndRelease(source));
  return source;
}

Ref<SoundSource> Dreskel::PlaySingleAudio(const std::string& id, Vector3 position, Vector3 rotation,
                                          Ref<SceneObject> parent) {
  auto source = PlaySingleAudio(id, parent);
  // The world position is set after the parent, so it holds wherever the parent stands.
  if (source) source->object->SetWorldPosition(position), source->object->SetWorldAngles(rotation);
  return source;
}

Ref<SoundSource> Dreskel::PlayLoopedAudio(const std::string& id, Ref<SceneObject> parent,
                                          std::function<void()>& stopAction) {
  Ref<SoundSource> source;
  // Cleared first, so after a failure the caller holds an empty function and not the stop action
  // of an earlier sound.
  stopAction = nullptr;
  if (!TryGetAudioSource(id, source)) return nullptr;
  source->object->SetParent(parent);
  source->object->name += " (Looped)";
  LogOf("Dreskel").Verbose(source->object->name + " is playing");
  source->loop = true;
  source->Play();
  stopAction = [source] {
    // The sound's object may have been destroyed before the caller stops it.
    if (!source) return;
    LogOf("Dreskel").Verbose(source->object->name + " is stopped playing");
    source->Stop();
    ReleaseAudioSource(source);
  };
  return source;
}

Ref<SoundSource> Dreskel::PlayLoopedAudio(const std::string& id, Vector3 position, Vector3 rotation,
                                          Ref<SceneObject> parent, std::function<void()>& stopAction) {
  auto source = PlayLoopedAudio(id, parent, stopAction);
  if (source) source->object->SetWorldPosition(position), source->object->SetWorldAngles(rotation);
  return source;
}

AudioMixerGroupVolumePreset* Dreskel::FindAudioMixerGroupVolumePreset(const std::string& groupName) {
  // Returns a pointer into the config's own list, so changes reach the real preset. It holds as
  // long as the list is not altered. The first group of that name wins.
  for (auto& preset : Config()->AudioMixerGroupVolumePresets)
    if (preset.MixerGroup.name == groupName) return &preset;
  return nullptr;
}

const MixerSnapshot* Dreskel::FindAudioMixerSnapshot(const std::string& snapshotName) {
  for (auto& snapshot : Config()->AudioMixerSnapshots)
    if (snapshot.name == snapshotName) return &snapshot;
  return nullptr;
}

void DreskelDebugger::InitializeOptionalParameters() {
  auto config = ModuleConfig();
  if (!config) return;
  // The views capture references to the presets in the config, so that list must not grow or
  // shrink while they are in use. Values are shown and set on the linear scale, and a change is
  // saved at once.
  for (auto& preset : config->AudioMixerGroupVolumePresets)
    AddOptionalView(
        preset.MixerGroup.name, [&preset] { return Value(preset.CurrentVolumeLinear()); },
        [&preset](const Value& value) { preset.SetVolumeLinear(value.Get<float>(), true); });
}

}  // namespace PellucorGames::DreskelModule
