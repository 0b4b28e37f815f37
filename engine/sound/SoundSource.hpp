#pragma once
#include <functional>

#include "engine/scene/Component.hpp"
#include "engine/sound/Mixer.hpp"
#include "engine/sound/SoundClip.hpp"
#include "engine/sound/Sounds.hpp"

namespace engine {

enum class Rolloff { Logarithmic, Linear, Custom };

// Plays sounds. Hiding, disabling or destroying it stops them.
class SoundSource : public Component {
 public:
  Ref<SoundClip> clip;
  Ref<Mixer> mixer;
  std::string group;
  float volume = 1, pitch = 1, pan = 0;
  bool loop = false, mute = false, playOnActivation = false;
  // Kept as they are set; all sounds are heard alike everywhere so far.
  bool bypassEffects = false, bypassListenerEffects = false, bypassReverbZones = false;
  int priority = 128;
  float spatialBlend = 0, reverbZoneMix = 1, dopplerLevel = 1, spread = 0, minDistance = 1, maxDistance = 500;
  Rolloff rolloff = Rolloff::Logarithmic;

  // Asked for each source all the time, so that one that comes late is silent as well.
  static inline std::function<bool(const SoundSource&)> isSilenced;

  void Play();  // from the start
  void Stop();
  // Overlaps freely with everything else.
  void PlayOneShot(Ref<SoundClip> shot, float loudness = 1);
  bool IsPlaying() const;
  // Seconds into what Play began.
  float Time() const;
  void SetTime(float seconds);

  void OnValidate() override;
  void OnEnabled() override;
  void OnDisabled() override { Stop(); }

 private:
  std::shared_ptr<Voice> main;
  std::vector<std::shared_ptr<Voice>> shots;
  int64_t awaitedIn = -1;  // frame; by somebody who was shown with it, but whose turn came first

  COMPONENT(SoundSource, Component)
};

}  // namespace engine
