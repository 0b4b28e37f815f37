#pragma once
#include "game/minigames/bottles/LiquidInsideController.hpp"

struct BottleData {
  int MaxLiterAmount = 0, StartLiterAmount = 0, DesiredLiterAmount = 0;
  float LiquidSpriteFillMultiplier = 0;  // how high a liter stands
};

// One bottle. It is lifted by a tap, and then pours over the next one that is tapped.
class Bottle : public Component {
 public:
  Vector3 InitialPosition, InitialRotation;
  bool IsBusy = false;   // lifted or on its way
  int runningPours = 0;  // out of it and into it
  Ref<SceneObject> rightPourPoint, leftPourPoint, receivePoint, floorPoint;

  int CurrentLiterAmount() const { return _currentLiterAmount; }
  int EmptyLiterAmount() const { return _bottleData.MaxLiterAmount - _currentLiterAmount; }
  // Or will be, with so much more in it.
  bool IsBottleFilledCorrectly(int change = 0) const {
    return _currentLiterAmount + change == _bottleData.DesiredLiterAmount;
  }

  void Select();
  void Deselect();
  void StopMoving() { _selectRoutine.Stop(); }
  void AddLiquid(int amount, float duration);
  void RemoveLiquid(int amount, float duration) { AddLiquid(-amount, duration); }
  void SetSortingOrder(bool upfront);
  // Back at its place at once, with what is in it.
  void GoHome();
  void Reset();
  // The mark of the wanted amount is the last child.
  void PopulateGreenLine();

  void OnValidate() override { PopulateGreenLine(); }
  void OnCreated() override;

 private:
  Routine MoveTo(Vector3 goal, bool isLowered);
  float FillOf(int liters) const { return _bottleData.LiquidSpriteFillMultiplier * static_cast<float>(liters); }

  Ref<LiquidInsideController> _liquidInsideController;
  BottleData _bottleData;
  Ref<SpriteRenderer> _bottleSprite, _liquidSprite, _greenLine;
  int _currentLiterAmount = 0;
  Handle _selectRoutine;
  int _bottleSpriteSortingOrder = 0, _liquidSpriteSortingOrder = 0;

  COMPONENT(Bottle, Component)
};
