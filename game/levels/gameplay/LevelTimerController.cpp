/*
 * Counts a level's time down on a bar and a text and raises TimeRunOut at the end. StartTimer
 * begins the coroutine Run, which adds up the frames' time; stopping ends it but keeps the time
 * used, while only ResetTimer clears that. A won level pauses the count, and a granted second
 * chance starts it afresh with the same duration.
 */
#include "game/levels/gameplay/LevelTimerController.hpp"

#include "engine/data/Format.hpp"
#include "engine/time/Time.hpp"
#include "game/features/chapters/BonusSecondChanceController.hpp"
#include "game/levels/framework/LevelManager.hpp"

namespace Core::UI {

FIELDS(LevelTimerView, _fillImage, _remainingTimeText)
FIELDS(LevelTimerController)

void LevelTimerView::SetTime(float remaining) {
  // Fractions are cut off: 75.9 becomes 75 and shows as 01:15. Whole hours drop out of the
  // minutes.
  int seconds = std::abs(static_cast<int>(remaining));
  _remainingTimeText->text = Format("{0:00}:{1:00}", seconds / 60 % 60, seconds % 60);
}

void LevelTimerController::AddHandlers() {
  Managers::LevelManager::OnLevelSuccessStart.Add(this, &LevelTimerController::Pause);
  BonusSecondChanceController::OnSecondChanceGranted.Add(this, &LevelTimerController::Extend);
}

void LevelTimerController::Open() {
  ViewController::Open();
  ResetTimer();
}

// A time that nobody sees must not run out.
void LevelTimerController::Close() {
  StopTimer();
  ViewController::Close();
}

void LevelTimerController::StartTimer(float durationInSecond) {
  // While a count is under way a second call changes nothing, not even the duration.
  if (std::exchange(_started, true)) return;
  _duration = durationInSecond;
  // It goes on where it was after a screen that hid it.
  running = Routines::Start(Run(), object, Bind::Life);
}

void LevelTimerController::StopTimer() {
  running.Stop();
  _started = false;
}

void LevelTimerController::ResetTimer() {
  StopTimer();
  view->SetFill(1);
  _elapsedTime = 0;
}

// Chapters without a limit grant second chances, too.
void LevelTimerController::Extend() {
  if (!view->IsOpen) return;
  ResetTimer();
  StartTimer(_duration);
}

Routine LevelTimerController::Run() {
  while (_duration > _elapsedTime) {
    co_await NextFrame{};
    _elapsedTime += Time::dt;
    view->SetFill(std::clamp((_duration - _elapsedTime) / _duration, 0.0f, 1.0f));
    view->SetTime(std::max(0.0f, _duration - _elapsedTime));
  }
  // Cleared before the event, so that a listener's StartTimer is not turned away.
  _started = false;
  TimeRunOut.Raise();
}

}  // namespace Core::UI
