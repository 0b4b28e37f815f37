#pragma once
#include "engine/scene/Component.hpp"

// Something with holes through it: the board, and whatever is screwed to it.
class HoledTileController : public Component {
 public:
  List<Ref<SceneObject>> Holes;

  int Layer() const { return _layer; }
  void SetLayer(int value);
  // The nearest one that is closer than this to a point of the world.
  bool TryGetHoleAt(Vector2 position, int& index, float tolerance) const;

  void OnValidate() override { SetLayer(_layer); }

 private:
  int _layer = 1;  // higher ones lie in front

  COMPONENT(HoledTileController, Component)
};
