#pragma once
#include "game/levels/framework/BaseCellManager.hpp"

// Two things that belong together, picked in the right order: each flies into its box.
class MatchCoupleCellManager : public BaseCellManager {
 public:
  void OnStarted() override;
  void MoveToTarget(int index);  // the item's number, from 1
  void ResetValues() { counter = 0; }
  void Failure() override;

 protected:
  Ref<SceneObject> leftBox, rightBox;
  List<int> answers;  // two item numbers
  List<Ref<SceneObject>> itemRects;

 private:
  void CheckCouple();
  Ref<SceneObject> ItemOf(int index) const { return itemRects[index - 1]; }

  int counter = 0;
  Vector3 tempPositions[2];  // from where each pick flew
  int tempIndex[2] = {};

  COMPONENT(MatchCoupleCellManager, BaseCellManager)
};

// Two things that belong together, picked in any order. The first child of each shows that it is picked, the second
// that it no longer is.
class MatchPairsCellManager : public BaseCellManager {
 public:
  void OnStarted() override;
  void SelectPairObject(int index);  // from 0
  void Failure() override;

 protected:
  int answers1 = 0, answers2 = 0;
  List<Ref<SceneObject>> itemRects;
  List<Ref<Button>> buttons;

 private:
  void SetButtons(bool on);

  bool cantClickNow = false;
  int clickCounter = 0;
  int tempIndex[2] = {};

  COMPONENT(MatchPairsCellManager, BaseCellManager)
};
