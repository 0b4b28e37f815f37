#include "game/foundation/CameraRTCleaner.hpp"

FIELDS(CameraRTCleaner, camera)

void CameraRTCleaner::OnEnabled() {
  if (!camera) return;
  if (!texture) texture = camera->target;
  else if (!camera->target) camera->target = texture;
}

void CameraRTCleaner::OnDisabled() {
  if (camera) camera->target = nullptr;
}

// Disabling has taken the texture off the camera already: the remembered one is freed.
void CameraRTCleaner::OnDestroyed() {
  auto place = camera ? camera->object : object;
  if (!texture) return LogOf(*this).Info("render texture is already empty", place);
  LogOf(*this).Info("render texture is being released", place);
  if (camera) camera->target = nullptr;
  std::exchange(texture, nullptr)->Release();
  LogOf(*this).Info("Released render texture.", place);
}
