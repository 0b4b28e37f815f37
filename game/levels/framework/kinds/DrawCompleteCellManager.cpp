/*
 * Judges a line that the player draws: round a track, through targets from one end to the other,
 * or as a circle beside a target. OnFrame runs a state machine, one handler a frame: None waits
 * for a stroke, InputStarted collects targets, TargetsCollected judges the end, and InputSuccess
 * or InputFailed starts the staging. SuccessFinal and FailureFinal then count UpdateTimer down
 * before the level hears of the result. The DrawLineController on the same object supplies the
 * finger and the line, and is switched off while a screen covers the game.
 */
#include "game/levels/framework/kinds/DrawCompleteCellManager.hpp"

#include "engine/animation/Tween.hpp"
#include "engine/time/Time.hpp"
#include "game/ui/UIManager.hpp"

using Core::GuiState, Core::HeadGuiState, Core::UI::UIManager;
using Mode = DRAW_COMPLETE_MODE;
using State = DRAW_COMPLETE_STATE;

ENUMERATION(DRAW_COMPLETE_MODE, None, StartToFinish, Circular, CircularStartToFinish, CircularAndInLineWithTarget)
FIELDS(DrawCompleteCellManager, firstSfxSource, LimitCircles, ForbiddenCircles, TargetCircles, DrawCompleteMode,
       TargetDirection, CircleMaxAcceptableDistanceOfStartAndFinish, GiveFailImmediately)

namespace {
constexpr float StagingTime = 0.6f;
// Half the height, whatever the width: a circle of 120 by 80 reaches 40 from its middle.
float RadiusOf(const SceneObject& circle) { return circle.Size().y / 2; }
}  // namespace

void DrawCompleteCellManager::OnCreated() {
  OnLocalizationChanged();
  DrawLineControllerComponent = object->Get<DrawLineController>();
  // Their order on the object matters: the first begins after each judged stroke, the others only
  // after a right one.
  MethodTransitions = object->GetAll<Transition>();
}

void DrawCompleteCellManager::OnEnabled() {
  BaseCellManager::OnEnabled();
  UIManager::OnGuiStateChange.Add(this, &DrawCompleteCellManager::PopupActiveActions);
}

void DrawCompleteCellManager::OnStarted() {
  BaseCellManager::OnStarted();
  if (firstSfxSource) firstSfxSource->Play();
}

void DrawCompleteCellManager::OnDisabled() {
  BaseCellManager::OnDisabled();
  UIManager::OnGuiStateChange.Remove(this, &DrawCompleteCellManager::PopupActiveActions);
}

void DrawCompleteCellManager::OnFrame() {
  // The count of strokes changes when a new one has begun. Whatever the old one had reached is
  // dropped, even a failure that is still being staged, so that targets of two strokes never mix.
  // A right stroke is not in the list and keeps its result.
  if (int latest = DrawLineControllerComponent->Strokes(); std::exchange(stroke, latest) != latest)
    for (auto drawn : {State::InputStarted, State::TargetsCollected, State::InputFailed, State::FailureFinal})
      if (CurrentState == drawn) CurrentState = State::None;
  switch (CurrentState) {
    case State::None: return UpdateCycleNoneState();
    case State::InputStarted: return UpdateCycleInputStartedState();
    case State::TargetsCollected: return UpdateCycleTargetsCollectedState();
    case State::InputSuccess: return UpdateCycleInputSuccessState();
    case State::InputFailed: return UpdateCycleInputFailedState();
    case State::SuccessFinal:
      if ((UpdateTimer -= Time::dt) > 0) return;
      NextStep();
      // No more drawing once the step is taken; Final has no handler, so the machine rests there.
      DrawLineControllerComponent->SetEnabled(false);
      CurrentState = State::Final;
      return;
    case State::FailureFinal:
      if ((UpdateTimer -= Time::dt) > 0) return;
      if (DrawLineControllerComponent->IsLineStarted()) EndWithFailure();  // a tap draws nothing
      DrawLineControllerComponent->SetEnabled(true);
      CurrentState = State::None;
      return;
    default: return;
  }
}

// CircularAndInLineWithTarget is left out on purpose: it knows no limits and collects no targets,
// and JudgeCircle alone decides it.
bool DrawCompleteCellManager::IsCircular() const {
  return DrawCompleteMode == Mode::Circular || DrawCompleteMode == Mode::CircularStartToFinish;
}

bool DrawCompleteCellManager::IsFingerIn(const Ref<SceneObject>& circle, bool lastKnown) const {
  return circle && DrawLineControllerComponent->IsInsideTarget(circle->WorldPosition(), RadiusOf(*circle), lastKnown);
}

// Where targets overlap, the one earlier in the list wins; -1 means none.
int DrawCompleteCellManager::TargetUnderFinger() const {
  for (int i = 0; i < TargetCircles.Count(); ++i)
    if (IsFingerIn(TargetCircles[i])) return i;
  return -1;
}

// The limit circles together form the track: the finger has to be in at least one of them and in
// no forbidden one. Without limit circles this is always false, so the circular modes need some.
bool DrawCompleteCellManager::CheckForLimits(bool lastKnown) const {
  auto isFingerIn = [&](auto& circle) { return IsFingerIn(circle, lastKnown); };
  return std::any_of(LimitCircles.begin(), LimitCircles.end(), isFingerIn) &&
         std::none_of(ForbiddenCircles.begin(), ForbiddenCircles.end(), isFingerIn);
}

// Waits for a stroke.
void DrawCompleteCellManager::UpdateCycleNoneState() {
  if (!DrawLineControllerComponent->IsInputOn()) return;
  // The mode decides where a stroke may begin: anywhere for a circle beside a target, on the track
  // for the circular modes, in the first or last target for StartToFinish. Otherwise it fails at
  // once.
  bool mayBegin = DrawCompleteMode == Mode::CircularAndInLineWithTarget;
  if (IsCircular()) mayBegin = CheckForLimits();
  if (DrawCompleteMode == Mode::StartToFinish && !TargetCircles.empty())
    mayBegin = IsFingerIn(TargetCircles.front()) || IsFingerIn(TargetCircles.back());
  CurrentState = mayBegin ? State::InputStarted : State::InputFailed;
  if (!mayBegin) return;
  StartingPoint = DrawLineControllerComponent->LastKnownScreenPosition;
  // What belongs to one stroke is cleared here, before its first target is looked for.
  CompletedTargetIndexList.clear();
  CurrentTargetIndex = -1;
  isClosed = false;
}

// Collects the targets on the stroke's way.
void DrawCompleteCellManager::UpdateCycleInputStartedState() {
  if (DrawCompleteMode == Mode::CircularAndInLineWithTarget) {
    CurrentState = State::TargetsCollected;
    return;
  }
  // Lifted before all targets were collected.
  if (!DrawLineControllerComponent->IsInputOn()) {
    CurrentState = State::InputFailed;
    return;
  }
  if (IsCircular() && !CheckForLimits()) CurrentState = State::InputFailed;
  // While the finger stays in a target nothing else is looked for. Otherwise the same target would
  // be found again in the next frame and count as a repeated one, which fails.
  if (CurrentTargetIndex >= 0) {
    if (!IsFingerIn(TargetCircles[CurrentTargetIndex])) CurrentTargetIndex = -1;
    return;
  }
  int found = TargetUnderFinger();
  if (found < 0) return;
  if (!CheckFoundTargetIndex(found)) {
    CurrentState = State::InputFailed;
    return;
  }
  CurrentTargetIndex = found;
  if (CompletedTargetIndexList.empty()) JoiningPoint = DrawLineControllerComponent->LastKnownScreenPosition;
  CompletedTargetIndexList.Add(found);
  if (CompletedTargetIndexList.Count() == TargetCircles.Count()) CurrentState = State::TargetsCollected;
}

// Tells whether a target may come next. On a circular track any order will do, but one that was
// already collected fails the stroke.
bool DrawCompleteCellManager::CheckFoundTargetIndex(int index) const {
  auto& done = CompletedTargetIndexList;
  if (IsCircular()) return done.Count() < TargetCircles.Count() ? !done.Contains(index) : index == done.front();
  if (DrawCompleteMode != Mode::StartToFinish || done.Contains(index)) return false;
  if (done.empty()) return index == 0 || index == TargetCircles.Count() - 1;
  // The end where the stroke began sets the direction. With four targets, a start at 3 gives 3 +
  // (-1) = 2, then 1 and 0; a start at 0 goes upwards.
  return index == done.back() + (done.front() == 0 ? 1 : -1);
}

// Judges how the stroke ends.
void DrawCompleteCellManager::UpdateCycleTargetsCollectedState() {
  bool isDrawing = DrawLineControllerComponent->IsInputOn();
  if (DrawCompleteMode == Mode::CircularAndInLineWithTarget) {
    // The shape can only be judged when the line is complete, so nothing happens before the finger
    // is lifted.
    if (!isDrawing) JudgeCircle();
    return;
  }
  // A circle may be drawn a little further than round, and its line may come from outside.
  auto isBackAt = [&](Vector2 point) {
    return DrawLineControllerComponent->IsInsideTarget(point, RadiusOf(*TargetCircles.front()), true);
  };
  // Once closed it stays closed, so drawing on past the meeting point does no harm. Only Circular
  // has to come back, either to where the stroke began or to where it entered its first target;
  // for the other modes all targets are enough.
  isClosed |= DrawCompleteMode != Mode::Circular || isBackAt(StartingPoint) || isBackAt(JoiningPoint);
  if (!isDrawing) {
    CurrentState = isClosed ? State::InputSuccess : State::InputFailed;
    return;
  }
  // Until the finger is lifted the stroke can still fail, by leaving the track or, in
  // StartToFinish, the last target.
  bool isRight = IsCircular() ? CheckForLimits() : IsFingerIn(TargetCircles[CompletedTargetIndexList.back()]);
  if (!isRight) CurrentState = State::InputFailed;
}

void DrawCompleteCellManager::JudgeCircle() {
  auto& drawn = *DrawLineControllerComponent;
  // With u'U' the place of the circle does not matter and no target is needed.
  bool lacksTarget = TargetDirection != u'U' && TargetCircles.empty();
  if (lacksTarget) LogOf(object).Error("There is no target for the circle to lie beside");
  bool isRight = !lacksTarget && drawn.IsLineFormsCircle(CircleMaxAcceptableDistanceOfStartAndFinish);
  if (isRight && TargetDirection != u'U') {
    auto& target = *TargetCircles.front();
    // Points from the middle of the drawn circle to the target. For u'N' a way of (10, 200) gives
    // ahead = 200 and aside = 10, which is right for a target of radius 40; (60, 200) lies too far
    // aside, and (10, -200) on the wrong side.
    Vector2 way = Vector2(target.LocalPosition()) - drawn.GetCenterOfPoints();
    float ahead = 0, aside = 0;
    switch (TargetDirection) {
      case u'N': ahead = way.y, aside = way.x; break;
      case u'E': ahead = way.x, aside = way.y; break;
      case u'S': ahead = -way.y, aside = way.x; break;
      case u'W': ahead = -way.x, aside = way.y; break;
      default: return;
    }
    isRight = ahead > 0 && std::fabs(aside) < RadiusOf(target);
  }
  if (!isRight) CurrentTargetIndex = -1;
  CurrentState = isRight ? State::InputSuccess : State::InputFailed;
}

void DrawCompleteCellManager::BeginTransition(int index) {
  if (index < MethodTransitions.Count()) Transitions::BeginOnly(MethodTransitions[index]);
  else LogOf(object).Error("A drawing level needs two transitions");
}

void DrawCompleteCellManager::UpdateCycleInputSuccessState() {
  // Counts to two at least, so that a missing second transition is reported instead of passed
  // over.
  for (int i = 0; i < std::max(2, MethodTransitions.Count()); ++i) BeginTransition(i);
  ExpectStep();
  CurrentState = State::SuccessFinal;
  UpdateTimer = StagingTime;
}

void DrawCompleteCellManager::UpdateCycleInputFailedState() {
  // Unless failure is immediate, it waits until the finger is lifted.
  if (!GiveFailImmediately && DrawLineControllerComponent->IsInputOn()) return;
  BeginTransition(0);
  CurrentState = State::FailureFinal;
  UpdateTimer = StagingTime;
}

// Each screen that comes or goes lets the player begin anew, unless the stroke has been judged.
void DrawCompleteCellManager::PopupActiveActions(HeadGuiState head, GuiState screen) {
  // A judged stroke keeps its state and its timer, or a screen coming up would swallow the result.
  for (auto judged : {State::InputSuccess, State::SuccessFinal, State::FailureFinal, State::Final})
    if (CurrentState == judged) return;
  bool isOn = head == HeadGuiState::GamePlay || screen == GuiState::None;
  DrawLineControllerComponent->SetEnabled(isOn);
  // Interrupted has no handler in OnFrame, so the machine stands still until a later change of
  // screen sets it back to None.
  CurrentState = isOn ? State::None : State::Interrupted;
}

// Shows a short-lived copy of the picture beside the original, which stays untouched. The copy
// fades within 0.5 seconds and is destroyed after 0.6, so the fade can end first.
void DrawCompleteCellManager::Glimpse(const Ref<Image>& picture, Vector2 place, float opacity) {
  constexpr float FadeTime = 0.5f, Lifetime = 0.6f, Horizon = -320;
  auto copy = Copy(picture, picture->object->Parent());
  copy->object->SetLocalPosition(place);
  copy->object->SetActive(true);
  Tweens::Fade(copy, opacity, FadeTime);
  // Copies at or below the horizon only fade; their own transitions do not begin.
  if (place.y > Horizon) Transitions::BeginSet(copy->object);
  Destroy(copy->object, Lifetime);
}
