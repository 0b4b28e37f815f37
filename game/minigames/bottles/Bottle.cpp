/*
 * Lifts and lowers a bottle and keeps the count of liters together with the liquid that is shown.
 * OnCreated stores the home place, angles and sorting orders that the later moves start from. The
 * count changes at once while the fill follows as an animation, so questions about the amount get
 * the final value during a pour. GoHome and Reset cut moves and animation short.
 */
#include "game/minigames/bottles/Bottle.hpp"

#include "engine/core/Needed.hpp"
#include "engine/time/Time.hpp"
#include "game/minigames/Smooth.hpp"

RECORD(BottleData, MaxLiterAmount, StartLiterAmount, DesiredLiterAmount, LiquidSpriteFillMultiplier)
FIELDS(Bottle, rightPourPoint, leftPourPoint, receivePoint, floorPoint, (_liquidInsideController, Needed()),
       _bottleData, (_bottleSprite, Needed()), (_liquidSprite, Needed()), _greenLine)

namespace {

constexpr float LiftHeight = 2, LiftedDepth = 1, MoveTime = 0.25f;
constexpr int InFront = 50;

}  // namespace

void Bottle::PopulateGreenLine() {
  // Keeps a mark that is already set, and looks for one only when the field is empty.
  if (!_greenLine && object->ChildCount() > 0)
    _greenLine = object->Child(object->ChildCount() - 1)->Get<SpriteRenderer>();
}

void Bottle::OnCreated() {
  _bottleSpriteSortingOrder = _bottleSprite->sortingOrder;
  _liquidSpriteSortingOrder = _liquidSprite->sortingOrder;
  InitialPosition = object->WorldPosition(), InitialRotation = object->WorldAngles();
  _currentLiterAmount = _bottleData.StartLiterAmount;
  _liquidInsideController->fill = FillOf(_currentLiterAmount);
  SetSortingOrder(false);
}

void Bottle::SetSortingOrder(bool upfront) {
  int raise = upfront ? InFront : 0;
  // Added to the stored order, not the current one, so repeated calls do not pile up. With a
  // stored 3, a raised bottle has 53 and its mark 54.
  _bottleSprite->sortingOrder = _bottleSpriteSortingOrder + raise;
  _liquidSprite->sortingOrder = _liquidSpriteSortingOrder + raise;
  if (_greenLine) _greenLine->sortingOrder = _bottleSpriteSortingOrder + raise + 1;
}

void Bottle::Select() {
  StopMoving();
  // Measured from the home place, so a tap while the bottle is still sinking lifts it no higher
  // than usual.
  _selectRoutine = Start(MoveTo({InitialPosition.x, InitialPosition.y + LiftHeight, LiftedDepth}, false));
  SetSortingOrder(true);
  IsBusy = true;
}

void Bottle::Deselect() {
  StopMoving();
  // IsBusy stays set until MoveTo has brought the bottle down.
  _selectRoutine = Start(MoveTo(InitialPosition, true));
  SetSortingOrder(false);
}

Routine Bottle::MoveTo(Vector3 goal, bool isLowered) {
  for (float elapsed = 0; elapsed < MoveTime;) {
    elapsed += Time::dt;
    // Starts each frame from where the bottle is now, so a move can take over from an interrupted
    // one without a jump. Time is added first, so the last share is 1 and the bottle lands exactly
    // on the goal.
    object->SetWorldPosition(Lerp(object->WorldPosition(), goal, SmoothStep(elapsed / MoveTime)));
    co_await NextFrame{};
  }
  if (isLowered) IsBusy = false;
}

void Bottle::AddLiquid(int amount, float duration) {
  // A bottle for 5 liters that holds 3 ends at 5 when 4 are added; the rest is dropped.
  _currentLiterAmount = std::clamp(_currentLiterAmount + amount, 0, _bottleData.MaxLiterAmount);
  _liquidInsideController->AnimateFillTo(FillOf(_currentLiterAmount), duration, true);
}

void Bottle::GoHome() {
  StopMoving();
  object->SetWorldPosition(InitialPosition);
  object->SetWorldAngles(InitialRotation);
  // Stopped before the fill is set, or the animation would overwrite it.
  _liquidInsideController->StopFillAnimation();
  _liquidInsideController->fill = FillOf(_currentLiterAmount);
  SetSortingOrder(false);
  IsBusy = false, runningPours = 0;
}

void Bottle::Reset() {
  _liquidSprite->object->SetActive(true);
  // Must come before GoHome, which sets the fill from this amount.
  _currentLiterAmount = _bottleData.StartLiterAmount;
  GoHome();
}
