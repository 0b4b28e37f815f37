#pragma once
#include <functional>

#include "engine/animation/Curve.hpp"
#include "engine/scene/Component.hpp"

namespace engine {

class Animator;

// A field that a clip moves: "anchoredPosition.y" of the object itself, "Panel/Title" and "RichText.color.a" of one
// below.
//   { "path": "Panel", "field": "localScale", "keys": [[0, 0], [0.2, 1.1], [0.3, 1]] }
struct AnimatedField {
  std::string path;  // of the object, empty for the animator's own
  std::string field;
  List<CurveKey> keys;
  bool steps = false;  // jumps from key to key
};

struct AnimationMark {
  float time = 0;
  std::string call;  // an operation without argument of one of the object's components
};

struct AnimatorCondition {
  std::string trigger, isSet, isNotSet;  // a trigger, or a bool
  bool atEnd = false;                    // when the clip has played once
  std::string to;
};

struct AnimatorState {
  std::string name;
  float length = 0, speed = 1;
  bool loop = false;
  List<AnimatedField> fields;
  List<AnimationMark> marks;
  List<AnimatorCondition> next;
  std::string hook;  // a class derived from StateHook
};

// Follows one state of one animator.
class StateHook : public Shared {
 public:
  virtual void OnEnter(Animator& animator) { (void)animator; }
  // The time counts in lengths of the clip; 1 and more after it has played once.
  virtual void OnFrame(Animator& animator, float time) { (void)animator, (void)time; }
  virtual void OnExit(Animator& animator) { (void)animator; }

  COMPONENT(StateHook, Shared)
};

// The states of an animator; the first is the one it begins in. "any" conditions lead from every other state to theirs.
class AnimatorStates : public Shared {
 public:
  List<AnimatorState> states;
  List<AnimatorCondition> any;

  COMPONENT(AnimatorStates, Shared)
};

class Animator : public Component {
 public:
  Ref<AnimatorStates> states;
  float speed = 1;
  bool isUnscaled = false;

  static int Id(const std::string& name);
  void SetTrigger(const std::string& name) { SetTrigger(Id(name)); }
  void SetTrigger(int id);
  void ResetTrigger(const std::string& name) { ResetTrigger(Id(name)); }
  void ResetTrigger(int id);
  void SetBool(const std::string& name, bool on) { SetBool(Id(name), on); }
  void SetBool(int id, bool on);
  bool GetBool(const std::string& name) const;

  // Leaves a state that is still running alone; with a share of its time it begins there in any case.
  void Play(const std::string& state);
  void Play(const std::string& state, int layer, float share);
  const std::string& State() const;
  // The same for events of assets.
  void Trigger(const std::string& name) { SetTrigger(name); }
  void PlayState(const std::string& name) { Play(name); }

  void OnEnabled() override;
  void OnDisabled() override;
  void Advance();

 private:
  struct Track {
    Ref<Thing> thing;
    std::function<void(float)> write;
    const AnimatedField* field;
  };
  const AnimatorState* Present() const;
  void TakeStates();
  void EnterFirst();
  int Find(const std::string& state);
  void Enter(int state, float time);
  void Leave();
  Ref<StateHook> HookOf(int state) const;  // kept by the caller: a hook may exchange the states
  void Apply();
  void CallMarks(float from, float to, int entered);
  bool TakeNext(const List<AnimatorCondition>& conditions, bool mayRepeat);
  void CheckName(int id, bool isTrigger);
  Track Bind(const AnimatedField& field);

  Ref<AnimatorStates> source;  // what is played, should the states be exchanged meanwhile
  int present = -1, entries = 0;
  float time = 0;  // seconds in the clip
  int rounds = 0;  // how often it has played through
  bool wasHidden = false;
  std::vector<Track> tracks;
  std::vector<const AnimationMark*> marks;  // in order of time
  std::vector<int> triggers, bools;
  std::vector<std::pair<int, Ref<StateHook>>> hooks;

  COMPONENT(Animator, Component)
};

namespace Animators {
void Advance();
}

}  // namespace engine
