#include <cstdio>
#include <cstdlib>
#include <string>

#include "engine/app/AppInfo.hpp"
#include "engine/app/Engine.hpp"
#include "engine/app/Screen.hpp"
#include "engine/app/Window.hpp"
#include "engine/assets/Assets.hpp"
#include "engine/data/Files.hpp"
#include "engine/sound/SoundSource.hpp"
#include "game/startup/StartUpTable.hpp"

namespace {

struct Options {
  bool isOffscreen = false, checks = false;
  int frames = 600, framesPerPicture = 60;
  std::string pictures = "pictures", data;
};

Options Read(int count, char** arguments) {
  Options options;
  for (int i = 1; i < count; ++i) {
    std::string name = arguments[i], value = i + 1 < count ? arguments[i + 1] : "";
    if (name == "--offscreen") options.isOffscreen = true;
    else if (name == "--check") options.checks = true;
    else if (name == "--frames") options.frames = std::atoi(value.c_str()), ++i;
    else if (name == "--pictures") options.pictures = value, ++i;
    else if (name == "--data") options.data = value, ++i;
  }
  return options;
}

int CheckAssets() {
  auto mistakes = Assets::Check("assets");
  for (auto& mistake : mistakes) std::printf("%s\n", mistake.c_str());
  std::printf(mistakes.empty() ? "All assets are sound.\n" : "%zu mistakes.\n", mistakes.size());
  return mistakes.empty() ? 0 : 1;
}

// Plays at a fixed step without a window and keeps a picture now and then.
void PlayOffscreen(const Options& options) {
  Files::MakeFolder(options.pictures);
  for (int frame = 1; frame <= options.frames; ++frame) {
    bool isPicture = frame % options.framesPerPicture == 0;
    Engine::draws = isPicture;
    Engine::Step();
    char name[32];
    std::snprintf(name, sizeof name, "/%05d.png", frame);
    if (isPicture && !Screen::Save(options.pictures + name)) throw Fault("no picture can be written to " + options.pictures);
  }
}

}  // namespace

int main(int count, char** arguments) {
  auto options = Read(count, arguments);
  if (options.checks) std::_Exit(CheckAssets());
  int result = 0;
  try {
    AppInfo::Read(options.data);
    if (!options.isOffscreen && !Window::Open(AppInfo::facts.product.c_str())) {
      std::fprintf(stderr, "There is no display. Use --offscreen to play without one.\n");
      std::_Exit(3);
    }
    if (!options.isOffscreen) Sounds::Open();
    Engine::Start(StartUpTable());
    if (options.isOffscreen) PlayOffscreen(options);
    else Engine::Play();
    Engine::Quit();
  } catch (const std::exception& fault) {
    std::fprintf(stderr, "%s\n", fault.what());
    result = 1;
  }
  std::fflush(nullptr);
  // Workers may still be under way; nothing is taken from under them.
  std::_Exit(result);
}
