#pragma once
#include "engine/touch/Drag.hpp"

// The cork of a bottle: the farther it is pulled, the more it holds back, until it pops.
class CorkDragger : public Drag {
 public:
  Event<> CorkPopped;  // once
  // 0 to 1: how near it is to popping.
  float Strain() const;

  void OnCreated() override { _startPosition = object->anchoredPosition; }
  void OnFrame() override;

 protected:
  bool MayDrag(PointerEvent& event) override { return !_popped && Drag::MayDrag(event); }
  void Step(PointerEvent& event) override;

 private:
  void Pop();

  float _minDistance = 0, _maxDistance = 500;
  float _minResistance = 1, _maxResistance = 0.2f;  // the share of the finger's way that it follows
  Vector2 _startPosition;
  bool _popped = false;

  COMPONENT(CorkDragger, Drag)
};
