#pragma once
#include "game/levels/framework/toolkit/TouchQueue.hpp"
#include "game/minigames/tapaway/TapItemBehaviour.hpp"
#include "game/minigames/worlds/TallWorld.hpp"

class TapAwayCellManager;
class TapAwayUI;

namespace TapAway {
inline const std::string ItemTag = "TapAway_TapItem", SawControllerTag = "TapAway_SawController",
                         SawTag = "TapAway_Saw";
}

// Blocks on a grid, each tapped away in the direction of its arrow, in no more than some moves.
class TapAwayGameController : public TallWorldController {
 public:
  void ReStart();
  void FailGame();
  void FinishGame();
  // Won when no block is left. Without moves what still flies may reach the border first.
  void CheckGameState();
  void RemoveTapItem(Ref<TapItemBehaviour> item);
  int GetRemainingTapCount() const { return _remainingMove; }
  void SetCellManager(Ref<TapAwayCellManager> manager);

  void OnCreated() override;
  void OnStarted() override { StartCooldown(1); }
  void OnFrame() override;
  void OnFingerDown(Vector2 position) override;

 private:
  void Take(Ref<SceneObject> touched);
  void Grumble(Ref<SceneObject> machine);
  Routine Tap(Ref<TapItemBehaviour> item);
  bool HasObstacle(const TapItemBehaviour& item);
  void CheckCounts();
  void ShowMoves();

  int tapItemCount = 0, startMoveCount = 0;
  List<Ref<TapItemBehaviour>> itemList;
  int globalThrowForce = 20;
  Ref<TapItemBehaviour> tapItemTemplate;
  Ref<TapAwayUI> _gameUI;
  Ref<TapAwayCellManager> _manager;
  List<TapItemInfo> _itemBackupList;
  TouchQueue<Ref<SceneObject>> _tapped;
  Ref<SceneObject> _taken;  // the last one of them
  int _remainingMove = 0;
  bool _lastCheckDone = false;
  bool isFinished = false;
  Handle lastCheck;

  COMPONENT(TapAwayGameController, TallWorldController)
};
