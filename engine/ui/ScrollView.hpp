#pragma once
#include <optional>

#include "engine/touch/PointerTarget.hpp"
#include "engine/ui/Graphic.hpp"

namespace engine {

enum class ScrollMovement { Unrestricted, Elastic, Clamped };

// Lets a finger move its content behind the viewport. A place written by code stands until the late step of the frame.
class ScrollView : public Component, public PointerTarget {
 public:
  Ref<SceneObject> content, viewport;
  bool horizontal = false, vertical = true;
  ScrollMovement movement = ScrollMovement::Elastic;
  Vector2 velocity;  // units per second
  Event<Vector2> changed;  // the normalised position

  // 0 to 1; the top and the right are 1.
  float VerticalNormalized() const;
  void SetVerticalNormalized(float share);
  float HorizontalNormalized() const;
  void SetHorizontalNormalized(float share);
  void StopMovement() { velocity = {}; }
  // Brings a child of the content as near to the middle as the bounds allow.
  void CenterOn(Ref<SceneObject> child);

  // After the groups: inertia, bounds, then at most one changed a frame.
  void LateStep();

  void OnEnabled() override;
  void OnDisabled() override;
  void OnBeginDrag(PointerEvent& event) override;
  void OnDrag(PointerEvent& event) override;
  void OnEndDrag(PointerEvent& event) override;

 private:
  struct Bounds {
    Vector2 low, high;  // of the content's anchored position
  };
  Bounds GetBounds() const;
  SceneObject& View() const { return viewport ? *viewport : *object; }
  Vector2 Normalized() const;
  void ApplyWanted();
  void Settle(float& place, float low, float high, float& speed, float time) const;

  bool isDragging = false, wasDragging = false;
  Vector2 grabbed, grabbedAt;  // where the finger and the content were
  std::optional<float> wantedX, wantedY;
  Vector2 lastPosition, lastSize;

  COMPONENT(ScrollView, Component)
};

namespace ScrollViews {
void LateStep();
}

}  // namespace engine
