#pragma once
#include "game/foundation/Singletons.hpp"

namespace PellucorGames::Jorbitt {

struct GameEvent {
  Event<> e;
  template <class O, class F>
  int Subscribe(O owner, F callback) {
    return e.Add(owner, callback);
  }
  // One that fails must not cost the others their save.
  void Raise() const { e.RaiseGuarded(); }
};

// Whether the player is away, from the engine's two notifications.
class PauseStateManager : public SingletonBehaviour<PauseStateManager> {
 public:
  static inline Subject<bool> Paused{false};

  static void Inject();  // after the first scene
  // Asked whether a pause or lost focus counts.
  void SetExternalPauseStateGetter(std::function<bool()> getter);

  void OnAppFocus(bool on) override;
  void OnAppPause(bool on) override;

 private:
  std::function<bool()> externalPauseStateGetter = [] { return true; };

  COMPONENT(PauseStateManager, SingletonBehaviour<PauseStateManager>)
};

// The game-wide signal to save, and the back button with the name of the screen that owns it.
class GlobalEventsManager : public SingletonBehaviour<GlobalEventsManager> {
 public:
  static inline GameEvent Save;
  static inline Event<std::string> OnSystemBackButtonClickedOnAndroid;

  static void Inject();  // before the first scene
  static const std::string& ActiveUI() { return Instance()->activeUI; }
  static void SetActiveUI(const std::string& name);

  void OnCreated() override;
  void OnDestroyed() override;
  void OnAppQuit() override;

 private:
  void OnPaused(bool init, bool isPaused);
  void OnBack();

  std::string activeUI;

  COMPONENT(GlobalEventsManager, SingletonBehaviour<GlobalEventsManager>)
};

// The device's advertising id, read once.
namespace AdIdUtility {
// Empty when there is none.
void FetchAndDo(std::function<void(const std::string&)> callback);
}  // namespace AdIdUtility

}  // namespace PellucorGames::Jorbitt
