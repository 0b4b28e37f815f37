#pragma once
#include "engine/physics2d/Collider.hpp"
#include "engine/touch/Touch.hpp"

// Drags shapes that are made of square cells. Solid cells stop at walls and at other shapes; those that are triggers
// pass over them. It sits above all shapes and follows one finger at a time.
//   {"name": "Shape_Pair", "Body2D": {"type": "Kinematic"}, "children": [
//    {"name": "BoxCell1", "Size": [100, 100], "BoxCollider": {}}, ...]}
// A cell tagged "Ground" belongs to the board and cannot be grabbed, nor can a shape whose body is Static.
class PuzzleUIDragInput : public Component {
 public:
  Event<Ref<SceneObject>> Grabbed, Released;  // with the shape

  // For whoever takes a shape away from the finger; others are left alone.
  void Release(const Ref<SceneObject>& shape);
  // The shape of the cell that is nearest to a point of the screen, if that is near enough.
  Ref<SceneObject> GetNearestShape(Vector2 point) const;
  // All that can be grabbed.
  List<Ref<SceneObject>> Shapes() const;

  void OnEnabled() override;
  void OnDisabled() override;
  void OnPhysicsStep() override;

 private:
  void OnFingerDown(Ref<Finger> finger);
  void OnFingerUp(Ref<Finger> finger);
  bool IsCell(const SceneObject& cell) const;
  Vector2 PlaceUnder(const Finger& finger) const;
  void ColliderScale(float scale);

  std::string shapeParentPrefix = "Shape_", shapeChildPrefix = "BoxCell";
  float nearestThresholdPx = 60;
  bool logNearestDebug = false;  // tells how far the nearest cell was: for who makes a level
  Ref<Finger> _finger;           // that drags
  Ref<Body2D> _activeBody;
  Vector2 _pressedPoint;  // of the shape: it stays under the finger, also while the shape grows
  List<std::pair<Ref<BoxCollider>, Vector2>> _colliders;  // of the dragged shape, with their own sizes

  COMPONENT(PuzzleUIDragInput, Component)
};
