#pragma once
#include "engine/ui/Widgets.hpp"
#include "game/ui/framework/Controller.hpp"

namespace Core::UI {

using namespace PellucorGames::WexmoorCore;

class MainScreenView : public Standalone<EmptyView> {
 public:
  Ref<Button> playButton;

  COMPONENT(MainScreenView, Standalone<EmptyView>)
};

// Tells when the player has come to the next level on the map.
class MapController {
 public:
  static inline Event<> AfterNewLevelOpened;
};

// The home screen. What a button opens is decided by who listens.
class MainScreenController : public ViewController<MainScreenView> {
 public:
  Event<> OnSettingsButtonClick, OnShopButtonClick, OnDailyMissedRewardButtonClick, OnSpecialLevelButtonClick,
      OnNightmareSpecialLevelButtonClick, OnChallengeLevelButtonClick, OnDailyChallengeLevelButtonClick,
      OnTraumaOpenButtonClick, OnTraumaTestResultButtonClick, OnTriviaRushButtonClick;

  void SetInputLock(bool on) { view->SetInputLock(on); }
  void PassLevel(int levelId, bool isSkipped);
  // There is no map yet.
  void UpdateMap() {}
  void RefreshButtonGift(int levelIndex) { (void)levelIndex; }
  void RefreshButtonLuckyWheel(int levelIndex) { (void)levelIndex; }
  void AddHandlers() override;

  COMPONENT(MainScreenController, ViewController<MainScreenView>)
};

}  // namespace Core::UI
