#include "engine/draw/Camera.hpp"

// Beside a world's camera: its picture is let go while this is off, and freed at the end.
class CameraCleaner : public Component {
 public:
  void OnValidate() override {
    if (!cam) cam = object->Get<Camera>();
  }
  void OnEnabled() override {
    if (!targetTexture) targetTexture = cam->target;
    else if (!cam->target) cam->target = targetTexture;
  }
  void OnDisabled() override { cam->target = nullptr; }
  void OnDestroyed() override {
    if (targetTexture) targetTexture->Release();
  }

 private:
  Ref<Camera> cam;
  Ref<RenderTexture> targetTexture;

  COMPONENT(CameraCleaner, Component)
};
FIELDS(CameraCleaner, cam)
