#include "engine/touch/Drag.hpp"
#include "engine/ui/Layout.hpp"

namespace {

Vector2 ClosestPointOnLine(Vector2 lineBegin, Vector2 lineEnd, Vector2 point) {
  Vector2 way = lineEnd - lineBegin, there = point - lineBegin;
  float square = way.x * way.x + way.y * way.y;
  return square > 0 ? lineBegin + way * Clamp((there.x * way.x + there.y * way.y) / square, 0, 1) : lineBegin;
}

}  // namespace

// A handle that goes round its anchor, as on a dial.
class CircularDrag : public Drag {
 protected:
  void Step(PointerEvent& event) override {
    Drag::Step(event);
    float length = currentPosition.Length();
    if (length > 0) Target().anchoredPosition = currentPosition * (radius / length);
  }

 private:
  float radius = 100;

  COMPONENT(CircularDrag, Drag)
};
FIELDS(CircularDrag, radius)

// A handle that goes to and fro between two places, as a lever.
class DiagonalDrag : public Drag {
 protected:
  void Step(PointerEvent& event) override {
    Drag::Step(event);
    Target().anchoredPosition = ClosestPointOnLine(minLocation, maxLocation, currentPosition);
  }

 private:
  Vector2 minLocation, maxLocation;

  COMPONENT(DiagonalDrag, Drag)
};
FIELDS(DiagonalDrag, minLocation, maxLocation)

// Turns around its place with the finger, as the hand of a clock.
class TurnDrag : public Drag {
 protected:
  void Step(PointerEvent& event) override {
    Vector2 now = event.position - Vector2(Target().WorldPosition()), before = now - event.delta;
    float turn = std::atan2(now.y, now.x) - std::atan2(before.y, before.x);
    Target().SetLocalAngles(Target().LocalAngles() + Vector3{0, 0, turn / DegreesToRadians});
  }

  COMPONENT(TurnDrag, Drag)
};
FIELDS(TurnDrag)

namespace ui {

// Lets so many columns and rows of the grid beside it fill the rect. 0: cells are as wide as high.
class FlexibleGridLayout : public Component {
 public:
  void OnEnabled() override {
    auto grid = object->Get<LayoutGroup>();
    int columns = grid->constraint == GridConstraint::FixedColumns ? grid->constraintCount : numColumnsOverride;
    int rows = grid->constraint == GridConstraint::FixedRows ? grid->constraintCount : numRowsOverride;
    if (columns <= 0 && rows <= 0) return;
    Vector2 size = object->Size();
    float width = Cell(size.x - grid->padding.x - grid->padding.z, grid->spacing.x, columns);
    float height = Cell(size.y - grid->padding.y - grid->padding.w, grid->spacing.y, rows);
    grid->cellSize = {columns > 0 ? width : height, rows > 0 ? height : width};
  }

 private:
  static float Cell(float room, float spacing, int count) {
    auto cells = static_cast<float>(count);
    return count > 0 ? (room - spacing * (cells - 1)) / cells : 0;
  }

  int numColumnsOverride = 0, numRowsOverride = 0;

  COMPONENT(FlexibleGridLayout, Component)
};
FIELDS(FlexibleGridLayout, numColumnsOverride, numRowsOverride)

}  // namespace ui
