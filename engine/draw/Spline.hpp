#pragma once
#include "engine/scene/Component.hpp"

namespace engine {

struct SplineSample {
  Vector3 position, normal;
  double percent = 0;  // share of the length
};

// A curve through its control points, in the object's local units.
class Spline : public Component {
 public:
  List<Vector3> points;
  bool isClosed = false;
  int sampleRate = 10;  // between two points

  SplineSample Evaluate(double percent) const;
  float Length(double from = 0, double to = 1) const;
  // The nearest sample; on a tie between both ends of a closed one the beginning.
  SplineSample Project(Vector3 point) const;

 private:
  List<Vector3> Samples() const;

  COMPONENT(Spline, Component)
};

}  // namespace engine
