#pragma once
#include "engine/animation/Tween.hpp"
#include "game/levels/framework/BaseCellManager.hpp"

// Two things that belong together, picked in the right order: each flies into its box, or is brought there if it has a
// Drag.
class MatchCoupleCellManager : public BaseCellManager {
 public:
  void MoveToTarget(int index);  // the item's number, from 1
  void ResetValues() { picks[0] = picks[1] = 0; }
  void Failure() override;
  void OnStarted() override;

 protected:
  Ref<SceneObject> leftBox, rightBox;
  List<int> answers;  // two item numbers
  List<Ref<SceneObject>> itemRects;

 private:
  void OnLetGo(int index);
  void Pick(int index, int side);
  Ref<Tween> Fly(int index, float seconds);  // into its box, or home
  void CheckCouple();
  Ref<SceneObject> ItemOf(int index) const { return itemRects[index - 1]; }
  Ref<SceneObject> BoxOf(int side) const { return side == 0 ? leftBox : rightBox; }
  int SideOf(int index) const { return picks[0] == index ? 0 : picks[1] == index ? 1 : -1; }
  bool IsFull() const { return picks[0] > 0 && picks[1] > 0; }

  int picks[2] = {};  // in the left and the right box; 0: none
  List<Vector2> homes;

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
