#pragma once
#include "engine/core/Event.hpp"
#include "game/foundation/ReadySignal.hpp"

// How long is played. The engine's own clock counts: the network's and the phone's may jump by hours.
namespace Core::Managers {

// Seconds on the game screen during one level; time in the background counts apart.
class LevelPlayTime {
 public:
  bool IsRunning() const { return isRunning; }
  double Played() const { return played; }
  double Paused() const { return paused; }

  void Start();
  void Update();
  void End(const std::string& levelName);
  // Of the application, whether a level is played or not.
  void SetPaused(bool on);

 private:
  bool isRunning = false, isPaused = false;
  double played = 0, paused = 0, countedUntil = 0;
};

// Whole seconds of this session, and of all before it.
class PlayTimeCalculateHelper {
 public:
  int SessionTotalPlayTime = 0;
  Event<int> OnSessionPlayTimeChanged;
  Utility::ReadySignal<int> LastSessionPlayTime, CumulativeSessionPlayTime;

  void UpdateSessionPlayTimeCalculation();
  void SetPause(bool isPaused);

 private:
  void Begin();

  bool hasBegun = false, isPaused = false;
  double countedUntil = 0;
};

// Counts on which days of the first week the player came, and sends an event for the third, fifth and seventh.
void FirstWeekRetentionCheck();

}  // namespace Core::Managers
