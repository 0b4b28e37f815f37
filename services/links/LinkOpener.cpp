#include "services/links/LinkOpener.hpp"

#include <SDL.h>

#include "engine/core/Log.hpp"

LinkOpener& LinkOpener::Instance() {
  static auto& instance = *new LinkOpener;
  return instance;
}

bool LinkOpener::OpenLink(const std::string& address) {
  auto colon = address.find("://");
  std::string kind = address.substr(0, colon == std::string::npos ? 0 : colon);
  for (char& c : kind) c = static_cast<char>(std::tolower(static_cast<unsigned char>(c)));
  bool isPage = kind == "http" || kind == "https";
  if ((!isPage && kind != "market") || address.find_first_of(" \t\r\n\"'<>\\`") != std::string::npos) {
    Log::Warning("Links", "not opened: \"" + address + "\"");
    return false;
  }
  Record("OpenLink", address);
  return !isPage || !opensPages || SDL_OpenURL(address.c_str()) == 0;
}
