/*
 * Places and sizes interface elements by groups and fitters. Enabled arrangers enter a shared
 * list, which Layouts::Update runs through in passes until one changes nothing or the limit is
 * reached; RebuildNow does the same for one subtree at once. A group moves its children from their
 * present sizes, and a fitter takes its own size from its group or graphic, so a change in one may
 * need another pass in the other. The settling relies on Arrange reporting a change only beyond a
 * small tolerance.
 */
#include "engine/ui/Layout.hpp"

#include <algorithm>
#include <cmath>

namespace engine {

ENUMERATION(LayoutKind, Horizontal, Vertical, Grid)
ENUMERATION(Alignment, UpperLeft, UpperCentre, UpperRight, MiddleLeft, MiddleCentre, MiddleRight, LowerLeft,
            LowerCentre, LowerRight)
ENUMERATION(GridConstraint, Flexible, FixedColumns, FixedRows)
FIELDS(Arranger, RebuildNow)
FIELDS(LayoutGroup, kind, padding, spacing, childAlignment, alignCross, cellSize, constraint, constraintCount)
FIELDS(LayoutElement, ignoreLayout)
FIELDS(SizeFitter, fitWidth, fitHeight)

namespace {

constexpr int MostPasses = 5;     // groups in groups settle from the inside outwards
constexpr float Nothing = 0.01f;  // units: a smaller difference is no change

// The list is never destroyed, so arrangers that are disabled during shutdown can still remove
// themselves.
std::vector<Arranger*>& Arrangers() {
  static auto& arrangers = *new std::vector<Arranger*>;
  return arrangers;
}

bool Differ(Vector2 a, Vector2 b) { return std::fabs(a.x - b.x) > Nothing || std::fabs(a.y - b.y) > Nothing; }

bool IsIgnored(const SceneObject& object) {
  for (auto component : object.Components())
    if (typeid(*component) == typeid(LayoutElement) && static_cast<LayoutElement*>(component)->ignoreLayout)
      return true;
  return false;
}

// Those that a group places, in sibling order.
const std::vector<SceneObject*>& ChildrenOf(const SceneObject& object) {
  // One list serves all groups: the next call refills it, so a caller must be done with the
  // reference before another group asks for its children.
  static auto& children = *new std::vector<SceneObject*>;  // kept for its memory
  children.clear();
  for (auto child : object.Children())
    if (child->IsActive() && !child->IsLeaving() && !IsIgnored(*child)) children.push_back(child);
  return children;
}

bool Resize(SceneObject& object, Vector2 size) {
  if (!Differ(size, object.Size())) return false;
  object.SetSize(size);
  return true;
}

// The corner is the child's upper left one, as seen from the parent's pivot.
bool Put(SceneObject& child, Vector2 corner, bool x, bool y) {
  Vector2 size = child.Size();
  Vector3 old = child.LocalPosition(), next = old;
  // Positions belong to the pivot and y points up: with the corner at (10, 0), a size of 100 x 50
  // and a pivot of (0.5, 0.5), the child goes to (60, -25).
  if (x) next.x = corner.x + child.pivot.x * size.x;
  if (y) next.y = corner.y - (1 - child.pivot.y) * size.y;
  if (!Differ(next, old)) return false;
  child.SetLocalPosition(next);
  return true;
}

// Both shares rely on the alignments being declared in rows of three, from left to right and from
// top to bottom. MiddleRight is 5: 5 % 3 / 2 gives 1 across, 5 / 3 / 2 gives 0.5 down.
float ShareAcross(Alignment alignment) { return static_cast<float>(static_cast<int>(alignment) % 3) / 2; }
float ShareDown(Alignment alignment) { return static_cast<float>(static_cast<int>(alignment) / 3) / 2; }

// Innermost first.
bool ArrangeBelow(const SceneObject& object) {
  bool hasChanged = false;
  // The |= operator doesn't short-circuit, so the remaining children are still arranged after one
  // has changed.
  for (auto child : object.Children())
    if (child->IsActive()) hasChanged |= ArrangeBelow(*child);
  for (auto component : object.Components())
    if (auto arranger = dynamic_cast<Arranger*>(component); arranger && arranger->IsEnabled())
      hasChanged |= arranger->Arrange();
  return hasChanged;
}

template <class F>
void Settle(F pass) {
  // The limit also ends layouts that keep changing each other and would never come to rest.
  for (int i = 0; i < MostPasses && pass(); ++i) {
  }
}

}  // namespace

void Arranger::OnEnabled() { Arrangers().push_back(this); }
void Arranger::OnDisabled() { std::erase(Arrangers(), this); }
void Arranger::RebuildNow() {
  Settle([this] { return ArrangeBelow(*object); });
}

void Layouts::Update() {
  auto& arrangers = Arrangers();
  Settle([&] {
    bool hasChanged = false;
    // Inner ones were mostly made later.
    for (size_t i = arrangers.size(); i-- > 0;) hasChanged |= arrangers[i]->Arrange();
    return hasChanged;
  });
}

int LayoutGroup::Columns(const Children& children) const {
  int count = static_cast<int>(children.size());
  int limit = std::clamp(constraintCount, 1, std::max(count, 1)), columns = limit;
  // Rounds up, so that the rows suffice: 7 children in 2 rows need (7 + 2 - 1) / 2 = 4 columns.
  if (constraint == GridConstraint::FixedRows) columns = (count + limit - 1) / limit;
  if (constraint == GridConstraint::Flexible) {
    // One spacing is added because n cells have only n - 1 gaps: a width of 320 with cells of 100
    // and gaps of 10 gives 330 / 110 = 3 columns. The tolerance keeps a rounding error from losing
    // the last one.
    float room = object->Size().x - Edges().x + spacing.x + Nothing;
    columns = static_cast<int>(
        std::max(1.0f, std::min(static_cast<float>(count), room / std::max(cellSize.x + spacing.x, 1.0f))));
  }
  // At least 1 even without children, as callers divide by it.
  return std::clamp(columns, 1, std::max(count, 1));
}

Vector2 LayoutGroup::ContentSize() const { return SizeOf(ChildrenOf(*object)) + Edges(); }

Vector2 LayoutGroup::SizeOf(const Children& children) const {
  if (children.empty()) return {};
  auto count = static_cast<int>(children.size());
  if (kind == LayoutKind::Grid) {
    int columns = Columns(children), rows = (count + columns - 1) / columns;
    // Counts a gap after each cell and takes the last one off again: 3 columns of 100 with gaps of
    // 10 are 330 - 10 = 320 wide.
    return (cellSize + spacing) * Vector2{static_cast<float>(columns), static_cast<float>(rows)} - spacing;
  }
  Vector2 sum, largest, gaps = spacing * static_cast<float>(count - 1);
  for (auto child : children) {
    Vector2 size = child->Size();
    sum += size;
    largest = {std::max(largest.x, size.x), std::max(largest.y, size.y)};
  }
  return kind == LayoutKind::Horizontal ? Vector2{sum.x + gaps.x, largest.y} : Vector2{largest.x, sum.y + gaps.y};
}

// A child's scale doesn't count, so that a pulse on one moves no other.
bool LayoutGroup::Arrange() {
  auto& children = ChildrenOf(*object);
  Vector2 size = object->Size(), corner = object->LocalCorner(), room = size - Edges();
  Vector2 share{ShareAcross(childAlignment), ShareDown(childAlignment)};
  // The upper left corner of a block that is aligned in the room.
  auto align = [&](Vector2 block) {
    // A block larger than the room gives a negative gap, so centred content sticks out equally on
    // both sides.
    Vector2 gap = (room - block) * share;
    return Vector2{corner.x + padding.x + gap.x, corner.y + size.y - padding.y - gap.y};
  };
  Vector2 next = align(SizeOf(children));
  bool hasChanged = false, isRow = kind == LayoutKind::Horizontal;
  int place = 0, columns = Columns(children);
  for (auto child : children) {
    if (kind == LayoutKind::Grid) {
      // In 3 columns the fourth child has place 3, hence column 0 and row 1.
      Vector2 way =
          Vector2{static_cast<float>(place % columns), static_cast<float>(place / columns)} * (cellSize + spacing);
      // The size comes first, because Put works out the position from the child's present size.
      hasChanged |= Resize(*child, cellSize);
      hasChanged |= Put(*child, {next.x + way.x, next.y - way.y}, true, true);
      ++place;
      continue;
    }
    // Across the row each child is aligned by its own size; along it, the running corner of the
    // whole block counts.
    Vector2 own = align(child->Size());
    hasChanged |=
        Put(*child, isRow ? Vector2{next.x, own.y} : Vector2{own.x, next.y}, isRow || alignCross, !isRow || alignCross);
    // Advances on both axes, but a row reads only x and a column only y.
    next += Vector2{child->Size().x + spacing.x, -child->Size().y - spacing.y};
  }
  return hasChanged;
}

// The front one of several graphics counts: a text on its picture.
Vector2 SizeFitter::Wanted() const {
  // A group takes precedence over a graphic on the same object. Resizing changes that group's
  // room, which is why a further pass may follow.
  if (auto group = object->Get<LayoutGroup>()) return group->ContentSize();
  auto& components = object->Components();
  for (auto component = components.rbegin(); component != components.rend(); ++component)
    if (auto graphic = dynamic_cast<Graphic*>(*component)) return graphic->PreferredSize();
  // With nothing to fit, the present size is returned and Arrange reports no change.
  return object->Size();
}

bool SizeFitter::Arrange() {
  Vector2 wanted = Wanted(), old = object->Size();
  return Resize(*object, {fitWidth ? wanted.x : old.x, fitHeight ? wanted.y : old.y});
}

}  // namespace engine
