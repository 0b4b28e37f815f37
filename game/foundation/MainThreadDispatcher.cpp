/*
 * Hands routines from other threads to the main thread by posting a small function that starts
 * them there.
 */
#include "game/foundation/MainThreadDispatcher.hpp"

namespace PellucorGames::Jorbitt {

FIELDS(MainThreadDispatcher)
FIELDS(RoutineManager)

void MainThreadDispatcher::Enqueue(Routine routine) {
  // The lambda stays copyable this way, although the routine itself is only moved.
  auto kept = std::make_shared<Routine>(std::move(routine));
  Ref<MainThreadDispatcher> self(this);
  MainThread::Post([self, kept] { self->Start(std::move(*kept)); });
}

Routine MainThreadDispatcher::ActionWrapper(std::function<void()> action) {
  action();
  co_return;
}

Handle RoutineExtensions::Start(Routine routine) { return RoutineManager::Instance()->Start(std::move(routine)); }
void RoutineExtensions::Stop(const Handle& handle) { handle.Stop(); }

}  // namespace PellucorGames::Jorbitt
