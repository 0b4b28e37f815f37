#pragma once
#include "engine/text/Text.hpp"
#include "game/meta/MapController.hpp"

namespace Core::UI {

// The buttons over the map. Any of them may be missing.
class MainScreenView : public Standalone<EmptyView> {
 public:
  Ref<Button> playButton, settingsButton, shopButton;
  Ref<TextGraphic> _coinText, levelText;

  void OnCreated() override;

 private:
  void ShowProfile();

  COMPONENT(MainScreenView, Standalone<EmptyView>)
};

// The home screen: the map, and the ways to everything else. What a button opens is decided by who listens.
class MainScreenController : public ViewController<MainScreenView> {
 public:
  Event<> OnSettingsButtonClick, OnShopButtonClick, OnDailyMissedRewardButtonClick, OnSpecialLevelButtonClick,
      OnNightmareSpecialLevelButtonClick, OnChallengeLevelButtonClick, OnDailyChallengeLevelButtonClick,
      OnTraumaOpenButtonClick, OnTraumaTestResultButtonClick, OnTriviaRushButtonClick;

  void SetInputLock(bool on) { view->SetInputLock(on); }
  Ref<MapController> Map() const { return _map; }

  void PassLevel(int levelId, bool isSkipped) { _map->PassLevel(levelId, isSkipped); }
  void UpdateMap() { _map->UpdateMapPieces(); }
  void RefreshButtonGift(int levelId);
  void RefreshButtonLuckyWheel(int levelId);

  void Initialize() override;
  void AddHandlers() override;
  void Open() override;
  void Close() override;

 private:
  void OpenMap();
  void OnMapButtonClick(int levelNo);
  void OnCharacterButtonClick(Ref<Sprite> sprite, const std::string& info);

  Ref<MapController> _map;
  bool _isMapInitialized = false;

  COMPONENT(MainScreenController, ViewController<MainScreenView>)
};

}  // namespace Core::UI
