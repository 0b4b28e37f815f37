#include <chrono>

#include "engine/app/App.hpp"
#include "game/ads/core/Zandor.hpp"
#include "game/ui/UIManager.hpp"
#include "tests/support/Game.hpp"
#include "tests/support/Test.hpp"

using namespace PellucorGames::ZandorModule;

TEST(Mediation, Day) {
  AllowLog("");
  Game::Begin();
  std::printf("map after %f\n", Game::ReachMap());
  auto began = std::chrono::steady_clock::now();
  for (int second = 0; second < 8640; ++second) Clock::Step(Time::TicksPerSecond), Engine::Frame(Time::TicksPerSecond);
  std::chrono::duration<double> took = std::chrono::steady_clock::now() - began;
  std::printf("took %f paused %d frame %d state %d head %d ready %d\n", took.count(), App::IsPaused(), (int)Time::frame,
              (int)Core::UI::UIManager::CurrentState(), (int)Core::UI::UIManager::CurrentHeadState(),
              Zandor::Instance().Ready());
  for (auto& line : Log::Lines())
    if (line.severity != Severity::Info) std::printf("%s\n", line.text.c_str());
}
