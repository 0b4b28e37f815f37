#pragma once
#include "game/foundation/Singletons.hpp"

namespace Core::Managers {

// A manager that others wait for. It becomes initialised once in a run.
template <class T>
class SingletonManager : public PellucorGames::Jorbitt::SingletonBehaviour<T> {
 public:
  bool IsInitialized() const { return isInitialized; }
  // At once or later, as long as the owner lives.
  template <class O, class F>
  void WhenInitialized(O owner, F callback) {
    if (isInitialized) return callback();
    onInitialized.Add(owner, callback);
  }

 protected:
  void SetManagerInitialized() {
    if (!std::exchange(isInitialized, true)) onInitialized.Raise();
  }

 private:
  bool isInitialized = false;
  Event<> onInitialized;

  COMPONENT(SingletonManager, PellucorGames::Jorbitt::SingletonBehaviour<T>)
};
template <class T>
void SingletonManager<T>::Describe(Table& table) {
  MEMBERS()
}

}  // namespace Core::Managers
