/*
 * Shows a copied world through a texture on a picture in the canvas, and carries the pointer's
 * places on that picture into the world. SimpleSingleTouchController turns screen places into
 * fractions of its own rect, MirrorController hands them to the WorldController on the copy, and
 * that one turns them into places on the ground. CanvasCellController holds the copy and the
 * texture, makes both in Initialize and gives both up when it is destroyed. The copy has to exist
 * before the texture is handed out, because the camera that draws into it sits on the copy.
 */
#include "game/levels/framework/toolkit/CanvasCellController.hpp"

#include "engine/ui/Canvas.hpp"
#include "engine/ui/WorldPicture.hpp"
#include "game/levels/framework/toolkit/SingleTouchController.hpp"

namespace WorldToCanvasModule {

FIELDS(WorldController)
FIELDS(SimpleSingleTouchController)
FIELDS(MirrorController, _rawImage)
FIELDS(CanvasCellController, _worldObject, _mirror, _setWorldParentToCell, Initialize)

void WorldController::Initialize(Ref<RenderTexture> renderTexture) {
  auto camera = object->Get<Camera>();
  if (!camera) return LogOf(object).Error("Cam is null");
  // One number serves both axes, since _scale widens x by the shape of the texture: 800 by 400
  // gives {2, 1}. A texture without height would divide by zero, so _scale then stays as it was.
  _viewportLimits = {camera->orthographicSize, camera->orthographicSize};
  camera->target = renderTexture;
  if (renderTexture && renderTexture->Height() > 0)
    _scale = {static_cast<float>(renderTexture->Width()) / static_cast<float>(renderTexture->Height()), 1};
}

void WorldController::ReleaseResources() {
  if (auto camera = object->Get<Camera>()) camera->target = nullptr;
}

void WorldController::TranslateInput(Vector2 fingerPosition) {
  ViewportTouchPosition = fingerPosition + Vector2{0.5f, 0.5f};
  // With an orthographicSize of 5 and a texture of 800 by 400, the finger at (0.25, -0.5) gives x
  // = 0.25 * 5 * 2 * 2 = 5 and z = -0.5 * 5 * 1 * 2 = -5. The camera's own position isn't added.
  Vector2 place = fingerPosition * _viewportLimits * _scale * 2;
  TranslatedTouchPosition = {place.x, 0, place.y};
  // Reads ViewportTouchPosition, so that has to be set first.
  IsInputInsideLimits = IsObjectInsideLimits();
}

bool WorldController::IsObjectInsideLimits() const {
  auto [x, y] = ViewportTouchPosition;
  return 0 < x && x < 1 && 0 < y && y < 1;
}

void SimpleSingleTouchController::OnStarted() {
  canvas = Canvas::Of(object);
  if (!canvas) LogOf(object).Error("SimpleSingleTouchController only works under Canvas Hierarchy!");
}

void SimpleSingleTouchController::OnFrame() {
  if (!canvas) return;
  auto touches = Pointer::Touches();
  // New fingers are offered before the touch is read, so one that takes over is already followed
  // in this frame.
  for (auto& touch : touches)
    if (touch->age == 0) GiveWayTo(touch);
  if (Pointer::hasMouse ? Pointer::isHeld : touches.Contains(_finger)) {
    _screenPosition = Pointer::hasMouse ? Pointer::position : _finger->position;
    // What lies in front is asked for until the stroke begins, and the answer sticks: a press that
    // began elsewhere can't slide onto the picture, while a stroke under way may pass beneath
    // other things.
    if (!_isTouchOn) isElsewhere |= ScreenLocationUtility::IsCovered(*object, _screenPosition);
    if (isElsewhere) return;
    Vector2 local = RescaleTouchPosition(_screenPosition);
    // The first frame of a touch sends down and then drag, both with the same place.
    if (!std::exchange(_isTouchOn, true)) HandleFingerDown(local);
    HandleFingerDrag(local);
    return;
  }
  isElsewhere = false;
  LetGo();
}

// A finger that only rests on the screen gives way to the next one; no further finger spoils a stroke.
void SimpleSingleTouchController::GiveWayTo(const Ref<Finger>& next) {
  if (Pointer::hasMouse || (_isTouchOn && _finger->Travel().Length() > Touch::TapDistance)) return;
  if (ScreenLocationUtility::IsCovered(*object, next->position)) return;
  // The old stroke gets its up before _finger changes, so the world sees no second down without an
  // up between them.
  LetGo();
  _finger = next;
  isElsewhere = false;
}

void SimpleSingleTouchController::LetGo() {
  // The exchange gives one up for each down, however often this is called. The finger may be gone
  // by now, hence the remembered place.
  if (std::exchange(_isTouchOn, false)) HandleFingerUp(RescaleTouchPosition(_screenPosition));
}

Vector2 SimpleSingleTouchController::RescaleTouchPosition(Vector2 position) const {
  Vector2 local, size = object->Size();
  ScreenToLocal(*object, position, local, canvas->mode == CanvasMode::Camera ? canvas->camera : nullptr);
  // In a rect of 400 by 200 the local place (100, -50) becomes (0.25, -0.25).
  return {local.x / size.x, local.y / size.y};
}

void MirrorController::InitializeTheWorld(Ref<SceneObject> threeDimensionalWorldGo, bool setParentItself) {
  // The copy stays inactive until it has its parent, so that nothing in it wakes in the wrong
  // place of the scene.
  WorldInstance = CopyInactive(threeDimensionalWorldGo, nullptr);
  worldController = WorldInstance->Get<WorldController>();
  if (setParentItself) WorldInstance->SetParent(object, Keep::World);
  WorldInstance->SetActive(true);
}

Ref<RawImage> MirrorController::Picture() {
  if (!_rawImage) _rawImage = object->Get<RawImage>();
  return _rawImage;
}

void MirrorController::HandleFingerDrag(Vector2 localScreenPosition) {
  // Until InitializeTheWorld has run there is no world, and touches are dropped.
  if (worldController) worldController->OnFingerDrag(localScreenPosition);
}
void MirrorController::HandleFingerDown(Vector2 localScreenPosition) {
  if (worldController) worldController->OnFingerDown(localScreenPosition);
}
void MirrorController::HandleFingerUp(Vector2) {
  if (worldController) worldController->OnFingerUp();
}

void CanvasCellController::Initialize() {
  // Has to come before the old copy is destroyed, because it still takes the texture off that
  // copy's camera.
  ReleaseRenderTextures();
  if (worldInstance) Destroy(worldInstance);
  _mirror->InitializeTheWorld(_worldObject->object, _setWorldParentToCell);
  worldInstance = _mirror->WorldInstance;
  worldInstance->sleepsWith = object;
  worldController = _mirror->worldController;
  // Each copy brings delegates of its own, so they are joined again each time.
  worldController->OnSuccessDelegate.Add(this, &CanvasCellController::OnSuccess);
  worldController->OnFailureDelegate.Add(this, &CanvasCellController::OnFailure);
  CreateRenderTextures(_mirror->object->Size());
}

void CanvasCellController::CreateRenderTextures(Vector2 size) {
  auto texture = New<RenderTexture>(size.x, size.y);
  auto picture = _mirror->Picture();
  picture->texture = texture;
  if (auto world = picture.As<WorldPicture>()) world->camera = worldInstance->Get<Camera>();
  worldController->Initialize(texture);
}

void CanvasCellController::ReleaseRenderTextures() {
  auto picture = _mirror ? _mirror->Picture() : nullptr;
  if (!picture) return;
  // Picture and camera both let go of the texture before it is released, so neither draws with a
  // dead one. A picture of another kind is merely taken off.
  auto texture = std::exchange(picture->texture, nullptr).As<RenderTexture>();
  if (worldController) worldController->ReleaseResources();
  if (texture) texture->Release();
}

void CanvasCellController::OnValidate() {
  GameCellManager::OnValidate();
  if (!_mirror) _mirror = object->GetDown<MirrorController>(WithInactive);
  if (!_mirror) LogOf(object).Error("Mirror is missing");
}

void CanvasCellController::OnCreated() {
  GameCellManager::OnCreated();
  // Without a template nothing is made here; Initialize can still be called later.
  if (_worldObject) Initialize();
}

void CanvasCellController::OnEnabled() {
  GameCellManager::OnEnabled();
  ShowWorld(true);
}

void CanvasCellController::OnDisabled() {
  GameCellManager::OnDisabled();
  ShowWorld(false);
}

void CanvasCellController::ShowWorld(bool on) {
  // A copy below the cell goes to sleep with it anyway; one that stands apart has to be switched
  // by hand. OnEnabled may also come while there is no copy yet.
  if (!_setWorldParentToCell && worldInstance) worldInstance->SetActive(on);
}

void CanvasCellController::OnDestroyed() {
  ReleaseRenderTextures();
  if (worldInstance) Destroy(worldInstance);
}

}  // namespace WorldToCanvasModule
