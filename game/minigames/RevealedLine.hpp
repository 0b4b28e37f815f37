#pragma once
#include "engine/ui/LineGraphic.hpp"

// A line of which only a part is seen.
class RevealedLine : public LineGraphic {
 public:
  List<Vector2> way;  // all of it

  // Shares of its length.
  void Show(float from, float to);
  float Length() const;
  Vector2 PlaceAt(float share) const;
  float ShareNearestTo(Vector2 place) const;  // the earlier one, if two are as near

  COMPONENT(RevealedLine, LineGraphic)
};
