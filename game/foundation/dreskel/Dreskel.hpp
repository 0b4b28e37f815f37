/*
 * Declares the sound module: presets that describe how a named sound is played, presets that tie
 * mixer groups to stored volumes, the config that holds both, and Dreskel, which serves them from
 * a pool. Its functions are static and share one pool, so callers need no instance, but the pool
 * exists only after the module has been initialized. A source that a caller takes directly stays
 * out until ReleaseAudioSource is called, while the single and looped players arrange the return
 * themselves.
 */
#pragma once
#include "engine/animation/Curve.hpp"
#include "engine/sound/SoundSource.hpp"
#include "game/foundation/Module.hpp"
#include "game/foundation/Pools.hpp"
#include "game/foundation/Singletons.hpp"
#include "game/foundation/crodle/Crodle.hpp"

namespace PellucorGames::DreskelModule {

// A group of one mixer.
struct AudioMixerGroup {
  Ref<Mixer> mixer;
  std::string name;
};

// How sounds of one name are played.
struct AudioSourcePreset {
  AudioMixerGroup MixerGroup;
  // One of these is drawn at random whenever the preset is applied.
  List<Ref<SoundClip>> AudioClips;
  bool bypassEffects = false, bypassListenerEffects = false, bypassReverbZones = false;
  int priority = 128;
  float volume = 1, pitch = 1, stereoPan = 0;
  // Decides between the number and the curve that follow; the other custom flags work alike.
  bool customSpatialBlendCurve = false;
  float spatialBlend = 0;
  Curve spatialBlendCurve;
  bool customReverbZoneMixCurve = false;
  float reverbZoneMix = 1;
  Curve reverbZoneMixCurve;
  float dopplerLevel = 1;
  bool customSpreadCurve = false;
  float spread = 0;
  Curve spreadCurve;
  Rolloff volumeRolloff = Rolloff::Logarithmic;
  float minDistance = 1, maxDistance = 500;
  Curve volumeCurve;

  Ref<SoundClip> RandomClip() const;  // none without clips
  bool customVolumeRolloffCurve() const { return volumeRolloff == Rolloff::Custom; }
  void ApplyPresetToAudioSource(SoundSource& source) const;
};

// Ties a mixer group to its exposed volume, which is kept across runs. Volumes are decibels.
struct AudioMixerGroupVolumePreset {
  // The mixer is used to read and write the volume, the name to find this preset.
  AudioMixerGroup MixerGroup;
  std::string exposedParameter;
  // Decibels, so 0 means unchanged loudness, or 1 on the linear scale.
  float CurrentVolume = 0, MaxVolume = 0;
  bool dontSetVolumeFromCrodleOnInit = false;
  // The mixer's own value as found by Initialize, before a stored volume is applied.
  float initialVolume = 0;

  float CurrentVolumeLinear() const;
  float MaxVolumeLinear() const;
  float InitialVolumeLinear() const;
  float InitialVolume() const;  // only once the module is ready
  // Limits the value to -80 to 20 dB. It is kept for the next run only with autoSave.
  void SetVolume(float decibels, bool autoSave);
  void SetVolumeLinear(float value, bool autoSave);
  void Initialize();

 private:
  // Sends CurrentVolume to the mixer and logs an error if the parameter cannot be set.
  void Write();
};

class DreskelConfig : public Jorbitt::OfflineModuleConfig {
 public:
  Ref<SceneObject> DefaultAudioSourceTemplate;
  int AudioPoolInitSize = 10, AudioPoolMaxSize = 10000;
  OrderedMap<std::string, AudioSourcePreset> AudioSourcePresets;
  // Also holds state at run time: the current volumes live in these entries, and the finder hands
  // out pointers to them.
  List<AudioMixerGroupVolumePreset> AudioMixerGroupVolumePresets;
  List<MixerSnapshot> AudioMixerSnapshots;

  void OnValidate() override;

  COMPONENT(DreskelConfig, Jorbitt::OfflineModuleConfig)
};

// Its scene object is handed to the pool when the pool is set up.
class AudioContainer : public Jorbitt::SingletonBehaviour<AudioContainer> {
  COMPONENT(AudioContainer, Jorbitt::SingletonBehaviour<AudioContainer>)
};

// Needed ahead of its definition because Dreskel names it as a template argument, while the
// debugger in turn names Dreskel.
class DreskelDebugger;

// Named sounds from a pool of sources, and the player's volumes.
class Dreskel : public Jorbitt::Module<Dreskel, DreskelConfig, DreskelDebugger> {
 public:
  static CrodleModule::Crodle& Store();

  static bool TryGetAudioSourcePreset(const std::string& id, AudioSourcePreset& preset);
  // Null until the pool exists. The source carries no preset yet.
  static Ref<SoundSource> GetEmptyAudioSource();
  static bool TryGetAudioSource(const std::string& id, Ref<SoundSource>& source);
  // Draws a new clip as well, and needs a source that is not null.
  static void ApplyPresetToSource(Ref<SoundSource> source, const AudioSourcePreset& preset) {
    preset.ApplyPresetToAudioSource(*source);
  }
  static void ReleaseAudioSource(Ref<SoundSource> source);
  // Taken back when the clip has ended.
  static Ref<SoundSource> PlaySingleAudio(const std::string& id, Ref<SceneObject> parent);
  static Ref<SoundSource> PlaySingleAudio(const std::string& id, Vector3 position, Vector3 rotation,
                                          Ref<SceneObject> parent);
  // Until the stop action runs.
  static Ref<SoundSource> PlayLoopedAudio(const std::string& id, Ref<SceneObject> parent,
                                          std::function<void()>& stopAction);
  static Ref<SoundSource> PlayLoopedAudio(const std::string& id, Vector3 position, Vector3 rotation,
                                          Ref<SceneObject> parent, std::function<void()>& stopAction);
  static AudioMixerGroupVolumePreset* FindAudioMixerGroupVolumePreset(const std::string& groupName);
  static const MixerSnapshot* FindAudioMixerSnapshot(const std::string& snapshotName);

 protected:
  void OnInitialize(Jorbitt::ResultCallback setResult) override;

 private:
  static Routine PlayAndRelease(Ref<SoundSource> source);
  static inline Core::Utility::SceneObjectPool pool;
  // Set once the pool is built; until then GetEmptyAudioSource does not touch the pool.
  static inline bool hasPool = false;
  static inline std::unordered_map<int64_t, int> uses;  // of each pooled source, by its serial number
};

class DreskelDebugger : public Jorbitt::ModuleDebugger<DreskelDebugger, Dreskel, DreskelConfig> {
 protected:
  void InitializeOptionalParameters() override;
};

}  // namespace PellucorGames::DreskelModule
