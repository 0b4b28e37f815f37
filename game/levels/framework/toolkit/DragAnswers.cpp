#include "game/levels/framework/toolkit/DragAnswers.hpp"

#include "engine/animation/Transition.hpp"
#include "engine/assets/Assets.hpp"
#include "engine/touch/Drag.hpp"

namespace {

Ref<SceneObject> ShadowOf(const SceneObject& thing) {
  auto parent = thing.Parent();
  return parent ? parent->Child(thing.name + "Shadow") : nullptr;
}

bool BeginsWithSound(const Transition& transition) {
  for (auto& step : transition.steps) {
    if (step.kind == StepKind::Sound) return true;
    if (step.duration > 0) return false;
  }
  return false;
}

bool IsHeardAtOnce(const Ref<SceneObject>& staging) {
  auto transitions = staging ? staging->GetAllDown<Transition>() : List<Ref<Transition>>{};
  return std::any_of(transitions.begin(), transitions.end(), [](auto& each) { return BeginsWithSound(*each); });
}

}  // namespace

void AnswerDrags(Ref<SceneObject> level) {
  for (auto& drag : level->GetAllDown<Drag>(WithInactive)) {
    auto shadow = ShadowOf(*drag->object);
    drag->begin.Add(drag, [shadow] {
      Transitions::PlaySound(Assets::Load<SoundClip>("Sounds/Lift"));
      if (shadow) shadow->SetActive(false);
    });
    drag->end.Add(drag, [] { Transitions::PlaySound(Assets::Load<SoundClip>("Sounds/Drop")); });
  }
}

void BeginWithSound(const List<Ref<SceneObject>>& stagings, const std::string& sound) {
  if (std::none_of(stagings.begin(), stagings.end(), IsHeardAtOnce))
    Transitions::PlaySound(Assets::Load<SoundClip>("Sounds/" + sound));
  for (auto& staging : stagings) Transitions::BeginSet(staging);
}

Ref<Tween> FlyHome(Ref<SceneObject> thing, Vector2 home) {
  constexpr float FlightTime = 0.35f;
  return Tweens::MoveAnchored(thing, home, FlightTime)->OnComplete([thing] {
    if (auto shadow = ShadowOf(*thing)) shadow->SetActive(true);
  });
}

float InnerHalf(const SceneObject& thing) { return thing.Size().Length() / 4 * std::fabs(thing.localScale.x); }
