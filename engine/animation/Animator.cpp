/*
 * Plays clips as a state machine. Animators::Advance steps the running animators: each moves its
 * clip time, writes the animated fields, calls the marks passed, tells the state's hook and then
 * looks for a condition that leads on. A state begins in Enter, which binds its fields and counts
 * up entries. Code that calls out compares entries with the number it remembered, and stops if
 * another state has begun meanwhile. Tracks and marks point into source, so they are cleared
 * before it is exchanged.
 */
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

// Never destroyed, so it outlasts other statics. An entry may be null until the next
// Animators::Advance.
std::vector<Animator*>& All() {
  static auto& animators = *new std::vector<Animator*>;
  return animators;
}

// Shared by all animators; triggers and bools draw from the same numbers.
std::map<std::string, int>& Ids() {
  static auto& ids = *new std::map<std::string, int>;
  return ids;
}

// Searches by number, which the map is not sorted for; only warnings need it. An id that was never
// given out shows as its digits.
std::string NameOf(int id) {
  for (auto& [name, number] : Ids())
    if (number == id) return name;
  return std::to_string(id);
}

bool Contains(const std::vector<int>& row, int id) { return std::find(row.begin(), row.end(), id) != row.end(); }

// Where one number lies inside a value: "x" of a vector, "a" of a colour, nothing of a float.
int PartIndex(const std::string& part) {
  // The size is tested too, since find also reports place 0 for "xy" and for an empty part. "z"
  // gives 2, "b" gives 2, "xy" gives -1.
  auto place = std::string("xyzw").find(part);
  if (part.size() == 1 && place != std::string::npos) return static_cast<int>(place);
  place = std::string("rgba").find(part);
  return part.size() == 1 && place != std::string::npos ? static_cast<int>(place) : -1;
}

// 0 marks a kind that cannot be written as a row of floats.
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
  // The writer holds a bare pointer, so the track keeps a Ref to the thing beside it, which Apply
  // tests before each write.
  void* self = &thing;
  int count = PartCount(member.type->kind);
  auto put = [part, count](void* value, float number) {
    auto numbers = static_cast<float*>(value);
    if (part >= 0) numbers[part] = number;
    else std::fill_n(numbers, count, number);
  };
  if (member.type->kind == Kind::Bool && member.role == Role::Field)
    return [self, &member](float number) { *static_cast<bool*>(member.In(self)) = number > 0.5f; };
  // A part the value does not have gets no writer: "z" is 2, and a Vector2 has parts 0 and 1.
  if (count == 0 || part >= count) return nullptr;
  if (member.role == Role::Field) return [self, &member, put](float number) { put(member.In(self), number); };
  if (!member.set) return nullptr;
  // A property can only be set whole, so its present value is read first and the parts that are
  // not animated keep what they have. The buffer is made once for the writer, not at each write.
  return [self, &member, put, value = member.type->make()](float number) {
    member.get(self, value.get());
    put(value.get(), number);
    member.set(self, value.get());
  };
}

// With steps, the last key at or before the time holds, and the first key also before its own
// time. With keys at 0 and 0.5, time 0.49 still gives the first value and 0.5 the second.
float ValueOf(const AnimatedField& field, float time) {
  if (!field.steps) return ValueAt(field.keys, time);
  float value = field.keys.empty() ? 0 : field.keys.front().value;
  for (auto& key : field.keys)
    if (key.time <= time) value = key.value;
  return value;
}

}  // namespace

// Numbers begin at 1, which leaves 0 to mean "no trigger" in TakeNext. A known name keeps its
// number.
int Animator::Id(const std::string& name) {
  auto& ids = Ids();
  return ids.try_emplace(name, static_cast<int>(ids.size()) + 1).first->second;
}

// The index belongs to source, not to states, which may already be another set.
const AnimatorState* Animator::Present() const { return source && present >= 0 ? &source->states[present] : nullptr; }

const std::string& Animator::State() const {
  static const std::string none;
  return Present() ? Present()->name : none;
}

// Leave comes first, as it needs the old hooks and index. Tracks and marks go before source does,
// since they point into it.
void Animator::TakeStates() {
  if (source == states) return;
  Leave();
  hooks.clear(), tracks.clear(), marks.clear();
  source = states;
}

// Does nothing while a state is present, so Advance can call it each frame.
void Animator::EnterFirst() {
  TakeStates();
  if (present < 0 && source && !source->states.empty()) Enter(0, 0);
}

// The index counts in source as it is after TakeStates, which may just have left the present
// state.
int Animator::Find(const std::string& state) {
  TakeStates();
  for (int i = 0; source && i < source->states.Count(); ++i)
    if (source->states[i].name == state) return i;
  LogOf(*this).Warn("there is no state \"" + state + "\"", object);
  return -1;
}

// Only warns; the callers store the id all the same. A name counts as known if a condition in
// "any" or in some state uses it in the same role, as trigger or as bool.
void Animator::CheckName(int id, bool isTrigger) {
  TakeStates();
  auto name = NameOf(id);
  auto names = [&](const AnimatorCondition& c) {
    return isTrigger ? c.trigger == name : c.isSet == name || c.isNotSet == name;
  };
  auto areNaming = [&](const List<AnimatorCondition>& row) { return std::any_of(row.begin(), row.end(), names); };
  if (source && (areNaming(source->any) || std::any_of(source->states.begin(), source->states.end(),
                                                       [&](auto& state) { return areNaming(state.next); })))
    return;
  LogOf(*this).Warn("there is no parameter \"" + name + "\"", object);
}

// A trigger waits until a transition takes it, it is reset, or the object is shown again. Setting
// it twice counts once.
void Animator::SetTrigger(int id) {
  CheckName(id, true);
  if (!Contains(triggers, id)) triggers.push_back(id);
}
void Animator::ResetTrigger(int id) {
  CheckName(id, true);
  std::erase(triggers, id);
}
void Animator::SetBool(int id, bool on) {
  CheckName(id, false);
  std::erase(bools, id);
  if (on) bools.push_back(id);
}
bool Animator::GetBool(const std::string& name) const { return Contains(bools, Id(name)); }

// The present state begins again only if it has played through and does not loop; otherwise the
// call leaves it running.
void Animator::Play(const std::string& state) {
  int found = Find(state);
  if (found >= 0 && (found != present || (rounds > 0 && !Present()->loop))) Enter(found, 0);
}

// A share of 0.5 in a state of length 2 begins at 1 second. The layer is not used.
void Animator::Play(const std::string& state, int, float share) {
  int found = Find(state);
  if (found >= 0) Enter(found, share * source->states[found].length);
}

// What was set before the first activation holds; after each later one it begins anew.
void Animator::OnEnabled() {
  All().push_back(this);
  if (std::exchange(wasHidden, false)) {
    // Triggers are dropped while bools stay. After Leave no state is present, so EnterFirst begins
    // with the first one.
    triggers.clear();
    Leave();
  }
  EnterFirst();
}

void Animator::OnDisabled() {
  // The place is emptied, not erased: Animators::Advance may be walking the list by index, and a
  // shift would make it skip an animator.
  std::replace(All().begin(), All().end(), this, static_cast<Animator*>(nullptr));
  // Switching off the component alone does not count as hiding, so its state then goes on where it
  // was.
  wasHidden = !object->IsActiveInHierarchy();
}

// Resolves the path to an object, then the field to a member and perhaps one part of it. What
// cannot be found yields a track without a writer, which Enter leaves out, so the other fields
// still play.
Animator::Track Animator::Bind(const AnimatedField& animated) {
  auto target = animated.path.empty() ? object : object->Child(animated.path);
  auto name = animated.field;
  Thing* thing = target.Get();
  const Member* member = nullptr;
  int part = -1;
  // From the end: "RichText.color.a" is a class, a field and a part of it.
  if (auto dot = name.rfind('.'); dot != std::string::npos && PartIndex(name.substr(dot + 1)) >= 0)
    part = PartIndex(name.substr(dot + 1)), name.resize(dot);
  // A dot that is left after the part was cut off separates a component's class from its field.
  // Without one the member is sought on the scene object itself.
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
  if (!track.write) LogOf(*this).Warn("nothing to animate: \"" + animated.path + "\" " + animated.field, object);
  return track;
}

void Animator::Leave() {
  if (present < 0) return;
  // The index is cleared before the hook is called, so a hook that plays another state does not
  // get OnExit a second time.
  if (auto hook = HookOf(std::exchange(present, -1))) Guarded("state hook", [&] { hook->OnExit(*this); });
}

Ref<StateHook> Animator::HookOf(int state) const {
  for (auto& [known, hook] : hooks)
    if (known == state) return hook;
  return nullptr;
}

// Begins a state at a time in seconds, even if it is the present one. The state's index must be
// valid in source.
void Animator::Enter(int state, float begin) {
  Leave();
  present = state, time = begin, rounds = 0;
  int entered = ++entries;
  auto& entry = source->states[state];
  tracks.clear(), marks.clear();
  for (auto& field : entry.fields)
    if (auto track = Bind(field); track.write) tracks.push_back(track);
  for (auto& mark : entry.marks) marks.push_back(&mark);
  // Stable, so marks of equal time are called in the order they are written.
  std::stable_sort(marks.begin(), marks.end(), [](auto a, auto b) { return a->time < b->time; });
  // The hook is made at the first entry and used again at later ones, so it keeps its own fields
  // between them.
  if (!entry.hook.empty() && !HookOf(state)) {
    auto table = Table::Named(entry.hook);
    Ref<Thing> made = table && table->make ? table->make() : nullptr;
    if (made) made->life->Drop();
    if (auto hook = made.As<StateHook>()) hooks.emplace_back(state, hook);
    else LogOf(*this).Warn("there is no state hook \"" + entry.hook + "\"", object);
  }
  // Writes the first values at once instead of leaving the old ones until the next Advance.
  Apply();
  if (auto hook = HookOf(state); hook && entries == entered) Guarded("state hook", [&] { hook->OnEnter(*this); });
}

// What a clip switches on may play another state.
void Animator::Apply() {
  // The tracks are moved out because a nested Enter clears and refills the member while this loop
  // still runs a writer. They are put back only if no other state was entered.
  auto written = std::exchange(tracks, {});
  int entered = entries;
  for (size_t i = 0; entries == entered && i < written.size(); ++i)
    if (written[i].thing) Guarded("animated field", [&] { written[i].write(ValueOf(*written[i].field, time)); });
  if (entries == entered) tracks = std::move(written);
}

// Those from here up to there; a call may end the state.
void Animator::CallMarks(float from, float to, int entered) {
  // The start is included and the end is not, so a mark at 0.5 is called once by steps from 0.4 to
  // 0.5 and from 0.5 to 0.6.
  for (size_t i = 0; entries == entered && i < marks.size(); ++i) {
    if (marks[i]->time < from || marks[i]->time >= to) continue;
    auto& name = marks[i]->call;
    bool isFound = false;
    for (auto component : object->Components()) {
      auto operation = Table::Of(typeid(*component))->Find(name);
      if (!operation || !operation->call || operation->type) continue;
      isFound = true;
      Guarded("animation mark", [&] { operation->call(static_cast<Thing*>(component), nullptr); });
      // Only the first component that has the operation is called.
      break;
    }
    if (!isFound) LogOf(*this).Warn("there is no operation \"" + name + "\" to call", object);
  }
}

// Takes the first condition whose demands are all met; an empty name demands nothing.
bool Animator::TakeNext(const List<AnimatorCondition>& conditions, bool mayRepeat) {
  for (auto& condition : conditions) {
    int trigger = condition.trigger.empty() ? 0 : Id(condition.trigger);
    if (trigger && !Contains(triggers, trigger)) continue;
    if (!condition.isSet.empty() && !Contains(bools, Id(condition.isSet))) continue;
    if (!condition.isNotSet.empty() && Contains(bools, Id(condition.isNotSet))) continue;
    if (condition.atEnd && rounds == 0) continue;
    // Conditions from "any" do not lead to the state that is present, or a bool that stays on
    // would begin it anew every frame.
    if (!mayRepeat && condition.to == State()) continue;
    int next = Find(condition.to);
    if (next < 0) continue;
    // A trigger is used up only by the transition that takes it; until then it stays for later
    // states.
    std::erase(triggers, trigger);
    Enter(next, 0);
    return true;
  }
  return false;
}

void Animator::Advance() {
  constexpr float Tolerance = 1e-5f, Forever = 1e30f;
  constexpr float MostRounds = 1000;  // in one frame, however short the state is
  EnterFirst();
  auto state = Present();
  if (!state) return;
  // Callbacks may exchange the states, while state and its conditions are still read below.
  Ref<AnimatorStates> keep = source;
  int entered = entries;
  float from = time, length = state->length;
  bool loops = state->loop && length > 0;
  if (loops || rounds == 0) {
    time += (isUnscaled ? Time::unscaledDt : Time::dt) * speed * state->speed;
    // With length 0.5 and time 1.2, two rounds have passed and 0.2 remains. The tolerance counts a
    // time just short of the end as arrived; the remainder may then be slightly negative, which
    // max lifts to 0.
    int passed = time < length - Tolerance ? 0
                 : loops                   ? static_cast<int>(std::min(MostRounds, (time + Tolerance) / length))
                                           : 1;
    time = loops ? std::max(0.0f, time - static_cast<float>(passed) * length) : std::min(time, length);
    rounds += passed;
    Apply();
    // Each finished round calls its marks to the very end, also those at or beyond the length. A
    // step from 0.4 that leaves 0.2 after two rounds covers 0.4 to the end, 0 to the end, then 0
    // to 0.2.
    for (; passed > 0; --passed, from = 0) CallMarks(from, Forever, entered);
    if (loops || rounds == 0) CallMarks(from, time, entered);
  }
  if (entries != entered || !IsRunning()) return;
  // Two rounds and 0.2 of 0.5 give 2.4. A state that does not loop stays at 1 once it is over.
  float share = static_cast<float>(rounds) + (loops || rounds == 0 ? time / std::max(length, Tolerance) : 0);
  if (auto hook = HookOf(present)) Guarded("state hook", [&] { hook->OnFrame(*this, share); });
  // "any" goes before the state's own conditions, and neither is tried if the hook has entered
  // another state.
  if (entries == entered && !TakeNext(keep->any, false)) TakeNext(state->next, true);
}

void Animators::Advance() {
  auto& animators = All();
  std::erase_if(animators, [](Animator* animator) { return !animator; });
  // The count is fixed beforehand: animators enabled during the walk wait for the next one. The
  // index stays valid when the list grows.
  for (size_t i = 0, count = animators.size(); i < count; ++i)
    if (animators[i] && animators[i]->IsRunning() && !animators[i]->IsAsleep())
      Guarded("animator", [&] { animators[i]->Advance(); });
}

}  // namespace engine
