/*
 * Lets pieces be dragged to their places and counts the level's steps. A piece is solved either by
 * touching its place or, when let go, by lying beside it; otherwise it stays where it was dropped
 * or flies home. Solving starts the piece's transitions, and the manager begins the ending when
 * one step is left.
 */
#include "engine/animation/Transition.hpp"
#include "engine/app/Screen.hpp"
#include "engine/core/Needed.hpp"
#include "engine/physics2d/Collider.hpp"
#include "engine/touch/Drag.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/levels/framework/BaseCellManager.hpp"
#include "game/levels/framework/toolkit/DragAnswers.hpp"
#include "game/levels/framework/toolkit/SingleTouchController.hpp"
#include "game/minigames/worlds/Feel.hpp"

// A dragged thing that stays where it belongs. Its transitions take the level's step.
class PuzzlePieceScript : public Component {
 public:
  void OnValidate() override {
    if (!object->Get<Drag>()) LogOf(object).Error("Required Component Drag");
    if (!object->Get<Image>()) LogOf(object).Error("Required Component Image");
  }
  void OnCreated() override {
    home = object->anchoredPosition;
    auto drag = object->Get<Drag>();
    drag->begin.Add(this, [this] {
      // Otherwise the flight would go on pulling the piece away from the finger.
      if (flight) std::exchange(flight, nullptr)->Kill();  // caught on its way home
      Feel::Lift(object);
    });
    drag->end.Add(this, &PuzzlePieceScript::OnLetGo);
  }
  void OnTriggerEntered(Ref<Collider> other) override {
    if (other != place) wrongPlace = other;
    // A piece that merely crosses its place on the flight home is not solved by it.
    if (other == place && !solved && !(flight && flight->IsPlaying())) Solve();
  }
  void OnTriggerLeft(Ref<Collider> other) override {
    // Only the wrong place entered last is remembered, so leaving another one changes nothing.
    if (other == wrongPlace) wrongPlace = nullptr;
  }

 private:
  void Solve() {
    solved = true;
    Feel::Vibrate(Feel::UIVibrationType::Light);
    place->object->SetActive(false);
    object->Get<Drag>()->SetEnabled(false);
    object->Get<Image>()->takesTouches = false;
    Feel::Sparkle(*place->object);
    Transitions::BeginSet(transition);
  }
  void OnLetGo() {
    // A piece can be solved by touch in the middle of a drag; the end of that drag must not send
    // it home.
    if (solved) return;
    if (!wrongPlace && IsBesidePlace()) return Solve();
    Feel::PutDown(object);
    if (wrongPlace) Feel::Sound("PlaceWrong"), Feel::Refuse(object);
    else if (IsInReach()) return;
    // Reached by a piece on a wrong place or out of reach. One dropped on open ground has returned
    // above and stays there.
    flight = FlyHome(object, home);
  }

  // From under a button of the game, or from beyond the screen's edge, nobody could take it again.
  bool IsInReach() const {
    Vector2 middle = object->WorldPosition();
    return Screen::Area().Contains(middle) && !ScreenLocationUtility::IsCovered(*object, middle);
  }

  bool IsBesidePlace() const {
    List<Ref<Collider>> places;
    // Places already filled are left out, so that they cannot be chosen instead of this piece's
    // own.
    for (auto& piece : object->Parent()->GetAllDown<PuzzlePieceScript>())
      if (!piece->solved) places.push_back(piece->place);
    return PlaceBeside(*object->Get<Collider>(), home, places) == place;
  }

  Ref<Collider> place, wrongPlace;
  Ref<SceneObject> transition;
  Vector2 home;
  Ref<Tween> flight;
  bool solved = false;

  COMPONENT(PuzzlePieceScript, Component)
};
FIELDS(PuzzlePieceScript, (place, Needed()), transition)

// Each piece takes a step; the last step belongs to the final transitions, if there are any.
class BasicPuzzleCellManager : public BaseCellManager {
 public:
  void NextStep() override {
    BaseCellManager::NextStep();
    // Looked at after the base has taken its step: with questionStepSize 4, the ending begins at
    // 3. Without final transitions nothing else would take the last step, so NextStep calls itself
    // for it.
    if (stepSize != questionStepSize - 1) return;
    if (_finalTransitions) Transitions::BeginSet(_finalTransitions);
    else NextStep();
  }

 protected:
  int StepsOfEnding() const override { return 1; }

 private:
  Ref<SceneObject> _finalTransitions;

  COMPONENT(BasicPuzzleCellManager, BaseCellManager)
};
FIELDS(BasicPuzzleCellManager, _finalTransitions)
