/*
 * Declares the home screen as a model, a view and a controller. The model carries one flag, which
 * the controller sets and the view follows by subscription; the other button states are pushed
 * straight through the view's Show. The controller reaches into the view's public Refs to attach
 * its handlers, then offers its own events to the outside.
 */
#pragma once
#include "engine/text/Text.hpp"
#include "engine/ui/Layout.hpp"
#include "game/features/daily/DailyChallengeButtonController.hpp"
#include "game/features/promotion/MiniCrossPromoController.hpp"
#include "game/meta/FreeItemButtonController.hpp"
#include "game/meta/HeaderShopButtonController.hpp"
#include "game/meta/MainScreenFeatureButtonBehaviour.hpp"
#include "game/meta/MapController.hpp"
#include "game/player/UserModel.hpp"

namespace Core::UI {

class MainScreenModel : public BaseModel {
 public:
  // Setter and subscriber meet through this key, so both must use the constant.
  static constexpr const char* IsDailyMissedRewardReady = "IsDailyMissedRewardReady";
  // Starts as false, so the missed reward is not offered before Open has asked for it.
  void Initialize() override { Set(IsDailyMissedRewardReady, false); }
};

// The buttons over the map. Any of them may be missing.
class MainScreenView : public ModelView<MainScreenModel> {
 public:
  Ref<Button> playButton, settingsButton, shopButton, _specialLevelsButton, _luckyWheelButton, _nightmareLevelsButton,
      _dailyMissedRewardButton;
  Ref<HeaderShopButtonController> headerShopButton;
  Ref<MainScreenFeatureButtonBehaviour> ChallengeLevelsButton, TriviaRushButton;
  Ref<DailyChallengeButtonController> _dailyChallengeButton;
  Ref<SceneObject> _buildingMetaButton, _traumaTestButton, VerticalTraumaBar;
  Ref<FreeItemButtonController> FreeItemButton;

  // The columns at the sides follow in the next frame.
  void Show(Ref<Component> button, bool on) {
    // The check comes before button->object is touched, so a missing component is as harmless as a
    // missing object.
    if (button) Show(button->object, on);
  }
  void Show(Ref<SceneObject> button, bool on);

  void OnCreated() override;
  // Sorts the columns at once, without waiting for a first call of Show.
  void OnStarted() override { UpdateSpecialEventButtonLayout(); }

 protected:
  void AddHandlers() override;
  void RemoveHandlers() override;

 private:
  void OnIsDailyMissedRewardReadyUpdate(bool init, const Value& isReady);
  void ShowProfile();
  void ShowUser(const Models::UserModel& user);
  void UpdateSpecialEventButtonLayout();
  Routine UpdateLayoutInNextFrame();

  Ref<TextGraphic> _coinText, levelText;
  // The first ones of those that show stand at the right, the rest at the left.
  List<Ref<SceneObject>> _specialEventButtons;
  Ref<LayoutGroup> _rightSideLayoutGroup, _leftSideLayoutGroup;
  // Counts shown buttons, not list entries: with 5, the sixth one shown is the first at the left.
  int _layoutGroupLimit = 5;
  // The pending column update, kept so that a newer call of Show can stop it.
  Handle _layoutUpdateHandle;

  COMPONENT(MainScreenView, ModelView<MainScreenModel>)
};

// The home screen: the map, and the ways to everything else. What a button opens is decided by who listens.
class MainScreenController : public ModelController<MainScreenView> {
 public:
  Event<> OnSettingsButtonClick, OnShopButtonClick, OnDailyMissedRewardButtonClick, OnSpecialLevelButtonClick,
      OnNightmareSpecialLevelButtonClick, OnChallengeLevelButtonClick, OnDailyChallengeLevelButtonClick,
      OnTriviaRushButtonClick;

  void SetInputLock(bool on) { view->SetInputLock(on); }
  Ref<MapController> Map() const { return _map; }

  // This and the other calls that go to the map need _map, which Initialize fills if it was not
  // set before.
  void PassLevel(int levelId, bool isSkipped) { _map->PassLevel(levelId, isSkipped); }
  void UpdateMap() { _map->UpdateMapPieces(); }
  void RefreshButtonGift(int levelId);
  void RefreshButtonLuckyWheel(int levelId);

  void Initialize() override;
  void AddHandlers() override;
  void RemoveHandlers() override;
  void Open() override;
  void Close() override;

 private:
  void OpenMap();
  void UpdateRemoteParameters();
  void UpdateButtonElements();
  void ShowSelfTest();
  void SetFreeMapButton();
  void OnMissedRewardClick();
  void OnPlayButtonClick();
  void OnMapButtonClick(int levelNo);
  void OnCharacterButtonClick(Ref<Sprite> sprite, const std::string& info);

  Ref<MapController> _map;
  Ref<MiniCrossPromoController> miniCrossPromo;
  // Set by the first OpenMap and not reset by Close, so reopening does not configure the map
  // again.
  bool _isMapInitialized = false;

  COMPONENT(MainScreenController, ModelController<MainScreenView>)
};

}  // namespace Core::UI
