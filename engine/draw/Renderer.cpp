/*
 * Keeps one window and one SDL renderer in file-wide variables and counts the bytes of textures.
 * OpenWindow, if wanted, has to come before the first Get, which opens a tiny hidden window when
 * there is no renderer yet. MakeTexture and FreeTexture belong together through a shared table of
 * sizes.
 */
#include "engine/draw/Renderer.hpp"

#include <SDL.h>

#include <algorithm>
#include <string>
#include <unordered_map>

#include "engine/app/Screen.hpp"
#include "engine/core/Faults.hpp"

namespace engine {
namespace {

SDL_Renderer* renderer = nullptr;
SDL_Window* window = nullptr;
bool isVisible = false;

// Made with new and never destroyed, so textures freed while static objects go away at exit still
// find it.
std::unordered_map<SDL_Texture*, int64_t>& Sizes() {
  static auto& sizes = *new std::unordered_map<SDL_Texture*, int64_t>;
  return sizes;
}

// Only the OpenGL driver knows the blend modes that masks need.
bool MakeRenderer(Uint32 flags) {
  SDL_SetHint(SDL_HINT_RENDER_DRIVER, "opengl");
  // Asking for a driver by name turns SDL's batching off unless this hint asks for it.
  SDL_SetHint(SDL_HINT_RENDER_BATCHING, "1");
  renderer = SDL_CreateRenderer(window, -1, SDL_RENDERER_TARGETTEXTURE | flags);
  return renderer != nullptr;
}

// Without a display SDL falls back by itself on drivers that show nothing.
bool ShowsWindows() {
  // Needs video to be initialised: before that the name is null, which no string can be made from.
  std::string driver = SDL_GetCurrentVideoDriver();
  return driver != "offscreen" && driver != "dummy" && driver != "evdev";
}

void OpenHidden() {
  SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) throw Fault(std::string("no picture can be drawn: ") + SDL_GetError());
  window = SDL_CreateWindow("game", 0, 0, 16, 16, SDL_WINDOW_OPENGL | SDL_WINDOW_HIDDEN);
  if (!window || !MakeRenderer(0)) throw Fault(std::string("no picture can be drawn: ") + SDL_GetError());
}

}  // namespace

SDL_Renderer* Renderer::Get() {
  if (!renderer) OpenHidden();
  return renderer;
}

SDL_Texture* Renderer::MakeTexture(int access, int width, int height) {
  if (width <= 0 || height <= 0) return nullptr;
  auto texture = onlyCounts ? static_cast<SDL_Texture*>(std::malloc(1))
                            : SDL_CreateTexture(Get(), SDL_PIXELFORMAT_RGBA32, access, width, height);
  if (!texture) return nullptr;
  if (!onlyCounts) SDL_SetTextureScaleMode(texture, SDL_ScaleModeLinear);
  // Four bytes a pixel: 100 by 50 adds 20000. Starting from int64_t keeps large products from
  // overflowing int.
  textureBytes += Sizes()[texture] = int64_t{4} * width * height;
  return texture;
}

void Renderer::FreeTexture(SDL_Texture* texture) {
  if (!texture) return;
  if (auto size = Sizes().extract(texture)) textureBytes -= size.mapped();
  // onlyCounts must still be what it was when the texture was made, as it decides which release
  // fits.
  onlyCounts ? std::free(texture) : SDL_DestroyTexture(texture);
}

SDL_Window* Renderer::GetWindow() { return window; }
bool Renderer::HasWindow() { return isVisible; }

bool Renderer::OpenWindow(const char* title) {
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return false;
  // Video is shut down again so that OpenHidden can start it afresh with its own driver.
  if (!ShowsWindows()) return SDL_QuitSubSystem(SDL_INIT_VIDEO), false;
  SDL_Rect desktop{0, 0, 1920, 1080};
  SDL_GetDisplayUsableBounds(0, &desktop);
  // Never enlarges: 1080 usable pixels allow 972, so a Screen 1944 high would be halved.
  double scale = std::min({1.0, 0.9 * desktop.h / Screen::height, 0.9 * desktop.w / Screen::width});
  window =
      SDL_CreateWindow(title, SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, static_cast<int>(Screen::width * scale),
                       static_cast<int>(Screen::height * scale), SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE);
  isVisible = window && MakeRenderer(SDL_RENDERER_PRESENTVSYNC);
  if (!isVisible) {
    if (window) SDL_DestroyWindow(window);
    window = nullptr;
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
  }
  return isVisible;
}

}  // namespace engine
