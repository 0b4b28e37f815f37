/*
 * Turns finger places on the picture into coordinates below the world's root and moves the twins
 * of the picture's objects there. TranslateInput leaves its results in members, which
 * ReflectPosition reads back, so moving a twin also replaces the last touch position and whether
 * it was inside the limits.
 */
#include "game/levels/framework/toolkit/ThreeDimWorldControllerBase.hpp"

#include <limits>

FIELDS(ThreeDimWorldControllerBase, cam, ReflectionObjects, ViewportLimits, TablePosition)

void ThreeDimWorldControllerBase::TranslateInput(Vector2 fingerPosition) {
  ViewportTouchPosition = fingerPosition + Vector2{0.5f, 0.5f};
  // With limits of 5, the picture's edge at 0.5 becomes 5, and -0.25 becomes -2.5.
  TranslatedTouchPosition = fingerPosition * ViewportLimits * 2;
  IsInputInsideLimits = IsObjectInsideLimits(TranslatedTouchPosition, 1);
}

bool ThreeDimWorldControllerBase::IsObjectInsideLimits(Vector3 objectLocalPosition, float borderScale) const {
  Vector2 limits = ViewportLimits * borderScale;
  return std::fabs(objectLocalPosition.x) <= limits.x && std::fabs(objectLocalPosition.y) <= limits.y;
}

void ThreeDimWorldControllerBase::ReflectPosition(int reflectionObjectIndex, Vector2 newPosition) {
  constexpr float Farthest = std::numeric_limits<float>::max() / 2;
  TranslateInput(newPosition);
  if (reflectionObjectIndex < 0 || reflectionObjectIndex >= ReflectionObjects.Count()) return;
  auto& twin = ReflectionObjects[reflectionObjectIndex];
  auto [x, y, z] = TranslatedTouchPosition;
  // A NaN fails these comparisons, so such a place, like a huge one, leaves the twin where it was.
  // Its depth is kept in either case.
  if (twin && std::fabs(x) <= Farthest && std::fabs(y) <= Farthest)
    twin->SetLocalPosition({x, y, twin->LocalPosition().z});
}

Vector2 ThreeDimWorldControllerBase::GetReflectedPosition(int reflectionObjectIndex) const {
  if (reflectionObjectIndex < 0 || reflectionObjectIndex >= ReflectionObjects.Count()) return {};
  auto& twin = ReflectionObjects[reflectionObjectIndex];
  if (!twin) return {};
  Vector2 place = twin->LocalPosition();
  return {place.x / (2 * ViewportLimits.x) - 0.5f, place.y / (2 * ViewportLimits.y) - 0.5f};
}
