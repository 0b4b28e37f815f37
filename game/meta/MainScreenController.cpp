#include "game/meta/MainScreenController.hpp"

#include "game/levels/framework/GameManager.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/startup/LocalizationManager.hpp"
#include "game/ui/UIManager.hpp"

namespace Core::UI {

FIELDS(MainScreenView, playButton, settingsButton, shopButton, _coinText, levelText)
FIELDS(MainScreenController, _map)

using Managers::GameManager;
using Managers::LevelManager;
using Managers::LocalizationManager;
using Managers::ProfileManager;

// The view.

void MainScreenView::OnCreated() {
  Standalone::OnCreated();
  ProfileManager::OnUserUpdate.Add(this, &MainScreenView::ShowProfile);
  ProfileManager::Instance()->WhenReady([self = Ref<MainScreenView>(this)] {
    if (self) self->ShowProfile();
  });
}

void MainScreenView::ShowProfile() {
  auto& user = ProfileManager::Instance()->CurrentUser();
  if (_coinText) _coinText->SetText(std::to_string(user.Coin));
  if (levelText) levelText->SetText(LocalizationManager::Instance()->LocalizedLevelText(std::to_string(user.LevelIndex)));
}

// The controller.

void MainScreenController::Initialize() {
  if (!_map) _map = UIManager::Instance()->Map;
  ViewController::Initialize();
}

void MainScreenController::AddHandlers() {
  auto relay = [this](Ref<Button> button, Event<>& event) {
    if (button) button->click.Add(this, [&event] { event.Raise(); });
  };
  relay(view->settingsButton, OnSettingsButtonClick);
  relay(view->shopButton, OnShopButtonClick);
  if (view->playButton)
    view->playButton->click.Add(this, [this] {
      auto profile = ProfileManager::Instance();
      if (profile->IsReady()) OnMapButtonClick(profile->Get<int>("LevelIndex"));
    });
  _map->OnMapButtonClick.Add(this, &MainScreenController::OnMapButtonClick);
  _map->OnCharacterButtonClick.Add(this, &MainScreenController::OnCharacterButtonClick);
}

void MainScreenController::Open() {
  ViewController::Open();
  OpenMap();
}

void MainScreenController::OpenMap() {
  if (!std::exchange(_isMapInitialized, true)) {
    _map->object->SetActive(true);
    _map->ConfigureMap();
  }
  _map->Open();
}

void MainScreenController::Close() {
  ViewController::Close();
  _map->Close();
}

// The map.

void MainScreenController::OnMapButtonClick(int levelNo) {
  ProfileManager::Instance()->Set("LevelIndex", levelNo);
  _map->FocusOnLevel(levelNo, 0);
  GameManager::OnMapButtonClick(levelNo);
}

void MainScreenController::OnCharacterButtonClick(Ref<Sprite>, const std::string&) {
  UIManager::Instance()->SetGuiState(GuiState::Prodigy);
}

void MainScreenController::RefreshButtonGift(int levelId) {
  if (Ref<MapButtonController> button; _map->TryGetButton(levelId, button))
    button->SetIsGiftActive(LevelManager::CheckGift(levelId));
}
void MainScreenController::RefreshButtonLuckyWheel(int levelId) {
  if (Ref<MapButtonController> button; _map->TryGetButton(levelId, button))
    button->SetIsLuckyWheelActive(LevelManager::CheckLuckyWheel(levelId));
}

}  // namespace Core::UI
