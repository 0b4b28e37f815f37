#pragma once
#include "engine/scene/Component.hpp"
#include "engine/text/Text.hpp"
#include "engine/touch/Drag.hpp"
#include "engine/ui/Widgets.hpp"

// One piece of a cut picture. Beside the picture it lies small; the finger takes it up in its full size.
class JigsawPiece : public Component {
 public:
  Ref<SceneObject> Slot;  // where it belongs
  bool IsSolved = false;  // it lies there
  Ref<Drag> drag;
  Ref<LocalizedText> Title;  // what is written on it, if anything

  // What it shows of a picture that is so large.
  void Cut(Ref<Sprite> picture, Vector2 whole);
  void SetScatteredPosition(Vector2 place, float scale);
  void ReturnToScatteredPosition();
  void MoveToSlot(std::function<void()> done);
  // A little inside, on the screen.
  List<Vector2> Corners() const;
  bool Covers(Vector2 point) const;

  void OnCreated() override;

 private:
  void OnDragBegin();

  Ref<Image> JigsawImage;
  Vector2 ScatteredPosition;
  float _scatteredScale = 1;

  COMPONENT(JigsawPiece, Component)
};
