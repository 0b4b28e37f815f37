#include <algorithm>

#include "engine/scene/Component.hpp"

// A place that reaches to every border, also on phones that are longer than it was drawn for.
class CoverScreen : public Component {
 public:
  void OnStarted() override {
    Vector2 room = object->Parent()->Size(), size = object->Size();
    float scale = std::max(room.x / size.x, room.y / size.y);
    if (scale > 1) object->localScale = {scale, scale, 1};
  }

  COMPONENT(CoverScreen, Component)
};
FIELDS(CoverScreen)
