/*
 * Fills one page of the map and keeps it in step with the player's profile. InitializeSubElements
 * gives levels and characters to the page's buttons and records in ButtonCache where each used
 * button stands, which is what the map scrolls by. Later updates walk that cache with a fresh
 * Progress, so buttons left without a level are not touched. Clicks are passed on to the page's
 * own events.
 */
#include "game/meta/MapPieceController.hpp"

#include "game/config/RemoteConfigManager.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/player/ProfileManager.hpp"

namespace Core::UI {

FIELDS(MapPieceView, ActiveMapButtons, ActiveCharacterButtons)
FIELDS(MapPieceController)

using Managers::LevelManager;
using Managers::ProfileManager;
using Managers::RemoteConfigManager;

namespace {

// How far the player has come.
struct Progress {
  // Until the profile is ready, level 1 counts as opened and current.
  int opened = 1, current = 1;
  // Points into the profile's user, so a Progress is made anew for each pass and not kept.
  const List<Models::Level>* skipped = nullptr;

  Progress() {
    auto profile = ProfileManager::Instance();
    if (!profile || !profile->IsReady()) return;
    auto& user = profile->CurrentUser();
    opened = user.OpenedLevel, current = user.LevelIndex, skipped = &user.SkippedLevels;
  }
  bool IsSkipped(int level) const {
    return skipped && std::any_of(skipped->begin(), skipped->end(), [&](auto& one) { return one.LN == level; });
  }
  void Show(MapButtonController& button) const {
    int level = button.LevelNo();
    // The current level comes before the opened ones. With 12 opened and 10 current, 11 and 12 are
    // active, 10 is marked as current and 13 is inactive.
    if (level == current) button.SetCurrent();
    else button.SetActive(opened >= level, IsSkipped(level));
  }
  void Show(MapCharacterButtonController& character) const {
    // A character shows once the opened level has gone past its index, or earlier if it was
    // unlocked already. With nothing unlocked the second half is false, so index 0 depends on the
    // level alone.
    character.SetActive(character.Index < LevelManager::GetCharacterIndex(opened) ||
                        (character.Index > 0 && character.Index <= UserModel::LastUnlockedProdigy().value_or(0)));
  }
  using UserModel = Models::UserModel;
};

// Levels 5, 10, 15 and so on.
bool HasGlow(int level) { return level % 5 == 0; }

}  // namespace

void MapPieceController::AddHandlers() {
  for (auto& button : view->ActiveMapButtons)
    button->OnEntryButtonClick.Add(this, [this](int level) { OnMapButtonClick.Raise(level); });
  for (auto& character : view->ActiveCharacterButtons)
    character->OnButtonClick.Add(
        this, [this](Ref<Sprite> picture, const std::string& info) { OnCharacterButtonClick.Raise(picture, info); });
  // Runs for closed pages too, so they are up to date when they open again.
  ProfileManager::OnUserUpdate.Add(this, &MapPieceController::UpdateSubElements);
}

void MapPieceController::FitIntoPage(Component& part, const char* complaint) {
  if (auto fitter = part.object->Get<Utility::SubContentFitter>()) fitter->Refresh();
  else LogOf(object).Error(complaint);
}

void MapPieceController::InitializeSubElements(int minLevelIndex, int maxPossibleLevelIndex,
                                               const List<Configs::MapCharacterInfo*>& characters,
                                               Ref<SceneObject> scrollableContainer) {
  Progress progress;
  int level = minLevelIndex;
  for (auto& button : view->ActiveMapButtons) {
    // The level stops counting here, so the rest of the buttons are hidden as well: starting at 16
    // with 18 as the last level, three buttons are used.
    if (level > maxPossibleLevelIndex) {
      button->object->SetActive(false);
      continue;
    }
    Ref<Sprite> active, passive;
    if (LevelManager::TryGetSpecialMapButtonSprite(level, active, passive))
      button->SetSpecialSprite(active, passive, nullptr);
    button->Initialize(level, LevelManager::CheckGift(level), LevelManager::CheckLuckyWheel(level), HasGlow(level));
    progress.Show(*button);
    FitIntoPage(*button, "SubContentFitter is needed in MapButtons.");
    // Has to follow the fitting, which moves the button. The place is taken in the space of the
    // scrolled content, not of the page.
    Vector3 place = scrollableContainer->ToLocal(button->object->WorldPosition());
    ButtonCache.Set(level, {button, {place.x, place.y}});
    ++level;
  }
  for (int i = 0; i < view->ActiveCharacterButtons.Count(); ++i) {
    auto& slot = view->ActiveCharacterButtons[i];
    // With fewer characters than slots, the spare slots are fitted but get no character.
    if (i < characters.Count()) {
      slot->InitializeCharacter(*characters[i]);
      progress.Show(*slot);
    }
    FitIntoPage(*slot, "SubContentFitter is needed in MapCharacters.");
  }
  // Gifts may have been checked against settings that were not loaded yet, so they are checked
  // once more when those arrive.
  if (!RemoteConfigManager::IsReady())
    RemoteConfigManager::Instance()->WhenReady([self = Ref<MapPieceController>(this)] {
      if (self) self->UpdateGiftStates();
    });
}

// Those without a level stay hidden.
void MapPieceController::UpdateSubElements() {
  Progress progress;
  for (auto& [level, info] : ButtonCache) {
    info.Controller->Refresh(LevelManager::CheckGift(level), LevelManager::CheckLuckyWheel(level), HasGlow(level));
    progress.Show(*info.Controller);
  }
  for (auto& character : view->ActiveCharacterButtons) progress.Show(*character);
}

void MapPieceController::UpdateGiftStates() {
  for (auto& [level, info] : ButtonCache) info.Controller->SetIsGiftActive(LevelManager::CheckGift(level));
}

}  // namespace Core::UI
