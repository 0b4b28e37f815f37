/*
 * Counts lifted fingers while enabled and, after each third one, waits a moment and plays one
 * tween on the object: a shake, or a tip to a set angle and back. A level success or being
 * disabled completes a running tween at once.
 */
#include "engine/animation/Tween.hpp"
#include "engine/touch/Touch.hpp"
#include "game/levels/framework/LevelManager.hpp"

using Core::Managers::LevelManager;

// After some fruitless touches it tips or shakes by itself: so the phone itself may be moved, too.
class StirsByItself : public Component {
 public:
  void OnStarted() override {
    LevelManager::OnLevelSuccessStart.Add(this, [this](bool) { Rest(); });
  }
  void OnEnabled() override { Touch::FingerUp.Add(this, &StirsByItself::OnFingerUp); }
  void OnDisabled() override {
    Touch::FingerUp.Remove(this, &StirsByItself::OnFingerUp);
    Rest();
  }

 private:
  void OnFingerUp(Ref<Finger>) {
    constexpr int FruitlessTouches = 3;
    // The count isn't reset: the 3rd, 6th and 9th lift stir it, and lifts after the level is
    // finalized don't count.
    if (LevelManager::IsLevelFinalized || ++touches % FruitlessTouches != 0) return;
    LaterScaled(this, Pause, [this] { Stir(); });
  }
  void Stir() {
    constexpr float TipTime = 0.45f, HoldTime = 0.35f, ShakeTime = 0.9f, ShakeAngle = 7;
    constexpr int Swings = 7;
    // Asked again, as the pause leaves time for the level to end or a finger to come down.
    // Starting during a running tip would also take a tilted angle for the rest.
    if (LevelManager::IsLevelFinalized || Touch::AnyDown() || (stirring && stirring->IsPlaying())) return;
    if (angle == 0) {
      stirring = Tweens::PunchRotation(object, {0, 0, ShakeAngle}, ShakeTime, Swings);
      return;
    }
    auto rest = object->LocalAngles();
    stirring = Sequence::Make(object)
                   ->Append(Tweens::Rotate(object, rest + Vector3{0, 0, angle}, TipTime)->SetEase(Ease::InOutSine))
                   ->AppendInterval(HoldTime)
                   ->Append(Tweens::Rotate(object, rest, TipTime)->SetEase(Ease::OutBack));
  }
  void Rest() {
    if (stirring && stirring->IsPlaying()) stirring->Complete();
  }

  static constexpr float Pause = 0.6f;

  float angle = 0;  // none: it shakes
  int touches = 0;
  Ref<Tween> stirring;

  COMPONENT(StirsByItself, Component)
};
FIELDS(StirsByItself, angle)
