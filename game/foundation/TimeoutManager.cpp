/*
 * Runs named time limits: a timer clears the flag of its name, waits, then sets the flag and calls
 * the listeners, so that latecomers can be answered from the flag alone.
 */
#include "game/foundation/TimeoutManager.hpp"

namespace PellucorGames::Jorbitt {

FIELDS(TimeoutManager)

void TimeoutManager::CreateContext(const std::string& context, float timeoutIn) {
  contexts[context].hasTimedOut = false;
  Start(WaitAndFire(context, timeoutIn));
}

// The name is taken by value, since the routine outlives the call that started it.
Routine TimeoutManager::WaitAndFire(std::string context, float seconds) {
  co_await RealSeconds{seconds};
  auto& fired = contexts[context];
  // Set before the listeners run, so one that asks HasTimedOut gets true.
  fired.hasTimedOut = true;
  // Each is called once; who listens from now on waits for the next time.
  auto listeners = std::move(fired.Timeout);
  fired.Timeout.RemoveAll();
  listeners.RaiseGuarded();
}

bool TimeoutManager::HasTimedOut(const std::string& context) const {
  auto found = contexts.find(context);
  return found != contexts.end() && found->second.hasTimedOut;
}

void TimeoutManager::ResetTimeout(const std::string& context) {
  if (auto found = contexts.find(context); found != contexts.end()) found->second.hasTimedOut = false;
}

}  // namespace PellucorGames::Jorbitt
