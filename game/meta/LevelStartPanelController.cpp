/*
 * Fills the panel that stands before a level and lets the player start or leave. Initialize puts
 * in the next prodigy, the level number, the name and the map offer. The view turns its buttons
 * into events, and the controller answers them with Play and Exit. Exit also answers the back
 * button. While enabled, the panel writes its texts again after a change of language.
 */
#include "game/meta/LevelStartPanelController.hpp"

#include "game/foundation/glimmet/LocalizationUtility.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/levels/gameplay/GameScreenController.hpp"
#include "game/meta/MapConfigs.hpp"
#include "game/ui/LocalizationManager.hpp"
#include "game/ui/UIManager.hpp"
#include "game/ui/widgets/Relay.hpp"

namespace Core::UI {

FIELDS(LevelStartPanelView, LevelText, ProdigyImage, figure, nameText, playButton, exitButton, FreeItemButton,
       FooterArea)
FIELDS(LevelStartPanelController)

using Managers::LevelManager, Managers::LocalizationManager;
using PellucorGames::GlimmetModule::LocalizationUtility::FixRtlForRichText;

void LevelStartPanelView::AddHandlers() {
  Relay(playButton, *this, OnPlayClick);
  Relay(exitButton, *this, OnExitClick);
}
// Each relay made in AddHandlers needs its release here.
void LevelStartPanelView::RemoveHandlers() {
  Release(playButton, *this);
  Release(exitButton, *this);
}

void LevelStartPanelController::Initialize(Ref<Sprite> prodigySprite, int levelIndex) {
  view->figure->data = LevelManager::NextProdigy().Figure();
  view->figure->Initialize();
  // Only one of the two shows: with figure data the picture is emptied, without it the given
  // sprite is used.
  view->ProdigyImage->sprite = view->figure->data ? nullptr : prodigySprite;
  ShowLevel(levelIndex);
  ShowName();
  Show(view->FooterArea, UIManager::Instance()->IsFooterActive());
  view->FreeItemButton->ShowMapOffer();
}

void LevelStartPanelController::AddHandlers() {
  view->OnPlayClick.Add(this, &LevelStartPanelController::Play);
  view->OnExitClick.Add(this, &LevelStartPanelController::Exit);
  // The button listens to its own event, so the controller takes no part in opening the offer.
  view->FreeItemButton->OnButtonClick.Add(view->FreeItemButton, &FreeItemButtonController::OpenMapOffer);
  UIManager::WhenBackIsPressed(this, &LevelStartPanelController::Exit);
}

// The level is read at the tap, not kept from Initialize.
void LevelStartPanelController::Play() { LevelManager::PlayLevel(LevelManager::CurrentLevelNo, false); }

void LevelStartPanelController::Exit() {
  // This runs only when the view has wrapped up, so the panel stays until then. Input is unlocked
  // before the panel is finished.
  view->WrapUpAndFinish([self = Ref<Controller>(this)] {
    UIManager::Instance()->GameScreen()->SetInputLock(false);
    UIManager::Finish(self);
  });
}

void LevelStartPanelController::ShowLevel(int levelNo) {
  FixRtlForRichText(view->LevelText, LocalizationManager::Instance()->LocalizedLevelText(std::to_string(levelNo)));
}

void LevelStartPanelController::ShowName() {
  // The suffix makes the text key: an InfoCardKey of "a" looks up "a_name".
  view->nameText->SetText(LocalizationManager::Get(LevelManager::NextProdigy().InfoCardKey + "_name", ""));
}

void LevelStartPanelController::OnEnabled() {
  LocalizationManager::OnLanguageChange.Add(this, &LevelStartPanelController::OnLanguageChange);
}
void LevelStartPanelController::OnDisabled() {
  LocalizationManager::OnLanguageChange.Remove(this, &LevelStartPanelController::OnLanguageChange);
}
void LevelStartPanelController::OnLanguageChange() {
  ShowLevel(LevelManager::CurrentLevelNo);
  ShowName();
}

}  // namespace Core::UI
