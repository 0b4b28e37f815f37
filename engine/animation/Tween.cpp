#include "engine/animation/Tween.hpp"

#include <algorithm>
#include <cmath>

#include "engine/core/Log.hpp"
#include "engine/data/Random.hpp"
#include "engine/time/Time.hpp"

namespace engine {

ENUMERATION(LoopKind, Restart, BackAndForth, Incremental)
ENUMERATION(Axis, X, Y, Z)

using Tweens::Numbers;

// All that run, in order of making.
struct TweenRows {
  std::vector<Ref<Tween>> rows;
  bool isAdvancing = false;
  int64_t advancedIn = 0;  // frame

  static TweenRows& All() {
    static auto& all = *new TweenRows;
    return all;
  }
  void Add(const Ref<Tween>& tween) {
    if (isAdvancing) tween->madeIn = Time::frame;
    tween->elapsed = Tweens::MissedTicks();
    rows.push_back(tween);
  }

  void Advance() {
    isAdvancing = true;
    advancedIn = Time::frame;
    for (size_t i = 0; i < rows.size(); ++i) {
      Tween& tween = *rows[i];
      if (tween.HasLostObject()) tween.Kill();
      // One without length that is made in this phase waits a frame, so that it cannot call itself for ever.
      bool waits = tween.madeIn == Time::frame && tween.Length() == 0;
      if (tween.hasEnded || tween.isPaused || tween.isMember || waits) continue;
      tween.elapsed += tween.isUnscaled ? Time::unscaledDtTicks : Time::dtTicks;
      bool isDone = true;
      Guarded("tween", [&] { isDone = tween.AdvanceTo(tween.elapsed); });
      if (isDone && !tween.hasEnded) {
        tween.hasEnded = true;
        tween.Call(tween.onComplete);
      }
    }
    isAdvancing = false;
    std::erase_if(rows, [](auto& tween) { return tween->hasEnded || tween->isMember; });
  }

  void KillAll(const Ref<SceneObject>& object) {
    for (auto& tween : std::vector(rows))
      if (tween->bound == object) tween->Kill();
  }
};

void Tween::Call(const std::function<void()>& call) {
  if (!call) return;
  auto kept = call;  // it may be replaced while it runs
  Guarded("tween callback", kept);
}

float Tween::ShareAt(int64_t place, int round) const {
  float share = length > 0 ? static_cast<float>(static_cast<double>(place) / static_cast<double>(length)) : 1;
  if (loopKind == LoopKind::BackAndForth && round % 2) share = 1 - share;
  return curve ? curve->At(share) : Eased(ease, share);
}

bool Tween::AdvanceTo(int64_t time) {
  if (!hasBegun) {
    hasBegun = true;
    Call(onStart);
    Begin();
  }
  int64_t round = Length(), total = TotalLength();
  bool isDone = total >= 0 && time >= total;
  if (isDone)
    Apply(round, std::max(1, loops) - 1);
  else if (round == 0)
    Apply(0, shownRound++);
  else
    Apply(time % round, static_cast<int>(time / round));
  Call(onUpdate);
  return isDone;
}

void Tween::Kill() { hasEnded = true, isKept = false; }

void Tween::Complete() {
  if (hasEnded) return;
  if (loops < 0) loops = 1;
  Ref<Tween> keep(this);
  AdvanceTo(TotalLength());
  if (std::exchange(hasEnded, true)) return;
  Call(onComplete);
}

void Tween::Restart() {
  if (!IsActive()) return;
  if (hasBegun) {
    Rewind();
    Call(onRewind);
  }
  hasBegun = isPaused = false;
  elapsed = Tweens::MissedTicks(), shownRound = 0;
  if (std::exchange(hasEnded, false) || isMember) TweenRows::All().Add(this);
}

namespace {

class ValueTween : public Tween {
 public:
  ValueTween(std::function<Numbers()> get, std::function<void(const Numbers&)> set, Numbers end, float seconds)
      : get(std::move(get)), set(std::move(set)), end(end) {
    length = std::max<int64_t>(0, Time::ToTicks(seconds));
  }
  // Made from the start value when that is read.
  std::function<Numbers(const Numbers& start)> findEnd;

 protected:
  void Begin() override {
    start = get();
    if (findEnd) end = findEnd(start);
  }
  void Rewind() override { set(start); }
  void Apply(int64_t place, int round) override {
    float share = ShareAt(place, round);
    bool isIncremental = loopKind == LoopKind::Incremental;
    Numbers value;
    for (size_t i = 0; i < value.size(); ++i) {
      value[i] = share == 1 && !isIncremental ? end[i] : start[i] + (end[i] - start[i]) * (share + (isIncremental ? static_cast<float>(round) : 0));
      if (snaps) value[i] = std::nearbyint(value[i]);
    }
    set(value);
  }

 private:
  std::function<Numbers()> get;
  std::function<void(const Numbers&)> set;
  Numbers start{}, end;
};

enum class Property { Position, Rotation, Scale };

// Swings around the start value by an offset that depends on the share of time.
class SwingTween : public Tween {
 public:
  SwingTween(Ref<SceneObject> object, Property property, std::function<Vector3(float)> offset, float seconds)
      : object(std::move(object)), property(property), offset(std::move(offset)) {
    length = std::max<int64_t>(0, Time::ToTicks(seconds));
    ease = Ease::Linear;
  }
  bool SharesPropertyWith(const SwingTween& other) const { return object == other.object && property == other.property; }
  void PutBack() {
    if (hasStart && object && IsPlaying()) Write(start);
    Kill();
  }

 protected:
  void Begin() override {
    start = property == Property::Position ? object->LocalPosition() : property == Property::Rotation ? object->LocalAngles() : object->localScale;
    hasStart = true;
  }
  void Rewind() override { Write(start); }
  void Apply(int64_t place, int round) override {
    float share = ShareAt(place, round);
    Write(share >= 1 ? start : start + offset(share));
  }

 private:
  void Write(Vector3 value) {
    if (property == Property::Position) object->SetLocalPosition(value);
    else if (property == Property::Rotation) object->SetLocalAngles(value);
    else object->localScale = value;
  }

  Ref<SceneObject> object;
  Property property;
  std::function<Vector3(float)> offset;
  Vector3 start;
  bool hasStart = false;
};

Ref<Tween> Begin(Ref<Tween> tween, Ref<SceneObject> owner) {
  if (!owner) throw MissingReference("a tween without an object to change");
  tween->Bind(owner);
  TweenRows::All().Add(tween);
  return tween;
}

Numbers ToNumbers(Vector3 v) { return {v.x, v.y, v.z, 0}; }
Numbers ToNumbers(Color c) { return {c.r, c.g, c.b, c.a}; }
Vector3 ToVector(const Numbers& n) { return {n[0], n[1], n[2]}; }
size_t Index(Axis axis) { return static_cast<size_t>(axis); }

using Reader = Vector3 (*)(SceneObject&);
using Writer = void (*)(SceneObject&, Vector3);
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

Ref<ValueTween> ChangeVector(Ref<SceneObject> object, Reader read, Writer write, Vector3 end, float seconds) {
  auto tween = New<ValueTween>([object, read] { return ToNumbers(read(*object)); },
                               [object, write](const Numbers& n) { write(*object, ToVector(n)); }, ToNumbers(end), seconds);
  Begin(tween, object);
  return tween;
}

// The other coordinates may be moved by others meanwhile.
Ref<Tween> ChangeAxis(Ref<SceneObject> object, Reader read, Writer write, Axis axis, float end, float seconds) {
  return Tweens::Change(object, [=] { return Numbers{ToNumbers(read(*object))[Index(axis)]}; },
                        [=](const Numbers& n) {
                          auto all = ToNumbers(read(*object));
                          all[Index(axis)] = n[0];
                          write(*object, ToVector(all));
                        }, Numbers{end}, seconds);
}

Ref<Tween> Swing(Ref<SceneObject> object, Property property, std::function<Vector3(float)> offset, float seconds) {
  auto tween = New<SwingTween>(object, property, std::move(offset), seconds);
  for (auto& other : std::vector(TweenRows::All().rows))
    if (auto swing = other.As<SwingTween>(); swing && swing->SharesPropertyWith(*tween)) swing->PutBack();
  return Begin(tween, object);
}

std::function<Vector3(float)> PunchBy(Vector3 offset, int vibrato, float elasticity) {
  return [=](float p) {
    float swing = (1 - p) * std::sin(2 * 3.14159265f * static_cast<float>(vibrato) * p);
    return offset * (swing < 0 ? swing * elasticity : swing);
  };
}

std::function<Vector3(float)> ShakeBy(Vector3 strength, int vibrato, bool fadesOut) {
  std::vector<Vector3> places;
  for (int i = 0; i < std::max(1, vibrato); ++i)
    places.push_back({Random::Real(-strength.x, strength.x), Random::Real(-strength.y, strength.y), Random::Real(-strength.z, strength.z)});
  return [=](float p) {
    auto place = places[std::min(static_cast<size_t>(p * static_cast<float>(places.size())), places.size() - 1)];
    return place * (fadesOut ? 1 - p : 1);
  };
}

}  // namespace

Ref<Tween> Tweens::Change(Ref<SceneObject> owner, std::function<Numbers()> get, std::function<void(const Numbers&)> set,
                          Numbers end, float seconds) {
  return Begin(New<ValueTween>(std::move(get), std::move(set), end, seconds), std::move(owner));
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
Ref<Tween> Tweens::MoveAxis(Ref<SceneObject> object, Axis axis, float place, float seconds) {
  return ChangeAxis(object, ReadWorld, WriteWorld, axis, place, seconds);
}
Ref<Tween> Tweens::MoveLocalAxis(Ref<SceneObject> object, Axis axis, float place, float seconds) {
  return ChangeAxis(object, ReadLocal, WriteLocal, axis, place, seconds);
}
Ref<Tween> Tweens::MoveAnchoredAxis(Ref<SceneObject> object, Axis axis, float place, float seconds) {
  return ChangeAxis(object, ReadAnchored, WriteAnchored, axis, place, seconds);
}
Ref<Tween> Tweens::Anchors(Ref<SceneObject> object, Vector2 low, Vector2 high, float seconds) {
  return Change(object, [object] { return Numbers{object->anchorMin.x, object->anchorMin.y, object->anchorMax.x, object->anchorMax.y}; },
                [object](const Numbers& n) { object->anchorMin = {n[0], n[1]}, object->anchorMax = {n[2], n[3]}; },
                Numbers{low.x, low.y, high.x, high.y}, seconds);
}
Ref<Tween> Tweens::Scale(Ref<SceneObject> object, float scale, float seconds) { return Scale(object, {scale, scale, scale}, seconds); }
Ref<Tween> Tweens::Scale(Ref<SceneObject> object, Vector3 scale, float seconds) {
  return ChangeVector(object, ReadScale, WriteScale, scale, seconds);
}
Ref<Tween> Tweens::ScaleAxis(Ref<SceneObject> object, Axis axis, float scale, float seconds) {
  return ChangeAxis(object, ReadScale, WriteScale, axis, scale, seconds);
}

Ref<Tween> Tweens::Rotate(Ref<SceneObject> object, Vector3 angles, float seconds) {
  auto tween = ChangeVector(object, ReadAngles, WriteAngles, angles, seconds);
  tween->findEnd = [angles](const Numbers& start) {
    auto wanted = ToNumbers(angles), end = start;
    for (size_t i = 0; i < 3; ++i) {
      float way = WrapAngle(wanted[i] - start[i]);
      if (way > 180 || (way == 180 && wanted[i] < 0)) way -= 360;
      end[i] = start[i] + way;
    }
    return end;
  };
  return tween;
}
Ref<Tween> Tweens::RotateBy(Ref<SceneObject> object, Vector3 angles, float seconds) {
  auto tween = ChangeVector(object, ReadAngles, WriteAngles, angles, seconds);
  tween->findEnd = [angles](const Numbers& start) { return ToNumbers(ToVector(start) + angles); };
  return tween;
}

Ref<Tween> Tweens::Tint(Ref<Colored> target, Color color, float seconds) {
  return Change(target->object, [target] { return ToNumbers(target->color); },
                [target](const Numbers& n) { target->color = {n[0], n[1], n[2], n[3]}; }, ToNumbers(color), seconds);
}
Ref<Tween> Tweens::Fade(Ref<Colored> target, float opacity, float seconds) {
  return Change(target->object, [target] { return Numbers{target->color.a}; },
                [target](const Numbers& n) { target->color.a = n[0]; }, Numbers{opacity}, seconds);
}

Ref<Tween> Tweens::PunchPosition(Ref<SceneObject> object, Vector3 offset, float seconds, int vibrato, float elasticity) {
  return Swing(object, Property::Position, PunchBy(offset, vibrato, elasticity), seconds);
}
Ref<Tween> Tweens::PunchRotation(Ref<SceneObject> object, Vector3 offset, float seconds, int vibrato, float elasticity) {
  return Swing(object, Property::Rotation, PunchBy(offset, vibrato, elasticity), seconds);
}
Ref<Tween> Tweens::PunchScale(Ref<SceneObject> object, Vector3 offset, float seconds, int vibrato, float elasticity) {
  return Swing(object, Property::Scale, PunchBy(offset, vibrato, elasticity), seconds);
}
Ref<Tween> Tweens::ShakePosition(Ref<SceneObject> object, Vector3 strength, float seconds, int vibrato, bool fadesOut) {
  return Swing(object, Property::Position, ShakeBy(strength, vibrato, fadesOut), seconds);
}
Ref<Tween> Tweens::ShakeRotation(Ref<SceneObject> object, Vector3 strength, float seconds, int vibrato, bool fadesOut) {
  return Swing(object, Property::Rotation, ShakeBy(strength, vibrato, fadesOut), seconds);
}

Ref<Tween> Tweens::Jump(Ref<SceneObject> object, Vector3 point, float height, float seconds) {
  auto start = std::make_shared<Vector3>();
  auto tween = New<ValueTween>([object, start] { return *start = object->WorldPosition(), Numbers{0}; },
                               [=](const Numbers& n) {
                                 float p = n[0];
                                 object->SetWorldPosition(p >= 1 ? point : Lerp(*start, point, p) + Vector3{0, 4 * height * p * (1 - p)});
                               }, Numbers{1}, seconds);
  tween->SetEase(Ease::Linear);
  return Begin(tween, object);
}

void Tweens::KillAll(Ref<SceneObject> object) { TweenRows::All().KillAll(object); }
void Tweens::Advance() { TweenRows::All().Advance(); }
int64_t Tweens::MissedTicks() {
  auto& all = TweenRows::All();
  return all.advancedIn == Time::frame && !all.isAdvancing ? Time::dtTicks : 0;
}

Ref<Sequence> Sequence::Make() {
  auto sequence = New<Sequence>();
  sequence->ease = Ease::Linear;
  TweenRows::All().Add(sequence);
  return sequence;
}

void Sequence::Insert(int64_t start, Ref<Tween> tween) {
  tween->isMember = true;
  if (tween->loops < 0) tween->loops = 1;  // an endless member would keep all after it waiting
  length = std::max(length, start + tween->TotalLength());
  members.push_back({start, tween, nullptr});
}

Ref<Sequence> Sequence::Append(Ref<Tween> tween) {
  lastStart = length;
  Insert(lastStart, tween);
  return this;
}
Ref<Sequence> Sequence::Join(Ref<Tween> tween) {
  Insert(lastStart, tween);
  return this;
}
Ref<Sequence> Sequence::AppendInterval(float seconds) {
  lastStart = length;
  length += Time::ToTicks(std::max(0.0f, seconds));
  return this;
}
Ref<Sequence> Sequence::AppendCallback(std::function<void()> call) {
  members.push_back({length, nullptr, std::move(call)});
  return this;
}
Ref<Sequence> Sequence::InsertCallback(float seconds, std::function<void()> call) {
  int64_t start = Time::ToTicks(seconds);
  members.push_back({start, nullptr, std::move(call)});
  length = std::max(length, start);
  return this;
}

void Sequence::Rewind() {
  for (size_t i = members.size(); i-- > 0;) {
    auto& member = members[i];
    member.isDone = false;
    if (!member.tween || !member.tween->hasBegun || member.tween->HasLostObject()) continue;
    member.tween->Rewind();
    member.tween->hasBegun = member.tween->hasEnded = false;
  }
}

void Sequence::Apply(int64_t place, int round) {
  if (round != presentRound) {
    // What the last frame did not reach of the former round still happens.
    int former = std::exchange(presentRound, round);
    Apply(Length(), former);
    presentRound = round;
    if (loopKind != LoopKind::BackAndForth) Rewind();
  }
  bool isBackwards = loopKind == LoopKind::BackAndForth && round % 2;
  if (isBackwards) place = Length() - place;
  std::stable_sort(members.begin(), members.end(), [](auto& a, auto& b) { return a.start < b.start; });
  for (size_t i = 0; i < members.size(); ++i) {
    auto member = members[i];
    if (member.tween && member.tween->HasLostObject()) continue;
    if (loopKind == LoopKind::BackAndForth && member.tween && member.tween->hasBegun) {
      member.tween->AdvanceTo(std::clamp<int64_t>(place - member.start, 0, member.tween->TotalLength()));
    } else if (!member.isDone && member.start <= place && !isBackwards) {
      if (member.tween) {
        if (!member.tween->AdvanceTo(place - member.start)) continue;
        members[i].isDone = member.tween->hasEnded = true;
        member.tween->Call(member.tween->onComplete);
      } else {
        members[i].isDone = true;
        Call(member.call);
      }
    }
  }
}

}  // namespace engine
