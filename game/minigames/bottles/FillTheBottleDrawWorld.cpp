/*
 * Turns touches into pours between bottles and finds out when the board is solved. Finger events
 * only queue taps; OnFrame takes them in order, and Choose or Drop lifts a bottle, puts it down or
 * hands a pair to TryToFill. Pours run as routines of their own and may overlap, which
 * runningPours, IsBusy and poursToFlow keep in order. A pour that will solve the board locks the
 * input at once and raises OnDecided, while the win waits for OnLevelCheck and CheckBottles after
 * the bottle is back.
 */
#include "game/minigames/bottles/FillTheBottleDrawWorld.hpp"

#include <algorithm>

#include "engine/animation/Transition.hpp"
#include "engine/animation/Tween.hpp"
#include "engine/time/Time.hpp"
#include "game/foundation/UtilityExtensions.hpp"
#include "game/minigames/Smooth.hpp"
#include "game/minigames/bottles/FillTheBottleHintController.hpp"
#include "game/minigames/worlds/Feel.hpp"

FIELDS(FillTheBottleDrawWorld, _layerMask, _bottles, _bottlePourLineTemplate, _hintController, _liftSound, _pourSound)

const FillTheBottleDrawWorld::PourTimes FillTheBottleDrawWorld::PlayersTimes{0.6f, 1.25f, 0.6f, 2};
// In the order tilt, pour, back, liquid. A hint's pour lasts about 0.25 + 0.5 + 0.25 = 1 second, a
// player's 0.6 + 1.25 + 0.6 = 2.45; the liquid's time is not waited for and adds nothing.
const FillTheBottleDrawWorld::PourTimes FillTheBottleDrawWorld::HintTimes{0.25f, 0.5f, 0.25f, 0.45f};

void FillTheBottleDrawWorld::OnCreated() {
  if (_hintController) _hintController->Initialize(this);
}

// What was lifted or under way when the level was hidden stands at its place again.
void FillTheBottleDrawWorld::OnDisabled() {
  StopPours();
  _selectedSourceBottle = nullptr;
  for (auto& bottle : _bottles) bottle->GoHome();
}

void FillTheBottleDrawWorld::OnFingerDown(Vector2 fingerPosition) {
  FlatWorldController::OnFingerDown(fingerPosition);
  pressed = BottleUnderFinger();
  if (pressed) tapped.Add({pressed, nullptr});
}

void FillTheBottleDrawWorld::OnFingerUp() {
  FlatWorldController::OnFingerUp();
  auto dragged = std::exchange(pressed, nullptr), target = BottleUnderFinger();
  // The press has already queued a tap on the dragged bottle, so this entry comes after it and
  // Drop can build on what that tap did.
  if (dragged && target && target != dragged) tapped.Add({target, dragged});
}

Ref<Bottle> FillTheBottleDrawWorld::BottleUnderFinger() const {
  if (_isInputDeactivated || (_hintController && _hintController->IsHintActive)) return nullptr;
  auto collider = ColliderUnderFinger(_layerMask);
  return collider ? collider->object->Get<Bottle>() : nullptr;
}

void FillTheBottleDrawWorld::OnFrame() {
  // A tap whose bottle is not ready holds back those behind it, so they take effect in the order
  // they were made. A deciding pour ends the loop by locking the input.
  while (!_isInputDeactivated && !tapped.empty() && IsReady(*tapped.front().bottle)) {
    auto [bottle, dragged] = tapped.TakeNext();
    if (dragged) Drop(dragged, bottle);
    else Choose(bottle);
  }
}

bool FillTheBottleDrawWorld::IsReady(const Bottle& bottle) const {
  // With a bottle lifted, another may be chosen as target even while liquid runs into it, as long
  // as it is not pouring itself. To be lifted, a bottle must have no part in a running pour.
  if (_selectedSourceBottle) return _selectedSourceBottle.Get() == &bottle || !bottle.IsBusy;
  return bottle.runningPours == 0;
}

void FillTheBottleDrawWorld::Choose(Ref<Bottle> bottle) {
  putDown = nullptr;
  if (_selectedSourceBottle == bottle) {
    putDown = std::exchange(_selectedSourceBottle, nullptr);
    putDown->Deselect();
  } else if (_selectedSourceBottle) {
    TryToFill(_selectedSourceBottle, bottle);
  } else {
    _selectedSourceBottle = bottle;
    bottle->Select();
    Transitions::PlaySound(_liftSound);
    Feel::Vibrate(Feel::UIVibrationType::Selection);
  }
}

// The finger's press has lifted it, or put it down if a tap had lifted it before.
void FillTheBottleDrawWorld::Drop(Ref<Bottle> source, Ref<Bottle> target) {
  // If the press poured an earlier lifted bottle into this one, nothing is selected any more and
  // the drop has no effect.
  if (putDown == source) Choose(source);
  if (_selectedSourceBottle == source) TryToFill(source, target);
}

void FillTheBottleDrawWorld::TryToFill(Ref<Bottle> source, Ref<Bottle> target) {
  _selectedSourceBottle = nullptr;
  bool isEmpty = source->CurrentLiterAmount() == 0;
  if (isEmpty || target->EmptyLiterAmount() == 0) {
    source->Deselect();
    Feel::Sound("PlaceWrong");
    return Feel::Refuse(isEmpty ? source->object : target->object);
  }
  // Asked before Begin, which counts the new pour in poursToFlow and would make the answer false.
  bool isLast = WillSolve(source, target);
  Begin(source, target, PlayersTimes, true);
  if (!isLast) return;
  _isInputDeactivated = true;
  OnDecided.Raise();
}

// While others are still to flow nobody knows.
bool FillTheBottleDrawWorld::WillSolve(const Ref<Bottle>& source, const Ref<Bottle>& target) const {
  // A source with 5 litres and a target with room for 3 give 3, so the source is judged at 2
  // litres and the target as full.
  int amount = std::min(source->CurrentLiterAmount(), target->EmptyLiterAmount());
  return poursToFlow == 0 && std::all_of(_bottles.begin(), _bottles.end(), [&](auto& bottle) {
           return bottle->IsBottleFilledCorrectly(bottle == source ? -amount : bottle == target ? amount : 0);
         });
}

Routine FillTheBottleDrawWorld::FillForHint(Ref<Bottle> source, Ref<Bottle> target) {
  if (source->CurrentLiterAmount() == 0 || target->EmptyLiterAmount() == 0) co_return;
  co_await Begin(source, target, HintTimes, false);
}

Ref<BottlePourLine> FillTheBottleDrawWorld::TakeLine() {
  Ref<BottlePourLine> line;
  // The first free line is taken; a new one is made only when all are busy, so overlapping pours
  // do not share a stream.
  for (auto& made : _bottlePourLines)
    if (!line && !made->IsBusy) line = made;
  if (!line) {
    line = Copy(_bottlePourLineTemplate, object)->Get<BottlePourLine>();
    line->object->SetActive(true);
    _bottlePourLines.push_back(line);
  }
  line->IsBusy = true;
  return line;
}

Handle FillTheBottleDrawWorld::Begin(Ref<Bottle> source, Ref<Bottle> target, PourTimes times, bool isPlayers) {
  std::erase_if(pours, [](auto& pour) { return !pour.routine.IsActive(); });
  source->StopMoving();
  source->IsBusy = true;
  ++source->runningPours, ++target->runningPours, ++poursToFlow;
  auto line = TakeLine();
  auto routine = Start(PourSequence(source, target, line, times, isPlayers));
  pours.push_back({source, target, line, routine});
  return routine;
}

// How much fits is known only when it begins to flow: another pour may have reached the same bottle meanwhile.
Routine FillTheBottleDrawWorld::PourSequence(Ref<Bottle> source, Ref<Bottle> target, Ref<BottlePourLine> line,
                                             PourTimes times, bool isPlayers) {
  constexpr float PourAngle = 80;
  bool isRight = source->object->WorldPosition().x >= target->object->WorldPosition().x;
  auto lip = isRight ? source->leftPourPoint : source->rightPourPoint;
  // The bottle is shifted by the way from its lip to the receiving point, both taken before the
  // tilt: a source at x 4 with its lip at 3 and the point at 0 goes to 1.
  Vector3 goal = source->object->WorldPosition() + target->receivePoint->WorldPosition() - lip->WorldPosition();
  co_await Move(source, goal, {0, 0, isRight ? PourAngle : -PourAngle}, times.tilt);

  --poursToFlow;
  // If two pours of 3 litres head for room for 4, the first brings 3 and the second 1. At zero the
  // stream is left out and the bottle just returns.
  int amount = std::min(source->CurrentLiterAmount(), target->EmptyLiterAmount());
  if (amount > 0) {
    target->AddLiquid(amount, times.liquid), source->RemoveLiquid(amount, times.liquid);
    line->StartPour(source->receivePoint, target->floorPoint);
    Transitions::PlaySound(_pourSound);
    if (isPlayers) Feel::Vibrate(Feel::UIVibrationType::Light);
    co_await Seconds{times.pour};
  }
  line->StopPour();
  // The target is released as soon as the stream ends, so it can be lifted while the source is
  // still on its way back.
  --target->runningPours;

  co_await Move(source, source->InitialPosition, source->InitialRotation, times.back);
  source->SetSortingOrder(false);
  // Cleared before OnLevelCheck, because that may start Toast, which lets busy bottles stand.
  source->IsBusy = false;
  --source->runningPours;
  // A demonstration also reaches the solved board, but must not win the level.
  if (isPlayers) OnLevelCheck.RaiseGuarded();
}

Routine FillTheBottleDrawWorld::Move(Ref<Bottle> bottle, Vector3 position, Vector3 rotation, float duration) {
  auto moved = bottle->object;
  Vector3 start = moved->WorldPosition(), angles = moved->WorldAngles(), turn = ShortTurn(angles, rotation);
  // A duration of zero skips the loop and its division, and the bottle is set to its goal at once.
  for (float elapsed = 0; elapsed < duration;) {
    elapsed += Time::dt;
    float share = SmoothStep(elapsed / duration);
    moved->SetWorldPosition(Lerp(start, position, share));
    moved->SetWorldAngles(angles + turn * share);
    co_await NextFrame{};
  }
  moved->SetWorldPosition(position);
  moved->SetWorldAngles(rotation);
}

bool FillTheBottleDrawWorld::CheckBottles() {
  for (auto& bottle : _bottles)
    if (!bottle->IsBottleFilledCorrectly()) return LogOf(*this).Info("Level not completed yet"), false;
  _isInputDeactivated = true;
  LogOf(*this).Info("Level completed");
  Start(Toast());
  return true;
}

// Cheers! One after another they hop.
Routine FillTheBottleDrawWorld::Toast() {
  constexpr float Height = 0.5f, JumpTime = 0.35f, Interval = 0.15f;
  for (auto& bottle : _bottles) {
    if (!bottle->IsBusy) Tweens::Jump(bottle->object, bottle->InitialPosition, Height, JumpTime);
    Transitions::PlaySound(_liftSound);
    co_await Seconds{Interval};
  }
}

void FillTheBottleDrawWorld::StopPours() {
  tapped.clear();
  for (auto& pour : std::exchange(pours, {})) {
    pour.routine.Stop();
    pour.line->StopPour();
  }
  poursToFlow = 0;
}

void FillTheBottleDrawWorld::ResetBoard() {
  _selectedSourceBottle = nullptr;
  _isInputDeactivated = false;
  // Stopped before the bottles are reset, or a routine still under way would go on moving its
  // bottle afterwards.
  StopPours();
  for (auto& bottle : _bottles) bottle->Reset();
}

void FillTheBottleDrawWorld::Reset() {
  // Otherwise the demonstration would go on pouring on the fresh board. It calls ResetBoard
  // itself, since Reset would stop its own routine.
  if (_hintController) _hintController->StopHint();
  ResetBoard();
}
