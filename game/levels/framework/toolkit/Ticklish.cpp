#include "engine/animation/Skeleton.hpp"
#include "engine/animation/Transition.hpp"
#include "engine/time/Time.hpp"
#include "engine/ui/Widgets.hpp"

// Those who only look on like to be noticed, too: tapped, they throw up their arms for a moment and make their sound.
class Ticklish : public Button {
 public:
  void OnStarted() override {
    figure = object->Get<Skeleton>();
    click.Add(this, &Ticklish::OnTap);
  }
  void OnDisabled() override {
    Button::OnDisabled();
    CalmDown();
  }

 private:
  void OnTap() {
    if (figure && !isGiggling) Start(Giggle());
  }
  Routine Giggle() {
    constexpr float Time = 0.8f;
    auto mood = figure->Entry(0);
    std::string clip = mood && mood->name == "happy" ? "surprised" : "happy";
    if (!figure->AnimationNames().Contains(clip)) co_return;
    isGiggling = true;
    figure->SetAnimation(Track, clip, true);
    Transitions::PlaySound(sound);
    co_await Seconds{Time};
    CalmDown();
  }
  void CalmDown() {
    if (std::exchange(isGiggling, false)) figure->ClearTrack(Track);
  }

  static constexpr int Track = 3;

  Ref<SoundClip> sound;
  Ref<Skeleton> figure;
  bool isGiggling = false;

  COMPONENT(Ticklish, Button)
};
FIELDS(Ticklish, sound)
