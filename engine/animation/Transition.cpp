#include "engine/animation/Transition.hpp"

#include <algorithm>

#include "engine/animation/Tween.hpp"
#include "engine/draw/Colored.hpp"
#include "engine/sound/SoundSource.hpp"
#include "engine/time/Time.hpp"

namespace engine {

ENUMERATION(StepKind, Delay, Move, Scale, Rotate, Tint, Fade, Activate, Hide, Sound, Call)
RECORD(TransitionStep, kind, target, together, duration, to, color, ease, sound, call)
FIELDS(Transition, steps, Begin)

// All that run.
struct TransitionRows {
  std::vector<Ref<Transition>> rows;

  static TransitionRows& All() {
    static auto& all = *new TransitionRows;
    return all;
  }
  void Add(Transition& transition) {
    if (std::none_of(rows.begin(), rows.end(), [&](auto& row) { return row.Get() == &transition; })) rows.push_back(&transition);
  }
  void Advance() {
    for (size_t i = 0; i < rows.size(); ++i) {
      auto transition = rows[i].Get();
      if (!transition || !transition->isUnderWay) continue;
      transition->elapsed += Time::dtTicks;
      transition->Advance(true);
    }
    std::erase_if(rows, [](auto& row) { return !row || !row->isUnderWay; });
  }
};

bool TransitionStep::IsLike(const TransitionStep& o) const {
  return kind == o.kind && target == o.target && together == o.together && duration == o.duration && to == o.to &&
         color == o.color && ease == o.ease && sound == o.sound;
}

void Transition::Begin() {
  bool isUnchanged = steps.size() == begun.size() &&
                     std::equal(steps.begin(), steps.end(), begun.begin(), [](auto& a, auto& b) { return a.IsLike(b); });
  bool isRepeated = isUnchanged && begunIn >= Time::frame - 1;
  begunIn = Time::frame;
  if (isRepeated) return;
  begun = steps;
  runs.assign(steps.size(), {});
  int64_t start = 0, end = 0;
  for (size_t i = 0; i < runs.size(); ++i) {
    auto& step = steps.data()[i];
    if (!step.together) start = end;
    runs[i].start = start;
    end = std::max(end, start + Time::ToTicks(std::max(0.0f, step.duration)));
  }
  elapsed = 0;
  isUnderWay = true;
  TransitionRows::All().Add(*this);
  Advance(false);
  elapsed = Tweens::MissedTicks();
}

void Transition::StopOthersOn(const SceneObject& target, StepKind kind) {
  for (auto& other : TransitionRows::All().rows) {
    if (!other || other.Get() == this) continue;
    for (size_t i = 0; i < other->runs.size(); ++i) {
      auto& step = other->begun.data()[i];
      if (other->runs[i].hasBegun && step.kind == kind && !step.target.WasDestroyed() && &other->TargetOf(step) == &target) other->runs[i].hasEnded = true;
    }
  }
}

void Transition::BeginStep(size_t index) {
  auto& run = runs[index];
  auto& step = begun.data()[index];
  auto& target = TargetOf(step);
  run.hasBegun = true;
  StopOthersOn(target, step.kind);
  run.from = step.kind == StepKind::Move ? Vector3(target.anchoredPosition) : step.kind == StepKind::Scale ? target.localScale : target.LocalAngles();
  if (auto colored = target.Get<Colored>()) run.fromColor = colored->color;
  if (step.kind == StepKind::Sound && playSounds && step.sound) {
    auto source = target.Get<SoundSource>();
    if (!source) source = target.Add<SoundSource>();
    source->PlayOneShot(step.sound);
  }
}

void Transition::Apply(size_t index, float share) {
  auto& step = begun.data()[index];
  auto& run = runs[index];
  auto& target = TargetOf(step);
  float way = share >= 1 ? 1 : Eased(step.ease, share);
  switch (step.kind) {
    case StepKind::Move: target.anchoredPosition = share >= 1 ? step.to : Lerp(run.from, step.to, way); break;
    case StepKind::Scale: target.localScale = share >= 1 ? step.to : Lerp(run.from, step.to, way); break;
    case StepKind::Rotate: target.SetLocalAngles(share >= 1 ? step.to : Lerp(run.from, step.to, way)); break;
    case StepKind::Tint:
      if (auto colored = target.Get<Colored>()) colored->color = Lerp(run.fromColor, step.color, way);
      break;
    case StepKind::Fade:
      if (auto colored = target.Get<Colored>()) colored->color.a = Lerp(run.fromColor.a, step.color.a, way);
      break;
    case StepKind::Activate:
    case StepKind::Hide:
      if (share >= 1) target.SetActive(step.kind == StepKind::Activate);
      break;
    case StepKind::Call:
      if (share >= 1 && index < steps.size()) steps.data()[index].call.RaiseGuarded();
      break;
    default: break;
  }
}

// What has no duration takes effect at once; calls wait for the frame's step.
void Transition::Advance(bool mayCall) {
  Ref<Transition> keep(this);
  auto run = begunIn;
  bool isDone = true;
  for (size_t i = 0; i < runs.size() && isUnderWay && keep; ++i) {
    auto& step = begun.data()[i];
    if (step.target.WasDestroyed()) runs[i].hasEnded = true;
    if (runs[i].hasEnded) continue;
    bool isCall = step.kind == StepKind::Call;
    if (runs[i].start > elapsed || (isCall && !mayCall)) {
      isDone = false;
      continue;
    }
    if (!runs[i].hasBegun) BeginStep(i);
    int64_t length = Time::ToTicks(std::max(0.0f, step.duration)), passed = elapsed - runs[i].start;
    if (passed >= length) runs[i].hasEnded = true;
    else isDone = false;
    Guarded("transition", [&] { Apply(i, passed >= length ? 1 : static_cast<float>(passed) / static_cast<float>(length)); });
    if (begunIn != run && elapsed == 0) return;  // begun anew by what it called
  }
  if (isDone && keep) isUnderWay = false;
}

void Transitions::BeginOnly(Ref<Transition> transition) {
  if (transition) transition->Begin();
}

void Transitions::BeginSet(Ref<SceneObject> object) {
  if (object)
    for (auto& transition : object->GetAllDown<Transition>()) transition->Begin();
}

void Transitions::BeginSetBelow(Ref<SceneObject> object) {
  auto first = object ? object->GetDown<Transition>() : nullptr;
  if (first) BeginSet(first->object);
}

void Transitions::BeginSetOnChild(Ref<SceneObject> object, int child) {
  if (object && child >= 0 && child < object->ChildCount()) BeginSet(object->Child(child));
}

bool Transitions::HasTransitions(Ref<SceneObject> object) { return object && object->Get<Transition>(); }
void Transitions::Advance() { TransitionRows::All().Advance(); }

}  // namespace engine
