#pragma once
#include "engine/draw/WorldGraphics.hpp"

// The lower part of a rope that was cut. It falls and fades.
class DetachedRope : public Component {
 public:
  void Initialize(List<Ref<SceneObject>> segments, float delay, float fadeDuration);
  static void Follow(LineRenderer& line, const List<Ref<SceneObject>>& segments);

  void OnFrame() override;

 private:
  Routine FadeAndDestroy(float delay, float fadeDuration);

  List<Ref<SceneObject>> ropeSegments;
  Ref<LineRenderer> line;

  COMPONENT(DetachedRope, Component)
};
