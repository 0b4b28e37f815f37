#pragma once
#include "engine/animation/Tween.hpp"

// For a thing with a Drag: let go where nobody takes it, it flies back to where it was lifted, and never lies over
// what is still needed. It counts as taken once it can't be dragged any more. On its way it touches nothing.
class FliesHome : public Component {
 public:
  bool IsFlying() const { return flight && flight->IsPlaying(); }
  // At once: a wrong place has answered.
  void TurnBack();
  // It was carried into another parent and has its home there from now on.
  void SettleAt(Vector2 place) { home = place, homeIn = object->Parent(); }
  void OnStarted() override;
  void OnDisabled() override { landing.Stop(); }

 private:
  void OnLifted();
  void OnLetGo();
  bool IsLoose() const;

  Vector2 home;
  Ref<SceneObject> homeIn;  // lifted out of it, it has no home any more
  Ref<Tween> flight;
  Handle landing;

  COMPONENT(FliesHome, Component)
};
