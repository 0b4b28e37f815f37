/*
 * Passes map clicks on to LevelManager and holds an imported profile until the map is in front.
 * OnCreated sets the instance that imports are handed to, and OnFrame starts the update once the
 * head state is Main.
 */
#include "game/levels/framework/GameManager.hpp"

#include "game/foundation/DateTimeUtility.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/ui/UIManager.hpp"

namespace Core::Managers {

FIELDS(GameManager)

Date GameManager::Now() { return PellucorGames::Jorbitt::Utilities::DateTimeUtility::Now(); }

void GameManager::OnCreated() {
  instance = this;
  OnReady.Raise();
  IsReady = true;
}

void GameManager::OnStarted() {
  if (auto ui = UI::UIManager::Instance()) ui->ReturnToMap();
}

void GameManager::OnUserImportFromCloud(std::shared_ptr<UserModel> importedUser) {
  // An import that comes before the first instance exists is dropped.
  if (instance) instance->profileUpdateHelper.TriggerProfileUpdate(std::move(importedUser));
}

void GameManager::OnMapButtonClick(int levelNo) { LevelManager::PlayLevel(levelNo); }

// Never under a level that is being played.
void GameManager::OnFrame() {
  bool isOnMap = UI::UIManager::CurrentHeadState() == HeadGuiState::Main;
  if (isOnMap && profileUpdateHelper.IsProfileUpdated) profileUpdateHelper.InitiatePhase();
}

}  // namespace Core::Managers
