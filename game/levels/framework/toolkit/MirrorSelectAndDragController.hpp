#pragma once
#include "engine/ui/Widgets.hpp"
#include "game/levels/framework/toolkit/SingleTouchController.hpp"
#include "game/levels/framework/toolkit/ThreeDimWorldControllerBase.hpp"

// On the picture through which a level shows a world: makes the world, and hands it the fingers.
class MirrorSelectAndDragController : public SingleTouchController {
 public:
  Ref<RawImage> rawImage;                    // shows the world; a WorldPicture also finds what is touched in it
  List<Ref<SceneObject>> ReflectionObjects;  // on the picture; their twins in the world follow them
  Ref<SceneObject> worldInstance;
  Ref<ThreeDimWorldControllerBase> worldController;

  void InitializeTheWorld(Ref<SceneObject> threeDimensionalWorldGo, bool setParentItself);
  // From the picture's pivot, in widths and heights of the picture.
  Vector2 RescaleFingerPosition(const Ref<Finger>& finger) const;

  void ReflectAllPositions();
  // To where the level had them at first.
  void PutBackReflectionObjects();
  void ReflectPosition(int index);
  void ApplyReflectedPositionOfWorldObject(int reflectionIndex);
  // A picked object's twin follows it in every frame. Several fingers may hold one each.
  void PickReflectionObject(int objectIndex) { picked.Add(objectIndex); }
  void DropReflectionObject(int objectIndex) { ReflectPosition(objectIndex), picked.Remove(objectIndex); }
  void Dispose();

  void OnStarted() override;
  void OnFrame() override;
  void OnDestroyed() override { Dispose(); }
  void HandleFingerUp(Ref<Finger> finger) override;
  void HandleFingerDown(Ref<Finger> finger) override;

 protected:
  bool IsBusy() const override {
    return SingleTouchController::IsBusy() && !(worldController && worldController->IsOnlyTapped());
  }

 private:
  void ShowWorld(Ref<Camera> camera);

  List<Vector2> firstPlaces;
  List<int> picked;

  COMPONENT(MirrorSelectAndDragController, SingleTouchController)
};
