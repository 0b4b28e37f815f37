#include "engine/app/Screen.hpp"
#include "engine/ui/Canvas.hpp"

// Lowers what hangs from the screen's upper edge, as far as a camera or a rounded corner covers it. What reaches the
// edge itself, such as a background, stays.
class BelowNotch : public Component {
 public:
  void OnStarted() override {
    Rect screen = Screen::Area(), safe = Screen::SafeArea();
    float covered = (screen.height - safe.y - safe.height) / Canvas::Of(object)->ScaleFactor();
    for (auto part : object->Children()) {
      if (part->anchorMin.y == 1) part->anchoredPosition.y -= covered;
      else if (part->anchorMax.y == 1 && part->UpperOffset().y < 0)
        part->SetUpperOffset(part->UpperOffset() - Vector2{0, covered});
    }
  }

  COMPONENT(BelowNotch, Component)
};
FIELDS(BelowNotch)
