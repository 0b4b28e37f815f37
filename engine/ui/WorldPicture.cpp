/*
 * Shows what a camera renders in a rect of the interface and converts points between the screen
 * and that camera's world. Both ways pass through a place measured from the rect's corner and
 * scaled to camera pixels. The conversions and the search for a collider need a camera, while
 * creation goes on without one.
 */
#include "engine/ui/WorldPicture.hpp"

#include "engine/draw/Camera.hpp"
#include "engine/physics2d/Collider.hpp"
#include "engine/ui/Canvas.hpp"

namespace engine {

FIELDS(WorldPicture, camera)

// Who makes the world later brings the camera then.
void WorldPicture::OnCreated() {
  if (!camera) return;
  Vector2 size = object->Size();
  // A target that the camera already has is kept; a new one gets one pixel per unit of the rect's
  // present size.
  if (!camera->target) camera->target = New<RenderTexture>(size.x, size.y);
  texture = camera->target;
}

Vector3 WorldPicture::ToWorld(Vector2 point) const {
  Vector2 local;
  ScreenToLocal(*object, point, local);
  // If the camera is 300 pixels wide and the rect has grown to 600 units, a point 400 units from
  // the corner is pixel 200.
  return camera->ScreenToWorld((local - object->LocalCorner()) * PixelsPerUnit());
}

Vector2 WorldPicture::ToScreen(Vector3 world) const {
  Vector2 pixel = camera->WorldToScreen(world), scale = PixelsPerUnit();
  // This ToWorld is the object's own and leads to the screen, not into the camera's world.
  return object->ToWorld(object->LocalCorner() + Vector2{pixel.x / scale.x, pixel.y / scale.y});
}

// The rect may have grown since.
Vector2 WorldPicture::PixelsPerUnit() const {
  Vector2 size = object->Size();
  return {static_cast<float>(camera->PixelWidth()) / size.x, static_cast<float>(camera->PixelHeight()) / size.y};
}

Ref<Collider> WorldPicture::ColliderAt(Vector2 point) const {
  // The space is found through the camera's object, so the colliders must belong to the same one.
  return PhysicsSpace2D::Of(camera->object)->ColliderAt(ToWorld(point));
}

}  // namespace engine
