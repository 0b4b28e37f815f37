#pragma once
#include "engine/animation/Transition.hpp"
#include "game/levels/framework/BaseCellManager.hpp"
#include "game/levels/framework/toolkit/DrawLineController.hpp"
#include "game/ui/GuiState.hpp"

enum class DRAW_COMPLETE_MODE { None, StartToFinish, Circular, CircularStartToFinish, CircularAndInLineWithTarget };

enum class DRAW_COMPLETE_STATE {
  None,
  InputStarted,
  InputSuccess,
  InputFailed,
  TargetsCollected,
  SuccessFinal,
  FailureFinal,
  Final,
  Interrupted
};

// One stroke solves the level: through all targets, around something, or as a circle beside a target. A circle of the
// level is any object; its radius is half its height. On the same object there are a DrawLineController and two
// transitions or more: the first plays at every end, the others when the stroke was right.
class DrawCompleteCellManager : public BaseCellManager {
 public:
  virtual void UpdateCycleNoneState();
  virtual void UpdateCycleInputStartedState();
  virtual void UpdateCycleTargetsCollectedState();
  virtual void UpdateCycleInputSuccessState();
  virtual void UpdateCycleInputFailedState();

  void OnCreated() override;
  void OnEnabled() override;
  void OnStarted() override;
  void OnFrame() override;
  void OnDisabled() override;

 protected:
  using Circles = List<Ref<SceneObject>>;

  // Shows a copy of the picture for a moment, on its way to this opacity. Above the horizon it also moves.
  static void Glimpse(const Ref<Image>& picture, Vector2 place, float opacity);

  Ref<SoundSource> firstSfxSource;
  Circles LimitCircles;      // the finger stays in these
  Circles ForbiddenCircles;  // and out of these
  Circles TargetCircles;
  DRAW_COMPLETE_MODE DrawCompleteMode = DRAW_COMPLETE_MODE::None;
  char16_t TargetDirection = u'U';  // where the target is, as seen from the drawn circle: N, E, S, W, or U for any
  float CircleMaxAcceptableDistanceOfStartAndFinish = 180;
  bool GiveFailImmediately = false;  // before the finger lifts

  DRAW_COMPLETE_STATE CurrentState = DRAW_COMPLETE_STATE::None;
  Ref<DrawLineController> DrawLineControllerComponent;
  Vector2 StartingPoint, JoiningPoint;  // of the stroke, and where it first came to a target
  int CurrentTargetIndex = 0;           // that the finger is in; -1: none
  List<int> CompletedTargetIndexList;
  float UpdateTimer = 0;
  List<Ref<Transition>> MethodTransitions;

 private:
  bool IsCircular() const;
  bool IsFingerIn(const Ref<SceneObject>& circle, bool lastKnown = false) const;
  int TargetUnderFinger() const;
  bool CheckForLimits(bool lastKnown = false) const;
  bool CheckFoundTargetIndex(int index) const;
  void JudgeCircle();
  void BeginTransition(int index);
  void PopupActiveActions(Core::HeadGuiState head, Core::GuiState screen);

  int stroke = 0;         // that is judged
  bool isClosed = false;  // it has come back to where it began

  COMPONENT(DrawCompleteCellManager, BaseCellManager)
};
