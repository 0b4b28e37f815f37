#include <typeinfo>

#include "engine/animation/Transition.hpp"
#include "engine/assets/Assets.hpp"
#include "engine/data/Random.hpp"
#include "engine/physics2d/Collider.hpp"
#include "engine/time/Time.hpp"
#include "engine/touch/Drag.hpp"
#include "engine/touch/Gestures.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/levels/framework/toolkit/DragAnswers.hpp"

// Nobody waits quite still: now and then it tilts to both sides, unless a finger is busy or two others tilt already.
class Fidget : public Component {
 public:
  void OnEnabled() override { Start(TiltNowAndThen()); }
  void OnDisabled() override { KeepStill(); }

 private:
  Routine TiltNowAndThen() {
    constexpr float ShortestPause = 1, LongestPause = 8, TiltTime = 0.9f;
    constexpr int MostAtOnce = 2;
    constexpr float Swings = 2, Round = 360 * DegreesToRadians;
    for (;;) {
      co_await Seconds{Random::Real(ShortestPause, LongestPause)};
      if (tilting >= MostAtOnce) continue;
      rest = object->LocalAngles();
      isTilted = true;
      ++tilting;
      for (float t = 0; t < TiltTime && !Touch::AnyDown(); t += Time::dt) {
        float share = t / TiltTime;
        object->SetLocalAngles(rest + Vector3{0, 0, angle * (1 - share) * std::sin(share * Swings * Round)});
        co_await NextFrame{};
      }
      KeepStill();
    }
  }
  void KeepStill() {
    if (!std::exchange(isTilted, false)) return;
    object->SetLocalAngles(rest);
    --tilting;
  }

  static inline int tilting = 0;

  float angle = 6;
  Vector3 rest;
  bool isTilted = false;

  COMPONENT(Fidget, Component)
};
FIELDS(Fidget, angle)

namespace {

// Tapped instead of dragged, a loose thing is heard, and it tilts where it can touch nothing by that.
class LooseThing : public Component, public PointerTarget {
 public:
  void OnPointerDown(PointerEvent& event) override {
    event.isPassedOn = true;
    LieStill();
  }
  void OnPointerClick(PointerEvent& event) override {
    constexpr float Angle = 6, TiltTime = 0.4f;
    constexpr int Swings = 2;
    event.isPassedOn = true;
    auto drag = object->Get<Drag>();
    if (event.finger->Travel().Length() > Touch::TapDistance || !drag || !drag->IsEnabled() || !drag->interactable)
      return;
    Transitions::PlaySound(Assets::Load<SoundClip>("Sounds/TapSoft"));
    if (MayTilt(*drag)) tilting = Tweens::PunchRotation(object, {0, 0, Angle}, TiltTime, Swings);
  }
  void OnDisabled() override { LieStill(); }

 private:
  bool MayTilt(const Drag& drag) const {
    bool isHandle = typeid(drag) != typeid(Drag) || drag.target || drag.clampX || drag.clampY;
    return !isHandle && !object->Get<Collider>() && !object->Get<Fidget>() && !object->Get<TwoFingerGesture>();
  }
  void LieStill() {
    if (tilting && tilting->IsPlaying()) tilting->Complete();
  }

  Ref<Tween> tilting;

  COMPONENT(LooseThing, Component)
};
FIELDS(LooseThing)

}  // namespace

void TiltWhenTapped(const Drag& drag) {
  auto& thing = *drag.object;
  if (!thing.Get<Button>() && !thing.Get<TapGesture>()) thing.Add<LooseThing>();
}
