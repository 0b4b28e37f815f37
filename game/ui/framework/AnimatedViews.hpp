#pragma once
#include "engine/animation/Animator.hpp"
#include "engine/animation/Tween.hpp"
#include "engine/draw/Graphic.hpp"
#include "engine/draw/Sprite.hpp"
#include "game/ui/framework/View.hpp"

namespace PellucorGames::WexmoorCore {

// Runs from closed to open and back in real time, always from the amount that is shown.
class LerpView : public BaseView {
 public:
  float duration = 0.5f;  // seconds

  // 0 is closed, 1 is open.
  virtual void SetOpen(float lerp) = 0;
  void SetClose(float lerp) { SetOpen(1 - lerp); }

  void OnDisabled() override;
  void OnDestroyed() override;

 protected:
  virtual float Evaluate(float lerp) const { return lerp; }
  void InitiateOpen() override;
  void InitiateClose() override;
  void InitiateReset() override { SetOpen(0); }

  // The transition goes on while the view's object is hidden.
  bool _isRoutinesKeptOnDisable = false;
  float currentOpenAmount = 0;

 private:
  void Begin(bool toOpen);
  void End(bool toOpen);
  Routine Run(bool toOpen);
  void SetLocks(bool on) { SetInputLock(on), SetBgLock(on); }

  List<Handle> _routines;

  COMPONENT(LerpView, BaseView)
};

// Fades what has a colour on the content's own object.
class FadedView : public LerpView {
 public:
  void SetOpen(float lerp) override;
  void OnValidate() override;
  void OnCreated() override;

 private:
  List<Ref<Colored>> colored;

  COMPONENT(FadedView, LerpView)
};

class ScaledView : public LerpView {
 public:
  void SetOpen(float lerp) override;

  COMPONENT(ScaledView, LerpView)
};

class CurveFadeView : public FadedView {
 protected:
  float Evaluate(float lerp) const override { return animationCurve.At(lerp); }

  Curve animationCurve;

  COMPONENT(CurveFadeView, FadedView)
};

class CurveScaleView : public ScaledView {
 protected:
  float Evaluate(float lerp) const override { return animationCurve.At(lerp); }

  Curve animationCurve;

  COMPONENT(CurveScaleView, ScaledView)
};

// Opened and closed by the states of an animator, which have the hooks below.
class AnimatedView : public BaseView {
 public:
  using BaseView::Open;
  void Open(bool forceOpen) {
    if (forceOpen) ResetView();
    Open();
  }

  virtual void OnOpenAnimationStart() { OnOpenBegin.Raise(); }
  virtual void OnOpenAnimationEnd() { OnOpenComplete(); }
  virtual void OnCloseAnimationStart() { OnCloseBegin.Raise(); }
  // Hidden, not only invisible: it may stay where it is.
  virtual void OnCloseAnimationEnd() {
    if (IsClosing) SetContentEnabled(false);
    OnCloseComplete();
  }

 protected:
  void InitiateOpen() override;
  void InitiateClose() override;
  void InitiateReset() override;

  std::string openTrigger = "Open", closeTrigger = "Close", idleStateName = "Idle";
  Ref<Animator> animatorComp;

 private:
  Animator* CachedAnimator();
  bool SetTrigger(bool isOpen);

  COMPONENT(AnimatedView, BaseView)
};

// Tells the view above once for each time its state was entered: when it has played through or is left.
class ViewStateHook : public StateHook {
 public:
  void OnEnter(Animator& animator) override;
  void OnFrame(Animator& animator, float time) override;
  void OnExit(Animator& animator) override;

 protected:
  virtual void Begin(AnimatedView& view) = 0;
  virtual void End(AnimatedView& view) = 0;

 private:
  void Complete();

  Ref<AnimatedView> attachedView;
  bool isComplete = true;

  COMPONENT(ViewStateHook, StateHook)
};

class OpenBehaviour : public ViewStateHook {
  void Begin(AnimatedView& view) override { view.OnOpenAnimationStart(); }
  void End(AnimatedView& view) override { view.OnOpenAnimationEnd(); }

  COMPONENT(OpenBehaviour, ViewStateHook)
};

class CloseBehaviour : public ViewStateHook {
  void Begin(AnimatedView& view) override { view.OnCloseAnimationStart(); }
  void End(AnimatedView& view) override { view.OnCloseAnimationEnd(); }

  COMPONENT(CloseBehaviour, ViewStateHook)
};

// Opened and closed by tweens. Their completion belongs to the view.
class TweenView : public BaseView {
 protected:
  virtual void TweenReset() = 0;
  virtual Ref<Tween> TweenOpen() = 0;
  virtual Ref<Tween> TweenClose() = 0;
  void InitiateOpen() override;
  void InitiateClose() override;
  void InitiateReset() override;
  // For subclasses that do something at the end: the tween's own completion belongs to the view.
  Ref<Tween> AndThen(Ref<Tween> tween, void (*finish)(BaseView& view));

 private:
  void Kill();

  Ref<Tween> activeTween;

  COMPONENT(TweenView, BaseView)
};

#define STANDALONE(Name, ViewType)                 \
  class Name final : public Standalone<ViewType> { \
    COMPONENT(Name, Standalone<ViewType>)          \
  };
STANDALONE(StandaloneAnimatedView, AnimatedView)
STANDALONE(StandaloneFadedView, FadedView)
STANDALONE(StandaloneScaledView, ScaledView)
STANDALONE(StandaloneCurveFadeView, CurveFadeView)
STANDALONE(StandaloneCurveScaleView, CurveScaleView)
#undef STANDALONE

}  // namespace PellucorGames::WexmoorCore
