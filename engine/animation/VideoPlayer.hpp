#pragma once
#include "engine/animation/Skeleton.hpp"
#include "engine/sound/SoundSource.hpp"

namespace engine {

// A film: pictures that follow each other at even intervals, or a figure's animation.
//   { "$type": "VideoClip", "width": 600, "height": 400, "length": 1.5, "pictures": [ "Pictures/A", "Pictures/B" ] }
//   { "$type": "VideoClip", "width": 600, "height": 400, "figure": "Shared/Animals/Fish", "animation": "talk" }
class VideoClip : public Shared {
 public:
  int width = 0, height = 0;  // in pixels
  double length = 0;          // in seconds; of a figure's film that of the animation
  List<Ref<Sprite>> pictures;
  Ref<SkeletonData> figure;
  std::string animation;
  Ref<SoundClip> sound;

  void OnValidate() override;

  COMPONENT(VideoClip, Shared)
};

// Shows a film on a texture, for a RawImage on the same object or below. Without a clip it does nothing.
class VideoPlayer : public Component {
 public:
  Ref<VideoClip> clip;
  Ref<RenderTexture> target;  // none: one as large as the film
  bool loop = false, playOnActivation = true;
  double time = 0;  // seconds into the film; may be written

  void Prepare();
  bool IsPrepared() const;
  // Goes on after a pause, and begins anew after the end.
  void Play();
  void Pause();
  bool IsPlaying() const { return isPlaying; }
  // A film has one track of sound, number 0.
  void SetTrackVolume(int track, float volume);

  void OnEnabled() override;
  void OnFrame() override;
  void OnDisabled() override { Pause(); }
  void OnBeforeDraw(DrawState& state) override;

 private:
  void DrawPicture() const;
  void DrawFigure() const;

  bool isPlaying = false;
  int64_t preparedIn = -1;  // frame
  Ref<SoundSource> voice;
  float volume = 1;
  Ref<Skeleton> actor;  // plays the figure's part, itself unseen

  COMPONENT(VideoPlayer, Component)
};

}  // namespace engine
