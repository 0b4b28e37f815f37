#pragma once
#include "engine/scene/Component.hpp"

struct RotationElement {
  float Speed = 0;     // degrees a second, counter-clockwise
  float Duration = 1;  // seconds
};

// Turns the log by a pattern, over and over.
class LogRotation : public Component {
 public:
  void StartRotation();
  void OnPhysicsStep() override;

 private:
  Routine RunPattern();

  List<RotationElement> rotationPattern;
  float motorSpeed = 0;
  Handle pattern;

  COMPONENT(LogRotation, Component)
};
