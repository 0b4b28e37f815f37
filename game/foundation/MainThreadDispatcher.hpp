#pragma once
#include "engine/time/Tasks.hpp"
#include "game/foundation/Singletons.hpp"

namespace PellucorGames::Jorbitt {

// Brings the results of other threads to the main one, in the order in which they were queued.
class MainThreadDispatcher : public SingletonBehaviour<MainThreadDispatcher> {
 public:
  // From any thread. The routine starts on this object; its first step runs while the queue is drained.
  void Enqueue(Routine routine);
  void Enqueue(std::function<void()> action) { MainThread::Post(std::move(action)); }
  // The task has the outcome. Never wait for it on the main thread itself.
  Task<Nothing> EnqueueAsync(std::function<void()> action) { return MainThread::PostTask(std::move(action)); }
  static Routine ActionWrapper(std::function<void()> action);

  COMPONENT(MainThreadDispatcher, SingletonBehaviour<MainThreadDispatcher>)
};

// Runs routines of code that is no scene component.
class RoutineManager : public SingletonBehaviour<RoutineManager> {
  COMPONENT(RoutineManager, SingletonBehaviour<RoutineManager>)
};

namespace RoutineExtensions {
Handle Start(Routine routine);
void Stop(const Handle& handle);
}  // namespace RoutineExtensions

}  // namespace PellucorGames::Jorbitt
