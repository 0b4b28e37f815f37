#include "engine/animation/Skeleton.hpp"
#include "engine/time/Time.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/levels/framework/toolkit/TapAnswers.hpp"

// A wrong answer says so itself: tapped, it shakes, and whoever it shows looks sorry for a moment.
class SaysNo : public Component {
 public:
  void OnStarted() override {
    if (auto button = object->Get<Button>()) button->click.Add(this, &SaysNo::OnTap);
    auto shown = object->GetDown<Skeleton>();
    if (shown && shown->AnimationNames().Contains(SorryClip)) figure = shown;
  }
  void OnDisabled() override {
    KeepStill();
    CheerUp();
  }

 private:
  void OnTap() {
    if (!isShaking && !isSorry) Start(Answer());
  }
  Routine Answer() {
    constexpr float ShakeTime = 0.5f, SorryTime = 1;
    constexpr float Swings = 3, Round = 360 * DegreesToRadians, Angle = 7;
    rest = object->LocalAngles();
    isShaking = true;
    if (figure) figure->SetAnimation(AnswerTrack, SorryClip, true), isSorry = true;
    for (float t = 0; t < ShakeTime; t += Time::dt) {
      float share = t / ShakeTime;
      object->SetLocalAngles(rest + Vector3{0, 0, Angle * (1 - share) * std::sin(share * Swings * Round)});
      co_await NextFrame{};
    }
    KeepStill();
    co_await Seconds{SorryTime};
    CheerUp();
  }
  void KeepStill() {
    if (std::exchange(isShaking, false)) object->SetLocalAngles(rest);
  }
  void CheerUp() {
    if (std::exchange(isSorry, false)) figure->ClearTrack(AnswerTrack);
  }

  static inline const std::string SorryClip = "sad";

  Ref<Skeleton> figure;
  Vector3 rest;
  bool isShaking = false, isSorry = false;

  COMPONENT(SaysNo, Component)
};
FIELDS(SaysNo)
