#include "game/levels/framework/toolkit/DragAnswers.hpp"

#include "engine/animation/Transition.hpp"
#include "engine/assets/Assets.hpp"
#include "engine/physics2d/Collider.hpp"
#include "engine/touch/Drag.hpp"
#include "engine/touch/Gestures.hpp"

namespace {

// Tapped instead of dragged, it stirs: so one sees that it is loose. Large things do so less.
class LooseThing : public Component, public PointerTarget {
 public:
  void OnPointerDown(PointerEvent& event) override {
    event.isPassedOn = true;
    LieStill();
  }
  void OnPointerClick(PointerEvent& event) override {
    constexpr float Growth = 0.12f, MostUnits = 40, Rise = 0.1f, Fall = 0.2f;
    event.isPassedOn = true;
    auto drag = object->Get<Drag>();
    bool isTap = event.finger->Travel().Length() <= Touch::TapDistance;
    if (!isTap || !drag || !drag->IsEnabled() || !drag->interactable) return;
    float growth = std::min(Growth, MostUnits / std::max(1.0f, object->Size().Length()));
    auto rest = object->localScale;
    stirring = Sequence::Make(object)
                   ->Append(Tweens::Scale(object, rest * (1 + growth), Rise))
                   ->Append(Tweens::Scale(object, rest, Fall)->SetEase(Ease::OutBack));
    Transitions::PlaySound(Assets::Load<SoundClip>("Sounds/TapSoft"));
  }
  void OnDisabled() override { LieStill(); }

 private:
  void LieStill() {
    if (stirring && stirring->IsPlaying()) stirring->Complete();
  }

  Ref<Tween> stirring;

  COMPONENT(LooseThing, Component)
};
FIELDS(LooseThing)

// Nothing else answers a tap on it.
bool IsMerelyDragged(const SceneObject& thing) {
  return thing.GetAll<PointerTarget>().Count() == 1 && !thing.Get<TwoFingerGesture>();
}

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

float WayBetween(const Bounds2D& one, const Bounds2D& other) {
  Vector2 way = one.centre - other.centre, room = one.halfSize + other.halfSize;
  return Vector2{std::max(0.0f, std::fabs(way.x) - room.x), std::max(0.0f, std::fabs(way.y) - room.y)}.Length();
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
    if (IsMerelyDragged(*drag->object)) drag->object->Add<LooseThing>();
  }
}

void BeginWithSound(const List<Ref<SceneObject>>& stagings, const std::string& sound) {
  if (std::none_of(stagings.begin(), stagings.end(), IsHeardAtOnce))
    Transitions::PlaySound(Assets::Load<SoundClip>("Sounds/" + sound));
  for (auto& staging : stagings) Transitions::BeginSet(staging);
}

Ref<Tween> FlyHome(Ref<SceneObject> thing, Vector2 home, bool isOnShadow) {
  constexpr float FlightTime = 0.35f;
  return Tweens::MoveAnchored(thing, home, FlightTime)->OnComplete([thing, isOnShadow] {
    auto shadow = ShadowOf(*thing);
    if (isOnShadow && shadow && thing->IsActive()) shadow->SetActive(true);  // it may have vanished on its way
  });
}

float InnerHalf(const SceneObject& thing) { return thing.Size().Length() / 4 * std::fabs(thing.localScale.x); }

Ref<Collider> PlaceBeside(const Collider& thing, Vector2 home, const List<Ref<Collider>>& places) {
  auto& object = *thing.object;
  float scale = std::fabs(object.Parent()->WorldScale().x), nearest = InnerHalf(object) * scale;
  auto now = thing.Bounds(), before = now;
  before.centre += (home - object.anchoredPosition) * scale;
  Ref<Collider> reached;
  for (auto& place : places) {
    float way = WayBetween(now, place->Bounds());
    if (way < nearest && way < WayBetween(before, place->Bounds()) / 2) nearest = way, reached = place;
  }
  return reached;
}
