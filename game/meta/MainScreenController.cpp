#include "game/meta/MainScreenController.hpp"

#include "game/startup/LocalizationManager.hpp"
#include "game/startup/profile/ProfileManager.hpp"
#include "game/ui/UIManager.hpp"

namespace Core::UI {

FIELDS(MainScreenView, levelText, coinText, playButton)
FIELDS(MainScreenController)

using Managers::ProfileManager;

void MainScreenView::AddHandlers() {
  ProfileManager::Instance()->WhenReady([self = Ref<MainScreenView>(this)] {
    if (!self || !self->IsBound()) return;
    auto profile = ProfileManager::Instance();
    profile->Subscribe("Coin", self, [text = self->coinText](bool, const Value& coins) {
      if (text) text->text = coins.ToText();
    });
    profile->Subscribe("LevelIndex", self, [text = self->levelText](bool, const Value& level) {
      if (text) text->text = Managers::LocalizationManager::Instance()->LocalizedLevelText(level.ToText());
    });
  });
}

void MainScreenView::RemoveHandlers() { ProfileManager::Instance()->UnsubscribeAll(this); }

// There are no levels yet.
void MainScreenController::AddHandlers() {
  view->playButton->click.Add(this, [] { UIManager::Instance()->SetGuiState(GuiState::Missing); });
}

void MainScreenController::UpdateMap() {}

}  // namespace Core::UI
