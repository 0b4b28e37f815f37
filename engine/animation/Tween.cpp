/*
 * Changes values over game time, a step a frame, and plays groups of such changes on one time
 * line. What goes through Run is listed in TweenRows at once. Advance there leads by way of Step
 * to Show, which the first time calls onStart and lets Begin read the start value, then has Apply
 * write the present one. ValueTween, PathTween and SwingTween differ in how they find that value.
 * A Sequence is listed like them, while its members leave the rows and are shown by its GoTo.
 * Advance belongs once in a frame, since each call adds the frame's ticks.
 */
#include "engine/animation/Tween.hpp"

#include <algorithm>
#include <cmath>

#include "engine/core/Log.hpp"
#include "engine/core/Matrix.hpp"
#include "engine/data/Random.hpp"
#include "engine/time/Time.hpp"

namespace engine {

ENUMERATION(LoopKind, Restart, BackAndForth, Incremental)
ENUMERATION(Axis, X, Y, Z)

using Tweens::Numbers;

// All that run, in order of making.
struct TweenRows {
  // These references keep a tween alive that nobody else holds, until the pass that finds it over.
  std::vector<Ref<Tween>> rows;
  bool isSorted = true;
  // Set when the pass is through; MissedTicks tells by it whether a new tween has missed this
  // frame's step.
  int64_t finishedIn = 0;  // frame

  // Never freed, so it can still be used while other static objects are destroyed at exit.
  static TweenRows& All() {
    static auto& all = *new TweenRows;
    return all;
  }

  // Also called for a tween that is still listed, when it is restarted: its time is reset, but it
  // must not get a second row, or it would step twice a frame.
  void Add(Ref<Tween> tween) {
    tween->elapsed = tween->MissedTicks();
    if (std::exchange(tween->isListed, true)) return;
    if (!rows.empty() && rows.back()->Serial() > tween->Serial()) isSorted = false;  // an older one, restarted
    rows.push_back(std::move(tween));
  }

  // Goes by index, since a step may call code that adds rows. Removal waits until after the loop,
  // so no row shifts or frees its tween during the pass.
  void Advance() {
    if (!std::exchange(isSorted, true)) std::sort(rows.begin(), rows.end());
    // What is made meanwhile takes part, but for what could go on making more for ever: it is shown from the next
    // frame.
    size_t present = rows.size(), madeByNew = SIZE_MAX;
    // With 3 rows at first, of which some add 2 more, madeByNew becomes 5 when i reaches 3. Rows 3
    // and 4 still step, unless they have no length; whatever those two add lies from 5 on and only
    // gathers the frame's time. So the loop comes to an end even if each tween makes another.
    for (size_t i = 0; i < rows.size(); ++i) {
      if (i == present) madeByNew = rows.size();
      Tween& tween = *rows[i];
      if (tween.HasLostOwner()) tween.Kill();
      bool isAsleep = tween.owner && tween.owner->IsAsleep();
      if (tween.hasEnded || tween.isPaused || tween.isMember || isAsleep) continue;
      if (i >= madeByNew || (i >= present && tween.length == 0)) tween.elapsed += tween.FrameTicks();
      else tween.Step();
    }
    finishedIn = Time::frame;
    // Paused and sleeping ones stay. Clearing isListed lets a kept tween be added again by
    // Restart. Members go because their sequence shows them.
    std::erase_if(rows, [](auto& tween) {
      bool isOver = tween->hasEnded || tween->isMember;
      if (isOver) tween->isListed = false;
      return isOver;
    });
  }

  void KillAll(const Ref<SceneObject>& object) {
    // Kills drop callbacks along with whatever those hold, so the loop goes over a copy that stays
    // valid if the rows change meanwhile. The killed ones leave the rows in the next pass.
    for (auto& tween : std::vector(rows)) tween->KillFor(object);
  }
};

// An empty function becomes a null pointer, which the call skips; so onStart and the others are
// called without a check.
Tween::Callback Tween::Callback::Of(std::function<void()> call) {
  return {call ? std::make_shared<const std::function<void()>>(std::move(call)) : nullptr};
}

void Tween::Callback::operator()() const {
  if (auto kept = call) Guarded("tween callback", *kept);
}

Ref<Tween> Tween::SetLoops(int count, LoopKind kind) {
  // Leaves -1 or at least 1: a count of 0 gives 1, and -5 gives -1.
  loops = count == 0 ? 1 : std::max(count, -1);
  loopKind = kind;
  return this;
}

Ref<Tween> Tween::Unscaled() {
  isUnscaled = true;
  // The time to catch up on was taken from the scaled clock when the tween was listed, so it is
  // taken again from the other one. After the begin the time already counted stays.
  if (!hasBegun) elapsed = MissedTicks();
  return this;
}

int64_t Tween::FrameTicks() const { return isUnscaled ? Time::unscaledDtTicks : Time::dtTicks; }

// What begins after this frame's step has the frame's time to catch up on, so that a wait of equal length made beside
// it always finds it finished.
int64_t Tween::MissedTicks() const {
  // The first case is a tween restarted from its own callback, whose step is done for this frame;
  // the second is one made after the pass. Otherwise the pass is still to come to it and adds the
  // time itself, so it gets 0.
  return steppedIn == Time::frame || TweenRows::All().finishedIn == Time::frame ? FrameTicks() : 0;
}

// Without length the share is 1, the end. The way back is mirrored before the easing and so
// retraces the same curve: at place 25 of 100 in round 1, the share is 1 - 0.25 = 0.75.
float Tween::ShareAt(int64_t place, int round) const {
  float share = length > 0 ? static_cast<float>(static_cast<double>(place) / static_cast<double>(length)) : 1;
  if (loopKind == LoopKind::BackAndForth && round % 2) share = 1 - share;
  return curve ? curve->At(share) : Eased(ease, share);
}

// With length 100 and 3 loops, 250 ticks show place 50 of round 2, and 300 complete it. Without
// length there is nothing to divide by, so rounds are counted by steps instead. steppedIn is set
// before anything is called, because a restart from a callback relies on it.
void Tween::Step() {
  elapsed += FrameTicks();
  steppedIn = Time::frame;
  if (length == 0) ++emptyRounds;
  if (loops > 0 && (length > 0 ? elapsed >= TotalLength() : emptyRounds >= loops)) Complete();
  else if (length > 0) Show(elapsed % length, static_cast<int>(elapsed / length));
  else Show(0, emptyRounds - 1);
}

void Tween::Show(int64_t place, int round) {
  if (!hasBegun) {
    // If onStart completes the tween, Show is entered again; isStarting then keeps onStart from
    // running twice, and the inner call does the begin.
    if (!std::exchange(isStarting, true)) {
      onStart();
      isStarting = false;
      if (isKilled || hasBegun) return;  // it was completed there
    }
    hasBegun = true;
    if (!Guarded("tween", [&] { Begin(); })) return Kill();
  }
  // A change that fails once is killed, so that it does not fail again each frame.
  if (!Guarded("tween", [&] { Apply(place, round); })) return Kill();
  onUpdate();
}

// Final, as nothing resets isKilled and Restart refuses such a tween. Forget is virtual, so a
// sequence takes its members with it.
void Tween::Kill() {
  isKilled = hasEnded = true;
  Forget();
}

void Tween::KillFor(const Ref<SceneObject>& object) {
  auto component = owner.As<Component>();
  if (owner == object || (component && component->object == object)) Kill();
}

// Calls that refer to their own tween would keep it for ever.
void Tween::Forget() { onStart = onUpdate = onRewind = onComplete = {}; }

void Tween::Complete() {
  if (hasEnded) return;
  if (HasLostOwner()) return Kill();
  // The callbacks may drop the last other reference to this tween.
  Ref<Tween> keep(this);
  // Set before the callbacks so that a restart from one of them, which clears it, can be noticed
  // below: onComplete is then left out and the callbacks are kept for the new run.
  hasEnded = true;
  // An endless tween ends with its first round. Two rounds back and forth end in round 1 at share
  // 1 - 1 = 0, which is the start.
  Show(length, std::max(loops, 1) - 1);
  if (hasEnded) onComplete();
  if (hasEnded && !isKept) Forget();
}

// An ended tween can only restart if it was kept, since its callbacks, and a sequence's members,
// are gone otherwise. The start value is put back first, because the next Begin reads it again;
// without that each restart would set out from where the last run stopped.
void Tween::Restart() {
  if (!IsActive() || isMember) return;
  if (hasBegun) {
    Rewind();
    onRewind();
  }
  hasBegun = hasEnded = isPaused = false;
  emptyRounds = 0;
  TweenRows::All().Add(this);
}

// A wrapped difference of 340 becomes 340 - 360 = -20. Exactly 180 stays 180 towards an end of 90
// and becomes -180 towards one of -90.
Vector3 ShortTurn(Vector3 from, Vector3 to) {
  auto way = [](float from, float to) {
    float angle = WrapAngle(to - from);
    return angle > 180 || (angle == 180 && to < 0) ? angle - 360 : angle;
  };
  return {way(from.x, to.x), way(from.y, to.y), way(from.z, to.z)};
}

namespace {

// Negative times count as none.
int64_t LengthOf(float seconds) { return std::max<int64_t>(0, Time::ToTicks(seconds)); }

// Lists the tween at once, even one meant for a sequence; InsertTween marks that as a member and
// the next pass drops it. Without an owner it throws before anything is listed.
Ref<Tween> Run(Ref<Tween> tween, Ref<Thing> owner) {
  if (!owner) throw MissingReference("a tween without anything to change");
  tween->Bind(std::move(owner));
  TweenRows::All().Add(tween);
  return tween;
}

class ValueTween : public Tween {
 public:
  ValueTween(std::function<Numbers()> get, std::function<void(const Numbers&)> set, Numbers end, float seconds)
      : get(std::move(get)), set(std::move(set)), end(end) {
    length = LengthOf(seconds);
  }
  // Has to be set before the first Begin, which works out the way from it.
  enum { ToEnd, ByEnd, TurnToEnd } kind = ToEnd;

 protected:
  // With goesOn the way of the former round is kept: from 0 to 10, the next round starts at 10 and
  // ends at 10 + 10 = 20, where a new way would be 0. A turn from 350 to 10 has the way 20 and
  // passes 360, yet its last value is 10 and not 370.
  void Begin() override {
    start = get();
    auto turn = ShortTurn(Tweens::FromNumbers<Vector3>(start), Tweens::FromNumbers<Vector3>(end));
    if (kind == TurnToEnd && !goesOn) way = Tweens::ToNumbers(turn);
    for (size_t i = 0; i < way.size(); ++i) {
      if (kind == ToEnd && !goesOn) way[i] = end[i] - start[i];
      if (kind == ByEnd) way[i] = end[i];
      last[i] = kind == ByEnd || goesOn ? start[i] + way[i] : end[i];
    }
  }
  void Rewind() override { set(start); }
  void Apply(int64_t place, int round) override {
    // Rounds that add up count as whole shares: start 0, way 10, round 2 and share 0.5 give 2.5 *
    // 10 = 25.
    double share = ShareAt(place, round) + (loopKind == LoopKind::Incremental ? round : 0);
    Numbers value;
    for (size_t i = 0; i < value.size(); ++i) {
      // At the end the stored value is used, as start plus way may miss it by a rounding error.
      value[i] = share == 1 ? last[i] : start[i] + way[i] * share;
      if (snaps) value[i] = std::nearbyint(value[i]);
    }
    set(value);
  }

 private:
  std::function<Numbers()> get;
  std::function<void(const Numbers&)> set;
  Numbers end, start{}, way{}, last{};
};

using Reader = Vector3 (*)(SceneObject&);
using Writer = void (*)(SceneObject&, Vector3);
// SwingTween compares writers by address to tell whether two swings change the same property, so a
// property must keep to one writer.
Vector3 ReadWorld(SceneObject& o) { return o.WorldPosition(); }
void WriteWorld(SceneObject& o, Vector3 v) { o.SetWorldPosition(v); }
Vector3 ReadLocal(SceneObject& o) { return o.LocalPosition(); }
void WriteLocal(SceneObject& o, Vector3 v) { o.SetLocalPosition(v); }
Vector3 ReadAnchored(SceneObject& o) { return o.anchoredPosition; }
void WriteAnchored(SceneObject& o, Vector3 v) { o.anchoredPosition = v; }
Vector3 ReadScale(SceneObject& o) { return o.localScale; }
void WriteScale(SceneObject& o, Vector3 v) { o.localScale = v; }
Vector3 ReadAngles(SceneObject& o) { return o.LocalAngles(); }
void WriteAngles(SceneObject& o, Vector3 v) { o.SetLocalAngles(v); }

// Follows a path that is given by its start and the share of time.
class PathTween : public Tween {
 public:
  using Path = std::function<Vector3(Vector3 start, float share)>;
  PathTween(Ref<SceneObject> object, Reader read, Writer write, Path path, float seconds)
      : object(std::move(object)), read(read), write(write), path(std::move(path)) {
    length = LengthOf(seconds);
    // The path has its own shape over time, which the default easing would bend.
    ease = Ease::Linear;
  }

 protected:
  void Begin() override { start = read(*object); }
  void Rewind() override { write(*object, start); }
  void Apply(int64_t place, int round) override { write(*object, path(start, ShareAt(place, round))); }

  Ref<SceneObject> object;
  Reader read;
  Writer write;
  Path path;
  Vector3 start;
};

// A path that ends where it began.
class SwingTween : public PathTween {
 public:
  // From share 1 on the offset is left out, so the end is the start value itself and not a sum
  // close to it.
  SwingTween(Ref<SceneObject> object, Reader read, Writer write, std::function<Vector3(float)> offset, float seconds)
      : PathTween(
            std::move(object), read, write,
            [offset](Vector3 start, float share) { return share >= 1 ? start : start + offset(share); }, seconds) {
    All().push_back(this);
  }
  // The list holds plain pointers, so each swing has to take itself out.
  ~SwingTween() override { std::erase(All(), this); }

 protected:
  // If a swing around 0 has the object at 3 when another begins, the new one takes 0 as its start
  // too. A killed swing is passed over, because it leaves the object where it is and isSwinging as
  // it was.
  void Begin() override {
    PathTween::Begin();
    // One that still swings has carried the object away from where it belongs.
    for (auto other : All())
      if (other != this && other->isSwinging && !other->isKilled && other->object == object && other->write == write)
        start = other->start;
  }
  void Apply(int64_t place, int round) override {
    isSwinging = place < length;
    PathTween::Apply(place, round);
  }

 private:
  static std::vector<SwingTween*>& All() {
    static auto& all = *new std::vector<SwingTween*>;
    return all;
  }
  bool isSwinging = false;
};

Ref<Tween> ChangeVector(Ref<SceneObject> object, Reader read, Writer write, Vector3 end, float seconds) {
  return Tweens::Value(
      object, [object, read] { return read(*object); }, [object, write](Vector3 v) { write(*object, v); }, end,
      seconds);
}

// The other coordinates may be moved by others meanwhile.
Ref<Tween> ChangeAxis(Ref<SceneObject> object, Reader read, Writer write, Axis axis, float end, float seconds) {
  auto part = axis == Axis::X ? &Vector3::x : axis == Axis::Y ? &Vector3::y : &Vector3::z;
  return Tweens::Value(
      object, [=] { return read(*object).*part; },
      [=](float place) {
        auto all = read(*object);
        all.*part = place;
        write(*object, all);
      },
      end, seconds);
}

// Value makes a ValueTween, so the cast holds; and the kind comes in time, since Begin waits for
// the first step.
Ref<Tween> Turn(Ref<SceneObject> object, Vector3 angles, float seconds, decltype(ValueTween::kind) kind) {
  auto tween = ChangeVector(object, ReadAngles, WriteAngles, angles, seconds);
  tween.As<ValueTween>()->kind = kind;
  return tween;
}

// vibrato counts full swings, which shrink evenly to nothing. With 10 of them, p = 0.025 gives
// 0.975 of the offset and p = 0.075 gives -0.925 of it times the elasticity; an elasticity of 0
// thus swings to one side only.
std::function<Vector3(float)> PunchBy(Vector3 offset, int vibrato, float elasticity) {
  return [=](float p) {
    float swing = (1 - p) * std::sin(360 * DegreesToRadians * static_cast<float>(vibrato) * p);
    return offset * (swing < 0 ? swing * elasticity : swing);
  };
}

// From one random place to the next and home.
std::function<Vector3(float)> ShakeBy(Vector3 strength, int vibrato, bool fadesOut) {
  // The places are drawn once, when the tween is made, so each round takes the same way.
  std::vector<Vector3> places{{}};
  for (int i = 0; i < std::max(1, vibrato); ++i)
    places.push_back({Random::Real(-strength.x, strength.x), Random::Real(-strength.y, strength.y),
                      Random::Real(-strength.z, strength.z)});
  places.push_back({});
  return [=](float p) {
    // With a vibrato of 10 there are 12 places and 11 ways between them: p = 0.5 gives 5.5,
    // halfway from place 5 to place 6. At p = 1 the next index would be 12, hence the limit to 11.
    float way = Clamp(p, 0, 1) * static_cast<float>(places.size() - 1);
    auto next = std::min(static_cast<size_t>(way) + 1, places.size() - 1);
    return Lerp(places[next - 1], places[next], way - static_cast<float>(next - 1)) * (fadesOut ? 1 - p : 1);
  };
}

}  // namespace

Ref<Tween> Tweens::Change(Ref<Thing> owner, std::function<Numbers()> get, std::function<void(const Numbers&)> set,
                          Numbers end, float seconds) {
  return Run(New<ValueTween>(std::move(get), std::move(set), end, seconds), std::move(owner));
}

Ref<Tween> Tweens::Move(Ref<SceneObject> object, Vector3 point, float seconds) {
  return ChangeVector(object, ReadWorld, WriteWorld, point, seconds);
}
Ref<Tween> Tweens::MoveLocal(Ref<SceneObject> object, Vector3 point, float seconds) {
  return ChangeVector(object, ReadLocal, WriteLocal, point, seconds);
}
Ref<Tween> Tweens::MoveAnchored(Ref<SceneObject> object, Vector2 point, float seconds) {
  return ChangeVector(object, ReadAnchored, WriteAnchored, point, seconds);
}
Ref<Tween> Tweens::MoveLocalAxis(Ref<SceneObject> object, Axis axis, float place, float seconds) {
  return ChangeAxis(object, ReadLocal, WriteLocal, axis, place, seconds);
}
Ref<Tween> Tweens::MoveAnchoredAxis(Ref<SceneObject> object, Axis axis, float place, float seconds) {
  return ChangeAxis(object, ReadAnchored, WriteAnchored, axis, place, seconds);
}
// Both anchors travel as one Vector4, which just fits the four numbers of a tween.
Ref<Tween> Tweens::Anchors(Ref<SceneObject> object, Vector2 low, Vector2 high, float seconds) {
  return Value(
      object,
      [object] {
        return Vector4{object->anchorMin.x, object->anchorMin.y, object->anchorMax.x, object->anchorMax.y};
      },
      [object](Vector4 v) {
        object->anchorMin = {v.x, v.y}, object->anchorMax = {v.z, v.w};
      },
      Vector4{low.x, low.y, high.x, high.y}, seconds);
}
Ref<Tween> Tweens::Scale(Ref<SceneObject> object, float scale, float seconds) {
  return Scale(object, {scale, scale, scale}, seconds);
}
Ref<Tween> Tweens::Scale(Ref<SceneObject> object, Vector3 scale, float seconds) {
  return ChangeVector(object, ReadScale, WriteScale, scale, seconds);
}
Ref<Tween> Tweens::ScaleFlat(Ref<SceneObject> object, Vector2 scale, float seconds) {
  return Value(
      object, [object] { return Vector2(object->localScale); },
      [object](Vector2 v) {
        // The depth is read at each write, so another tween may change it meanwhile.
        object->localScale = {v, object->localScale.z};
      },
      scale, seconds);
}
Ref<Tween> Tweens::ScaleAxis(Ref<SceneObject> object, Axis axis, float scale, float seconds) {
  return ChangeAxis(object, ReadScale, WriteScale, axis, scale, seconds);
}
Ref<Tween> Tweens::Rotate(Ref<SceneObject> object, Vector3 angles, float seconds) {
  return Turn(object, angles, seconds, ValueTween::TurnToEnd);
}
// The angles are the way itself and are not shortened, so 720 makes two full turns.
Ref<Tween> Tweens::RotateBy(Ref<SceneObject> object, Vector3 angles, float seconds) {
  return Turn(object, angles, seconds, ValueTween::ByEnd);
}
// Writes the whole colour with its opacity, so it competes with a Fade on the same target.
Ref<Tween> Tweens::Tint(Ref<Colored> target, Color color, float seconds) {
  return Field(target, &Colored::color, color, seconds);
}
Ref<Tween> Tweens::Fade(Ref<Colored> target, float opacity, float seconds) {
  return Value(
      target, [target] { return target->color.a; }, [target](float a) { target->color.a = a; }, opacity, seconds);
}

Ref<Tween> Tweens::PunchPosition(Ref<SceneObject> object, Vector3 offset, float seconds, int vibrato,
                                 float elasticity) {
  return Run(New<SwingTween>(object, ReadLocal, WriteLocal, PunchBy(offset, vibrato, elasticity), seconds), object);
}
Ref<Tween> Tweens::PunchRotation(Ref<SceneObject> object, Vector3 offset, float seconds, int vibrato,
                                 float elasticity) {
  return Run(New<SwingTween>(object, ReadAngles, WriteAngles, PunchBy(offset, vibrato, elasticity), seconds), object);
}
Ref<Tween> Tweens::ShakePosition(Ref<SceneObject> object, Vector3 strength, float seconds, int vibrato, bool fadesOut) {
  return Run(New<SwingTween>(object, ReadLocal, WriteLocal, ShakeBy(strength, vibrato, fadesOut), seconds), object);
}
Ref<Tween> Tweens::ShakeRotation(Ref<SceneObject> object, Vector3 strength, float seconds, int vibrato, bool fadesOut) {
  return Run(New<SwingTween>(object, ReadAngles, WriteAngles, ShakeBy(strength, vibrato, fadesOut), seconds), object);
}
Ref<Tween> Tweens::Jump(Ref<SceneObject> object, Vector3 point, float height, float seconds) {
  auto path = [=](Vector3 start, float p) {
    // The arc adds 0 at both ends and the full height at p = 0.5; with height 2, p = 0.25 adds 4 *
    // 2 * 0.25 * 0.75 = 1.5.
    return p >= 1 ? point : Lerp(start, point, p) + Vector3{0, 4 * height * p * (1 - p)};
  };
  return Run(New<PathTween>(object, ReadWorld, WriteWorld, path, seconds), object);
}

void Tweens::KillAll(Ref<SceneObject> object) { TweenRows::All().KillAll(object); }
void Tweens::Advance() { TweenRows::All().Advance(); }

Ref<Sequence> Sequence::Make(Ref<Thing> owner) {
  auto sequence = New<Sequence>();
  // Any other easing would bend the time of all members together, see PlaceIn.
  sequence->ease = Ease::Linear;
  Run(sequence, std::move(owner));
  return sequence;
}

// Members with the same start keep the order in which they were added, as upper_bound goes past
// equal ones.
void Sequence::Insert(Member member) {
  auto place = std::upper_bound(members.begin(), members.end(), member.start,
                                [](int64_t start, auto& other) { return start < other.start; });
  members.insert(place, std::move(member));
}

// Length and loops of the tween are read here, so they have to be set before it is added; a later
// change would not move what follows. Appending 2 seconds and joining 3 makes the length 3, where
// the next one appended starts.
void Sequence::InsertTween(Ref<Tween> tween) {
  tween->isMember = true;
  if (tween->loops < 0) tween->loops = 1;  // an endless member would keep all after it waiting
  length = std::max(length, lastStart + tween->TotalLength());
  Insert({lastStart, tween, {}});
}

Ref<Sequence> Sequence::Append(Ref<Tween> tween) {
  lastStart = length;
  InsertTween(std::move(tween));
  return this;
}
Ref<Sequence> Sequence::Join(Ref<Tween> tween) {
  InsertTween(std::move(tween));
  return this;
}
Ref<Sequence> Sequence::AppendInterval(float seconds) {
  // A tween joined after this starts along with the pause, not after it.
  lastStart = length;
  length += LengthOf(seconds);
  return this;
}
Ref<Sequence> Sequence::AppendCallback(std::function<void()> call) {
  lastStart = length;
  Insert({length, nullptr, Callback::Of(std::move(call))});
  return this;
}
// Counts from the start of the sequence and leaves lastStart alone, so a later Join still goes
// with the last appended one. A time past the end lengthens the sequence.
Ref<Sequence> Sequence::InsertCallback(float seconds, std::function<void()> call) {
  int64_t start = LengthOf(seconds);
  Insert({start, nullptr, Callback::Of(std::move(call))});
  length = std::max(length, start);
  return this;
}

void Sequence::Begin() {
  presentRound = 0;
  BeginRound();
}

// The members read their start values anew.
void Sequence::BeginRound() {
  present = 0;
  for (auto& member : members) {
    member.isDone = false;
    if (!member.tween) continue;
    member.tween->hasBegun = false;
    member.tween->goesOn = goesOn || (loopKind == LoopKind::Incremental && presentRound > 0);
  }
}

// Goes from last to first, so that of several changes to one value the earliest start is written
// last: after 0 to 10 and 10 to 20 it puts back 10, then 0. One that has not begun has no start
// value to put back.
void Sequence::Rewind() {
  for (size_t i = members.size(); i-- > 0;)
    if (auto tween = members[i].tween; tween && tween->hasBegun && tween->IsActive()) tween->Rewind();
}

void Sequence::Forget() {
  Tween::Forget();
  // The list is emptied before the kills, so whatever they set off finds no members, and a GoTo
  // under way stops at its size check.
  for (auto& member : std::exchange(members, {}))
    if (member.tween) member.tween->Kill();
}

// If the sequence itself is not bound to the object, only the members that are get killed. The
// rest go on at their times, as the length stays.
void Sequence::KillFor(const Ref<SceneObject>& object) {
  Tween::KillFor(object);
  for (auto& member : members)
    if (member.tween) member.tween->KillFor(object);
}

// Linear time stays in whole ticks, without the rounding of a float share. On the way back place
// 30 of 100 becomes 70.
int64_t Sequence::PlaceIn(int64_t place, int round) const {
  if (ease != Ease::Linear || curve)
    return std::llround(static_cast<double>(ShareAt(place, round)) * static_cast<double>(length));
  return loopKind == LoopKind::BackAndForth && round % 2 ? length - place : place;
}

void Sequence::Apply(int64_t place, int round) {
  // A long frame may skip rounds; each is played to its end first, so that its calls are not lost.
  // Before a way back no round is begun, since it needs the start values read on the way there.
  while (presentRound < round && !isKilled) {
    GoTo(PlaceIn(length, presentRound));  // what the last frame did not reach of the former round
    ++presentRound;
    if (loopKind == LoopKind::Restart) Rewind();
    if (loopKind != LoopKind::BackAndForth || presentRound % 2 == 0) BeginRound();
  }
  GoTo(PlaceIn(place, round));
}

// A member without length always takes the first branch, as time is at least 0 here, and so is
// never divided by. With length 100 and 2 loops, time 150 shows place 50 of round 1.
void Sequence::ShowAt(Tween& tween, int64_t time) {
  if (time >= tween.TotalLength()) tween.Show(tween.length, tween.loops - 1);
  else tween.Show(time % tween.length, static_cast<int>(time / tween.length));
}

void Sequence::GoTo(int64_t place) {
  if (place < present) GoBackTo(place);
  present = place;
  // Calls may change the members, end the sequence or restart it.
  for (size_t i = 0; hasBegun && i < members.size() && members[i].start <= place; ++i) {
    if (members[i].isDone) continue;
    auto call = members[i].call;
    auto tween = members[i].tween;
    int64_t time = place - members[i].start;
    // Marked before anything is called, since afterwards index i may hold another member or none.
    // For the same reason call, tween and isOver are copies.
    members[i].isDone = !tween || !tween->IsActive() || time >= tween->TotalLength();
    bool isOver = members[i].isDone;
    if (!tween) {
      call();
    } else if (tween->IsActive()) {
      ShowAt(*tween, time);
      // A member does not pass through Complete, so its onComplete is called from here.
      if (isOver && !isKilled) tween->onComplete();
    }
  }
}

// Going from 180 to 50 with members at 0 to 100 and 100 to 200, the second is rewound and the
// first only marked as not done, so that GoTo shows it at 50. Calls after the place are not made
// on the way back, but will be when it is passed forwards again.
void Sequence::GoBackTo(int64_t place) {
  for (size_t i = members.size(); i-- > 0;) {
    auto& [start, tween, call, isDone] = members[i];
    if (start + (tween ? tween->TotalLength() : 0) <= place) continue;
    isDone = false;
    if (tween && start > place && tween->hasBegun && tween->IsActive()) tween->Rewind();
  }
}

}  // namespace engine
