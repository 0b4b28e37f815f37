#pragma once
#include <cstdint>

struct SDL_Renderer;
struct SDL_Texture;
struct SDL_Window;

namespace engine {

// The one SDL renderer behind the painter. Made when something is first drawn; off screen where there is no window.
namespace Renderer {

SDL_Renderer* Get();
SDL_Window* GetWindow();
// A visible window of the phone's shape, as large as the desktop allows. False without a display.
bool OpenWindow(const char* title);
bool HasWindow();

// Textures go through here, so that their memory is known. None if there is nothing to see.
SDL_Texture* MakeTexture(int access, int width, int height);
void FreeTexture(SDL_Texture* texture);
inline int64_t textureBytes = 0;  // of all that are there
inline int draws = 0;             // calls of the driver since it was last set to 0
// For measurements: everything is prepared and counted, but the driver, which takes memory and time of its own here,
// gets nothing. Set before the first drawing.
inline bool onlyCounts = false;

}  // namespace Renderer

}  // namespace engine
