#pragma once
#include "engine/ui/Widgets.hpp"

namespace engine {

class Camera;
class Collider;

// Shows a world as its camera sees it, and finds what a finger touches there.
//   "WorldPicture": {"camera": "camera"},
//   "TapGesture": {"tapped": [{"to": "root", "call": "Poke"}]}
class WorldPicture : public RawImage {
 public:
  Ref<Camera> camera;

  // Between points of the screen and of the world.
  Vector3 ToWorld(Vector2 point) const;
  Vector2 ToScreen(Vector3 world) const;
  Ref<Collider> ColliderAt(Vector2 point) const;

  void OnCreated() override;

 private:
  Vector2 PixelsPerUnit() const;

  COMPONENT(WorldPicture, RawImage)
};

}  // namespace engine
