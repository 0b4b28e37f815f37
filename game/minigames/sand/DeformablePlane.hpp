#pragma once
#include "engine/draw/Mesh.hpp"
#include "engine/draw/WorldGraphics.hpp"

// A wall of sand that keeps every dent, and the water that comes out of the pipe above it.
class DeformablePlane : public Component {
 public:
  // Where the sand is whole, it gives way around the point. A radius of 0 is the usual one. Tells whether any did.
  bool DeformPlane(Vector3 localPositionToDeform, float radius);
  // As if nobody had dug.
  void Flatten();
  // All that has come out of the pipe and not yet run dry.
  const List<Ref<SceneObject>>& Water() const { return water; }

  void OnCreated() override;
  void OnFrame() override;

 private:
  void AddWater();

  float defaultThickness = 1.5f;  // how far a dig reaches
  Ref<SceneObject> ringTemplate, waterSphere, waterPipe;
  int particleBulkCount = 5;
  float particleLifeTime = 10, generateTime = 1;
  float size = 20;  // of the sand
  int pointsAcross = 41;
  float generateTimer = 0, lifeTimer = 0;
  Ref<Mesh> mesh;
  List<Ref<SceneObject>> water;  // the oldest first

  COMPONENT(DeformablePlane, Component)
};
