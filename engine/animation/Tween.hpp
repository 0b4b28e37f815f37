#pragma once
#include <array>
#include <functional>
#include <optional>

#include "engine/animation/Curve.hpp"
#include "engine/draw/Colored.hpp"
#include "engine/scene/SceneObject.hpp"

namespace engine {

enum class LoopKind { Restart, BackAndForth, Incremental };
enum class Axis { X, Y, Z };

// Changes a value over game time. It starts by itself and ends with the object it is bound to.
//   Tweens::Move(panel, point, 0.3f)->SetEase(Ease::OutBack)->OnComplete([] { ... });
class Tween : public Shared {
 public:
  Ref<Tween> SetEase(Ease value) { return ease = value, curve.reset(), this; }
  Ref<Tween> SetEase(Curve value) { return curve = std::move(value), this; }
  Ref<Tween> SetLoops(int count, LoopKind kind = LoopKind::Restart) { return loops = count, loopKind = kind, this; }  // -1: endless
  Ref<Tween> Unscaled() { return isUnscaled = true, this; }
  Ref<Tween> Snapping() { return snaps = true, this; }  // to whole numbers
  Ref<Tween> Bind(Ref<SceneObject> object) { return bound = object, isBound = true, this; }
  Ref<Tween> Keep() { return isKept = true, this; }  // for restarts after its end
  // Each replaces the former one.
  Ref<Tween> OnStart(std::function<void()> call) { return onStart = std::move(call), this; }
  Ref<Tween> OnUpdate(std::function<void()> call) { return onUpdate = std::move(call), this; }
  Ref<Tween> OnRewind(std::function<void()> call) { return onRewind = std::move(call), this; }
  Ref<Tween> OnComplete(std::function<void()> call) { return onComplete = std::move(call), this; }

  void Kill();      // leaves the value, calls nothing
  void Complete();  // jumps to the end
  void Pause() { isPaused = true; }
  void Resume() { isPaused = false; }
  void Restart();   // from the start value, also while running
  bool IsActive() const { return !hasEnded || isKept; }
  bool IsPlaying() const { return !hasEnded && !isPaused; }

 protected:
  // The state of one round; share runs from 0 to 1.
  virtual void Begin() = 0;
  virtual void Apply(int64_t place, int round) = 0;
  virtual void Rewind() = 0;
  virtual int64_t Length() const { return length; }
  float ShareAt(int64_t place, int round) const;

  int64_t length = 0;  // ticks of a round
  int loops = 1;
  LoopKind loopKind = LoopKind::Restart;
  Ease ease = Ease::OutQuad;
  std::optional<Curve> curve;
  bool snaps = false;

 private:
  int64_t TotalLength() const { return loops < 0 ? -1 : Length() * std::max(1, loops); }
  // Moves to a time since its start; tells whether it has ended.
  bool AdvanceTo(int64_t time);
  bool HasLostObject() const { return isBound && !bound; }
  void Call(const std::function<void()>& call);

  Ref<SceneObject> bound;
  bool isBound = false, isUnscaled = false, isKept = false, isPaused = false, hasBegun = false, hasEnded = false;
  bool isMember = false;
  int64_t elapsed = 0, madeIn = -1;
  int shownRound = 0;
  std::function<void()> onStart, onUpdate, onRewind, onComplete;

  friend class Sequence;
  friend struct TweenRows;
};

// Tweens, pauses and calls one after another or together.
class Sequence : public Tween {
 public:
  static Ref<Sequence> Make();
  Ref<Sequence> Append(Ref<Tween> tween);
  Ref<Sequence> Join(Ref<Tween> tween);  // starts with the last appended one
  Ref<Sequence> AppendInterval(float seconds);
  Ref<Sequence> AppendCallback(std::function<void()> call);
  Ref<Sequence> InsertCallback(float seconds, std::function<void()> call);

 protected:
  void Begin() override {}
  void Apply(int64_t place, int round) override;
  void Rewind() override;

 private:
  struct Member {
    int64_t start;
    Ref<Tween> tween;
    std::function<void()> call;
    bool isDone = false;
  };
  void Insert(int64_t start, Ref<Tween> tween);

  std::vector<Member> members;
  int64_t lastStart = 0;
  int presentRound = 0;
};

namespace Tweens {

using Numbers = std::array<float, 4>;

// Any value by getter and setter; vectors and colours as up to four numbers.
Ref<Tween> Change(Ref<SceneObject> owner, std::function<Numbers()> get, std::function<void(const Numbers&)> set, Numbers end,
                  float seconds);
template <class T>
Ref<Tween> Value(Ref<SceneObject> owner, std::function<T()> get, std::function<void(T)> set, T end, float seconds) {
  return Change(std::move(owner), [get] { return Numbers{static_cast<float>(get())}; },
                [set](const Numbers& n) { set(static_cast<T>(std::is_integral_v<T> ? std::nearbyint(n[0]) : n[0])); },
                Numbers{static_cast<float>(end)}, seconds);
}

Ref<Tween> Move(Ref<SceneObject> object, Vector3 worldPoint, float seconds);
Ref<Tween> MoveLocal(Ref<SceneObject> object, Vector3 point, float seconds);
Ref<Tween> MoveAnchored(Ref<SceneObject> object, Vector2 point, float seconds);
Ref<Tween> MoveAxis(Ref<SceneObject> object, Axis axis, float worldPlace, float seconds);
Ref<Tween> MoveLocalAxis(Ref<SceneObject> object, Axis axis, float place, float seconds);
Ref<Tween> MoveAnchoredAxis(Ref<SceneObject> object, Axis axis, float place, float seconds);
Ref<Tween> Anchors(Ref<SceneObject> object, Vector2 low, Vector2 high, float seconds);
Ref<Tween> Scale(Ref<SceneObject> object, float scale, float seconds);
Ref<Tween> Scale(Ref<SceneObject> object, Vector3 scale, float seconds);
Ref<Tween> ScaleAxis(Ref<SceneObject> object, Axis axis, float scale, float seconds);
// The short way round; an exact half turn follows the sign of the angle.
Ref<Tween> Rotate(Ref<SceneObject> object, Vector3 angles, float seconds);
Ref<Tween> RotateBy(Ref<SceneObject> object, Vector3 angles, float seconds);
Ref<Tween> Tint(Ref<Colored> target, Color color, float seconds);
Ref<Tween> Fade(Ref<Colored> target, float opacity, float seconds);

// Swings and shakes end exactly where they began; a new one on the same property first puts it back there.
Ref<Tween> PunchPosition(Ref<SceneObject> object, Vector3 offset, float seconds, int vibrato = 10, float elasticity = 1);
Ref<Tween> PunchRotation(Ref<SceneObject> object, Vector3 offset, float seconds, int vibrato = 10, float elasticity = 1);
Ref<Tween> PunchScale(Ref<SceneObject> object, Vector3 offset, float seconds, int vibrato = 10, float elasticity = 1);
Ref<Tween> ShakePosition(Ref<SceneObject> object, Vector3 strength, float seconds, int vibrato = 10, bool fadesOut = true);
Ref<Tween> ShakeRotation(Ref<SceneObject> object, Vector3 strength, float seconds, int vibrato = 10, bool fadesOut = true);
Ref<Tween> Jump(Ref<SceneObject> object, Vector3 worldPoint, float height, float seconds);

// All that are bound to the object.
void KillAll(Ref<SceneObject> object);
// The frame's step.
void Advance();
// What is made after this frame's step has the frame's time to catch up on, so that a wait of equal length made beside
// it always finds it finished.
int64_t MissedTicks();

}  // namespace Tweens

}  // namespace engine
