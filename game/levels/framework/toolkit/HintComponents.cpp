/*
 * Three separate components: one plays a level's own hint, two turn an object by the pointer. The
 * hint script listens to the game screen's custom hint only while it is enabled, and tells the
 * level beside it which type of hint it has. LookAtClick sets the angle from where the pointer is,
 * whereas RotateCanvasObject adds to it from how far the pointer moved.
 */
#include "engine/animation/Transition.hpp"
#include "engine/time/Time.hpp"
#include "engine/touch/Gestures.hpp"
#include "game/levels/framework/BaseCellManager.hpp"
#include "game/levels/gameplay/GameScreenController.hpp"

using Core::HintType, Core::UI::GameScreenController;

// Beside a level script: the hint button plays the level's own hint.
class HiddenObjectAndPuzzleHintScript : public Component {
 public:
  void HintPressed() {
    // With both assigned the hidden object's hint wins. OnValidate chooses in the same order, so
    // the type told to the level fits what is played.
    auto hint = HiddenObjectHintTransition ? HiddenObjectHintTransition : PuzzleHintTransition;
    if (hint) Transitions::BeginOnly(hint);
    else LogOf(object).Error("No Transition has been assigned to the hint press in " + object->name);
  }

  void OnValidate() override {
    auto level = object->Get<BaseCellManager>();
    if (!HiddenObjectHintTransition && !PuzzleHintTransition)
      LogOf(object).Error(object->name + " has missing components.");
    else if (level) level->SetLevelHintType(HiddenObjectHintTransition ? HintType::Hidden : HintType::Puzzle);
  }
  void OnEnabled() override {
    GameScreenController::OnCustomHint.Add(this, &HiddenObjectAndPuzzleHintScript::HintPressed);
  }
  void OnDisabled() override {
    GameScreenController::OnCustomHint.Remove(this, &HiddenObjectAndPuzzleHintScript::HintPressed);
  }

 private:
  Ref<Transition> HiddenObjectHintTransition, PuzzleHintTransition;

  COMPONENT(HiddenObjectAndPuzzleHintScript, Component)
};
FIELDS(HiddenObjectAndPuzzleHintScript, HiddenObjectHintTransition, PuzzleHintTransition, HintPressed)

// Turns away from the finger, as a needle that points to it with its left end.
class LookAtClick : public Component {
 public:
  void OnFrame() override {
    if (!Pointer::isHeld) return;
    // The way leads from the finger to the object: a finger straight to the left gives 0 degrees,
    // one straight to the right gives 180.
    Vector2 way = Vector2(object->WorldPosition()) - Pointer::position;
    object->SetWorldAngles({0, 0, std::atan2(way.y, way.x) / DegreesToRadians});
  }

  COMPONENT(LookAtClick, Component)
};
FIELDS(LookAtClick)

// Turns with the finger's way to the right, as a safe's dial.
class RotateCanvasObject : public Component, public PointerTarget {
 public:
  void OnBeginDrag(PointerEvent&) override {}
  void OnDrag(PointerEvent&) override {
    auto angles = object->LocalAngles();
    // Only z changes. A movement of 0.5 in a frame of 0.02 seconds turns it by 0.5 * 1000 * 0.02 =
    // 10 degrees, and a movement to the left turns it back.
    object->SetLocalAngles({angles.x, angles.y, angles.z + Pointer::moveX * rotationSpeed * Time::dt});
  }

 private:
  float rotationSpeed = 1000;

  COMPONENT(RotateCanvasObject, Component)
};
FIELDS(RotateCanvasObject, rotationSpeed)
