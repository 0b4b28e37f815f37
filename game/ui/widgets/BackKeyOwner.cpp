/*
 * Takes the system back button while its object is enabled and hands it back afterwards. The owner
 * is known by its object's name, so two screens of the same name would both answer. OnBack hears
 * each press but raises pressed only for its own name.
 */
#include "game/ui/widgets/BackKeyOwner.hpp"

#include "engine/app/App.hpp"
#include "game/foundation/GlobalEventsManager.hpp"

namespace Core::UI {

using PellucorGames::Jorbitt::GlobalEventsManager;

FIELDS(BackKeyOwner, pressed)

void BackKeyOwner::OnEnabled() {
  // Must be read before the next line overwrites it.
  formerOwner = GlobalEventsManager::ActiveUI();
  GlobalEventsManager::SetActiveUI(object->name);
  GlobalEventsManager::OnSystemBackButtonClickedOnAndroid.Add(this, &BackKeyOwner::OnBack);
}

// Whoever has opened a screen meanwhile keeps it.
void BackKeyOwner::OnDisabled() {
  GlobalEventsManager::OnSystemBackButtonClickedOnAndroid.Remove(this, &BackKeyOwner::OnBack);
  if (!App::IsQuitting() && GlobalEventsManager::ActiveUI() == object->name)
    GlobalEventsManager::SetActiveUI(formerOwner);
}

void BackKeyOwner::OnBack(const std::string& activeUi) {
  if (activeUi == object->name) pressed.Raise();
}

}  // namespace Core::UI
