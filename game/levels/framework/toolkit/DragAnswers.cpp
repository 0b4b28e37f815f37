/*
 * Gives draggable things their sounds, shadows and small answers, and helps to judge where they
 * were let go. AnswerDrags equips every Drag below a level: sounds at begin and end, a LeftShadow
 * where a shadow lies beside it, and a LooseThing for taps unless it is a button. The free
 * functions serve the levels themselves: they begin stagings, fly or turn a thing into place, and
 * find the place that a dropped thing has nearly reached.
 */
#include "game/levels/framework/toolkit/DragAnswers.hpp"

#include <typeinfo>

#include "engine/animation/Transition.hpp"
#include "engine/assets/Assets.hpp"
#include "engine/physics2d/Collider.hpp"
#include "engine/touch/Drag.hpp"
#include "engine/touch/Gestures.hpp"
#include "engine/touch/Touch.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/levels/framework/toolkit/Fidget.hpp"
#include "game/levels/framework/toolkit/ThreeDimWorldBaseCellManager.hpp"

namespace {

Ref<SceneObject> ShadowOf(const SceneObject& thing) {
  // The shadow of "Cup" is its sibling "CupShadow"; a thing without a parent has none.
  auto parent = thing.Parent();
  return parent ? parent->Child(thing.name + "Shadow") : nullptr;
}

bool BeginsWithSound(const Transition& transition) {
  // Steps without duration don't delay what follows, so a sound behind them is still heard at
  // once. The first step that takes time ends the search.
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
  // The gap between two boxes, 0 where they overlap. Centres 10 and 4 apart with half sizes that
  // add up to 6 and 5 leave 4 and 0, a way of 4.
  Vector2 way = one.centre - other.centre, room = one.halfSize + other.halfSize;
  return Vector2{std::max(0.0f, std::fabs(way.x) - room.x), std::max(0.0f, std::fabs(way.y) - room.y)}.Length();
}

// Tapped instead of dragged, a loose thing is heard, and it tilts where it can touch nothing by that.
class LooseThing : public Component, public PointerTarget {
 public:
  void OnPointerDown(PointerEvent& event) override {
    event.isPassedOn = true;
    // Ends a running tilt before the angles are read, or a crooked angle would be taken for the
    // resting one.
    LieStill();
    anglesAtPress = object->LocalAngles();
  }
  void OnPointerClick(PointerEvent& event) override {
    constexpr float Angle = 6, TiltTime = 0.4f;
    constexpr int Swings = 2;
    event.isPassedOn = true;
    auto drag = object->Get<Drag>();
    if (event.finger->Travel().Length() > Touch::TapDistance || !drag || !drag->IsEnabled() || !drag->interactable)
      return;
    if (object->Get<TapGesture>() && event.finger->age <= Touch::tapTime) return;  // that answers only a short tap
    Transitions::PlaySound(Assets::Load<SoundClip>("Sounds/TapSoft"));
    if (MayTilt(*drag)) tilting = Tweens::PunchRotation(object, {0, 0, Angle}, TiltTime, Swings);
  }
  void OnDisabled() override { LieStill(); }

 private:
  // Wider bounds only keep a thing on the screen.
  static bool IsBound(bool isClamped, float least, float most) {
    // From -400 to 400 is 800 and binds the thing; from -500 to 500 is 1000 and doesn't.
    constexpr float Wide = 900;
    return isClamped && most - least < Wide;
  }
  bool MayTilt(const Drag& drag) const {
    // Compares the exact type, so every class derived from Drag counts as a handle.
    bool isHandle = typeid(drag) != typeid(Drag) || drag.target || IsBound(drag.clampX, drag.minX, drag.maxX) ||
                    IsBound(drag.clampY, drag.minY, drag.maxY);
    bool isTurning = object->LocalAngles() != anglesAtPress;  // by something else, which says how it comes to lie
    bool hasTwin = object->GetUp<ThreeDimWorldBaseCellManager>() != nullptr;  // which would lie still
    return !isHandle && !isTurning && !hasTwin && !object->Get<Collider>() && !object->Get<Fidget>() &&
           !object->Get<TwoFingerGesture>();
  }
  void LieStill() {
    // Completed rather than dropped halfway, so that the thing doesn't stay crooked.
    if (tilting && tilting->IsPlaying()) tilting->Complete();
  }

  Ref<Tween> tilting;
  Vector3 anglesAtPress;

  COMPONENT(LooseThing, Component)
};
FIELDS(LooseThing)

// Lifted, a thing leaves its shadow, and finds it again when it comes back.
class LeftShadow : public Component {
 public:
  void Leave(const Drag& drag, Ref<SceneObject> shadowBelow) {
    // The shadow is still hidden then, and the first home has to stay, or the shadow would return
    // where the thing was caught in flight.
    if (!shadowBelow->IsActive()) return;  // lifted again on its way
    shadow = shadowBelow;
    home = PlaceOf(drag);
    shadow->SetActive(false);
  }
  void OnFrame() override {
    constexpr float Near = 1;
    auto drag = object->Get<Drag>();
    // Let go elsewhere, the thing stays without its shadow until it comes within one unit of home,
    // by whatever way.
    if (!shadow || !drag || drag->isDragging || (PlaceOf(*drag) - home).Length() > Near) return;
    shadow->SetActive(true);
    shadow = nullptr;
  }

 private:
  static Vector2 PlaceOf(const Drag& drag) {
    return drag.target ? drag.target->anchoredPosition : drag.object->anchoredPosition;
  }

  Ref<SceneObject> shadow;
  Vector2 home;

  COMPONENT(LeftShadow, Component)
};
FIELDS(LeftShadow)

}  // namespace

void AnswerDrags(Ref<SceneObject> level) {
  // Inactive things are equipped too, so those that appear later answer as well.
  for (auto& drag : level->GetAllDown<Drag>(WithInactive)) {
    drag->begin.Add(drag, [] { Transitions::PlaySound(Assets::Load<SoundClip>("Sounds/Lift")); });
    if (auto shadow = ShadowOf(*drag->object)) {
      auto left = drag->object->Add<LeftShadow>();
      drag->begin.Add(left, [left, drag, shadow] { left->Leave(*drag, shadow); });
    }
    drag->end.Add(drag, [] { Transitions::PlaySound(Assets::Load<SoundClip>("Sounds/Drop")); });
    auto& thing = *drag->object;
    if (!thing.Get<Button>() && !thing.Get<LooseThing>()) thing.Add<LooseThing>();
  }
}

void BeginWithSound(const List<Ref<SceneObject>>& stagings, const std::string& sound) {
  // Asked before the stagings begin. An empty list, or stagings that are null, still gets the
  // game's sound.
  if (std::none_of(stagings.begin(), stagings.end(), IsHeardAtOnce))
    Transitions::PlaySound(Assets::Load<SoundClip>("Sounds/" + sound));
  for (auto& staging : stagings) Transitions::BeginSet(staging);
}

Ref<Tween> FlyHome(Ref<SceneObject> thing, Vector2 home) {
  constexpr float FlightTime = 0.35f;
  return Tweens::MoveAnchored(thing, home, FlightTime);
}

void TurnTheRest(Ref<SceneObject> thing, float angle, float round) {
  constexpr float Almost = 30, TurnTime = 0.3f;
  // The shortest way, with its sign: from 350 to 10 in a round of 360 it is 20, not -340. A
  // smaller round suits things that look alike at several angles: from 170 to 0 in a round of 180,
  // 10 is left.
  float left = std::remainder(angle - thing->LocalAngles().z, round);
  // wentUp limits this to the moment of letting go, so that asking every frame doesn't start a
  // tween each time.
  if (Pointer::wentUp && std::fabs(left) < Almost) Tweens::Rotate(thing, {0, 0, angle}, TurnTime);
}

// A quarter of the diagonal: 300 by 400 has a diagonal of 500 and gives 125 at a scale of 1.
float InnerHalf(const SceneObject& thing) { return thing.Size().Length() / 4 * std::fabs(thing.localScale.x); }

Ref<Collider> PlaceBeside(const Collider& thing, Vector2 home, const List<Ref<Collider>>& places) {
  auto& object = *thing.object;
  // Bounds are in world units, so the reach and the way from home are scaled by the parent to
  // match.
  float scale = std::fabs(object.Parent()->WorldScale().x), nearest = InnerHalf(object) * scale;
  auto now = thing.Bounds(), before = now;
  // The same box, moved back to where it was lifted.
  before.centre += (home - object.anchoredPosition) * scale;
  Ref<Collider> reached;
  for (auto& place : places) {
    float way = WayBetween(now, place->Bounds());
    // The way must be shorter than the best so far and under half of what it was at home. A place
    // now 40 away that was 100 away is reached, as 40 < 50; one that was 70 away isn't, as 35 is
    // less than 40. So a thing that has hardly moved isn't given to a neighbour.
    if (way < nearest && way < WayBetween(before, place->Bounds()) / 2) nearest = way, reached = place;
  }
  return reached;
}
