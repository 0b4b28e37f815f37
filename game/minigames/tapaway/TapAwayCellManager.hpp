#pragma once
#include "game/minigames/tapaway/TapAwayGameController.hpp"

// Shows how many moves are left.
class TapAwayUI : public Component {
 public:
  void UpdateRemainingTapMoveCount();
  void OnStarted() override { UpdateRemainingTapMoveCount(); }

 private:
  Ref<RichText> remainingMoveText;
  Ref<TapAwayCellManager> tapAwayCellManager;

  COMPONENT(TapAwayUI, Component)
};

// The level around the blocks with arrows.
class TapAwayCellManager : public TallWorldCellManager {
 public:
  bool isChallengeLevel = true;  // there a lost attempt only begins anew
  Ref<TapAwayUI> tapAwayUI;

  Ref<TapAwayGameController> GetController() const { return _tapAwayController; }
  void Reset() override { _tapAwayController->ReStart(); }
  void OnCreated() override;
  void OnLocalizationChanged() override;

 private:
  Ref<TapAwayGameController> _tapAwayController;

  COMPONENT(TapAwayCellManager, TallWorldCellManager)
};
