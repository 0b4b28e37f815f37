/*
 * Opens the screen with the level hidden; a quarter of a second later the level is shown and the
 * level manager may activate it.
 */
#include "game/ui/gameplay/GameScreenController.hpp"

#include "game/levels/framework/LevelManager.hpp"

namespace Core::UI {

FIELDS(GameScreenView, levelContainer)
FIELDS(GameScreenController)

namespace {

constexpr float OpeningSeconds = 0.25f;

}  // namespace

void GameScreenController::Open() {
  ViewController::Open();
  LevelRoot()->SetActive(false);
  // Opened again within that time, the earlier wait must not fire too.
  opening.Stop();
  opening = LaterScaled(this, OpeningSeconds, [this] { EnterLevelWhenReady(); });
}

void GameScreenController::EnterLevelWhenReady() {
  LevelRoot()->SetActive(true);
  Managers::LevelManager::ActivateLevelWhenReady();
}

}  // namespace Core::UI
