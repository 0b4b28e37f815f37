#include "engine/animation/Skeleton.hpp"
#include "engine/animation/Tween.hpp"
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
    if (shaking) shaking->Complete();
    CheerUp();
  }

 private:
  void OnTap() {
    constexpr float ShakeTime = 0.5f, SorryTime = 1.5f, Angle = 7;
    constexpr int Swings = 3;
    if (isSorry || (shaking && shaking->IsPlaying())) return;
    shaking = Tweens::PunchRotation(object, {0, 0, Angle}, ShakeTime, Swings);
    if (!figure) return;
    isSorry = true;
    figure->SetAnimation(AnswerTrack, SorryClip, true);
    LaterScaled(this, SorryTime, [this] { CheerUp(); });
  }
  void CheerUp() {
    if (std::exchange(isSorry, false)) figure->ClearTrack(AnswerTrack);
  }

  static inline const std::string SorryClip = "sad";

  Ref<Skeleton> figure;
  Ref<Tween> shaking;
  bool isSorry = false;

  COMPONENT(SaysNo, Component)
};
FIELDS(SaysNo)
