#include "engine/ui/Layout.hpp"

#include <algorithm>
#include <cmath>

namespace engine {

ENUMERATION(LayoutKind, Horizontal, Vertical, Grid)
ENUMERATION(Alignment, UpperLeft, UpperCentre, UpperRight, MiddleLeft, MiddleCentre, MiddleRight, LowerLeft, LowerCentre, LowerRight)
ENUMERATION(GridConstraint, Flexible, FixedColumns, FixedRows)
FIELDS(Arranger, RebuildNow)
FIELDS(LayoutGroup, kind, padding, spacing, childAlignment, alignCross, cellSize, constraint, constraintCount)
FIELDS(LayoutElement, ignoreLayout)
FIELDS(SizeFitter, fitWidth, fitHeight)

namespace {

constexpr int MostPasses = 5;  // groups in groups settle from the inside outwards

std::vector<Arranger*>& Arrangers() {
  static auto& arrangers = *new std::vector<Arranger*>;
  return arrangers;
}

template <class F>
void VisitChildren(const SceneObject& object, F visit) {
  for (auto child : object.Children()) {
    if (!child->IsActive() || child->IsLeaving()) continue;
    bool isIgnored = false;
    for (auto component : child->Components())
      if (auto element = dynamic_cast<LayoutElement*>(component)) isIgnored |= element->ignoreLayout;
    if (!isIgnored) visit(*child);
  }
}

// Moves a child so that its lower left corner stands there, as seen from the parent's lower left corner.
bool Put(SceneObject& child, Vector2 corner, bool x, bool y) {
  auto parent = child.ParentPointer();
  Vector2 size = child.Size() * Vector2(child.localScale), from = parent->LocalCorner();
  Vector3 old = child.LocalPosition(), next = old;
  if (x) next.x = from.x + corner.x + child.pivot.x * size.x;
  if (y) next.y = from.y + corner.y + child.pivot.y * size.y;
  if (std::fabs(next.x - old.x) < 1e-3f && std::fabs(next.y - old.y) < 1e-3f) return false;
  child.SetLocalPosition(next);
  return true;
}

float ShareAcross(Alignment alignment) { return static_cast<float>(static_cast<int>(alignment) % 3) / 2; }
float ShareDown(Alignment alignment) { return static_cast<float>(static_cast<int>(alignment) / 3) / 2; }

int CountChildren(const SceneObject& object) {
  int count = 0;
  VisitChildren(object, [&](SceneObject&) { ++count; });
  return count;
}

}  // namespace

void Arranger::OnEnabled() { Arrangers().push_back(this); }
void Arranger::OnDisabled() { std::erase(Arrangers(), this); }

void Layouts::Update() {
  auto& arrangers = Arrangers();
  for (int pass = 0; pass < MostPasses; ++pass) {
    bool hasChanged = false;
    // Inner ones were mostly made later.
    for (size_t i = arrangers.size(); i-- > 0;) hasChanged |= arrangers[i]->Arrange();
    if (!hasChanged) break;
  }
}

int LayoutGroup::Columns(int count) const {
  if (constraint == GridConstraint::FixedColumns) return std::max(1, constraintCount);
  if (constraint == GridConstraint::FixedRows) {
    int rows = std::max(1, constraintCount);
    return std::max(1, (count + rows - 1) / rows);
  }
  float room = object->Size().x - padding.x - padding.z + spacing.x;
  return std::max(1, static_cast<int>((room + 0.01f) / std::max(cellSize.x + spacing.x, 1.0f)));
}

Vector2 LayoutGroup::ContentSize() const {
  Vector2 content;
  int count = CountChildren(*object);
  if (kind == LayoutKind::Grid) {
    int columns = std::min(Columns(count), std::max(count, 1)), rows = (count + columns - 1) / columns;
    content = (cellSize + spacing) * Vector2{static_cast<float>(columns), static_cast<float>(rows)} - spacing;
    if (count == 0) content = {};
  } else {
    VisitChildren(*object, [&](SceneObject& child) {
      Vector2 size = child.Size() * Vector2(child.localScale);
      if (kind == LayoutKind::Vertical) content = {std::max(content.x, size.x), content.y + size.y + spacing.y};
      else content = {content.x + size.x + spacing.x, std::max(content.y, size.y)};
    });
    if (count > 0 && kind == LayoutKind::Vertical) content.y -= spacing.y;
    if (count > 0 && kind == LayoutKind::Horizontal) content.x -= spacing.x;
  }
  return content + Vector2{padding.x + padding.z, padding.y + padding.w};
}

bool LayoutGroup::Arrange() {
  bool hasChanged = false;
  Vector2 room = object->Size(), content = ContentSize(), gap = room - content;
  float left = padding.x + gap.x * ShareAcross(childAlignment);
  float top = room.y - padding.y - gap.y * ShareDown(childAlignment);
  int place = 0, columns = kind == LayoutKind::Grid ? Columns(CountChildren(*object)) : 1;
  VisitChildren(*object, [&](SceneObject& child) {
    if (kind == LayoutKind::Grid) {
      if (child.Size() != cellSize) child.SetSize(cellSize), hasChanged = true;
      Vector2 step = cellSize + spacing;
      int row = place / columns, column = place % columns;
      hasChanged |= Put(child, {left + static_cast<float>(column) * step.x, top - static_cast<float>(row) * step.y - cellSize.y}, true, true);
      ++place;
      return;
    }
    Vector2 size = child.Size() * Vector2(child.localScale);
    if (kind == LayoutKind::Vertical) {
      float across = padding.x + (room.x - padding.x - padding.z - size.x) * ShareAcross(childAlignment);
      hasChanged |= Put(child, {across, top - size.y}, alignCross, true);
      top -= size.y + spacing.y;
    } else {
      float up = padding.w + (room.y - padding.y - padding.w - size.y) * (1 - ShareDown(childAlignment));
      hasChanged |= Put(child, {left, up}, true, alignCross);
      left += size.x + spacing.x;
    }
  });
  return hasChanged;
}

bool SizeFitter::Arrange() {
  Vector2 wanted = object->Size(), old = wanted;
  if (auto group = object->Get<LayoutGroup>())
    wanted = group->ContentSize();
  else if (auto graphic = object->Get<Graphic>())
    wanted = graphic->PreferredSize();
  if (!fitWidth) wanted.x = old.x;
  if (!fitHeight) wanted.y = old.y;
  if (std::fabs(wanted.x - old.x) < 1e-3f && std::fabs(wanted.y - old.y) < 1e-3f) return false;
  object->SetSize(wanted);
  return true;
}

}  // namespace engine
