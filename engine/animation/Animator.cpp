#include "engine/animation/Animator.hpp"

#include <algorithm>
#include <cmath>
#include <map>

#include "engine/time/Time.hpp"

namespace engine {

RECORD(AnimatedField, path, field, keys, steps)
RECORD(AnimationMark, time, call)
RECORD(AnimatorCondition, trigger, isSet, isNotSet, atEnd, to)
RECORD(AnimatorState, name, length, speed, loop, fields, marks, next, hook)
FIELDS(StateHook)
FIELDS(AnimatorStates, states, any)
FIELDS(Animator, states, speed, isUnscaled, Trigger, PlayState)

namespace {

std::vector<Animator*>& All() {
  static auto& animators = *new std::vector<Animator*>;
  return animators;
}

std::map<std::string, int>& Ids() {
  static auto& ids = *new std::map<std::string, int>;
  return ids;
}

std::string NameOf(int id) {
  for (auto& [name, number] : Ids())
    if (number == id) return name;
  return std::to_string(id);
}

bool Contains(const std::vector<int>& row, int id) { return std::find(row.begin(), row.end(), id) != row.end(); }

// Where one number lies inside a value: "x" of a vector, "a" of a colour, nothing of a float.
int PartIndex(const std::string& part) {
  auto place = std::string("xyzw").find(part);
  if (part.size() == 1 && place != std::string::npos) return static_cast<int>(place);
  place = std::string("rgba").find(part);
  return part.size() == 1 && place != std::string::npos ? static_cast<int>(place) : -1;
}

int PartCount(Kind kind) {
  switch (kind) {
    case Kind::Float: return 1;
    case Kind::Vector2: return 2;
    case Kind::Vector3: return 3;
    case Kind::Vector4:
    case Kind::Color: return 4;
    default: return 0;
  }
}

// Writes one number, or all numbers of the value alike.
std::function<void(float)> WriterOf(Thing& thing, const Member& member, int part) {
  void* self = &thing;
  int count = PartCount(member.type->kind);
  auto put = [part, count](void* value, float number) {
    auto numbers = static_cast<float*>(value);
    if (part >= 0) numbers[part] = number;
    else std::fill_n(numbers, count, number);
  };
  if (member.type->kind == Kind::Bool && member.role == Role::Field)
    return [self, &member](float number) { *static_cast<bool*>(member.In(self)) = number > 0.5f; };
  if (count == 0 || part >= count) return nullptr;
  if (member.role == Role::Field) return [self, &member, put](float number) { put(member.In(self), number); };
  if (!member.set) return nullptr;
  return [self, &member, put](float number) {
    auto value = member.type->make();
    member.get(self, value.get());
    put(value.get(), number);
    member.set(self, value.get());
  };
}

float ValueAt(const AnimatedField& field, float time) {
  if (!field.steps) return Curve{field.keys}.At(time);
  float value = field.keys.empty() ? 0 : field.keys.front().value;
  for (auto& key : field.keys)
    if (key.time <= time) value = key.value;
  return value;
}

}  // namespace

int Animator::Id(const std::string& name) {
  auto& ids = Ids();
  return ids.try_emplace(name, static_cast<int>(ids.size()) + 1).first->second;
}

const AnimatorState* Animator::Present() const { return states && present >= 0 ? &states->states[present] : nullptr; }

const std::string& Animator::State() const {
  static const std::string none;
  return Present() ? Present()->name : none;
}

int Animator::Find(const std::string& state) const {
  for (int i = 0; states && i < states->states.Count(); ++i)
    if (states->states[i].name == state) return i;
  Log::Warning("Animator", "there is no state \"" + state + "\"", object->name);
  return -1;
}

bool Animator::IsKnown(int id, bool isTrigger) const {
  auto name = NameOf(id);
  auto names = [&](const AnimatorCondition& c) { return isTrigger ? c.trigger == name : c.isSet == name || c.isNotSet == name; };
  if (states) {
    if (std::any_of(states->any.begin(), states->any.end(), names)) return true;
    for (auto& state : states->states)
      if (std::any_of(state.next.begin(), state.next.end(), names)) return true;
  }
  Log::Warning("Animator", "there is no parameter \"" + name + "\"", object->name);
  return false;
}

void Animator::SetTrigger(int id) {
  if (IsKnown(id, true) && !Contains(triggers, id)) triggers.push_back(id);
}
void Animator::ResetTrigger(int id) { std::erase(triggers, id); }
void Animator::SetBool(int id, bool on) {
  if (!IsKnown(id, false)) return;
  std::erase(bools, id);
  if (on) bools.push_back(id);
}
bool Animator::GetBool(const std::string& name) const { return Contains(bools, Id(name)); }

void Animator::Play(const std::string& state) {
  int found = Find(state);
  if (found >= 0 && (found != present || hasEnded)) Enter(found, 0);
}

void Animator::Play(const std::string& state, int, float share) {
  int found = Find(state);
  if (found >= 0) Enter(found, share * states->states[found].length);
}

void Animator::OnEnabled() {
  All().push_back(this);
  triggers.clear(), bools.clear();
  Leave();
  if (states && !states->states.empty()) Enter(0, 0);
}

void Animator::OnDisabled() { std::replace(All().begin(), All().end(), this, static_cast<Animator*>(nullptr)); }

Animator::Track Animator::Bind(const AnimatedField& animated) {
  auto target = animated.path.empty() ? object : object->Child(animated.path);
  auto name = animated.field;
  Thing* thing = target.Get();
  const Member* member = nullptr;
  int part = -1;
  // From the end: "RichText.color.a" is a class, a field and a part of it.
  if (auto dot = name.rfind('.'); dot != std::string::npos && PartIndex(name.substr(dot + 1)) >= 0)
    part = PartIndex(name.substr(dot + 1)), name.resize(dot);
  if (auto dot = name.find('.'); thing && dot != std::string::npos) {
    thing = nullptr;
    for (auto component : target->Components())
      if (component->TypeName() == name.substr(0, dot)) thing = component;
    name.erase(0, dot + 1);
  }
  if (thing) member = Table::Of(typeid(*thing))->Find(name);
  Track track{thing, nullptr, &animated};
  if (animated.field == "active" && target) track.write = [target](float on) { target->SetActive(on > 0.5f); };
  else if (member) track.write = WriterOf(*thing, *member, part);
  if (!track.write) Log::Warning("Animator", "nothing to animate: \"" + animated.path + "\" " + animated.field, object->name);
  return track;
}

void Animator::Leave() {
  if (present < 0) return;
  int left = std::exchange(present, -1);
  for (auto& [state, hook] : hooks)
    if (state == left) Guarded("state hook", [&] { hook->OnExit(*this); });
}

void Animator::Enter(int state, float begin) {
  Leave();
  present = state, time = begin, hasEnded = false;
  int entered = ++entries;
  auto& entry = states->states[state];
  tracks.clear();
  for (auto& field : entry.fields)
    if (auto track = Bind(field); track.write) tracks.push_back(track);
  auto known = std::find_if(hooks.begin(), hooks.end(), [&](auto& row) { return row.first == state; });
  if (known == hooks.end() && !entry.hook.empty()) {
    auto table = Table::Named(entry.hook);
    Ref<Thing> made = table && table->make ? table->make() : nullptr;
    if (made) made->life->Drop();
    if (auto hook = made.As<StateHook>()) hooks.emplace_back(state, hook);
    else Log::Warning("Animator", "there is no state hook \"" + entry.hook + "\"", object->name);
  }
  Apply();
  for (size_t i = 0; i < hooks.size(); ++i)
    if (hooks[i].first == state && entries == entered) Guarded("state hook", [&] { hooks[i].second->OnEnter(*this); });
}

void Animator::Apply() {
  for (auto& track : tracks)
    if (track.thing) track.write(ValueAt(*track.field, time));
}

void Animator::CallMarks(float from, float to, int entered) {
  for (auto& mark : std::vector(Present()->marks.begin(), Present()->marks.end())) {
    if (mark.time < from || mark.time >= to || entries != entered) continue;
    for (auto component : object->Components())
      if (auto operation = Table::Of(typeid(*component))->Find(mark.call); operation && operation->call && !operation->type) {
        Guarded("animation mark", [&] { operation->call(static_cast<Thing*>(component), nullptr); });
        break;
      }
  }
}

bool Animator::TakeNext(const List<AnimatorCondition>& conditions, bool isAtEnd) {
  for (auto& condition : conditions) {
    int trigger = condition.trigger.empty() ? 0 : Id(condition.trigger);
    if (trigger && !Contains(triggers, trigger)) continue;
    if (!condition.isSet.empty() && !Contains(bools, Id(condition.isSet))) continue;
    if (!condition.isNotSet.empty() && Contains(bools, Id(condition.isNotSet))) continue;
    if (condition.atEnd && !isAtEnd) continue;
    int next = Find(condition.to);
    if (next < 0) continue;
    if (trigger) ResetTrigger(trigger);
    Enter(next, 0);
    return true;
  }
  return false;
}

void Animator::Advance() {
  auto state = Present();
  if (!state) return;
  int entered = entries;
  float before = time, length = state->length;
  time += (isUnscaled ? Time::unscaledDt : Time::dt) * speed * state->speed;
  bool isAtEnd = time >= length - 1e-5f;
  if (isAtEnd && !state->loop) {
    // The mark at the very end is called once, when it is reached.
    time = length;
    Apply();
    if (!std::exchange(hasEnded, true)) CallMarks(before, length + 1, entered);
  } else {
    Apply();
    if (length > 0 && time >= length) {
      CallMarks(before, length + 1e-5f, entered);
      time = std::fmod(time, length);
      if (entries == entered) CallMarks(0, time, entered);
    } else {
      CallMarks(before, time, entered);
    }
  }
  if (entries != entered || !object->IsActiveInHierarchy()) return;
  float share = length > 0 ? (isAtEnd ? std::max(1.0f, time / length) : time / length) : 1;
  for (size_t i = 0; i < hooks.size(); ++i)
    if (hooks[i].first == present) Guarded("state hook", [&] { hooks[i].second->OnFrame(*this, share); });
  if (entries == entered && !TakeNext(states->any, isAtEnd)) TakeNext(Present()->next, isAtEnd);
}

void Animators::Advance() {
  auto& animators = All();
  std::erase_if(animators, [](Animator* animator) { return !animator; });
  for (size_t i = 0, count = animators.size(); i < count; ++i)
    if (animators[i] && animators[i]->IsRunning()) Guarded("animator", [&] { animators[i]->Advance(); });
}

}  // namespace engine
