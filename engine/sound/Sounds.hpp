#pragma once
#include <memory>
#include <span>
#include <vector>

#include "engine/core/Thing.hpp"

namespace engine {

class SoundClip;
class SoundSource;

// One sound under way. Its place follows the frame, so that it ends alike in every run; the device reads on by itself.
struct Voice {
  Ref<SoundSource> source;
  Ref<SoundClip> clip;
  const std::vector<float>* samples = nullptr;  // of the clip, heard to the end although that is destroyed
  size_t count = 0;                             // of them, also while they are still being made
  float loudness = 1;
  bool isShot = false;  // overlaps with the source's own sound and never loops
  double place = 0;     // in samples
  bool hasEnded = false;

  // What the device reads; only touched while it is locked out.
  double heard = 0;
  float pitch = 1, left = 0, right = 0;
  float leftNow = 0, rightNow = 0;
  bool isLooping = false, isStopped = false, isSilent = false;
};

namespace Sounds {

// Opens the sound device; without one everything works silently.
void Open();
// The frame's step.
void Advance();
// Mixes what plays into pairs of left and right. Called by the device, and by tests in its place.
void Render(std::span<float> stereo);

// For sources.
std::shared_ptr<Voice> Begin(Voice voice);
void Stop(Voice& voice);
void Move(Voice& voice, double place);

}  // namespace Sounds

}  // namespace engine
