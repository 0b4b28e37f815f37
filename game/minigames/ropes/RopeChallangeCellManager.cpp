#include "game/minigames/ropes/RopeChallangeDrawWorld.hpp"

using WorldToCanvasModule::CanvasCellController;

// Cut the right ropes, and only the ladies come down.
class RopeChallangeCellManager : public CanvasCellController {
 public:
  // The world begins anew by itself some time after a lost attempt, unless the player does it first.
  void ResetGame() override {
    if (HasWon() || !_ropeChallangeDrawWorld) return;
    CanvasCellController::ResetGame();
    retry.Stop();
    _ropeChallangeDrawWorld->StartRestart();
  }
  void HintPressed(const std::string&) override {
    if (HasWon() || !_ropeChallangeDrawWorld) return;
    retry.Stop();
    _ropeChallangeDrawWorld->StartHint();
  }

  void OnValidate() override {
    CanvasCellController::OnValidate();
    ExpectHintType(Core::HintType::RopeChallenge, "rope challenge");
  }
  void OnStarted() override {
    CanvasCellController::OnStarted();
    _ropeChallangeDrawWorld = worldController.As<RopeChallangeDrawWorld>();
    _ropeChallangeDrawWorld->OnGameFinished.Add(this, &RopeChallangeCellManager::RopeChallangeFinished);
  }

 private:
  void RopeChallangeFinished(bool isSuccess) {
    constexpr float EndPause = 1;
    if (isSuccess) return Win(EndPause);
    Failure();
    retry = Start(Retry());
  }
  Routine Retry() {
    constexpr float FightTime = 2;
    co_await Seconds{FightTime};
    retry = {};
    ResetGame();
  }

  Ref<RopeChallangeDrawWorld> _ropeChallangeDrawWorld;
  Handle retry;

  COMPONENT(RopeChallangeCellManager, CanvasCellController)
};
FIELDS(RopeChallangeCellManager)
