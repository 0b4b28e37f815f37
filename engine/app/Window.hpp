#pragma once

namespace engine {

// The desktop window that stands for the phone: its picture is scaled into it, and all input scaled back.
namespace Window {

// False without a display.
bool Open(const char* title);
// Hands on what has happened since the last frame.
void TakeEvents();
void Show();

}  // namespace Window

}  // namespace engine

using namespace engine;
