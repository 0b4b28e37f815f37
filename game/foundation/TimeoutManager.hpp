#pragma once
#include <map>

#include "game/foundation/Singletons.hpp"

namespace PellucorGames::Jorbitt {

// Calls those who listen on a named limit when its time is over.
class TimeoutManager : public SingletonBehaviour<TimeoutManager> {
 public:
  static constexpr int DefaultTimeout = 10;  // seconds
  static constexpr const char* InitializationContext = "InitializationContext";

  // On an existing context one more timer is started; those already running go on.
  void CreateContext(const std::string& context, float timeoutIn);
  // One that has fired answers at once. A missing one is created with the default time.
  template <class O, class F>
  void StartListeningForTimeout(const std::string& context, O owner, F callback) {
    if (HasTimedOut(context)) {
      Event<> now;
      now.Add(owner, callback);
      return now.RaiseGuarded();
    }
    if (!contexts.contains(context)) CreateContext(context, DefaultTimeout);
    auto& timeout = contexts[context].Timeout;
    if (!timeout.Has(owner, callback)) timeout.Add(owner, callback);
  }
  template <class O, class F>
  void StopListeningForTimeout(const std::string& context, O owner, F callback) {
    if (auto found = contexts.find(context); found != contexts.end()) found->second.Timeout.Remove(owner, callback);
  }
  bool HasTimedOut(const std::string& context) const;
  void ResetTimeout(const std::string& context);

 private:
  struct TimeoutContext {
    Event<> Timeout;
    bool hasTimedOut = false;
  };
  Routine WaitAndFire(std::string context, float seconds);

  std::map<std::string, TimeoutContext> contexts;

  COMPONENT(TimeoutManager, SingletonBehaviour<TimeoutManager>)
};

}  // namespace PellucorGames::Jorbitt
