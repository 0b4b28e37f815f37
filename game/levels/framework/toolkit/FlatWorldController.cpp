/*
 * Turns a finger position measured from the middle into a viewport place and a point in the world;
 * the collider query uses the stored point, so TranslateInput must have run before it.
 */
#include "game/levels/framework/toolkit/FlatWorldController.hpp"

FIELDS(FlatWorldController)

void FlatWorldController::TranslateInput(Vector2 fingerPosition) {
  ViewportTouchPosition = fingerPosition + Vector2{0.5f, 0.5f};
  TranslatedTouchPosition = fingerPosition * _viewportLimits * _scale * 2;
  IsInputInsideLimits = IsObjectInsideLimits();
}

Ref<Collider> FlatWorldController::ColliderUnderFinger(uint32_t mask) const {
  return PhysicsSpace2D::Of(object)->ColliderAt(TranslatedTouchPosition, mask);
}
