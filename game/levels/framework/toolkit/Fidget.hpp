#pragma once
#include "engine/scene/Component.hpp"

// Nobody waits quite still: now and then it tilts to both sides, unless a finger is busy or two others tilt already. It
// gives way to whatever else turns it.
class Fidget : public Component {
 public:
  void OnEnabled() override { Start(TiltNowAndThen()); }
  void OnDisabled() override { KeepStill(); }

 private:
  Routine TiltNowAndThen();
  void KeepStill();
  bool IsTurnedByOthers() const { return object->LocalAngles() != tilted; }

  static inline int tilting = 0;

  float angle = 6;
  Vector3 rest, tilted;
  bool isTilted = false;

  COMPONENT(Fidget, Component)
};
