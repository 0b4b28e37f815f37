#include "game/meta/MainScreenController.hpp"

#include "game/levels/framework/GameManager.hpp"

namespace Core::UI {

FIELDS(MainScreenView, playButton)
FIELDS(MainScreenController)

using Managers::ProfileManager;

void MainScreenController::AddHandlers() {
  view->playButton->click.Add(
      this, [] { Managers::GameManager::OnMapButtonClick(ProfileManager::Instance()->Get<int>("LevelIndex")); });
}

void MainScreenController::PassLevel(int levelId, bool) {
  ProfileManager::Instance()->Set("LevelIndex", levelId + 1);
  MapController::AfterNewLevelOpened.Raise();
}

}  // namespace Core::UI
