#pragma once
#include "engine/animation/Curve.hpp"
#include "engine/scene/Component.hpp"
#include "engine/sound/SoundClip.hpp"

namespace engine {

enum class StepKind { Delay, Move, Scale, Rotate, Tint, Fade, Activate, Hide, Sound, Call };

// One step of a transition. It starts after all before it, or together with the one before it.
//   { "kind": "Move", "to": [250, 250], "duration": 0.2 }, { "kind": "Fade", "together": true, "opacity": 0,
//   "duration": 0.2 }
struct TransitionStep {
  StepKind kind = StepKind::Delay;
  Ref<SceneObject> target;  // none: the transition's own object
  bool together = false;
  float duration = 0;  // the last four kinds take effect at its end
  Vector3 to;          // anchored position, scale, or angles, which are reached the short way round
  Color color;
  float opacity = 0;
  Ease ease = Ease::OutQuad;
  Ref<SoundClip> sound;
  Event<> call;

  bool IsLike(const TransitionStep& other) const;
};

// An authored chain of steps; most levels are won through one.
class Transition : public Component {
 public:
  List<TransitionStep> steps;

  // Begun anew it replaces its run from the current values; but a begin with unchanged steps in the frame of the last
  // begin, or in the one after it, only counts as the last one.
  void Begin();
  // What it has changed stays, what was to come does not.
  void End();
  // Whether this run has yet to end that step.
  bool IsToCome(int step) const;

  Event<> begins;

  static inline bool playSounds = true;

 private:
  struct Run {
    int64_t start = 0;  // ticks since the begin
    bool hasBegun = false, hasEnded = false;
    Vector3 from, way;
    Color fromColor;
  };
  SceneObject& TargetOf(const TransitionStep& step) const { return step.target ? *step.target : *object; }
  void BeginStep(size_t index);
  void Apply(size_t index, float share);
  void Finish(size_t index);
  void Advance(bool mayCall);
  void EndStepsOn(const SceneObject& target, StepKind property);

  std::vector<Run> runs;
  List<TransitionStep> begun;  // the steps may be rewritten for the next begin meanwhile
  bool isUnderWay = false;
  int beginnings = 0;
  int64_t elapsed = 0, begunIn = -10, steppedIn = -1;  // the last two are frames

  friend struct TransitionRows;

  COMPONENT(Transition, Component)
};

namespace Transitions {

// All on the object and on its descendants that are not switched off. What is missing is skipped.
void BeginSet(Ref<SceneObject> object);
void BeginOnly(Ref<Transition> transition);
// The set of the first one found on the object or below.
void BeginSetBelow(Ref<SceneObject> object);
void BeginSetOnChild(Ref<SceneObject> object, int child);
bool HasTransitions(Ref<SceneObject> object);
// As a step does it: heard to its end, whatever becomes of the level meanwhile. None is fine.
void PlaySound(Ref<SoundClip> sound);
// The frame's step.
void Advance();

}  // namespace Transitions

}  // namespace engine
