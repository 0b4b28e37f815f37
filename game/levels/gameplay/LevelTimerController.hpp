/*
 * Declares the countdown of a challenge level, with a view that only draws and a controller that
 * keeps the time. Pausing and stopping differ: a paused count still counts as started.
 */
#pragma once
#include "engine/text/Text.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/ui/framework/Controller.hpp"

namespace Core::UI {

using namespace PellucorGames::WexmoorCore;

class LevelTimerView : public Standalone<EmptyView> {
 public:
  void SetFill(float amount) { _fillImage->fillAmount = amount; }
  // Minutes and seconds.
  void SetTime(float remaining);

 private:
  Ref<Image> _fillImage;
  Ref<TextGraphic> _remainingTimeText;

  COMPONENT(LevelTimerView, Standalone<EmptyView>)
};

// The time that a challenge level leaves the player.
class LevelTimerController : public ViewController<LevelTimerView> {
 public:
  Event<> TimeRunOut;

  void StartTimer(float durationInSecond);
  void StopTimer();
  // StartTimer does nothing while paused; Resume, or a stop and a new start, is needed.
  void Pause() { running.Pause(); }
  void Resume() { running.Resume(); }
  void ResetTimer();

  void AddHandlers() override;
  void Open() override;
  void Close() override;

 private:
  Routine Run();
  void Extend();

  Handle running;
  bool _started = false;
  // Extend starts with this duration if StartTimer has not set another.
  float _elapsedTime = 0, _duration = 45;

  COMPONENT(LevelTimerController, ViewController<LevelTimerView>)
};

}  // namespace Core::UI
