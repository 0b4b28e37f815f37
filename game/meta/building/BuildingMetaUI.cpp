/*
 * Makes up the screen on which a place is built: the popup for missing hammers, the controller of
 * the shown map and the sliding frame around them. The controller waits for the map's template,
 * puts a copy on the panel and answers its events with speech, the popup, a fanfare and the button
 * that leads on. Advancing destroys that copy and asks BuildingMetaManager for the next template,
 * whose arrival shows the new map. The back key goes to the popup first and closes the screen only
 * if the popup was not open.
 */
#include "engine/animation/Tween.hpp"
#include "game/foundation/dreskel/AudioManager.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/levels/gameplay/GameScreenController.hpp"
#include "game/meta/MainScreenController.hpp"
#include "game/meta/building/BuildingMetaManager.hpp"
#include "game/player/ProfileManager.hpp"
#include "game/ui/UIManager.hpp"
#include "game/ui/popups/PopupViews.hpp"

namespace Core::UI {

using Managers::AudioManager;
using Managers::BuildingMetaManager;
using namespace Managers::BuildingMetaProgressData;
using Managers::SendBuildingEvent;

namespace {

constexpr const char* MUSIC_BLOCK_TAG = "BuildingMeta";
constexpr float SlideSeconds = 0.4f, ButtonPopsSeconds = 0.3f, AdvancePause = 0.5f, CompletedMusicSeconds = 5.5f,
                NewAreaMusicSeconds = 2;

// Silence below a fanfare. It ends even if the screen is gone.
void PlayWithoutMusic(const std::string& sound, float seconds) {
  AudioManager::Instance()->SetMusicBlock(MUSIC_BLOCK_TAG);
  AudioManager::Instance()->PlaySfx(sound);
  // NoOwner ties the timer to no component, which lets it outlast the screen. The audio manager is
  // fetched again because it may be gone by then.
  Later(NoOwner, seconds, [] {
    if (auto audio = AudioManager::Instance()) audio->RemoveMusicBlock(MUSIC_BLOCK_TAG);
  });
}

}  // namespace

// Sends a player without hammers to the next level.
class NotEnoughTokenPopupController : public BaseEmptyPopupView {
 public:
  void Open() override {
    BaseEmptyPopupView::Open();
    SendBuildingEvent("buildingMeta_ne");
  }
  void OnCloseClick() {
    WrapUpAndFinish([self = Ref<NotEnoughTokenPopupController>(this)] {
      SendBuildingEvent("buildingMeta_ne_xClick");
      self->Close();
    });
  }
  void OnPlayClick() {
    // The controller is searched upwards from the popup, so the screen that holds it is finished
    // before the level starts.
    UIManager::Finish(object->GetUp<Controller>());
    Managers::LevelManager::PlayLevel(Managers::ProfileManager::Instance()->Get<int>("OpenedLevel"));
    SendBuildingEvent("buildingMeta_ne_playClick");
  }

  COMPONENT(NotEnoughTokenPopupController, BaseEmptyPopupView)
};
FIELDS(NotEnoughTokenPopupController, OnCloseClick, OnPlayClick)

// Shows the place that is being built, and leads on to the next one.
class BuildingMetaController : public Component {
 public:
  void OnAdvanceMapButtonClicked() { Start(Advance()); }
  // Whether the key was meant for the popup.
  bool TakeBackKey() {
    if (!_notEnoughTokenPopupController->IsOpen) return false;
    _notEnoughTokenPopupController->OnCloseClick();
    return true;
  }

  void OnStarted() override {
    // A tester's request takes the same way as a map found complete in SetUp: it is marked and the
    // button appears, but no fanfare plays.
    BuildingMetaManager::Instance()->CompletionAsked.Add(this, &BuildingMetaController::OnCurrentMapCompleted);
    Start(SetUp());
  }
  void OnDisabled() override {
    if (auto audio = AudioManager::Instance()) audio->SetPlaceMusic("");
  }

 private:
  Routine SetUp() {
    auto manager = BuildingMetaManager::Instance();
    // The reference is missing during the first load and also while an advance still waits for the
    // next map.
    if (!manager->IsMapReferenceLoaded) co_await Until{[manager] { return manager->IsMapReferenceLoaded; }};
    ShowMap();
    // Steps are saved at the tap, so the screen may have been left before MapCompleted was raised.
    // This makes up for it: with a TaskCount of 15, 15 saved steps bring the button at once.
    if (GetMetaMapProgress(CurrentMapIndex()) >= manager->MapData->CurrentMap()->TaskCount) OnCurrentMapCompleted();
    SendBuildingEvent("buildingMeta");
  }

  void ShowMap() {
    auto manager = BuildingMetaManager::Instance();
    auto map = manager->MapData->CurrentMap();
    shownIndex = CurrentMapIndex();
    _currentMap = Copy(manager->GetCurrentMapReference(), _panelHolder);
    _currentMap->object->SetSiblingIndex(0);
    // The events belong to the copy, so they have to be connected again for each map that is
    // shown.
    _currentMap->TaskFailed.Add(this, [this] {
      _speech->SetActive(false);
      _notEnoughTokenPopupController->Open();
    });
    _currentMap->BuilderSpeaks.Add(this, &BuildingMetaController::Say);
    _currentMap->MapCompleted.Add(this, &BuildingMetaController::OnMapCompleted);
    _currentMap->PrepareMap(map->Cost, map->TaskCount);
    _mapName->SetKey(map->Name);
    AudioManager::Instance()->SetPlaceMusic(map->Music);
  }

  void Say(const std::string& key) {
    _words->SetKey(key);
    // Switching it off first makes it go through enabling again, even if an earlier text is still
    // on show.
    _speech->SetActive(false);
    _speech->SetActive(true);
  }

  void OnMapCompleted() {
    PlayWithoutMusic("BuildingAreaCompleted", CompletedMusicSeconds);
    _areaCompleteFx->SetActive(true);
    OnCurrentMapCompleted();
  }
  void OnCurrentMapCompleted() {
    // Has to be stored before the next line, because LoadNextMapReference does nothing for a map
    // that is not marked as completed.
    SetMapCompleted(CurrentMapIndex(), true);
    auto manager = BuildingMetaManager::Instance();
    manager->LoadNextMapReference();
    // The table alone decides here, as the template may still be loading. If that load fails,
    // OnMapReferenceAdvanced shows the other button later.
    PopIn(manager->MapData->IsNextMapAvailable() ? _advanceMapButton : _comingSoonButton);
  }
  static void PopIn(Ref<Button> button) {
    // Advance leaves the button locked, inactive and shrunk to 0, so all three have to be undone
    // before it can be used again.
    button->interactable = true;
    button->object->SetActive(true);
    button->object->localScale = {};
    Tweens::Scale(button->object, 1, ButtonPopsSeconds)->SetEase(Ease::OutBack);
  }

  Routine Advance() {
    _closeButton->SetActive(false);
    // Locked at once, since another tap during the pause would start a second Advance.
    _advanceMapButton->interactable = false;
    _areaCompleteFx->SetActive(false);
    _newAreaFx->SetActive(false);
    _newAreaFx->SetActive(true);
    PlayWithoutMusic("BuildingNewArea", NewAreaMusicSeconds);
    Tweens::Scale(_advanceMapButton->object, 0, ButtonPopsSeconds)->SetEase(Ease::InSine);
    // The pause of 0.5 seconds outlasts the 0.3 of the shrinking button, so it has vanished by the
    // time it is deactivated.
    co_await Seconds{AdvancePause};
    _advanceMapButton->object->SetActive(false);
    _closeButton->SetActive(true);
    _speech->SetActive(false);
    Destroy(_currentMap->object);
    auto manager = BuildingMetaManager::Instance();
    // Removing the old handler first keeps it at one however many maps are advanced; two would
    // show the new map twice. It is added before AdvanceMapReference, which may raise the event at
    // once.
    manager->MapReferenceAdvanced.RemoveAll(this);
    manager->MapReferenceAdvanced.Add(this, &BuildingMetaController::OnMapReferenceAdvanced);
    manager->AdvanceMapReference();
  }
  void OnMapReferenceAdvanced() {
    // Has to be compared before ShowMap, which overwrites shownIndex.
    bool isNew = CurrentMapIndex() != shownIndex;
    ShowMap();
    if (!isNew) PopIn(_comingSoonButton);  // the next map could not be loaded
  }

  Ref<NotEnoughTokenPopupController> _notEnoughTokenPopupController;
  Ref<Button> _advanceMapButton, _comingSoonButton;
  Ref<LocalizedText> _mapName, _words;
  Ref<SceneObject> _panelHolder, _closeButton, _newAreaFx, _areaCompleteFx, _speech;
  Ref<BuildingMap> _currentMap;
  int shownIndex = 0;

  COMPONENT(BuildingMetaController, Component)
};
FIELDS(BuildingMetaController, _notEnoughTokenPopupController, _advanceMapButton, _comingSoonButton, _mapName, _words,
       _panelHolder, _closeButton, _newAreaFx, _areaCompleteFx, _speech, OnAdvanceMapButtonClicked)

// The building screen. It slides in over the home screen from the right.
class BuildingMetaUI : public Controller {
 public:
  void Initialize() override {}
  void AddHandlers() override { UIManager::WhenBackIsPressed(this, &BuildingMetaUI::OnBackKey); }
  void Open() override {
    Controller::Open();
    // The home screen stays open until the slide has covered it. On the way out it is opened
    // before the slide, so that it is there to be uncovered.
    Slide(true, [] { UIManager::Instance()->MainScreen()->Close(); });
  }
  void OnCloseButtonClicked() {
    // The back key comes here as well, and a second slide must not start while one is running.
    if (isSliding) return;
    UIManager::Instance()->MainScreen()->Open();
    Slide(false, [this] {
      SendBuildingEvent("buildingMeta_exitClick");
      UIManager::Finish(this);
    });
  }
  // A tab of the footer may have closed it meanwhile.
  void RemoveHandlers() override {
    // If the screen goes in the middle of a slide, the lock on the other two screens must not
    // depend on the tween reaching its end.
    if (isSliding && UIManager::Instance()) SetInputLock(false);
  }

 private:
  void OnBackKey() {
    if (!_buildingMetaController->TakeBackKey()) OnCloseButtonClicked();
  }

  void Slide(bool isIn, std::function<void()> then) {
    // Anchors are fractions of the parent's width. Coming in, the screen moves from 1 to 2, just
    // beyond the right edge, to 0 to 1, which fills the parent; going out runs the other way.
    float from = isIn ? 1 : 0, to = 1 - from;
    object->anchorMin = {from, 0}, object->anchorMax = {from + 1, 1};
    SetInputLock(true);
    Tweens::Anchors(object, {to, 0}, {to + 1, 1}, SlideSeconds)->OnComplete([this, then] {
      // Unlocked before the follow-up, which may close or finish a screen, so no slide counts as
      // running by then.
      SetInputLock(false);
      then();
    });
  }
  void SetInputLock(bool on) {
    isSliding = on;
    // The lock goes to the main and the game screen. This screen's own closing is held back by
    // isSliding instead.
    UIManager::Instance()->MainScreen()->SetInputLock(on);
    UIManager::Instance()->GameScreen()->SetInputLock(on);
  }

  Ref<BuildingMetaController> _buildingMetaController;
  bool isSliding = false;

  COMPONENT(BuildingMetaUI, Controller)
};
FIELDS(BuildingMetaUI, _buildingMetaController, OnCloseButtonClicked)

}  // namespace Core::UI
