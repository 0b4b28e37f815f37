/*
 * Runs a routine that waits, fades the hand in, presses it, plays one movement, releases it and
 * fades it out, again and again. A finger coming down switches the object off, or, if the hand
 * returns, hides it and starts the routine anew with a longer pause. Once the level has moved past
 * its first step or is finalized, the hand goes for good. Start place and scale are remembered at
 * the start, because each round changes them.
 */
#include "engine/animation/Tween.hpp"
#include "engine/touch/Touch.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/levels/framework/BaseCellManager.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/player/ProfileManager.hpp"

using Core::Managers::LevelManager;

// Shows a hesitating player how to begin, over and over, until a finger comes down. With the picture of a phone it
// shows how that is moved.
class GuidingHand : public Component {
 public:
  void OnStarted() override {
    // A hand meant for those who skipped a certain level goes before its routine has begun.
    if (!after.empty() && !IsSkipped(after)) return object->SetActive(false);
    level = object->GetUp<BaseCellManager>();
    start = object->anchoredPosition;
    scale = object->localScale;
    guiding = Start(Guide(hesitation));
  }
  void OnEnabled() override { Touch::FingerDown.Add(this, &GuidingHand::OnFingerDown); }
  void OnDisabled() override { Touch::FingerDown.Remove(this, &GuidingHand::OnFingerDown); }

 private:
  void OnFingerDown(Ref<Finger>) {
    constexpr float LongerHesitation = 5;
    if (!returns || HasBegun()) return object->SetActive(false);
    Tweens::KillAll(object);
    // The round may be broken off with the hand in sight, so it is made invisible at once.
    object->Get<Image>()->color.a = 0;
    guiding.Stop();
    guiding = Start(Guide(LongerHesitation));
  }
  static bool IsSkipped(const std::string& question) {
    auto profile = Core::Managers::ProfileManager::Instance();
    // A profile that isn't ready counts as not skipped, so such a hand stays away.
    if (!profile || !profile->IsReady()) return false;
    auto& skipped = profile->CurrentUser().SkippedLevels;
    return std::any_of(skipped.begin(), skipped.end(), [&](auto& one) { return one.Question == question; });
  }
  bool HasBegun() const { return LevelManager::IsLevelFinalized || (level && level->stepSize > 0); }

  Routine Guide(float pause) {
    constexpr float FadeTime = 0.25f, PressTime = 0.2f, Pressed = 0.85f;
    auto picture = object->Get<Image>();
    // Only the first wait is the given pause; later ones are the hesitation. With 1.6 seconds and
    // a movement, a round takes 1.6 + 0.25 + 0.2 + 0.9 + 0.2 = 3.15 seconds.
    for (;; pause = hesitation) {
      co_await Seconds{pause};
      // Asked after the wait, since the level may have got on meanwhile.
      if (HasBegun()) break;
      // The last round left the hand moved or turned, and it is still invisible here.
      object->anchoredPosition = start;
      object->SetLocalAngles({});
      Tweens::Fade(picture, 1, FadeTime);
      co_await Seconds{FadeTime};
      Tweens::Scale(object, scale * Pressed, PressTime);
      co_await Seconds{PressTime};
      co_await Seconds{Move()};
      Tweens::Scale(object, scale, PressTime);
      co_await Seconds{PressTime};
      Tweens::Fade(picture, 0, FadeTime);
    }
    object->SetActive(false);
  }
  // Gives the time that it takes.
  float Move() {
    constexpr float WayTime = 0.9f, ShakeAngle = 16;
    constexpr int Swings = 8;
    // One movement at most: shaking goes before turning, and turning before moving. With none of
    // them the time is 0, and the press alone shows a tap.
    if (shakes) Tweens::PunchRotation(object, {0, 0, ShakeAngle}, WayTime, Swings);
    else if (turn != 0) Tweens::Rotate(object, {0, 0, turn}, WayTime)->SetEase(Ease::InOutSine);
    else if (way != Vector2()) Tweens::MoveAnchored(object, start + way, WayTime)->SetEase(Ease::InOutSine);
    else return 0;
    return WayTime;
  }

  Vector2 way;  // none: it taps
  float turn = 0;
  bool shakes = false;
  float hesitation = 1.6f;
  bool returns = false;  // until the level gets on
  std::string after;     // only for who has skipped this level, where he would have seen it
  Ref<BaseCellManager> level;
  Vector2 start;
  Vector3 scale;
  Handle guiding;

  COMPONENT(GuidingHand, Component)
};
FIELDS(GuidingHand, way, turn, shakes, hesitation, returns, after)
