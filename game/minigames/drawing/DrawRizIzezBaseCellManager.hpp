#pragma once
#include "engine/scene/Component.hpp"

// A level in which the player draws over a shape.
class DrawRizIzezBaseCellManager : public Component {
 public:
  // The textures that were drawn on.
  virtual void ReleaseResources() {}

  COMPONENT(DrawRizIzezBaseCellManager, Component)
};
