/*
 * Runs lists of steps that move, tint, switch or sound objects over time. Begin copies the steps,
 * gives each a start in ticks and adds the transition to the shared rows, which
 * Transitions::Advance steps once per call. Each step reads its starting value when its turn comes
 * and ends steps of other transitions that change the same property of the same target. Hooks and
 * listeners may begin or end a transition in the middle of its own work, so beginnings is compared
 * after such calls.
 */
#include "engine/animation/Transition.hpp"

#include <algorithm>

#include "engine/animation/Tween.hpp"
#include "engine/scene/Scene.hpp"
#include "engine/sound/SoundSource.hpp"
#include "engine/time/Time.hpp"

namespace engine {

ENUMERATION(StepKind, Delay, Move, Scale, Rotate, Tint, Fade, Activate, Hide, Sound, Call)
RECORD(TransitionStep, kind, target, together, duration, to, color, opacity, ease, sound, call)
FIELDS(Transition, steps, Begin, End)

// All that run, also on hidden objects.
struct TransitionRows {
  // The references keep a transition alive while it runs. Rows are erased only after the walk, so
  // an index stays valid during it.
  std::vector<Ref<Transition>> rows;
  int64_t finishedIn = 0;  // frame

  static TransitionRows& All() {
    static auto& all = *new TransitionRows;
    return all;
  }
  void Add(Ref<Transition> transition) {
    // A second row would advance a transition twice per frame when it is begun again while
    // running.
    if (std::find(rows.begin(), rows.end(), transition) == rows.end()) rows.push_back(transition);
  }
  void Advance() {
    // The size is read anew each time, so a transition begun during the walk is still stepped in
    // the same frame.
    for (size_t i = 0; i < rows.size(); ++i) {
      auto transition = rows[i].Get();
      if (!transition || !transition->isUnderWay || transition->IsAsleep()) continue;
      transition->elapsed += Time::dtTicks;
      // Set before Advance, so that a transition begun anew from within knows that this frame's
      // step is already spent.
      transition->steppedIn = Time::frame;
      transition->Advance(true);
    }
    finishedIn = Time::frame;
    std::erase_if(rows, [](auto& row) { return !row || !row->isUnderWay; });
  }
};

namespace {

int64_t LengthOf(const TransitionStep& step) { return std::max<int64_t>(0, Time::ToTicks(step.duration)); }

// What two steps cannot change at once; Delay stands for nothing.
StepKind PropertyOf(StepKind kind) {
  // Showing and hiding compete for the same thing, so either ends the other.
  if (kind == StepKind::Hide) return StepKind::Activate;
  return kind == StepKind::Sound || kind == StepKind::Call ? StepKind::Delay : kind;
}

// Made when the first sound is played, and kept when scenes change so that a sound can play out.
SoundSource& Speaker() {
  static Ref<SoundSource> speaker;
  if (!speaker) {
    auto object = NewObject("TransitionSounds", nullptr);
    Scenes::KeepAcrossScenes(object);
    speaker = object->Add<SoundSource>();
  }
  return *speaker;
}

}  // namespace

// The call is not compared: steps that differ only there count as alike.
bool TransitionStep::IsLike(const TransitionStep& o) const {
  return kind == o.kind && target == o.target && together == o.together && duration == o.duration && to == o.to &&
         color == o.color && opacity == o.opacity && ease == o.ease && sound == o.sound;
}

void Transition::Begin() {
  bool isUnchanged =
      std::equal(steps.begin(), steps.end(), begun.begin(), begun.end(), [](auto& a, auto& b) { return a.IsLike(b); });
  // Callers may begin the same steps every frame without holding them at the start. Begun in
  // frames 10, 11 and 12 they run on; begun next in frame 14 they start over.
  bool isRepeated = isUnchanged && begunIn >= Time::frame - 1;
  begunIn = Time::frame;
  if (isRepeated) return;
  int beginning = ++beginnings;
  // The run works on this copy, so steps may be edited meanwhile. runs always has one entry for
  // each step in it.
  begun = steps;
  runs.assign(steps.size(), {});
  int64_t start = 0, end = 0;
  for (size_t i = 0; i < runs.size(); ++i) {
    auto& step = begun.data()[i];
    // A step waits for all before it unless it goes together with the previous one. Lengths of
    // 0.2, 0.3 together and 0.1 start at 0, 0 and 0.3.
    if (!step.together) start = end;
    runs[i].start = start;
    end = std::max(end, start + LengthOf(step));
  }
  elapsed = 0;
  isUnderWay = true;
  TransitionRows::All().Add(this);
  begins.RaiseGuarded();
  // A listener has begun it anew or ended it; going on would work on the other run.
  if (beginning != beginnings) return;
  Advance(false);
  // As with tweens, a wait of equal length made beside it finds it finished.
  bool isLate = steppedIn == Time::frame || TransitionRows::All().finishedIn == Time::frame;
  // The walk has already passed in this frame, so its time is credited here. Otherwise the
  // transition would lag one frame behind.
  if (isLate && beginning == beginnings) elapsed = Time::dtTicks;
}

void Transition::End() {
  // Counted here too, so that an Advance which called this stops before it touches the emptied
  // runs. Targets stay as they are.
  ++beginnings;
  runs.clear();
  isUnderWay = false;
}

bool Transition::IsToCome(int step) const {
  return isUnderWay && step >= 0 && step < static_cast<int>(runs.size()) && !runs[static_cast<size_t>(step)].hasEnded;
}

void Transition::EndStepsOn(const SceneObject& target, StepKind property) {
  if (property == StepKind::Delay) return;
  for (auto& other : TransitionRows::All().rows) {
    if (!other || other.Get() == this) continue;
    for (size_t i = 0; i < other->runs.size(); ++i) {
      auto& step = other->begun.data()[i];
      // Only steps that have begun are ended. One still to come will in turn take the property
      // over when it begins.
      if (other->runs[i].hasBegun && PropertyOf(step.kind) == property && !step.target.WasDestroyed() &&
          &other->TargetOf(step) == &target)
        other->runs[i].hasEnded = true;
    }
  }
}

void Transition::BeginStep(size_t index) {
  auto& run = runs[index];
  auto& step = begun.data()[index];
  auto& target = TargetOf(step);
  // The start is read now and not in Begin, so a step goes on from where earlier ones have left
  // its target.
  run.hasBegun = true;
  EndStepsOn(target, PropertyOf(step.kind));
  run.from = step.kind == StepKind::Move    ? Vector3(target.anchoredPosition)
             : step.kind == StepKind::Scale ? target.localScale
                                            : target.LocalAngles();
  run.way = step.kind == StepKind::Rotate ? ShortTurn(run.from, step.to) : step.to - run.from;
  if (auto colored = target.Get<Colored>()) run.fromColor = colored->color;
}

void Transition::Apply(size_t index, float share) {
  auto& step = begun.data()[index];
  auto& run = runs[index];
  auto& target = TargetOf(step);
  float way = Eased(step.ease, share);
  // The end is written as given, free of rounding. Before it, the way may lie outside 0 to 1 with
  // the Back eases.
  Vector3 value = share >= 1 ? step.to : run.from + run.way * way;
  // A target without Colored is passed over, and the step still runs its time.
  auto colored = step.kind == StepKind::Tint || step.kind == StepKind::Fade ? target.Get<Colored>() : nullptr;
  if (step.kind == StepKind::Move) target.anchoredPosition = value;
  if (step.kind == StepKind::Scale) target.localScale = value;
  if (step.kind == StepKind::Rotate) target.SetLocalAngles(value);
  if (colored && step.kind == StepKind::Tint)
    colored->color = share >= 1 ? step.color : Lerp(run.fromColor, step.color, way);
  if (colored && step.kind == StepKind::Fade)
    colored->color.a = share >= 1 ? step.opacity : Lerp(run.fromColor.a, step.opacity, way);
  if (share >= 1) Finish(index);
}

void Transition::Finish(size_t index) {
  // This refers into begun, which a nested Begin replaces, so nothing may read it after hooks have
  // run.
  auto& step = begun.data()[index];
  // Its hooks may begin this transition anew, with other steps.
  if (step.kind == StepKind::Activate || step.kind == StepKind::Hide)
    return TargetOf(step).SetActive(step.kind == StepKind::Activate);
  if (step.kind == StepKind::Sound) Transitions::PlaySound(step.sound);
  // Listeners made by code are not copied to the steps that were begun.
  if (step.kind == StepKind::Call && index < steps.size()) steps.data()[index].call.RaiseGuarded();
}

// What has no duration takes effect at once; calls wait for the frame's step.
void Transition::Advance(bool mayCall) {
  int beginning = beginnings;
  bool isDone = true;
  for (size_t i = 0; i < runs.size(); ++i) {
    auto& step = begun.data()[i];
    // Tested before TargetOf is asked for an object that is gone. The transition goes on with its
    // other steps.
    if (step.target.WasDestroyed()) runs[i].hasEnded = true;
    if (runs[i].hasEnded) continue;
    if (runs[i].start > elapsed || (step.kind == StepKind::Call && !mayCall)) {
      isDone = false;
      continue;
    }
    if (!runs[i].hasBegun) BeginStep(i);
    int64_t length = LengthOf(step), passed = elapsed - runs[i].start;
    // Marked before Apply, since its hooks may replace runs. A step of length 0 gets share 1 at
    // once and never reaches the division.
    runs[i].hasEnded = passed >= length;
    isDone &= runs[i].hasEnded;
    Guarded("transition",
            [&] { Apply(i, passed >= length ? 1 : static_cast<float>(passed) / static_cast<float>(length)); });
    if (beginnings != beginning) return;  // begun anew by what it called
  }
  // Reached only if no new beginning came between, so it cannot switch off a newer run.
  isUnderWay = !isDone;
}

namespace {

void Collect(const SceneObject& object, List<Ref<Transition>>& found) {
  for (auto& transition : object.GetAll<Transition>()) found.push_back(transition);
  // Inactive children are left out with all below them; the object it starts from is not tested.
  for (auto child : object.Children())
    if (child->IsActive()) Collect(*child, found);
}

}  // namespace

void Transitions::PlaySound(Ref<SoundClip> sound) {
  if (Transition::playSounds && sound) Speaker().PlayOneShot(sound);
}

void Transitions::BeginOnly(Ref<Transition> transition) {
  if (transition) transition->Begin();
}

void Transitions::BeginSet(Ref<SceneObject> object) {
  List<Ref<Transition>> set;
  if (object) Collect(*object, set);
  // All are collected before the first begins, because its steps may show or hide objects and so
  // change what would be found.
  for (auto& transition : set) BeginOnly(transition);
}

void Transitions::BeginSetBelow(Ref<SceneObject> object) {
  List<Ref<Transition>> found;
  if (object) Collect(*object, found);
  // Only the object of the first transition found, and what lies below it, is begun; transitions
  // elsewhere under the given object are not.
  if (!found.empty()) BeginSet(found[0]->object);
}

void Transitions::BeginSetOnChild(Ref<SceneObject> object, int child) {
  // A child number out of range does nothing.
  if (object && child >= 0 && child < object->ChildCount()) BeginSet(object->Child(child));
}

bool Transitions::HasTransitions(Ref<SceneObject> object) { return object && object->Get<Transition>(); }
void Transitions::Advance() { TransitionRows::All().Advance(); }

}  // namespace engine
