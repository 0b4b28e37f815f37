/*
 * Gives the phone's area in its own pixels, and saves a texture by copying its pixels into an SDL
 * surface that is written as PNG.
 */
#include "engine/app/Screen.hpp"

#include <SDL_image.h>

#include "engine/draw/Painter.hpp"

namespace engine {

Rect Screen::Area() { return {0, 0, static_cast<float>(width), static_cast<float>(height)}; }
Rect Screen::SafeArea() { return safeArea.width > 0 ? safeArea : Area(); }

bool Screen::Save(const std::string& path) { return SavePicture(*Painter::ScreenTexture(), path); }

bool Screen::SavePicture(RenderTexture& texture, const std::string& path) {
  texture.ReadBack();
  int width = texture.Width(), height = texture.Height();
  auto surface = SDL_CreateRGBSurfaceWithFormat(0, width, height, 24, SDL_PIXELFORMAT_RGB24);
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x) {
      // The texture's rows are taken from the last to the first: with a height of 4, row 0 of the
      // file is row 3 here.
      auto& pixel = texture.pixels[static_cast<size_t>(x + (height - 1 - y) * width)];
      // Rows are pitch bytes apart, which may be more than 3 * width. Alpha is dropped.
      auto to = static_cast<uint8_t*>(surface->pixels) + y * surface->pitch + 3 * x;
      to[0] = pixel.r, to[1] = pixel.g, to[2] = pixel.b;
    }
  bool isSaved = IMG_SavePNG(surface, path.c_str()) == 0;
  SDL_FreeSurface(surface);
  return isSaved;
}

}  // namespace engine
