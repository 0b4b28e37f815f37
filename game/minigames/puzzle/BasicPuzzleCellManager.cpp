#include "engine/animation/Transition.hpp"
#include "engine/core/Needed.hpp"
#include "engine/physics2d/Collider.hpp"
#include "engine/touch/Drag.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/levels/framework/BaseCellManager.hpp"
#include "game/minigames/worlds/Feel.hpp"

// A dragged thing that stays where it belongs. Its transitions take the level's step.
class PuzzlePieceScript : public Component {
 public:
  void OnValidate() override {
    if (!object->Get<Drag>()) Log::Error(LogName(), "Required Component Drag");
    if (!object->Get<Image>()) Log::Error(LogName(), "Required Component Image");
  }
  void OnCreated() override {
    auto drag = object->Get<Drag>();
    drag->begin.Add(this, [this] { Feel::Lift(object); });
    drag->end.Add(this, &PuzzlePieceScript::OnLetGo);
  }
  void OnTriggerEntered(Ref<Collider> other) override {
    if (other != place) wrongPlace = other;
    if (solved || other != place) return;
    solved = true;
    Feel::Vibrate(Feel::UIVibrationType::Light);
    place->object->SetActive(false);
    object->Get<Drag>()->SetEnabled(false);
    object->Get<Image>()->takesTouches = false;
    Feel::Sparkle(*place->object);
    Transitions::BeginSet(transition);
  }
  void OnTriggerLeft(Ref<Collider> other) override {
    if (other == wrongPlace) wrongPlace = nullptr;
  }

 private:
  void OnLetGo() {
    if (solved) return;
    Feel::PutDown(object);
    if (!wrongPlace) return;
    Feel::Sound("PlaceWrong");
    Feel::Refuse(object);
  }

  Ref<Collider> place, wrongPlace;
  Ref<SceneObject> transition;
  bool solved = false;

  COMPONENT(PuzzlePieceScript, Component)
};
FIELDS(PuzzlePieceScript, (place, Needed()), transition)

// Each piece takes a step; the last step belongs to the final transitions, if there are any.
class BasicPuzzleCellManager : public BaseCellManager {
 public:
  void NextStep() override {
    BaseCellManager::NextStep();
    if (stepSize != questionStepSize - 1) return;
    if (_finalTransitions) Transitions::BeginSet(_finalTransitions);
    else NextStep();
  }

 private:
  Ref<SceneObject> _finalTransitions;

  COMPONENT(BasicPuzzleCellManager, BaseCellManager)
};
FIELDS(BasicPuzzleCellManager, _finalTransitions)
