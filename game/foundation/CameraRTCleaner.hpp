#pragma once
#include "engine/draw/Camera.hpp"

// Takes the render texture off its camera while it is not shown, and frees it in the end.
class CameraRTCleaner : public Component {
 public:
  void OnValidate() override { camera = object->Get<Camera>(); }
  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override;

 private:
  Ref<Camera> camera;
  Ref<RenderTexture> texture;

  COMPONENT(CameraRTCleaner, Component)
};
