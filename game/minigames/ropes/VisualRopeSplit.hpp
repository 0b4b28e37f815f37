#pragma once
#include "engine/draw/WorldGraphics.hpp"

// What is seen of a rope that was cut: both pieces spring apart, sag and fade.
class VisualRopeSplit : public Component {
 public:
  // The place of the cut: so far from one point to the next.
  static Ref<VisualRopeSplit> SpawnFrom(Ref<LineRenderer> ropeLine, const List<Vector3>& fullPts, int segIndex,
                                        float segT, Ref<SceneObject> parent);

  const List<Vector3>& LeftPoints() const { return leftPts; }
  const List<Vector3>& RightPoints() const { return rightPts; }

 private:
  void InitFromTemplate(Ref<LineRenderer> ropeLine, List<Vector3> left, List<Vector3> right);
  Ref<LineRenderer> CreateChildLR(const std::string& name, Ref<LineRenderer> ropeLine) const;
  void ApplyDeform(float pop, Vector2 normal, float relaxU);
  Vector2 Normal() const;
  Routine CR_SplitAndFade();

  Ref<LineRenderer> leftLine, rightLine;
  List<Vector3> leftPts, rightPts;  // as they were; both have the place of the cut
  float separationDistance = 0.12f, separationTime = 0.15f, fadeTime = 0.5f, extraSag = 0.3f;

  COMPONENT(VisualRopeSplit, Component)
};
