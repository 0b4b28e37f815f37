#pragma once
#include <string>

#include "engine/core/Event.hpp"

namespace engine {

// The application's own life: leaving and returning to it, and its end.
namespace App {

bool IsFocused();
bool IsPaused();
bool IsQuitting();

// Called by the window, by stand-ins that cover the game, and by tests. What did not change is told to nobody.
void SetFocus(bool on);
void SetPaused(bool on);
// Loses the focus first, then tells everyone; the loop ends after this frame.
void Quit();

inline Event<bool> focusChanged, pauseChanged;
inline Event<> quitting;
// With the address by which the running game was called.
inline Event<std::string> linkOpened;

}  // namespace App

}  // namespace engine
