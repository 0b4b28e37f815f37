/*
 * Draws a stream as a line of two points that grows from PourPoint and follows the bottles in each
 * late frame. StartPour shows it and leaves IsBusy alone, while StopPour hides it and clears
 * IsBusy.
 */
#include "game/minigames/bottles/BottlePourLine.hpp"

#include "engine/time/Time.hpp"

FIELDS(BottlePourLine, _streamLine, _extendSpeed, _gravityDir)

void BottlePourLine::OnCreated() {
  if (!_streamLine) _streamLine = object->Get<LineRenderer>();
  // The points are set from world positions.
  if (_streamLine) _streamLine->useWorldSpace = true;
  ResetLine();
}

void BottlePourLine::StartPour(Ref<SceneObject> source, Ref<SceneObject> target) {
  PourPoint = source, TargetPoint = target;
  lineProgress = 0;
  _active = true;
  if (_streamLine) _streamLine->visible = true;
}

void BottlePourLine::StopPour() {
  IsBusy = false;
  ResetLine();
}

void BottlePourLine::ResetLine() {
  _active = false;
  lineProgress = 0;
  if (!_streamLine) return;
  _streamLine->visible = false;
  // Both at one place, so nothing of the last stream shows before the next late frame.
  _streamLine->points = {Vector3(), Vector3()};
}

// After the bottles have moved.
void BottlePourLine::OnLateFrame() {
  if (!_active || !PourPoint || !_streamLine) return;
  Vector3 start = PourPoint->WorldPosition();
  // Without a target it falls two lengths of _gravityDir.
  Vector3 end = TargetPoint ? TargetPoint->WorldPosition() : start + _gravityDir * 2;
  // At the default speed of 4 the stream is complete after a quarter of a second.
  lineProgress = Clamp(lineProgress + Time::dt * _extendSpeed, 0, 1);
  _streamLine->points = {start, Lerp(start, end, lineProgress)};
}
