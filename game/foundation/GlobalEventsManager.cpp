/*
 * Turns the engine's pause, focus, quit and back notifications into signals for the rest of the
 * game, and fetches the advertising id. Pause and focus set one shared subject; the events manager
 * listens to it and raises the save signal, which quitting raises directly. The back signal
 * carries the name last set as the active UI.
 */
#include "game/foundation/GlobalEventsManager.hpp"

#include "engine/touch/Touch.hpp"
#include "game/foundation/MainThreadDispatcher.hpp"
#include "services/android/AdvertisingId.hpp"

namespace PellucorGames::Jorbitt {

FIELDS(PauseStateManager)
FIELDS(GlobalEventsManager)

void PauseStateManager::Inject() {
  Instance()->SetExternalPauseStateGetter([] { return true; });
}

void PauseStateManager::SetExternalPauseStateGetter(std::function<bool()> getter) {
  // The getter is called without a check on a later pause, where an empty function would throw.
  if (!getter) throw MissingArgument("You cannot set a null external pause state getter (externalPauseStateGetter)");
  externalPauseStateGetter = std::move(getter);
}

// Focus and pause write the same subject with opposite senses, and the later one wins. The getter
// is asked just when the player leaves; a return always sets false.
void PauseStateManager::OnAppFocus(bool on) { Paused.SetValue(!on && externalPauseStateGetter()); }
void PauseStateManager::OnAppPause(bool on) { Paused.SetValue(on && externalPauseStateGetter()); }

void GlobalEventsManager::Inject() {
  auto object = NewObject("Global Events Manager", nullptr);
  Scenes::KeepAcrossScenes(object);
  object->Add<GlobalEventsManager>();
}

void GlobalEventsManager::SetActiveUI(const std::string& name) {
  auto self = Instance();
  self->activeUI = name;
  LogOf(self->object).Debug(name.empty() ? "There is no active UI." : "Active UI is " + name);
}

void GlobalEventsManager::OnCreated() {
  PauseStateManager::Paused.Subscribe(this, &GlobalEventsManager::OnPaused);
  Touch::BackPressed.Add(this, &GlobalEventsManager::OnBack);
}

void GlobalEventsManager::OnDestroyed() {
  PauseStateManager::Paused.Unsubscribe(this, &GlobalEventsManager::OnPaused);
  SingletonBehaviour::OnDestroyed();
}

void GlobalEventsManager::OnAppQuit() {
  Save.Raise();
  SingletonBehaviour::OnAppQuit();
}

// A pause saves, and so does the return from it.
void GlobalEventsManager::OnPaused(bool init, bool) {
  if (!init) Save.Raise();
}

void GlobalEventsManager::OnBack() {
  LogOf(object).Debug("Sending closing signal for " + activeUI);
  OnSystemBackButtonClickedOnAndroid.RaiseGuarded(activeUI);
}

void AdIdUtility::FetchAndDo(std::function<void(const std::string&)> callback) {
  // An empty id is not remembered as an answer, so the next call reads again. A known id reaches
  // the callback at once, a new one later, through the dispatcher.
  static std::string id;
  if (!id.empty()) return callback(id);
  MainThreadDispatcher::Instance()->Enqueue([callback] {
    try {
      id = AdvertisingId::Instance().Read();
    } catch (const std::exception& fault) {
      LogOf("AdIdUtility").Error("Error while fetching Ad ID", fault);
    }
    // Outside the try, so the callback also runs after a failed read, with an empty id.
    callback(id);
  });
}

}  // namespace PellucorGames::Jorbitt
