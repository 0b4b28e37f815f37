/*
 * Answers a tap or a pull with a shake and, if a skeleton below the object has the right clip,
 * with a sorry face on a track of its own. Both ways in lead to the same tap handler, which
 * ignores further tries until shake and sorrow are over. A timer or the disabling of the object
 * clears the face.
 */
#include "engine/animation/Skeleton.hpp"
#include "engine/animation/Tween.hpp"
#include "engine/touch/Drag.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/levels/framework/toolkit/TapAnswers.hpp"

// A wrong answer says so itself: tapped or pulled, it shakes, and whoever it shows looks sorry for a moment.
class SaysNo : public Component, public PointerTarget {
 public:
  void OnStarted() override {
    if (auto button = object->Get<Button>()) button->click.Add(this, &SaysNo::OnTap);
    auto shown = object->GetDown<Skeleton>();
    if (shown && shown->AnimationNames().Contains(SorryClip)) figure = shown;
  }
  void OnBeginDrag(PointerEvent& event) override {
    event.isPassedOn = true;
    // Where the object belongs to something that can be dragged, a pull moves it and is no answer.
    if (!object->GetUp<Drag>()) OnTap();
  }
  void OnDisabled() override {
    if (shaking) shaking->Complete();
    CheerUp();
  }

 private:
  void OnTap() {
    constexpr float ShakeTime = 0.5f, SorryTime = 1.5f;
    constexpr int Swings = 3;
    // With a figure this holds for the 1.5 seconds of sorrow, without one for the half second of
    // shaking.
    if (isSorry || (shaking && shaking->IsPlaying())) return;
    shaking = Tweens::PunchRotation(object, {0, 0, angle}, ShakeTime, Swings);
    if (!figure) return;
    isSorry = true;
    figure->SetAnimation(AnswerTrack, SorryClip, true);
    LaterScaled(this, SorryTime, [this] { CheerUp(); });
  }
  void CheerUp() {
    // The flag is cleared on the first call, so the timer does nothing if disabling came before
    // it.
    if (std::exchange(isSorry, false)) figure->ClearTrack(AnswerTrack);
  }

  static inline const std::string SorryClip = "sad";

  float angle = 7;  // less for tall things
  Ref<Skeleton> figure;
  Ref<Tween> shaking;
  bool isSorry = false;

  COMPONENT(SaysNo, Component)
};
FIELDS(SaysNo, angle)
