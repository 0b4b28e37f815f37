#pragma once
#include "engine/ui/Widgets.hpp"
#include "game/ui/framework/View.hpp"

namespace Core::UI {

// A button's taps as an event of the view that has it. Any button may be missing.
inline void Relay(Ref<Button> button, PellucorGames::WexmoorCore::View& view, Event<>& event) {
  if (button) button->click.Add(&view, [&event] { event.Raise(); });
}
inline void Release(Ref<Button> button, PellucorGames::WexmoorCore::View& view) {
  if (button) button->click.RemoveAll(&view);
}

// For parts that a screen may lack.
inline void Show(Ref<SceneObject> part, bool on) {
  if (part) part->SetActive(on);
}
inline void Show(Ref<Component> part, bool on) {
  if (part) part->object->SetActive(on);
}

}  // namespace Core::UI
