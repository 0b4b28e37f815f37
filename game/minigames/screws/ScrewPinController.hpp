#pragma once
#include "game/levels/framework/toolkit/FlatWorldController.hpp"
#include "game/minigames/screws/BoardController.hpp"

// The player takes a screw out and puts it into another hole, until nothing is left on the board.
class ScrewPinController : public FlatWorldController {
 public:
  void DisplayHint(int hintIndex) { _board->UnlockExtra(hintIndex, hintIndex > 0); }

  void OnFingerDown(Vector2 fingerPosition) override;
  void OnFingerUp() override;
  void OnEnabled() override;
  void OnFrame() override;

 private:
  void OpenLid(int hole, int hint, bool isRewarded);
  void Lift(int hole);
  void Put(int hole);
  void CheckWinConditions();

  Ref<BoardController> _board;
  Ref<SoundClip> _liftSound, _placeSound;
  bool _isScrewSelected = false;
  int _selectedScrewIndex = -1;
  int _pressedScrew = -1;  // under the finger since it went down
  float _checkTimer = 0.5f;
  bool _isFinalized = false;

  COMPONENT(ScrewPinController, FlatWorldController)
};
