#include "game/levels/framework/toolkit/TapAnswers.hpp"

#include "engine/animation/Skeleton.hpp"
#include "engine/animation/Transition.hpp"
#include "engine/assets/Assets.hpp"
#include "engine/touch/Drag.hpp"
#include "engine/touch/PointerTarget.hpp"

namespace {

// On a track of its own, so that what the level lets the figure do goes on.
class StartledFigure : public Component, public PointerTarget {
 public:
  void OnPointerDown(PointerEvent& event) override {
    constexpr int Track = 3;
    event.isPassedOn = true;
    auto figure = object->Get<Skeleton>();
    if (!figure || figure->Entry(Track)) return;
    Transitions::PlaySound(Assets::Load<SoundClip>("Sounds/TapSoft"));
    auto start = figure->SetAnimation(Track, StartledClip, false);
    if (start) start->completed.Add(this, [this] { object->Get<Skeleton>()->ClearTrack(Track); });
  }

  static inline const std::string StartledClip = "surprised";

  COMPONENT(StartledFigure, Component)
};
FIELDS(StartledFigure)

}  // namespace

void AnswerTaps(Ref<SceneObject> level) {
  for (auto& figure : level->GetAllDown<Skeleton>(WithInactive)) {
    auto object = figure->object;
    bool isBusy = object->Get<PointerTarget>() || object->Get<Drag>();
    if (!isBusy && figure->AnimationNames().Contains(StartledFigure::StartledClip)) object->Add<StartledFigure>();
  }
}
