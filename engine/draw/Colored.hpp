#pragma once
#include "engine/scene/Component.hpp"

namespace engine {

// What can be tinted and faded, on canvases and in worlds alike.
class Colored : public Component {
 public:
  Color color;
  bool visible = true;

  COMPONENT(Colored, Component)
};

}  // namespace engine
