#pragma once
#include "engine/ui/Hit.hpp"

namespace engine {

class Camera;

enum class CanvasMode { Overlay, Camera, World };

// Shows the graphics below it. One at the top fills the screen; a nested one with a sorting order lifts its part.
class Canvas : public Component {
 public:
  CanvasMode mode = CanvasMode::Overlay;
  Ref<Camera> camera;
  int sortingOrder = 0;

  // Pixels per canvas unit: the reference area of 1080 x 1920 always fits.
  float ScaleFactor() const;
  float PixelWidth() const;
  float PixelHeight() const;
  // Lays out inside the call, also in the frame of first activation.
  void LayoutNow();
  // Its own elements only, front to back.
  List<Ref<Graphic>> HitTest(Vector2 point) const;
  bool IsRoot() const;

  // The nearest canvas at or above the object, hidden ones included.
  static Ref<Canvas> Of(Ref<SceneObject> object);

  void OnCreated() override { FitScreen(); }
  void OnEnabled() override;
  void OnDisabled() override;
  void FitScreen();

  COMPONENT(Canvas, Component)
};

namespace Canvases {

// Groups and fitters whose surroundings changed.
void Layout();
// All overlays onto the phone's screen.
void Draw();

}  // namespace Canvases

// Where a rect is seen, through a camera or as it stands on an overlay. They fail on an element that is scaled to
// nothing.
bool ScreenToLocal(const SceneObject& rect, Vector2 point, Vector2& local, const Ref<Camera>& camera = nullptr);
bool ScreenToWorld(const SceneObject& rect, Vector2 point, Vector3& world, const Ref<Camera>& camera = nullptr);
// From the rect to a point of the screen; 0 inside.
float Distance(const SceneObject& rect, Vector2 point);

}  // namespace engine
