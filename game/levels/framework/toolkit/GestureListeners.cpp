/*
 * Small components that answer a gesture or a start by setting something in motion or in place.
 * The listeners for swipe, selection and pinch wait to be called and begin transitions, while
 * MenuButtonClickListener watches the pointer itself in every frame. LevelNumberPosition and
 * Rotator do their work once, when they start.
 */
#include "engine/animation/Transition.hpp"
#include "engine/animation/Tween.hpp"
#include "engine/core/Needed.hpp"
#include "engine/physics2d/Collider.hpp"
#include "engine/scene/Scene.hpp"
#include "engine/touch/Touch.hpp"
#include "game/levels/framework/BaseCellManager.hpp"
#include "game/levels/framework/Tags.hpp"

// Gestures that let something in the scene move.

// A tap on any thing that carries one of these begins what all of them have to show.
class MenuButtonClickListener : public Component {
 public:
  void Click() { Transitions::BeginSet(clickTranstions); }
  void Reset() { isOverUI = false; }
  void SetClickTransitions(Ref<SceneObject> transitions) { clickTranstions = transitions; }

  void OnFrame() override {
    // The place is kept only when the press hit a listener's object; a press elsewhere clears the
    // flag, and its release does nothing.
    if (Pointer::wentDown && OnFingerTap()) touchPos = Pointer::position;
    if (!Pointer::wentUp) return;
    bool isTap = (touchPos - Pointer::position).Length() < Touch::TapDistance;
    // The exchange stands first so that the flag is spent even when the finger moved too far for a
    // tap.
    if (std::exchange(isOverUI, false) && isTap) Click();
  }

 private:
  bool OnFingerTap() {
    auto hit = PhysicsSpace2D::Of(this)->ColliderAt(Pointer::position);
    // Asks for a listener on whatever was hit, not for this very object: hence a tap on one of
    // them makes each of them click.
    return isOverUI = hit && hit->object->Get<MenuButtonClickListener>();
  }

  Ref<SceneObject> clickTranstions;
  Vector2 touchPos;
  bool isOverUI = false;

  COMPONENT(MenuButtonClickListener, Component)
};
FIELDS(MenuButtonClickListener, clickTranstions, Click, Reset, SetClickTransitions)

// For a MultiSwipeGesture.
class MultiSwipeListener : public Component {
 public:
  void OnMultiSwipe() { Transitions::BeginSet(targetObject); }

 private:
  Ref<SceneObject> targetObject;

  COMPONENT(MultiSwipeListener, Component)
};
FIELDS(MultiSwipeListener, targetObject, OnMultiSwipe)

// For a Selectable.
class OnFingerSelected : public Component {
 public:
  void OnFingerSelectedAction() { Transitions::BeginSetBelow(object); }

  COMPONENT(OnFingerSelected, Component)
};
FIELDS(OnFingerSelected, OnFingerSelectedAction)

// For a PinchGesture; only the first pinch counts.
class OnPinch : public Component {
 public:
  void OnPinchAction() {
    if (isPinched) return;
    auto transitions = object->GetAllDown<Transition>();
    // A pinch that finds no transition below doesn't count, so a later one can still begin those
    // that have appeared by then.
    isPinched = !transitions.empty();
    for (auto& transition : transitions) transition->Begin();
  }

 private:
  bool isPinched = false;

  COMPONENT(OnPinch, Component)
};
FIELDS(OnPinch, OnPinchAction)

// Lays the level's own number over the game screen's.
class LevelNumberPosition : public Component {
 public:
  void OnStarted() override {
    auto levelNumberButton = FindByTag(Core::Tag::LevelNumberButton);
    // Without the tagged button the number stays where the level has put it.
    if (!levelNumberButton) return;
    levelT->object->SetWidth(levelNumberButton->Size().x);
    levelT->alignment = Alignment::MiddleLeft;
    levelT->object->SetWorldPosition(levelNumberButton->WorldPosition());
  }

 private:
  Ref<TextGraphic> levelT;

  COMPONENT(LevelNumberPosition, Component)
};
FIELDS(LevelNumberPosition, (levelT, Needed()))

// Turns its object, for ever unless told otherwise.
class Rotator : public Component {
 public:
  void OnStarted() override {
    // The linear ease keeps the speed even where one loop passes into the next. An angle of 90
    // with a duration of 2 makes 45 degrees a second.
    Tweens::RotateBy(object, EulerAngles, static_cast<float>(duration))
        ->SetEase(Ease::Linear)
        ->SetLoops(loops, loopType);
  }

 private:
  Vector3 EulerAngles;
  int loops = -1, duration = 1;  // duration: seconds
  LoopKind loopType = LoopKind::Incremental;

  COMPONENT(Rotator, Component)
};
FIELDS(Rotator, EulerAngles, loops, duration, loopType)
