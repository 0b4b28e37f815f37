#pragma once
#include <optional>

#include "engine/draw/Graphic.hpp"
#include "engine/touch/PointerTarget.hpp"

namespace engine {

enum class ScrollMovement { Unrestricted, Elastic, Clamped };

// Lets a finger move its content behind the viewport. A place written by code stands until the late step of the frame.
class ScrollView : public Component, public PointerTarget {
 public:
  Ref<SceneObject> content, viewport;  // without a viewport the content's parent is it
  bool horizontal = false, vertical = true;
  ScrollMovement movement = ScrollMovement::Elastic;
  Vector2 velocity;        // units per second
  Event<Vector2> changed;  // the normalised position

  // 0 to 1; the top and the right are 1. What is written before the rows are laid out is applied again after that.
  float VerticalNormalized() const;
  void SetVerticalNormalized(float share);
  float HorizontalNormalized() const;
  void SetHorizontalNormalized(float share);
  void StopMovement() { velocity = {}; }
  bool IsHeld() const { return static_cast<bool>(finger); }  // by a finger that drags it
  // So fast that a finger can't mean what it goes down on.
  bool IsMoving() const { return velocity.Length() > 100; }
  // Brings something in the content as near to the middle as the bounds allow.
  void CenterOn(Ref<SceneObject> child);

  // After the groups: inertia, bounds, then at most one changed a frame.
  void LateStep();

  void OnEnabled() override;
  void OnDisabled() override;
  void OnBeginDrag(PointerEvent& event) override;
  void OnDrag(PointerEvent& event) override;
  void OnEndDrag(PointerEvent& event) override;

 private:
  using Axis = float Vector2::*;
  struct Bounds {
    Vector2 low, high;  // of the content's anchored position; low shows the top and the right
  };
  struct Wish {
    float share, place;
  };
  SceneObject& View() const;
  Bounds GetBounds() const;
  float Normalized(Axis axis, float ifAllFits) const;
  void SetNormalized(Axis axis, float share, std::optional<Wish>& wish);
  bool IsOpen(Axis axis, const std::optional<Wish>& wish) const;
  void ApplyWish(Axis axis, std::optional<Wish>& wish);
  void Settle(Axis axis, const Bounds& bounds, float time);

  Ref<Finger> finger;          // that drags it: the latest one
  Vector2 grabbed, grabbedAt;  // where the finger and the content were
  Vector2 dragged;             // by the finger in this frame
  std::optional<Wish> wishX, wishY;
  Vector2 lastPosition, lastSize;

  COMPONENT(ScrollView, Component)
};

namespace ScrollViews {
void LateStep();
}

}  // namespace engine
