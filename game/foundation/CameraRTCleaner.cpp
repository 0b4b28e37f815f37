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
  auto place = camera ? camera->object->name : object->name;
  if (!texture) return Log::Info("CameraRTCleaner", "render texture is already empty", place);
  Log::Info("CameraRTCleaner", "render texture is being released", place);
  if (camera) camera->target = nullptr;
  std::exchange(texture, nullptr)->Release();
  Log::Info("CameraRTCleaner", "Released render texture.", place);
}
