/*
 * Places a tile in depth by its layer and finds the hole nearest to a point.
 */
#include "game/minigames/screws/HoledTileController.hpp"

#include <limits>

FIELDS(HoledTileController, Holes, _layer)

void HoledTileController::SetLayer(int value) {
  constexpr float BlockThickness = 0.2f;
  _layer = value;
  Vector3 place = object->LocalPosition();
  // Layer 3 lies at z = -0.6.
  object->SetLocalPosition({place.x, place.y, -BlockThickness * static_cast<float>(value)});
}

bool HoledTileController::TryGetHoleAt(Vector2 position, int& index, float tolerance) const {
  index = -1;
  float best = std::numeric_limits<float>::max();
  for (int i = 0; i < Holes.Count(); ++i) {
    float distance = (Vector2(Holes[i]->WorldPosition()) - position).Length();
    // Both bounds are strict: a hole exactly at the tolerance is missed, and of two equally near
    // the lower index wins.
    if (distance < tolerance && distance < best) best = distance, index = i;
  }
  return index >= 0;
}
