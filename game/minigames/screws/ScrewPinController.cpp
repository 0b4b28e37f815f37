/*
 * Turns touches on the board into screw moves and watches for the win. A press opens a lid, lifts
 * a screw, or puts the lifted one into the pressed hole; the release finishes a drag with the same
 * steps. Both share the selected screw and its hole number, which are set together on lifting and
 * cleared together after a successful carry. Once the win has been found, further touches move
 * nothing.
 */
#include "game/minigames/screws/ScrewPinController.hpp"

#include "engine/animation/Transition.hpp"
#include "engine/time/Time.hpp"
#include "game/ads/core/AdsManager.hpp"
#include "game/analytics/AnalyticsManager.hpp"
#include "game/foundation/UtilityExtensions.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/levels/gameplay/GameScreenController.hpp"
#include "game/ui/UIManager.hpp"

using Core::Managers::LevelManager;

FIELDS(ScrewPinController, _board, _liftSound, _placeSound)

void ScrewPinController::OnEnabled() { Core::Managers::AxonEvents::RewardedAdOpportunity(); }

void ScrewPinController::OnFingerDown(Vector2 fingerPosition) {
  FlatWorldController::OnFingerDown(fingerPosition);
  int hole, hint;
  bool isRewarded;
  // Cleared before the early returns, so a press that finds no screw can't start a drag on
  // release.
  _pressedScrew = -1;
  if (_isFinalized) return;
  if (!_board->TryGetHoleAt(TranslatedTouchPosition, hole, 2 * _board->HoleRadius()))
    return _board->ShowWhatHolds(TranslatedTouchPosition);
  auto name = std::to_string(hole);
  LogOf(*this).Info("Hole " + name + " has been retrieved.");
  if (_board->CheckHoleForHint(hole, isRewarded, hint)) return OpenLid(hole, hint, isRewarded);
  if (_board->IsScrewed(hole)) _pressedScrew = hole;
  if (!_isScrewSelected) return Lift(hole);
  // With one screw up, pressing another swaps them: carrying the first from its hole to the same
  // hole puts it back, then the pressed one is lifted.
  if (hole != _selectedScrewIndex && _board->IsScrewed(hole))
    return _board->CarryScrew(_selectedScrewIndex, _selectedScrewIndex), Lift(hole);
  PutInto(hole);
}

// A screw may also be dragged. The press has lifted it, or put it back if a tap had lifted it before.
void ScrewPinController::OnFingerUp() {
  FlatWorldController::OnFingerUp();
  int screw = std::exchange(_pressedScrew, -1), hole, hint;
  bool isRewarded;
  if (screw < 0 || _isFinalized) return;
  if (!_board->TryGetHoleAt(TranslatedTouchPosition, hole, 2 * _board->HoleRadius()) || hole == screw) return;
  // Pressing a lifted screw has put it back, so a drag from there needs it up again before it can
  // be placed.
  if (!_isScrewSelected) Lift(screw);
  if (_board->IsScrewed(hole) || _board->CheckHoleForHint(hole, isRewarded, hint)) return _board->Refuse(screw);
  PutInto(hole);
}

void ScrewPinController::PutInto(int hole) {
  if (hole != _selectedScrewIndex && !_board->CheckHoleIfEmpty(hole)) return _board->Refuse(_selectedScrewIndex);
  // A refused carry keeps the screw selected, so the player can try another hole.
  if (!_board->CarryScrew(_selectedScrewIndex, hole)) return;
  LogOf(*this).Info("Carried screw " + std::to_string(_selectedScrewIndex) + " to " + std::to_string(hole) + ".");
  _isScrewSelected = false, _selectedScrewIndex = -1;
  _board->ShowFreeHoles(false);
  Transitions::PlaySound(_placeSound);
}

void ScrewPinController::Lift(int hole) {
  auto name = std::to_string(hole);
  if (!_board->IsScrewed(hole)) {
    LogOf(*this).Info("Nothing to unscrew at " + name);
    return _board->ShowScrews();
  }
  _isScrewSelected = true, _selectedScrewIndex = hole;
  _board->Unscrew(hole);
  _board->ShowFreeHoles(true);
  Transitions::PlaySound(_liftSound);
  LogOf(*this).Info("Hole " + name + " has been selected.");
}

void ScrewPinController::OpenLid(int hole, int hint, bool isRewarded) {
  auto text = "Hole " + std::to_string(hole) + " has been selected to unlock hint in exchange of ";
  LogOf(*this).Info(text + (isRewarded ? "rewarded." : "regular hint system."));
  if (isRewarded) {
    // The question is copied now and the board isn't captured, since another board may be there
    // when the video ends.
    auto reward = [question = LevelManager::CurrentQuestionId, hint] { BoardController::Reward(question, hint); };
    Core::Managers::AdsManager::Instance()->WatchRewarded(reward, {}, Core::RwType::ScrewPintHintWithRv);
  } else if (auto screens = Core::UI::UIManager::Instance()) {
    screens->GameScreen()->UseHint();
  }
}

void ScrewPinController::OnFrame() {
  constexpr float CHECK_TIME = 0.5f;
  if (_isFinalized || (_checkTimer -= Time::dt) >= 0) return;
  _checkTimer = CHECK_TIME;
  CheckWinConditions();
}

void ScrewPinController::CheckWinConditions() {
  if (!_board->CheckIfAllBlocksUnscrewed()) return;
  // Set before the event, so the win is raised once and listeners meet a finished game.
  _isFinalized = true;
  OnSuccessDelegate.Raise();
}
