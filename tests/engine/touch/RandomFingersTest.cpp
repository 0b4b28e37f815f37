/*
 * Plays random fingers over random scenes and looks for events out of turn, drags that never end
 * and positions that are no longer finite. PlayRound builds three canvases, fills them through
 * AddSomething and then feeds touches frame by frame, while Meddle changes the tree between frames
 * and from inside event handlers. TouchWitness components keep a small record for each finger and
 * fail when an event doesn't fit it. All choices come from Random, seeded with the round's number,
 * so a failing round can be played again.
 */
#include <array>
#include <cmath>

#include "engine/app/App.hpp"
#include "engine/app/Screen.hpp"
#include "engine/data/Random.hpp"
#include "engine/text/Text.hpp"
#include "engine/touch/Drag.hpp"
#include "engine/ui/Canvas.hpp"
#include "engine/ui/Layout.hpp"
#include "engine/ui/ScrollView.hpp"
#include "engine/ui/Widgets.hpp"
#include "tests/support/Test.hpp"

namespace {

// Below(100) gives 0 to 99, so Chance(3) holds for 0, 1 and 2.
bool Chance(int percent) { return Random::Below(100) < percent; }
// Declared early because the witness and AddSomething use it, while it calls AddSomething itself.
void Meddle();

// Knows what each finger does to it and notices what comes out of turn.
class TouchWitness : public Component, public PointerTarget {
 public:
  // When set, events go on to what lies beneath and this witness neither checks nor records them.
  bool passesOn = false;

  void ExpectFree() const {
    for (auto& touch : touches) EXPECT_FALSE(touch.isOver || touch.isPressed || touch.isDragged);
  }

  // Forgets all touches and marks them cut, since a hidden component may later get an end without
  // having seen the beginning.
  void OnDisabled() override { touches.fill({.isCut = true}); }
  void OnPointerEnter(PointerEvent& event) override {
    // A finger of age 0 has just come down, so its whole sequence can be expected again.
    if (event.finger->age == 0) Of(event).isCut = false;
    Turn(event, "enter", &Touching::isOver, false, true);
  }
  void OnPointerExit(PointerEvent& event) override { Turn(event, "exit", &Touching::isOver, true, false); }
  void OnPointerDown(PointerEvent& event) override { Turn(event, "down", &Touching::isPressed, false, true); }
  // Also of a press that something below it took.
  void OnPointerUp(PointerEvent& event) override {
    // Cleared before Turn, so an up without a down of its own passes and just the running state is
    // checked.
    Of(event).isPressed = false;
    Turn(event, "up", &Touching::isPressed, false, false);
  }
  // A click comes after the up, hence isPressed must already be false.
  void OnPointerClick(PointerEvent& event) override { Turn(event, "click", &Touching::isPressed, false, false); }
  void OnBeginDrag(PointerEvent& event) override { Turn(event, "begin", &Touching::isDragged, false, true); }
  void OnDrag(PointerEvent& event) override { Turn(event, "drag", &Touching::isDragged, true, true); }
  void OnEndDrag(PointerEvent& event) override { Turn(event, "end", &Touching::isDragged, true, false); }

 private:
  struct Touching {
    bool isOver = false, isPressed = false, isDragged = false;
    bool isCut = false;  // it was hidden: the rest may come without its start
  };
  Touching& Of(const PointerEvent& event) { return touches.at(static_cast<size_t>(event.finger->index)); }
  // Checks one flag of the finger's record and moves it on. A down, for instance, expects
  // isPressed to be false and sets it, so a second down without an up between them fails unless
  // the touch was cut.
  void Turn(PointerEvent& event, const char* what, bool Touching::*state, bool expected, bool next) {
    EXPECT_TRUE(IsRunning() && !IsLeaving()) << what;
    event.isPassedOn = passesOn;
    if (!passesOn) {
      EXPECT_TRUE(Of(event).*state == expected || Of(event).isCut) << what << " comes out of turn";
      Of(event).*state = next;
    }
    // Comes last because it may disable or destroy this very witness; a flag written afterwards
    // would spoil the record that OnDisabled has just reset.
    if (Chance(10)) Meddle();
  }

  std::array<Touching, 8> touches;

  COMPONENT(TouchWitness, Component)
};
FIELDS(TouchWitness, passesOn)

List<Ref<SceneObject>> roots;

// Lists parents before their children. The list is a copy, so callers can change the tree while
// they walk it.
List<Ref<SceneObject>> Places() {
  List<Ref<SceneObject>> places;
  auto collect = [&](auto& self, SceneObject& place) -> void {
    places.Add(&place);
    for (auto child : place.Children()) self(self, *child);
  };
  for (auto& root : roots)
    if (root) collect(collect, *root);
  return places;
}

Ref<SceneObject> AnyPlace() {
  auto places = Places();
  // Needs at least one living place. Meddle spares the roots, so there is one throughout a round.
  return places[Random::Below(places.Count())];
}

// Braces evaluate from left to right, so a seed gives the same point with any compiler.
Vector2 AnyPoint() { return {Random::Real(0, 1080), Random::Real(0, 1920)}; }

void AddSomething(Ref<SceneObject> parent) {
  auto thing = NewObject("thing", parent);
  // Sizes may come out negative on purpose: layout and hit tests have to cope with them.
  thing->SetSize({Random::Real(-50, 700), Random::Real(-50, 700)});
  thing->anchoredPosition = (AnyPoint() - Vector2{540, 960}) * 0.5f;
  if (Chance(80)) thing->Add<RawImage>()->blocksFingers = Chance(3);
  if (Chance(20)) thing->SetLocalAngles({0, Random::Real(0, 360), Random::Real(0, 360)});
  if (Chance(20)) thing->localScale = {Random::Real(-1, 2), Random::Real(0, 2), 1};
  if (Chance(5)) thing->localScale = {};
  // What grows with its parent must not make that grow.
  if (Chance(20) && !parent->Get<SizeFitter>()) thing->anchorMin = {}, thing->anchorMax = {1, 1};
  if (Chance(40)) thing->Add<TouchWitness>()->passesOn = Chance(50);
  // Values 11 to 13 reach the default, so about three things in fourteen become lists.
  switch (Random::Below(14)) {
    case 0:
    case 1: thing->Add<Button>()->click.Add(thing, Meddle); break;
    case 2:
    case 3:
      thing->Add<Drag>()->begin.Add(thing, Meddle);
      thing->Get<Drag>()->end.Add(thing, Meddle);
      break;
    case 4: thing->Add<TapGesture>()->tapped.Add(thing, Meddle); break;
    case 5: thing->Add<SwipeGesture>()->swiped.Add(thing, Meddle); break;
    case 6: thing->Add<RectMask>(); break;
    case 7: thing->Add<Canvas>()->sortingOrder = Random::Below(3); break;
    case 8: thing->Add<RichText>()->text = "some words"; break;
    case 9: thing->Add<LayoutGroup>()->kind = static_cast<LayoutKind>(Random::Below(3)); break;
    case 10: thing->Add<SizeFitter>()->fitWidth = Chance(50); break;
    default: {
      auto view = thing->Add<ScrollView>();
      view->content = NewObject("rows", thing);
      view->content->SetSize({Random::Real(0, 900), Random::Real(0, 4000)});
      view->horizontal = Chance(50), view->vertical = Chance(80);
      view->movement = static_cast<ScrollMovement>(Random::Below(3));
      if (Chance(50)) view->content->Add<LayoutGroup>(), view->content->Add<SizeFitter>();
      // Only about one change in twenty meddles, whereas clicks and drags do so each time.
      view->changed.Add(thing, [] {
        if (Chance(5)) Meddle();
      });
    }
  }
}

// What a level may do at any moment, also inside a call about a finger.
void Meddle() {
  auto place = AnyPlace();
  auto components = place->GetAll<Component>();
  auto component = components.empty() ? nullptr : components[Random::Below(components.Count())];
  bool isRoot = !place->Parent();
  // A root draws from the first four cases only, so it keeps its Canvas and is never destroyed,
  // hidden or moved.
  switch (Random::Below(isRoot ? 4 : 16)) {
    case 0:
    case 1: AddSomething(place); break;
    case 2: Canvas::Of(place)->LayoutNow(); break;
    case 3:
      if (Chance(10)) Touch::ReleaseAll();
      if (Chance(10)) App::SetFocus(false), App::SetFocus(true);
      if (Chance(10)) App::SetPaused(true);
      break;
    case 4: Destroy(place); break;
    case 5: place->SetActive(false); break;
    case 6:
    case 7:
    case 8:
      // Three cases in sixteen show everything again, or case 5 would gradually hide the whole
      // tree.
      for (auto& other : Places()) other->SetActive(true);
      break;
    case 9:
      if (component) component->SetEnabled(!component->IsEnabled());
      break;
    case 10:
      if (component) Destroy(component);
      break;
    case 11:
      // Going below one of its own descendants would close the tree into a ring.
      if (auto parent = AnyPlace(); !parent->IsBelow(*place) && !parent->Get<SizeFitter>())
        place->SetParent(parent, Keep::World);
      break;
    case 12: place->anchoredPosition = AnyPoint() - Vector2{540, 960}; break;
    case 13:
      if (auto drag = place->Get<Drag>()) drag->EndDrag();
      if (auto button = place->Get<Button>()) button->interactable = !button->interactable;
      if (auto view = place->Get<ScrollView>()) view->SetVerticalNormalized(Random::Real(-1, 2));
      break;
    case 14:
      if (auto view = place->GetUp<ScrollView>()) view->CenterOn(place);
      break;
    case 15: place->SetSiblingIndex(Random::Below(5)); break;
  }
}

void PlayRound() {
  roots.clear();
  for (int i = 0; i < 3; ++i) {
    roots.Add(NewObject("canvas" + std::to_string(i), nullptr));
    roots.back()->Add<Canvas>()->sortingOrder = Random::Below(2);
  }
  Scenes::KeepOnOverlay(roots[2]);
  // Earlier things can become parents of later ones, so the trees grow deep as well as wide.
  for (int i = 0; i < 40; ++i) AddSomething(AnyPlace());
  Vector2 at[4];
  for (int frame = 0; frame < 300; ++frame) {
    for (int i = 0; i < 4; ++i) {
      int64_t id = Touch::FirstTouchId + i;
      // The three rolls are independent: a finger may move before it is down, go down twice or
      // lift without a press.
      if (Chance(8)) Touch::Down(id, at[i] = AnyPoint());
      if (Chance(60)) Touch::Move(id, at[i] += {Random::Real(-40, 40), Random::Real(-40, 40)});
      if (Chance(8)) Touch::Up(id);
    }
    if (Chance(10)) Meddle();
    // Meddle may pause the game but never resumes it; this ends a pause after some twenty frames
    // on average.
    if (Chance(5)) App::SetPaused(false);
    Engine::Frame(Time::TicksPerSecond / Random::Range(20, 121));
    if (!Touch::AnyDown())
      for (auto& drag : FindAll<Drag>()) EXPECT_FALSE(drag->isDragging) << frame;
  }
  App::SetPaused(false);
  Touch::ReleaseAll();
  Engine::Step();
  // An infinity or NaN in either length survives the sum, so one test covers both.
  for (auto& place : Places()) EXPECT_TRUE(std::isfinite(place->anchoredPosition.Length() + place->Size().Length()));
  for (auto& witness : FindAll<TouchWitness>()) witness->ExpectFree();
  for (auto& drag : FindAll<Drag>()) EXPECT_FALSE(drag->isDragging);
  for (auto& root : roots) Destroy(root);
  Engine::Step(2);
}

TEST(RandomFingers, FindNoFault) {
  // Stops after the first round that fails; the trace names its number, which is also its seed.
  for (uint64_t round = 0; round < 50 && !testing::Test::HasFailure(); ++round) {
    SCOPED_TRACE(round);
    Random::Seed(round);
    PlayRound();
  }
}

}  // namespace
