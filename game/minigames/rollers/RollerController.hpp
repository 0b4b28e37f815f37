#pragma once
#include "engine/draw/WorldGraphics.hpp"
#include "engine/sound/SoundSource.hpp"
#include "engine/ui/Widgets.hpp"

enum class RollerState { None, MovingToNextPosition, InPosition, Rolling, RollEnding, Finalized };

// One straight piece of a road, as long as its picture.
struct SegmentProperties {
  int segmentId = 0;
  Ref<Image> segmentImage;
  float height = 0, width = 0;
  char direction = 0;  // of the swipe that rolls it: N, E, S or W
  Vector2 startPoint{}, endPoint{};
  float angle = 0;  // of the roller on it; at 0 it looks down
  float scale = 0;  // its length, as a share of the whole picture's height
};
// It is rolled towards the side from which its picture is filled.
SegmentProperties ExtractRoadProperties(const List<Ref<Image>>& road, int segmentIndex, float referenceHeight);

// Drives to a piece of road and rolls along it; the picture behind it goes away. Requests in the wrong state are
// ignored. What is under way also goes on while the level is hidden.
class RollerController : public Component {
 public:
  RollerState currentRollerState = RollerState::None;

  void TakePosition(const SegmentProperties& segment, float duration);
  // It was the wrong one: it drives there and comes back.
  void FakeTakePosition(const SegmentProperties& segment, float duration);
  void Roll(const SegmentProperties& segment, float duration);

 protected:
  virtual void RollRoutine(const SegmentProperties& segment, float duration);
  virtual void StopPlayingAudio();

 private:
  void Drive(Vector2 target, float targetAngle, float duration, std::function<void()> done);
  void StartPlayingAudio();
  bool IsAtTheEnd(const SegmentProperties& segment) const;

  bool isRotated = true;  // turns as the road does
  Ref<SoundSource> audioPlayer;
  Ref<Particles> spray;               // what flies up behind it
  float clipEndingTimeInSeconds = 0;  // from where the sound fades; 0: it stops at once
  float currentAngle = 0;

  COMPONENT(RollerController, Component)
};
