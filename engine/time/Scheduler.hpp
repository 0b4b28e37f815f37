#pragma once
#include "engine/time/Routine.hpp"

namespace engine {

// One routine or delayed call under way.
struct Running : Shared {
  RoutinePromise* promise = nullptr;
  Wait wait;
  int64_t waitingSince = 0;  // frame
  Ref<SceneObject> object;   // the routine ends with it
  Bind bind = Bind::Life;
  Ref<Running> part;  // that it awaits by co_await of a routine: it ends with this one

  std::function<void()> action;
  Ref<Thing> owner;
  int64_t interval = -1;  // of a repeating call
  bool isScaled = false;

  bool isPaused = false;  // by its handle
  bool isHeld = false;    // for that, or because it belongs to what is asleep
  bool isStepping = false, hasEnded = false, hasFinished = false, hasFailed = false;
  int64_t endedIn = 0;  // frame
  int64_t heldTicks = 0;
  double heldReal = 0;
};

// Drives routines and delayed calls; called by the frame loop.
struct Scheduler {
  static void RunDelayed();
  static void RunRoutines();
  static void RunStepWaiters();
  static void RunEndOfFrameWaiters();

  static Handle Begin(Routine routine, SceneObject* object, Bind bind);
  static void Stop(Running& running);
  // Whether it stands still now. Its wait goes on with what was left.
  static bool Holds(Running& running);
  // Active: it was hidden; Life: it is destroyed.
  static void StopOn(SceneObject& object, Bind lost);
  // Ends everything, at quit.
  static void StopAll();

 private:
  static void Pass(bool (*isDue)(const Running&));
  static void Step(Running& running);
  static void End(Running& running);
};

}  // namespace engine
