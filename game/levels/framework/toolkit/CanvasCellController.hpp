#pragma once
#include "engine/draw/Camera.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/levels/framework/kinds/GameCellManager.hpp"

namespace engine {
class Canvas;
}

// A world seen from above, shown through a picture that follows the pointer. Its game ends the level by itself.
namespace WorldToCanvasModule {

// On the world's root, beside its camera. Places of the picture run from -0.5 to 0.5; in the world they lie on the
// ground, x to the right and z up the picture.
class WorldController : public Component {
 public:
  Vector2 ViewportTouchPosition;  // 0 to 1 across the picture
  Vector3 TranslatedTouchPosition;
  bool IsInputInsideLimits = false, IsTouchOn = false;
  Event<> OnSuccessDelegate, OnFailureDelegate;

  void Initialize(Ref<RenderTexture> renderTexture);
  void ReleaseResources();

  virtual void OnFingerDown(Vector2 fingerPosition) { IsTouchOn = true, TranslateInput(fingerPosition); }
  virtual void OnFingerUp() { IsTouchOn = false; }
  virtual void OnFingerDrag(Vector2 fingerPosition) { TranslateInput(fingerPosition); }
  virtual void OnFingerTap(Vector2 fingerPosition) { TranslateInput(fingerPosition); }
  virtual void TranslateInput(Vector2 fingerPosition);
  virtual bool IsObjectInsideLimits() const;

 protected:
  Vector2 _viewportLimits, _scale{1, 1};

  COMPONENT(WorldController, Component)
};

// Follows the mouse, or the first finger, in places of its own rect.
class SimpleSingleTouchController : public Component {
 public:
  void OnStarted() override;
  void OnFrame() override;

  virtual void HandleFingerDrag(Vector2 localScreenPosition) { (void)localScreenPosition; }
  virtual void HandleFingerDown(Vector2 localScreenPosition) { (void)localScreenPosition; }
  virtual void HandleFingerUp(Vector2 localScreenPosition) { (void)localScreenPosition; }

 private:
  Vector2 RescaleTouchPosition(Vector2 position) const;
  void GiveWayTo(const Ref<Finger>& next);
  void LetGo();

  Ref<Canvas> canvas;
  Ref<Finger> _finger;
  bool _isTouchOn = false;
  bool isElsewhere = false;  // it went down on something in front of the level
  Vector2 _screenPosition;   // the last one that was touched

  COMPONENT(SimpleSingleTouchController, Component)
};

class MirrorController : public SimpleSingleTouchController {
 public:
  Ref<SceneObject> WorldInstance;
  Ref<WorldController> worldController;

  void InitializeTheWorld(Ref<SceneObject> threeDimensionalWorldGo, bool setParentItself);
  Ref<RawImage> Picture();

  void HandleFingerDrag(Vector2 localScreenPosition) override;
  void HandleFingerDown(Vector2 localScreenPosition) override;
  void HandleFingerUp(Vector2 localScreenPosition) override;

 private:
  Ref<RawImage> _rawImage;

  COMPONENT(MirrorController, SimpleSingleTouchController)
};

class CanvasCellController : public GameCellManager {
 public:
  // Makes the world; called again it begins anew.
  void Initialize();
  void ReleaseResources() { ReleaseRenderTextures(); }
  virtual void OnSuccess() {}
  virtual void OnFailure() {}

  void OnValidate() override;
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override;

 protected:
  Ref<WorldController> _worldObject;  // of the template
  Ref<MirrorController> _mirror;
  bool _setWorldParentToCell = false;
  Ref<SceneObject> worldInstance;
  Ref<WorldController> worldController;

 private:
  void CreateRenderTextures(Vector2 size);
  void ReleaseRenderTextures();
  void ShowWorld(bool on);

  COMPONENT(CanvasCellController, GameCellManager)
};

}  // namespace WorldToCanvasModule
