/*
 * Peels a sticker by turning the finger's movement along a path into track time. A drag stops a
 * running rollback, projects each new position onto the path and completes the peel at its end; an
 * early release rolls back unless nearly all of it is off. Completion switches input off, rolls up
 * the rest and raises the event from the last step.
 */
#include "game/minigames/stickers/StickerController.hpp"

#include "engine/core/Needed.hpp"
#include "game/minigames/worlds/Feel.hpp"

FIELDS(StickerController, StickerPeeled, _pathToAnimationRatio, _rollCompleteAnimationSpeedMultiplier,
       _trackSpeedController, (_startTransform, Needed()), (_endTransform, Needed()), CompletePeeling)

void StickerController::OnCreated() {
  if (!_trackSpeedController) _trackSpeedController = object->Get<SkeletonTrackSpeedController>();
  if (!_trackSpeedController) _trackSpeedController = object->Add<SkeletonTrackSpeedController>();
}

// Nobody tells it of a finger that lifts meanwhile.
void StickerController::OnDisabled() {
  if (std::exchange(_finger, nullptr) && _inputEnabled) _trackSpeedController->SetTrackTime(0);
}

void StickerController::OnBeginDrag(PointerEvent& event) {
  if (!_inputEnabled || _finger) return;
  _finger = event.finger;
  if (_rollback) std::exchange(_rollback, nullptr)->Kill();
  // Keeps the grip: with the start at (10, 0) and a press at (14, 3), a finger moved to (24, 3)
  // gives the point (20, 0), which is 10 from the start, just as far as the finger went.
  _startDifference = event.pressPosition - Vector2(_startTransform->WorldPosition());
  Feel::Sound("Lift");
}

void StickerController::OnDrag(PointerEvent& event) {
  if (!_inputEnabled || event.finger != _finger) return;
  _mousePoint = event.position - _startDifference;
  if (CalculateProjection() >= 1) CompletePeeling();
}

void StickerController::OnEndDrag(PointerEvent& event) {
  if (event.finger != _finger) return;
  _finger = nullptr;
  if (!_inputEnabled) return;
  constexpr float Loose = 0.95f;
  if (_trackSpeedController->TrackPercentage() > Loose) CompletePeeling();
  else RollBack();
}

void StickerController::OnPointerClick(PointerEvent&) {
  if (_inputEnabled && !_finger) RollBack();
}

// Who has moved nothing sees which end is loose.
void StickerController::RollBack() {
  constexpr float Flat = 0.02f, Lifted = 0.4f;
  if (_rollback) _rollback->Kill();
  if (_trackSpeedController->TrackPercentage() < Flat) _trackSpeedController->SetTrackTime(Lifted), Feel::Sound("Lift");
  _rollback = RollTheStickerTween(0);
}

float StickerController::CalculateProjection() {
  constexpr float Shortest = 0.00001f;
  Vector2 start = _startTransform->WorldPosition(), path = Vector2(_endTransform->WorldPosition()) - start;
  float length = path.Length();
  // A path without length gets no direction, so the share is 0 and nothing is divided by zero.
  Vector2 direction = length < Shortest ? Vector2() : path / length, way = _mousePoint - start;
  float along = way.x * direction.x + way.y * direction.y, share = along / std::max(Shortest, length);
  _projectionPoint = start + direction * along;
  _trackSpeedController->SetTrackTime(share * _pathToAnimationRatio);
  // Not clamped: a finger pulled back past the start gives a negative share, one beyond the end
  // more than 1.
  return share;
}

// A sticker comes off once.
void StickerController::CompletePeeling() {
  // Dragging, letting go and outside callers may each ask for it; the first one wins.
  if (!std::exchange(_inputEnabled, false)) return;
  if (_rollback) std::exchange(_rollback, nullptr)->Kill();
  RollTheStickerTween(1);
}

Ref<Tween> StickerController::RollTheStickerTween(float target) {
  auto track = _trackSpeedController;
  // The time follows what is left: rolling back from track time 0.4 at multiplier 2 takes 0.2
  // seconds.
  float way = target > 0 ? track->TrackDuration() - track->TrackTime() : track->TrackTime();
  auto roll = Tweens::Value(
      this, [track] { return track->TrackPercentage(); }, [track](float share) { track->SetTrackTime(share); }, target,
      way / _rollCompleteAnimationSpeedMultiplier);
  roll->SetEase(Ease::Linear);
  // A rollback ends without an event; Finish belongs to the peel alone.
  if (target > 0) roll->OnComplete([this] { Finish(); });
  return roll;
}

void StickerController::Finish() {
  constexpr float ShrinkTime = 0.125f;
  Tweens::ScaleAxis(object, Axis::X, 0, ShrinkTime)->SetEase(Ease::InSine)->OnComplete([this] {
    object->SetActive(false);
  });
  Feel::Sound("Pop");
  Feel::Sparkle(*object);
  Feel::Vibrate(Feel::UIVibrationType::Light);
  StickerPeeled.Raise();
}
