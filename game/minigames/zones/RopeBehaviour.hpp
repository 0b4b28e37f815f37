#pragma once
#include "engine/draw/WorldGraphics.hpp"
#include "engine/physics2d/Collider.hpp"

// A rope between two posts, or from a post to the finger.
class RopeBehaviour : public Component {
 public:
  Ref<LineRenderer> Line() const { return line; }
  void InitRope(Vector2 startPos);
  // Its end follows, as far as it reaches.
  void UpdateRope(Vector2 currentPos, float maxDistance);
  void AddPosition(Vector2 endPos);
  // Makes it solid.
  void CreateCollider();

  void OnCreated() override;
  void OnLateFrame() override;

 private:
  void EnsureRoot();
  void EnsurePool(int count);
  void Build();

  float thickness = 0.1f;
  std::string obstacleLayer = "Layer1";
  Ref<SceneObject> collidersRoot;
  List<Ref<BoxCollider>> pool;
  Ref<LineRenderer> line;
  Ref<SpriteRenderer> picture;  // lies along the line

  COMPONENT(RopeBehaviour, Component)
};
