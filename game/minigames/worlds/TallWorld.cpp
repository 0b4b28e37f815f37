/*
 * Draws a game's world into a texture through the controller's camera and shows that texture in
 * the level's mirror image. The controller turns finger positions on the picture into places in
 * the world. ReleaseResources undoes both links before it lets the texture go.
 */
#include "game/minigames/worlds/TallWorld.hpp"

#include "engine/time/Time.hpp"

FIELDS(TallWorldController, cameraWidth, scale)
FIELDS(TallWorldCellManager, Reset)

void TallWorldController::OnCreated() { ViewportLimits = {cameraWidth / 2, cameraWidth / 2}; }

void TallWorldController::TranslateInput(Vector2 fingerPosition) {
  ViewportTouchPosition = fingerPosition + Vector2{0.5f, 0.5f};
  // With the default width 5 and scale 1.33, a finger at x 0.5 lands at 0.5 * 2.5 * 1.33 * 2 =
  // 3.325, which is HalfView().x.
  TranslatedTouchPosition = fingerPosition * ViewportLimits * scale * 2;
  IsInputInsideLimits = IsObjectInsideLimits(TranslatedTouchPosition, 1);
}

void TallWorldController::StartCooldown(float seconds) { _cooldownEndTimeStamp = Time::now + seconds; }
bool TallWorldController::IsCoolDownEnded() const { return Time::now > _cooldownEndTimeStamp; }

void TallWorldCellManager::OnCreated() {
  constexpr float Width = 1024, Height = 1536;
  setWorldParentToCell = false;
  ThreeDimWorldBaseCellManager::OnCreated();
  if (!worldController || !worldController->cam) return;
  renderTexture = New<RenderTexture>(Width, Height);
  worldController->cam->target = renderTexture;
  mirrorController->rawImage->texture = renderTexture;
}

void TallWorldCellManager::ReleaseResources() {
  if (!renderTexture) return;
  if (mirrorController && mirrorController->rawImage) mirrorController->rawImage->texture = nullptr;
  if (worldController && worldController->cam) worldController->cam->target = nullptr;
  // The field is emptied here, so a second call returns at the top.
  std::exchange(renderTexture, nullptr)->Release();
}
