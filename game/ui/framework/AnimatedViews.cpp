/*
 * Carries out the opening, closing and resetting of views in three ways: by moving an amount in a
 * coroutine, by animator states that report through hooks, and by tweens that subclasses make.
 * View sets IsOpening or IsClosing before it calls an Initiate method, and the transition ends in
 * OnOpenComplete or OnCloseComplete, which do nothing once that flag is gone. The lerp views share
 * currentOpenAmount, so a close that interrupts an opening goes on from the amount reached.
 */
#include "game/ui/framework/AnimatedViews.hpp"

#include "engine/time/Time.hpp"

namespace PellucorGames::WexmoorCore {

FIELDS(LerpView, duration, _isRoutinesKeptOnDisable)
FIELDS(FadedView)
FIELDS(ScaledView)
FIELDS(CurveFadeView, animationCurve)
FIELDS(CurveScaleView, animationCurve)
FIELDS(AnimatedView, openTrigger, closeTrigger, idleStateName, animatorComp)
FIELDS(ViewStateHook)
FIELDS(OpenBehaviour)
FIELDS(CloseBehaviour)
FIELDS(TweenView)
FIELDS(StandaloneAnimatedView)
FIELDS(StandaloneFadedView)
FIELDS(StandaloneScaledView)
FIELDS(StandaloneCurveFadeView)
FIELDS(StandaloneCurveScaleView)

void LerpView::InitiateOpen() {
  SetLocks(true);
  // Must come before Begin, which asks whether the object is active: where ContentRoot is that
  // same object, a closed view would otherwise jump straight to open.
  SetContentEnabled(true);
  OnOpenBegin.Raise();
  Begin(true);
}
void LerpView::InitiateClose() {
  SetLocks(true);
  OnCloseBegin.Raise();
  Begin(false);
}

// What cannot be seen is at its end at once. No routine of its own would run below something hidden.
void LerpView::Begin(bool toOpen) {
  bool isSeen = _isRoutinesKeptOnDisable ? object->IsActive() : object->IsActiveInHierarchy();
  if (!isSeen) return End(toOpen);
  std::erase_if(_routines, [](auto& routine) { return !routine.IsActive(); });
  _routines.push_back(_isRoutinesKeptOnDisable ? Routines::Start(Run(toOpen)) : Start(Run(toOpen)));
}

void LerpView::End(bool toOpen) {
  // The locks go before the completion event, so a listener finds input free. SetOpen gets the
  // exact end here, as Run leaves without showing an amount that has reached or passed it.
  SetLocks(false);
  SetContentEnabled(toOpen);
  SetOpen(toOpen ? 1 : 0);
  if (toOpen) OnOpenComplete();
  else OnCloseComplete();
}

Routine LerpView::Run(bool toOpen) {
  // Time is worked out from the amount shown: with a duration of 0.5, closing from 0.4 starts at t
  // = 0.2 and takes about 0.2 seconds, not the full half.
  float lerp = currentOpenAmount, t = lerp * duration;
  co_await NextFrame{};
  // Asked before anything is shown: another routine may have brought the view to its end meanwhile.
  while (toOpen ? IsOpening : IsClosing) {
    SetOpen(lerp);
    t += toOpen ? Time::unscaledDt : -Time::unscaledDt;
    lerp = duration > 0 ? t / duration : (toOpen ? 1.0f : 0.0f);
    if (toOpen ? lerp >= 1 : lerp <= 0) co_return End(toOpen);
    co_await NextFrame{};
  }
}

void LerpView::OnDisabled() {
  // A routine halted by hiding never gets to End, which would have freed the locks, so they are
  // freed here.
  if (!_isRoutinesKeptOnDisable && (IsOpening || IsClosing)) SetLocks(false);
}

void LerpView::OnDestroyed() {
  for (auto& routine : _routines) routine.Stop();
}

void FadedView::OnValidate() {
  if (!ContentRoot) ContentRoot = object;
}
void FadedView::OnCreated() {
  LerpView::OnCreated();
  if (ContentRoot) colored = ContentRoot->GetAll<Colored>();
  if (colored.empty()) LogOf(*this).Error("There is no suitable component with color element.", object);
}

void FadedView::SetOpen(float lerp) {
  // Kept as given, before Evaluate: Run turns it back into time, which a curved value would
  // distort.
  currentOpenAmount = lerp;
  // Perhaps opened before its object was ever active.
  if (colored.empty() && ContentRoot) colored = ContentRoot->GetAll<Colored>();
  for (auto& part : colored) part->color.a = Evaluate(lerp);
}

void ScaledView::SetOpen(float lerp) {
  currentOpenAmount = lerp;
  float scale = Evaluate(lerp);
  if (ContentRoot) ContentRoot->localScale = {scale, scale, scale};
}

Animator* AnimatedView::CachedAnimator() {
  if (!animatorComp) animatorComp = object->Get<Animator>();
  return animatorComp.Get();
}

bool AnimatedView::SetTrigger(bool isOpen) {
  auto animator = CachedAnimator();
  if (!animator) return LogOf(*this).Error("the view has no animator", object), false;
  animator->SetTrigger(isOpen ? openTrigger : closeTrigger);
  // A trigger still waiting from an overtaken command could otherwise fire after this one.
  animator->ResetTrigger(isOpen ? closeTrigger : openTrigger);
  return true;
}

void AnimatedView::InitiateOpen() {
  SetContentEnabled(true);
  // With no animator no hook will report, so begin and end are told here at once and a listener to
  // OnOpenEnd is not left waiting.
  if (!SetTrigger(true)) OnOpenAnimationStart(), OnOpenAnimationEnd();
}
void AnimatedView::InitiateClose() {
  if (!SetTrigger(false)) OnCloseAnimationStart(), SetContentEnabled(false), OnCloseAnimationEnd();
}
void AnimatedView::InitiateReset() {
  auto animator = CachedAnimator();
  if (!animator) return;
  animator->ResetTrigger(openTrigger);
  animator->ResetTrigger(closeTrigger);
  animator->Play(idleStateName, 0, 0);
}

void ViewStateHook::OnEnter(Animator& animator) {
  if (!attachedView) attachedView = animator.object->GetUp<AnimatedView>();
  isComplete = !attachedView;
  if (attachedView) Begin(*attachedView);
}
void ViewStateHook::OnFrame(Animator&, float time) {
  if (time >= 1) Complete();
}
void ViewStateHook::OnExit(Animator&) { Complete(); }
void ViewStateHook::Complete() {
  // The flag is set before End runs, so leaving the state after it has played through reports
  // nothing more.
  if (!std::exchange(isComplete, true) && attachedView) End(*attachedView);
}

void TweenView::Kill() {
  if (activeTween) activeTween->Kill();
}
Ref<Tween> TweenView::AndThen(Ref<Tween> tween, void (*finish)(BaseView& view)) {
  // The callback is a step of the sequence, which leaves OnComplete free for the view to set.
  return Sequence::Make(this)->Append(tween)->AppendCallback([self = Ref<TweenView>(this), finish] {
    if (self) finish(*self);
  });
}
void TweenView::InitiateOpen() {
  OnOpenBegin.Raise();
  Kill();
  activeTween = TweenOpen();
  activeTween->OnComplete([self = Ref<TweenView>(this)] {
    if (self) self->OnOpenComplete();
  });
}
void TweenView::InitiateClose() {
  OnCloseBegin.Raise();
  Kill();
  activeTween = TweenClose();
  activeTween->OnComplete([self = Ref<TweenView>(this)] {
    if (self) self->OnCloseComplete();
  });
}
void TweenView::InitiateReset() {
  // A tween that went on would grow a closed view again.
  Kill();
  TweenReset();
}

}  // namespace PellucorGames::WexmoorCore
