#include "game/meta/MainScreenController.hpp"

#include "game/ui/UIManager.hpp"

namespace Core::UI {

FIELDS(MainScreenView, playButton)
FIELDS(MainScreenController)

// Levels are still to come, and the notice says so.
void MainScreenController::AddHandlers() {
  view->playButton->click.Add(this, [] { UIManager::Instance()->SetGuiState(GuiState::Missing); });
}

}  // namespace Core::UI
