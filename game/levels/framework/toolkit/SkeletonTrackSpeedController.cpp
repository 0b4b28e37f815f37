/*
 * Stops the skeleton's own clock and sets the time of one track entry itself, either from a share
 * of its length or by a speed in each frame. Without an entry, both do nothing.
 */
#include "game/levels/framework/toolkit/SkeletonTrackSpeedController.hpp"

#include "engine/time/Time.hpp"

FIELDS(SkeletonTrackSpeedController, skeleton, AutoUpdate, AnimationSpeed, _clamp, SetTrackTime)

void SkeletonTrackSpeedController::SetTrackTime(float percentage) {
  if (_currentTrackEntry) _currentTrackEntry->time = Lerp(_animationStart, _animationEnd, Clamp(percentage, 0, 1));
}

// The last moment of a loop would already show its beginning.
void SkeletonTrackSpeedController::ChangeTrackEntry(Ref<TrackEntry> trackEntry) {
  _currentTrackEntry = trackEntry;
  _animationStart = trackEntry ? trackEntry->animationStart : 0;
  // With an end at 2 s and a frame of 0.02 s, a percentage of 1 lands on 1.98.
  _animationEnd = trackEntry ? trackEntry->animationEnd - Time::dt : 0;
}

void SkeletonTrackSpeedController::OnStarted() {
  if (!skeleton) skeleton = object->Get<Skeleton>();
  skeleton->Initialize();
  // The 0 is a track index here, as the int overload fits exactly; it doesn't mean no entry.
  ChangeTrackEntry(0);
  skeleton->timeScale = 0;
}

void SkeletonTrackSpeedController::OnFrame() {
  if (!AutoUpdate || AnimationSpeed == 0 || !_currentTrackEntry) return;
  float time = _currentTrackEntry->time + AnimationSpeed * Time::dt;
  _currentTrackEntry->time = _clamp ? Clamp(time, _animationStart, _animationEnd) : time;
}
