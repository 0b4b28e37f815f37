#pragma once
#include "engine/animation/Skeleton.hpp"

// Drives a figure's animation by hand, as a peel that comes off with the finger.
class SkeletonTrackSpeedController : public Component {
 public:
  bool AutoUpdate = false;
  float AnimationSpeed = 0;  // seconds of the animation a second

  float TrackPercentage() const { return _animationEnd > 0 ? TrackTime() / _animationEnd : 0; }
  float TrackTime() const { return _currentTrackEntry ? _currentTrackEntry->time : 0; }
  float TrackDuration() const { return _animationEnd; }
  void SetTrackTime(float percentage);
  void ChangeTrackEntry(int trackIndex) { ChangeTrackEntry(skeleton->Entry(trackIndex)); }
  void ChangeTrackEntry(Ref<TrackEntry> trackEntry);

  void OnStarted() override;
  void OnFrame() override;

 private:
  Ref<Skeleton> skeleton;
  bool _clamp = false;
  Ref<TrackEntry> _currentTrackEntry;  // none while nothing plays
  float _animationStart = 0, _animationEnd = 0;

  COMPONENT(SkeletonTrackSpeedController, Component)
};
