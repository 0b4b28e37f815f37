#pragma once
#include <algorithm>
#include <array>
#include <bit>
#include <cmath>
#include <functional>
#include <optional>

#include "engine/animation/Curve.hpp"
#include "engine/draw/Colored.hpp"
#include "engine/scene/SceneObject.hpp"

namespace engine {

enum class LoopKind { Restart, BackAndForth, Incremental };
enum class Axis { X, Y, Z };

// Changes a value over game time. It starts by itself and ends silently with what it is bound to.
//   Tweens::Move(panel, point, 0.3f)->SetEase(Ease::OutBack)->OnComplete([] { ... });
class Tween : public Shared {
 public:
  Ref<Tween> SetEase(Ease value) { return ease = value, curve.reset(), this; }
  Ref<Tween> SetEase(Curve value) { return curve = std::move(value), this; }
  Ref<Tween> SetLoops(int count, LoopKind kind = LoopKind::Restart);  // -1: endless
  Ref<Tween> Unscaled();
  Ref<Tween> Snapping() { return snaps = true, this; }  // to whole numbers
  Ref<Tween> Bind(Ref<Thing> thing) { return owner = std::move(thing), this; }
  Ref<Tween> Keep() { return isKept = true, this; }  // for restarts after its end
  // Each replaces the former one.
  Ref<Tween> OnStart(std::function<void()> call) { return onStart = Callback::Of(std::move(call)), this; }
  Ref<Tween> OnUpdate(std::function<void()> call) { return onUpdate = Callback::Of(std::move(call)), this; }
  Ref<Tween> OnRewind(std::function<void()> call) { return onRewind = Callback::Of(std::move(call)), this; }
  Ref<Tween> OnComplete(std::function<void()> call) { return onComplete = Callback::Of(std::move(call)), this; }

  void Kill();      // leaves the value, calls nothing
  void Complete();  // jumps to the end
  void Pause() { isPaused = true; }
  void Resume() { isPaused = false; }
  void Restart();  // from the start value, also while running
  bool IsActive() const { return !isKilled && (!hasEnded || isKept) && !HasLostOwner(); }
  bool IsPlaying() const { return IsActive() && !hasEnded && !isPaused; }

 protected:
  // Called through a copy, since it may replace itself while it runs.
  struct Callback {
    static Callback Of(std::function<void()> call);
    void operator()() const;
    std::shared_ptr<const std::function<void()>> call;
  };

  virtual void Begin() = 0;  // reads the start value
  virtual void Apply(int64_t place, int round) = 0;
  virtual void Rewind() = 0;
  virtual void Forget();
  virtual void KillFor(const Ref<SceneObject>& object);  // if it is bound to that or to a component of it
  float ShareAt(int64_t place, int round) const;

  int64_t length = 0;  // ticks of a round
  int loops = 1;
  LoopKind loopKind = LoopKind::Restart;
  Ease ease = Ease::OutQuad;
  std::optional<Curve> curve;
  bool snaps = false, isKilled = false;
  bool goesOn = false;  // in a sequence whose rounds add up: the same way again, from wherever it is

 private:
  int64_t TotalLength() const { return length * loops; }
  int64_t FrameTicks() const;
  int64_t MissedTicks() const;
  void Step();
  void Show(int64_t place, int round);
  bool HasLostOwner() const { return owner.WasDestroyed(); }

  Ref<Thing> owner;
  bool isUnscaled = false, isKept = false, isPaused = false, isStarting = false, hasBegun = false, hasEnded = false;
  bool isListed = false, isMember = false;
  int emptyRounds = 0;  // those without length take a frame each
  int64_t elapsed = 0, steppedIn = -1;
  Callback onStart, onUpdate, onRewind, onComplete;

  friend class Sequence;
  friend struct TweenRows;
};

// Tweens, pauses and calls one after another or together. It ends with its owner, as a delayed call does:
//   Sequence::Make(this)->Append(Tweens::Fade(image, 0, 1))->AppendInterval(2)->AppendCallback([this] { Win(); });
class Sequence : public Tween {
 public:
  static Ref<Sequence> Make(Ref<Thing> owner);
  Ref<Sequence> Append(Ref<Tween> tween);
  Ref<Sequence> Join(Ref<Tween> tween);  // starts with the last appended one
  Ref<Sequence> AppendInterval(float seconds);
  Ref<Sequence> AppendCallback(std::function<void()> call);
  Ref<Sequence> InsertCallback(float seconds, std::function<void()> call);

 protected:
  void Begin() override;
  void Apply(int64_t place, int round) override;
  void Rewind() override;
  void Forget() override;
  void KillFor(const Ref<SceneObject>& object) override;

 private:
  struct Member {
    int64_t start;
    Ref<Tween> tween;
    Callback call;
    bool isDone = false;
  };
  void Insert(Member member);
  void InsertTween(Ref<Tween> tween);
  int64_t PlaceIn(int64_t place, int round) const;
  static void ShowAt(Tween& tween, int64_t time);  // since its start
  void GoTo(int64_t place);
  void GoBackTo(int64_t place);
  void BeginRound();

  std::vector<Member> members;  // by their start
  int64_t lastStart = 0, present = 0;
  int presentRound = 0;
};

namespace Tweens {

using Numbers = std::array<double, 4>;

// A number, vector or colour as up to four numbers.
template <class T>
Numbers ToNumbers(const T& value) {
  Numbers result{};
  if constexpr (std::is_arithmetic_v<T>) {
    result[0] = static_cast<double>(value);
  } else {
    static_assert(sizeof(T) % sizeof(float) == 0 && sizeof(T) <= 4 * sizeof(float));
    auto parts = std::bit_cast<std::array<float, sizeof(T) / sizeof(float)>>(value);
    std::copy(parts.begin(), parts.end(), result.begin());
  }
  return result;
}
template <class T>
T FromNumbers(const Numbers& numbers) {
  if constexpr (std::is_integral_v<T>) {
    return static_cast<T>(std::nearbyint(numbers[0]));
  } else if constexpr (std::is_arithmetic_v<T>) {
    return static_cast<T>(numbers[0]);
  } else {
    std::array<float, sizeof(T) / sizeof(float)> parts;
    for (size_t i = 0; i < parts.size(); ++i) parts[i] = static_cast<float>(numbers[i]);
    return std::bit_cast<T>(parts);
  }
}

Ref<Tween> Change(Ref<Thing> owner, std::function<Numbers()> get, std::function<void(const Numbers&)> set, Numbers end,
                  float seconds);
// Any value by getter and setter.
template <class G, class S>
Ref<Tween> Value(Ref<Thing> owner, G get, S set, std::decay_t<std::invoke_result_t<G>> end, float seconds) {
  using T = std::decay_t<std::invoke_result_t<G>>;
  return Change(
      std::move(owner), [get] { return ToNumbers<T>(get()); },
      [set](const Numbers& numbers) { set(FromNumbers<T>(numbers)); }, ToNumbers<T>(end), seconds);
}
// Any field: Tweens::Field(image, &Image::fillAmount, 1, 0.5f)
template <class T, class C, class V>
Ref<Tween> Field(Ref<T> thing, V C::*field, std::type_identity_t<V> end, float seconds) {
  return Value(
      thing, [thing, field] { return (*thing).*field; }, [thing, field](V value) { (*thing).*field = value; }, end,
      seconds);
}

Ref<Tween> Move(Ref<SceneObject> object, Vector3 worldPoint, float seconds);
Ref<Tween> MoveLocal(Ref<SceneObject> object, Vector3 point, float seconds);
Ref<Tween> MoveAnchored(Ref<SceneObject> object, Vector2 point, float seconds);
Ref<Tween> MoveLocalAxis(Ref<SceneObject> object, Axis axis, float place, float seconds);
Ref<Tween> MoveAnchoredAxis(Ref<SceneObject> object, Axis axis, float place, float seconds);
Ref<Tween> Anchors(Ref<SceneObject> object, Vector2 low, Vector2 high, float seconds);
Ref<Tween> Scale(Ref<SceneObject> object, float scale, float seconds);
Ref<Tween> Scale(Ref<SceneObject> object, Vector3 scale, float seconds);
Ref<Tween> ScaleFlat(Ref<SceneObject> object, Vector2 scale, float seconds);  // leaves the depth alone
Ref<Tween> ScaleAxis(Ref<SceneObject> object, Axis axis, float scale, float seconds);
// The short way round; an exact half turn follows the sign of the angle.
Ref<Tween> Rotate(Ref<SceneObject> object, Vector3 angles, float seconds);
Ref<Tween> RotateBy(Ref<SceneObject> object, Vector3 angles, float seconds);
Ref<Tween> Tint(Ref<Colored> target, Color color, float seconds);
Ref<Tween> Fade(Ref<Colored> target, float opacity, float seconds);

// Swings and shakes end exactly where they began, also when one begins while another is under way.
Ref<Tween> PunchPosition(Ref<SceneObject> object, Vector3 offset, float seconds, int vibrato = 10,
                         float elasticity = 1);
Ref<Tween> PunchRotation(Ref<SceneObject> object, Vector3 offset, float seconds, int vibrato = 10,
                         float elasticity = 1);
Ref<Tween> ShakePosition(Ref<SceneObject> object, Vector3 strength, float seconds, int vibrato = 10,
                         bool fadesOut = true);
Ref<Tween> ShakeRotation(Ref<SceneObject> object, Vector3 strength, float seconds, int vibrato = 10,
                         bool fadesOut = true);
Ref<Tween> Jump(Ref<SceneObject> object, Vector3 worldPoint, float height, float seconds);

// All that are bound to the object or to a component of it.
void KillAll(Ref<SceneObject> object);
// The frame's step.
void Advance();

}  // namespace Tweens

// The way from some angles to others, each the short way round; an exact half turn follows the sign of the end.
Vector3 ShortTurn(Vector3 from, Vector3 to);

}  // namespace engine
