/*
 * Holds the rules of the number chain level around its board. Each block that joins the chain
 * makes the board raise OnChainGrown, which leads to the check for a win; the optional countdown
 * leads to a failure and, a second later, to a reset. Timer, board input and pending reset are
 * brought back together in ResetGame.
 */
#include "engine/core/Needed.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/levels/framework/kinds/GameCellManager.hpp"
#include "game/minigames/numberchain/NumberChainDrawWorld.hpp"
#include "game/minigames/worlds/Feel.hpp"

// Counts down; the bar shows what is left.
class NumberChainTimer : public Component {
 public:
  Event<> OnTimeOver;

  void Init(float time) {
    _time = time;
    ResetTimer();
  }
  void ResetTimer() {
    // A count still running would go on moving the bar beside the new one.
    StopTimer();
    _fillImage->fillAmount = 1;
    _timerRoutine = Start(Count());
  }
  void StopTimer() { _timerRoutine.Stop(); }

 private:
  // In whole steps: sums of 0.2 miss the end.
  Routine Count() {
    constexpr float Step = 0.2f;
    // A part of a step counts as a whole one: 1.1 s gives 5.5, so 6 steps. The small subtraction
    // keeps a rounding error just above a whole number from adding a step.
    int steps = static_cast<int>(std::ceil(_time / Step - 0.001f));
    for (int left = steps - 1; left >= 0; --left) {
      co_await Seconds{Step};
      _fillImage->fillAmount = static_cast<float>(left) / static_cast<float>(steps);
    }
    OnTimeOver.Raise();
  }

  float _time = 0;
  Ref<Image> _fillImage;
  Handle _timerRoutine;

  COMPONENT(NumberChainTimer, Component)
};
FIELDS(NumberChainTimer, OnTimeOver, (_fillImage, Needed()))

// All blocks in one chain, each fixed number in its turn.
class NumberChainCellManager : public GameCellManager {
 public:
  void CheckLevelFinished() {
    if (HasWon()) return;
    bool isComplete = _numberChainDrawWorld->CheckLevelCompelition();
    LogOf(*this).Debug(isComplete ? "LEVEL COMPLETED" : "NOT COMPLETED YET");
    if (!isComplete) return;
    // Otherwise the time could still run out and fail a level already won.
    if (_isTimerActive) _numberChainTimer->StopTimer();
    Win(EndTime);
    Feel::Sound("Sparkle");
    Start(JumpInTurn(_numberChainDrawWorld->Chain(), 0.03f));
  }

  void LevelFailed() {
    Failure();
    // No new chain can be begun until ResetGame allows input again.
    _numberChainDrawWorld->SetInput(false);
    _reset = Start(ResetLater());
  }

  void ResetGame() override {
    if (HasWon()) return;
    GameCellManager::ResetGame();
    // A reset by other means takes the place of the pending one, which would otherwise wipe out a
    // newly begun chain.
    _reset.Stop();
    if (_isTimerActive) _numberChainTimer->ResetTimer();
    _numberChainDrawWorld->Reset();
    _numberChainDrawWorld->SetInput(true);
  }

  void HintPressed(const std::string&) override {
    if (!HasWon()) _numberChainDrawWorld->HintPressed();
  }

  void OnValidate() override {
    GameCellManager::OnValidate();
    ExpectHintType(Core::HintType::NumberChain, "number chain");
  }

  void OnStarted() override {
    GameCellManager::OnStarted();
    _numberChainDrawWorld = object->GetDown<NumberChainDrawWorld>();
    _numberChainDrawWorld->OnChainGrown.Add(this, &NumberChainCellManager::CheckLevelFinished);
    _isTimerActive = Core::Managers::RemoteConfigManager::AdmostConfig()->isNumberChainTimerActive;
    _numberChainTimer->object->SetActive(_isTimerActive);
    // An inactive timer never gets its time, which is why its other uses ask _isTimerActive first.
    if (!_isTimerActive) return;
    _numberChainTimer->OnTimeOver.Add(this, &NumberChainCellManager::LevelFailed);
    _numberChainTimer->Init(_time);
  }

  // Neither the countdown nor the pending reset goes on while the level is hidden.
  void OnEnabled() override {
    GameCellManager::OnEnabled();
    // The board is null until OnStarted has run; before that there is nothing to reset.
    if (_numberChainDrawWorld) ResetGame();
  }

 private:
  static constexpr float EndTime = 1;

  Routine ResetLater() {
    co_await Seconds{1};
    // Lets go of the handle first, since ResetGame stops whatever _reset holds, and that would be
    // this very routine.
    _reset = {};
    ResetGame();
  }

  float _time = 100;
  Ref<NumberChainTimer> _numberChainTimer;
  Ref<NumberChainDrawWorld> _numberChainDrawWorld;
  bool _isTimerActive = false;
  Handle _reset;

  COMPONENT(NumberChainCellManager, GameCellManager)
};
FIELDS(NumberChainCellManager, _time, (_numberChainTimer, Needed()), CheckLevelFinished, HintPressed)
