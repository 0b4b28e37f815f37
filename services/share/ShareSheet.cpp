/*
 * Records each text, and fills the clipboard only while SDL's video is running.
 */
#include "services/share/ShareSheet.hpp"

#include <SDL.h>

ShareSheet& ShareSheet::Instance() {
  static auto& sheet = *new ShareSheet;
  return sheet;
}

void ShareSheet::Share(const std::string& text) {
  Record("Share", text);
  if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_SetClipboardText(text.c_str());
}
