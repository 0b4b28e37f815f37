#pragma once
#include "engine/core/Alignment.hpp"
#include "engine/draw/Graphic.hpp"

namespace engine {

enum class LayoutKind { Horizontal, Vertical, Grid };
enum class GridConstraint { Flexible, FixedColumns, FixedRows };

// A component that depends on the sizes around it. It arranges only what has changed.
class Arranger : public Component {
 public:
  // Tells whether it moved or resized anything.
  virtual bool Arrange() = 0;
  // With all below it, inside the call.
  void RebuildNow();

  void OnEnabled() override;
  void OnDisabled() override;

  COMPONENT(Arranger, Component)
};

// Places its active children in sibling order.
class LayoutGroup : public Arranger {
 public:
  LayoutKind kind = LayoutKind::Vertical;
  Vector4 padding;  // left, top, right, bottom
  Vector2 spacing;
  Alignment childAlignment = Alignment::UpperLeft;
  bool alignCross = true;  // off: children keep their own place across the row
  Vector2 cellSize{100, 100};
  GridConstraint constraint = GridConstraint::Flexible;
  int constraintCount = 2;

  bool Arrange() override;
  // With its padding, as a fitter asks for it.
  Vector2 ContentSize() const;

 private:
  using Children = std::vector<SceneObject*>;
  Vector2 Edges() const { return {padding.x + padding.z, padding.y + padding.w}; }
  Vector2 SizeOf(const Children& children) const;  // without the padding
  int Columns(const Children& children) const;

  COMPONENT(LayoutGroup, Arranger)
};

// A child that its group leaves alone.
class LayoutElement final : public Component {
 public:
  bool ignoreLayout = false;

  COMPONENT(LayoutElement, Component)
};

// Makes its rect as large as what the group on the same object places, or as the text or picture there.
class SizeFitter : public Arranger {
 public:
  bool fitWidth = false, fitHeight = true;
  bool Arrange() override;

 private:
  Vector2 Wanted() const;

  COMPONENT(SizeFitter, Arranger)
};

namespace Layouts {
void Update();
}

}  // namespace engine
