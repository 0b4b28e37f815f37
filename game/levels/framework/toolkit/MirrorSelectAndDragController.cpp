/*
 * Shows a copied world through a picture and passes touches and object places into it as fractions
 * of the picture's size. The base class chooses the one finger that counts; its press, its place
 * in every frame and its release go on to the world's controller. Objects on the picture and their
 * twins in the world share an index, and places can be carried over in either direction. Until a
 * world with a controller has been made, nothing is passed on.
 */
#include "game/levels/framework/toolkit/MirrorSelectAndDragController.hpp"

#include "engine/ui/Canvas.hpp"
#include "engine/ui/Hit.hpp"
#include "engine/ui/WorldPicture.hpp"

FIELDS(MirrorSelectAndDragController, rawImage, ReflectionObjects, ReflectAllPositions, ReflectPosition,
       ApplyReflectedPositionOfWorldObject, PickReflectionObject, DropReflectionObject)

void MirrorSelectAndDragController::InitializeTheWorld(Ref<SceneObject> threeDimensionalWorldGo, bool setParentItself) {
  // The copy stays inactive until its parent, camera target and picture are set, so it first wakes
  // with all of them in place.
  worldInstance = CopyInactive(threeDimensionalWorldGo, nullptr);
  worldController = worldInstance->Get<ThreeDimWorldControllerBase>();
  if (setParentItself) worldInstance->SetParent(object, Keep::World);
  if (worldController) ShowWorld(worldController->cam);
  else LogOf(object).Error("The world \"" + worldInstance->name + "\" has no controller");
  worldInstance->SetActive(true);
}

void MirrorSelectAndDragController::ShowWorld(Ref<Camera> camera) {
  if (!rawImage || !camera) return;
  Vector2 size = rawImage->object->Size();
  // A target that the camera already has is kept with its own size.
  if (!camera->target) camera->target = New<RenderTexture>(size.x, size.y);
  rawImage->texture = camera->target;
  if (auto picture = rawImage.As<WorldPicture>()) picture->camera = camera;
}

Vector2 MirrorSelectAndDragController::RescaleFingerPosition(const Ref<Finger>& finger) const {
  Vector2 local, size = object->Size();
  ScreenToLocal(*object, finger->position, local);
  // A finger 100 to the right of the pivot of a picture 400 wide gives x = 0.25.
  return {local.x / size.x, local.y / size.y};
}

void MirrorSelectAndDragController::ReflectAllPositions() {
  for (int i = 0; i < ReflectionObjects.Count(); ++i) ReflectPosition(i);
}

void MirrorSelectAndDragController::PutBackReflectionObjects() {
  // The places are noted in OnStarted, by index, so ReflectionObjects must keep its order and must
  // not get shorter afterwards.
  for (int i = 0; i < firstPlaces.Count(); ++i) ReflectionObjects[i]->anchoredPosition = firstPlaces[i];
  ReflectAllPositions();
}

void MirrorSelectAndDragController::ReflectPosition(int index) {
  if (index < 0 || index >= ReflectionObjects.Count() || !worldController) return;
  Vector2 place = ReflectionObjects[index]->LocalPosition(), size = object->Size();
  worldController->ReflectPosition(index, {place.x / size.x, place.y / size.y});
}

void MirrorSelectAndDragController::ApplyReflectedPositionOfWorldObject(int reflectionIndex) {
  if (reflectionIndex < 0 || reflectionIndex >= ReflectionObjects.Count() || !worldController) return;
  // The reverse of ReflectPosition: a fraction of 0.25 on a picture 400 wide becomes 100.
  ReflectionObjects[reflectionIndex]->SetLocalPosition(worldController->GetReflectedPosition(reflectionIndex) *
                                                       object->Size());
}

void MirrorSelectAndDragController::OnStarted() {
  SingleTouchController::OnStarted();
  for (auto& thing : ReflectionObjects) firstPlaces.Add(thing->anchoredPosition);
  ReflectAllPositions();
}

void MirrorSelectAndDragController::OnFrame() {
  if (!worldController) return;
  if (currentFinger) worldController->OnFingerDrag(RescaleFingerPosition(currentFinger));
  for (int index : picked) ReflectPosition(index);
}

// A button in front of the world, such as the one for a new start, is not meant for the world.
void MirrorSelectAndDragController::HandleFingerDown(Ref<Finger> finger) {
  auto hits = HitTest(finger->position);
  if (!hits.empty() && hits[0]->object->GetUp<Button>()) return;
  SingleTouchController::HandleFingerDown(finger);
  // The base may turn the finger down, so only one that has become the current finger reaches the
  // world. If it replaces another, the base has already called HandleFingerUp for that one, and
  // the world hears of the release before the new press.
  if (finger == currentFinger && worldController) worldController->OnFingerDown(RescaleFingerPosition(finger));
}

void MirrorSelectAndDragController::HandleFingerUp(Ref<Finger> finger) {
  // This must be asked before the base is called, which clears currentFinger.
  if (finger != currentFinger) return;
  SingleTouchController::HandleFingerUp(finger);
  if (worldController) worldController->OnFingerUp();
}

void MirrorSelectAndDragController::Dispose() {
  // The picture lets go of the texture before the world behind it is destroyed.
  if (rawImage) rawImage->texture = nullptr;
  if (worldController) worldController->Dispose();
  if (worldInstance) Destroy(worldInstance);
}
