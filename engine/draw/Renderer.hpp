#pragma once

struct SDL_Renderer;
struct SDL_Window;

namespace engine {

// The one SDL renderer behind the painter. Made when something is first drawn; off screen where there is no window.
namespace Renderer {

SDL_Renderer* Get();
SDL_Window* GetWindow();
// A visible window of the phone's shape, as large as the desktop allows. False without a display.
bool OpenWindow(const char* title);
bool HasWindow();

}  // namespace Renderer

}  // namespace engine
