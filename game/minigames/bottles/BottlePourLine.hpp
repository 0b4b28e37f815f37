#pragma once
#include "engine/draw/WorldGraphics.hpp"

// The stream from one bottle into another.
class BottlePourLine : public Component {
 public:
  bool IsBusy = false;  // some pour has taken it
  Ref<SceneObject> PourPoint, TargetPoint;

  void StartPour(Ref<SceneObject> source, Ref<SceneObject> target);
  void StopPour();
  void ResetLine();

  void OnCreated() override;
  void OnLateFrame() override;

 private:
  Ref<LineRenderer> _streamLine;
  float _extendSpeed = 4;  // whole lengths a second
  float lineProgress = 0;
  bool _active = false;
  Vector3 _gravityDir{0, -1, 0};  // where it goes without a target

  COMPONENT(BottlePourLine, Component)
};
