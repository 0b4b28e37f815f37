/*
 * Runs the attempt to clear a board of blocks within a number of moves. OnFingerDown queues what
 * was touched, OnFrame hands it to Take when the pause is over, and Take pays the move and lets
 * Tap send the block off. Blocks report back through CheckGameState, which ends in FinishGame or
 * FailGame. ReStart rebuilds the board from the infos saved in OnCreated. SetCellManager has to
 * come before an attempt can end, because both endings use _manager.
 */
#include "game/minigames/tapaway/TapAwayGameController.hpp"

#include "engine/animation/Tween.hpp"
#include "engine/core/Needed.hpp"
#include "game/minigames/tapaway/TapAwayCellManager.hpp"
#include "game/minigames/worlds/Feel.hpp"

FIELDS(TapAwayGameController, tapItemCount, startMoveCount, itemList, globalThrowForce, (tapItemTemplate, Needed()))

void TapAwayGameController::OnCreated() {
  CheckCounts();
  _remainingMove = startMoveCount;
  TallWorldController::OnCreated();
  for (auto& item : itemList) {
    // Set before Info is taken, so that the blocks ReStart builds get the same force.
    item->SetThrowForce(globalThrowForce);
    _itemBackupList.Add(item->Info());
  }
}

void TapAwayGameController::CheckCounts() {
  if (tapItemCount != itemList.Count())
    LogOf(object).WarnFormat("TapAway: Tap Block Count: {0} is not equal to itemList count: {1} PLEASE CHECK",
                             tapItemCount, itemList.Count());
  if (startMoveCount >= tapItemCount) return;
  LogOf(object).WarnFormat("TapAway: {0} moves are too few for {1} blocks", startMoveCount, tapItemCount);
  // With 10 blocks, 8 moves become 11, while 10 moves stay 10.
  startMoveCount = tapItemCount + 1;
}

void TapAwayGameController::SetCellManager(Ref<TapAwayCellManager> manager) {
  _manager = manager, _gameUI = manager->tapAwayUI;
}

void TapAwayGameController::ShowMoves() {
  if (_gameUI) _gameUI->UpdateRemainingTapMoveCount();
}

// Each tap has a pause after it. One that is tapped twice is meant once.
void TapAwayGameController::OnFingerDown(Vector2 position) {
  TallWorldController::OnFingerDown(position);
  auto touched = PhysicsSpace2D::Of(this)->ColliderAt(TranslatedTouchPosition);
  // During the pause another block may be queued, but not the one just taken.
  if (!touched || _tapped.Contains(touched->object) || (!IsCoolDownEnded() && touched->object == _taken)) return;
  _tapped.Add(touched->object);
}

// Take starts a pause only for a block that will move. After anything else the loop goes straight
// on to the next tap.
void TapAwayGameController::OnFrame() {
  while (IsCoolDownEnded() && !_tapped.empty()) Take(_tapped.TakeNext());
}

void TapAwayGameController::Take(Ref<SceneObject> touched) {
  constexpr float Pause = 0.3f;
  if (!touched || _remainingMove <= 0 || isFinished) return;
  _taken = touched;
  // Paid before the kind is known, so a block already in flight costs a move too.
  --_remainingMove;
  if (auto item = touched->Get<TapItemBehaviour>(); item && !item->IsMoving()) {
    Start(Tap(item));
    StartCooldown(Pause);
    return;
  }
  Grumble(touched);
  ShowMoves();
  // It may have been the last one, with nothing in motion that would end the attempt.
  CheckGameState();
}

// What is no block goes nowhere, but the move is spent.
void TapAwayGameController::Grumble(Ref<SceneObject> machine) {
  constexpr float Angle = 4, Time = 0.3f;  // it must not reach the blocks beside it
  constexpr int Swings = 4;
  if (machine->Get<TapItemBehaviour>()) return;
  Feel::Sound("ClinkMetal");
  Tweens::PunchRotation(machine, {0, 0, Angle}, Time, Swings);
}

Routine TapAwayGameController::Tap(Ref<TapItemBehaviour> item) {
  constexpr float Delay = 0.1f;
  bool hasObstacle = HasObstacle(*item);
  ShowMoves();
  co_await Seconds{Delay};
  // ReStart may have destroyed the block during the wait.
  if (item) item->Move(hasObstacle, this);
}

bool TapAwayGameController::HasObstacle(const TapItemBehaviour& item) {
  // Resting blocks are put back first, so that a push does not falsify the comparison of rows and
  // columns.
  for (auto& other : itemList)
    if (!other->IsMoving()) other->SetItemToStablePosition();
  return std::any_of(itemList.begin(), itemList.end(), [&](auto& other) { return item.IsBlockedBy(*other); });
}

void TapAwayGameController::RemoveTapItem(Ref<TapItemBehaviour> item) {
  for (int i = itemList.Count() - 1; i >= 0; --i)
    if (itemList[i].Serial() == item.Serial()) return itemList.RemoveAt(i);
  LogOf(object).Warn("TapAway: Can not find item in the list Id:" + item->itemId);
}

// With moves left, an empty board wins at once. Without moves, three or more resting blocks lose
// at once. With two or fewer, even with none, one check follows after LastFlight, and then an
// empty list wins and anything else loses.
void TapAwayGameController::CheckGameState() {
  constexpr int MayStillGo = 2;
  constexpr float LastFlight = 1.51f;
  if (isFinished || (_remainingMove > 0 && !itemList.empty())) return;
  if (_remainingMove > 0) return FinishGame();
  auto resting = std::count_if(itemList.begin(), itemList.end(), [](auto& item) { return !item->IsMoving(); });
  if (resting > MayStillGo) return FailGame();
  if (_lastCheckDone) return itemList.empty() ? FinishGame() : FailGame();
  // Further calls do not put the pending check off.
  if (lastCheck.IsActive()) return;
  lastCheck = LaterScaled(this, LastFlight, [this] {
    _lastCheckDone = true;
    CheckGameState();
  });
}

void TapAwayGameController::FinishGame() {
  // Set first, so that blocks still reporting cannot end the attempt a second time.
  isFinished = true;
  _manager->NextStep();
}

void TapAwayGameController::FailGame() {
  if (!_manager->isChallengeLevel) _manager->Failure();
  ReStart();
}

// The blocks go without a word: an empty board with moves left would count as won.
void TapAwayGameController::ReStart() {
  // Otherwise the check of the old attempt would judge the new one.
  lastCheck.Stop();
  _tapped.clear();
  for (auto& item : itemList) Destroy(item->object);
  itemList.clear();
  for (auto& info : _itemBackupList) {
    auto item = CopyAt(tapItemTemplate->object, object, info.Position)->Get<TapItemBehaviour>();
    item->Initialize(info);
    itemList.Add(item);
  }
  _remainingMove = startMoveCount;
  _lastCheckDone = isFinished = false;
  ShowMoves();
}
