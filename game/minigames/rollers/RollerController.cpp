/*
 * Works out the geometry of a road piece from its picture and moves a roller along it with tweens.
 * TakePosition and FakeTakePosition go through Drive and end InPosition, which Roll requires. A
 * roll ends in RollEnding, from where TakePosition may start the next drive. The caller learns of
 * progress by reading currentRollerState.
 */
#include "game/minigames/rollers/RollerController.hpp"

#include "engine/animation/Tween.hpp"
#include "game/minigames/worlds/Feel.hpp"

FIELDS(RollerController, isRotated, audioPlayer, spray, clipEndingTimeInSeconds)

SegmentProperties ExtractRoadProperties(const List<Ref<Image>>& road, int segmentIndex, float referenceHeight) {
  auto& image = road[segmentIndex];
  Vector2 size = image->object->Size(), middle = image->object->LocalPosition();
  SegmentProperties segment{segmentIndex, image, size.y, size.x};
  bool isAcross = image->fillMethod == FillMethod::Horizontal;
  int origin = image->fillOrigin;
  // Only the id, picture and size are filled in then; direction stays 0 and both points stay at
  // zero.
  if (origin != 0 && origin != 1) return segment;
  // A picture 400 wide with its middle at x 100, filled horizontally from origin 1, is rolled E
  // from -100 to 300. Origin 0 turns half round, which swaps the ends.
  Vector2 half = isAcross ? Vector2{size.x / 2, 0} : Vector2{0, size.y / 2};
  if (origin == 0) half = -half;
  segment.direction = isAcross ? "WE"[origin] : "SN"[origin];
  segment.startPoint = middle - half, segment.endPoint = middle + half;
  segment.angle = isAcross ? (origin == 0 ? 270.0f : 90.0f) : (origin == 0 ? 0.0f : 180.0f);
  segment.scale = (isAcross ? size.x : size.y) / referenceHeight;
  return segment;
}

void RollerController::Drive(Vector2 target, float targetAngle, float duration, std::function<void()> done) {
  currentRollerState = RollerState::MovingToNextPosition;
  if (isRotated) Tweens::Rotate(object, {0, 0, targetAngle}, duration);
  currentAngle = targetAngle;
  Tweens::MoveLocal(object, target, duration)->OnComplete(std::move(done));
}

void RollerController::TakePosition(const SegmentProperties& segment, float duration) {
  if (currentRollerState != RollerState::None && currentRollerState != RollerState::RollEnding) return;
  Drive(segment.startPoint, segment.angle, duration, [this] { currentRollerState = RollerState::InPosition; });
}

void RollerController::FakeTakePosition(const SegmentProperties& segment, float duration) {
  constexpr float Doubt = 0.5f;
  if (currentRollerState != RollerState::None) return;
  Vector2 home = object->LocalPosition();
  // The angle is captured before Drive overwrites currentAngle, so the way back restores the old
  // one. InPosition is set only at home: with a duration of 0.5 that is after 0.5 + 0.5 + 0.5
  // seconds.
  Drive(segment.startPoint, segment.angle, duration, [this, home, angle = currentAngle, duration] {
    LaterScaled(this, Doubt,
                [=, this] { Drive(home, angle, duration, [this] { currentRollerState = RollerState::InPosition; }); });
  });
}

void RollerController::Roll(const SegmentProperties& segment, float duration) {
  if (currentRollerState == RollerState::InPosition) RollRoutine(segment, duration);
}

// It stands still half its length before the end. From then on it may be sent elsewhere, while the last of the picture
// waits for the end of the roll.
void RollerController::RollRoutine(const SegmentProperties& segment, float duration) {
  currentRollerState = RollerState::Rolling;
  StartPlayingAudio();
  if (spray) spray->Play();
  Feel::Vibrate(Feel::UIVibrationType::Soft);
  // Once set, later steps of the tween leave the roller alone, which may already be driving to the
  // next piece. It is shared so that copies of the function see the same flag.
  auto isOver = std::make_shared<bool>(false);
  auto advance = [this, segment, isOver](float share) {
    if (*isOver) return;
    object->SetLocalPosition(Lerp(segment.startPoint, segment.endPoint, share));
    segment.segmentImage->fillAmount = Clamp(1 - share, 0, 1);
    *isOver = share >= 1 || IsAtTheEnd(segment);
    if (!*isOver) return;
    currentRollerState = RollerState::RollEnding;
    if (spray) spray->Stop();
  };
  // The time grows with the length, so the speed is the same on long and short pieces: at scale
  // 0.5 and duration 1 it takes half a second.
  Tweens::Value(
      Ref<Thing>(this), [] { return 0.0f; }, advance, 1, segment.scale * duration)
      ->SetEase(Ease::Linear)
      ->OnComplete([this, segment] {
        segment.segmentImage->fillAmount = 0;
        StopPlayingAudio();
      });
}

bool RollerController::IsAtTheEnd(const SegmentProperties& segment) const {
  bool isAcross = segment.direction == 'E' || segment.direction == 'W';
  Vector2 size = object->Size(), left = segment.endPoint - Vector2(object->LocalPosition());
  // A roller that turns has its height along the road; one that doesn't has its width along a
  // piece that runs across. With 100 along a piece of 400 it stops at 350, a share of 0.875.
  return left.Length() <= (isAcross && !isRotated ? size.x : size.y) / 2;
}

void RollerController::StartPlayingAudio() {
  if (!audioPlayer) return;
  audioPlayer->loop = true;
  audioPlayer->Play();
}

void RollerController::StopPlayingAudio() {
  if (!audioPlayer) return;
  if (clipEndingTimeInSeconds == 0) return audioPlayer->Stop();
  // Without the loop the clip plays from here to its end and falls silent; StartPlayingAudio turns
  // the loop on again.
  audioPlayer->loop = false;
  audioPlayer->SetTime(clipEndingTimeInSeconds);
}
