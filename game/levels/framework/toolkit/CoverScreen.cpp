#include <algorithm>

#include "engine/scene/Component.hpp"

// A place that reaches to every border, also on phones that are longer than it was drawn for.
class CoverScreen : public Component {
 public:
  void OnStarted() override { Cover(), hasStarted = true; }
  // A screen that is kept may have had less room the last time.
  void OnEnabled() override {
    if (hasStarted) Cover();
  }

 private:
  void Cover() {
    Vector2 room = object->Parent()->Size(), size = object->Size();
    float scale = std::max(room.x / size.x, room.y / size.y);
    if (scale > 1) object->localScale = {scale, scale, 1};
  }

  bool hasStarted = false;

  COMPONENT(CoverScreen, Component)
};
FIELDS(CoverScreen)
