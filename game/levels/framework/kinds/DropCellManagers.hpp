#pragma once
#include "engine/animation/Tween.hpp"
#include "game/levels/framework/BaseCellManager.hpp"

// Levels that are solved by bringing things together. The pair of a contact is (the listener's object, the touched
// one).

// Whether both have an image, and of the same picture.
bool ShowTheSame(const SceneObject& one, const SceneObject& other);

// Each dragged thing that reaches a target stays there.
class CollisionInputCellManager : public BaseCellManager {
 public:
  void NextStepWithInteraction(const List<Ref<SceneObject>>& gos) override;

 protected:
  Ref<SceneObject> effectedObject;
  float finalTransitionTime = 3;

  COMPONENT(CollisionInputCellManager, BaseCellManager)
};

// The listener is on the fixed receiver, and each thing that is dropped onto it stays.
class DragTargetCollisionCellManager : public BaseCellManager {
 public:
  void NextStepWithInteraction(const List<Ref<SceneObject>>& gos) override;

 protected:
  float finalTranstionStartTime = 3, finalTranstionEndTime = 3;
  Ref<SceneObject> effectedObject;
  Ref<SoundSource> dropSfxSource;

  COMPONENT(DragTargetCollisionCellManager, BaseCellManager)
};

// Pieces fit into the slots that show the same picture. A slot that is filled begins its transitions.
class PuzzleCellManager : public BaseCellManager {
 public:
  void NextStepWithInteraction(const List<Ref<SceneObject>>& gos) override;
  void OnStarted() override;

 protected:
  float finalTranstionStartTime = 1, finalTranstionEndTime = 1;
  Ref<SceneObject> effectedObject;
  Ref<SoundClip> rotationSfx;
  Ref<SoundSource> firstSfxSource;

 private:
  Ref<Sequence> Place(Ref<SceneObject> piece, Ref<SceneObject> slot);
  void SendBack(Ref<SceneObject> piece, Ref<Sequence> way);

  COMPONENT(PuzzleCellManager, BaseCellManager)
};

// What must be counted is partly hidden: things are moved aside first, then the number is typed.
class IllusionCellManager : public BaseCellManager {
 public:
  void NextStepWithInteraction(const List<Ref<SceneObject>>& gos) override;
  void NextStepWithValues(const List<std::string>& values) override;

 protected:
  int answer = 0;
  float finalTranstionStartTime = 1, finalTranstionEndTime = 1;
  Ref<SceneObject> effectedObject;
  List<bool> preSteps;  // one for each contact

  COMPONENT(IllusionCellManager, BaseCellManager)
};
