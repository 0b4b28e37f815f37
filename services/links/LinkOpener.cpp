/*
 * Checks an address, records it and, for web pages, hands it to the system's browser through SDL.
 * A refused address is logged but not recorded.
 */
#include "services/links/LinkOpener.hpp"

#include <SDL.h>

#include "engine/core/Log.hpp"

LinkOpener& LinkOpener::Instance() {
  static auto& instance = *new LinkOpener;
  return instance;
}

bool LinkOpener::OpenLink(const std::string& address) {
  auto colon = address.find("://");
  // Without "://" the kind is empty, and the address is refused below.
  std::string kind = address.substr(0, colon == std::string::npos ? 0 : colon);
  for (char& c : kind) c = static_cast<char>(std::tolower(static_cast<unsigned char>(c)));
  bool isPage = kind == "http" || kind == "https";
  if ((!isPage && kind != "market") || address.find_first_of(" \t\r\n\"'<>\\`") != std::string::npos) {
    LogOf("Links").Warn("not opened: \"" + address + "\"");
    return false;
  }
  Record("OpenLink", address);
  // True also when no browser was started: for market addresses, with opensPages off, or for
  // example hosts. SDL_OpenURL gives 0 on success.
  return !isPage || !opensPages || LeadsNowhere(address) || SDL_OpenURL(address.c_str()) == 0;
}

bool LinkOpener::LeadsNowhere(const std::string& address) {
  if (address.starts_with("market://details?id=com.example.")) return true;
  auto from = address.find("://");
  if (from == std::string::npos) return false;
  // With "://" at 5 and the next delimiter at 24, the host starts at 8 and has 24 - 5 - 3 = 16
  // characters. Without a delimiter the length is huge, and substr stops at the end.
  auto host = address.substr(from + 3, address.find_first_of("/?#", from + 3) - from - 3);
  return host == "example.com" || host.ends_with(".example.com");
}
