#include "engine/touch/Device.hpp"
#include "game/foundation/glimmet/TableLocalizeService.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "tests/support/Solution.hpp"

using Core::Managers::LevelManager;

namespace {

// Opens, draws, plays and leaves a game so many times.
void Play(const std::string& game, int times) {
  for (int i = 0; i < times; ++i) {
    Device::Hold(Orientation::Portrait);
    LevelManager::IsLevelFinalized = false;
    auto level = ShowLevel(game);
    Engine::Run(0.5f);
    PlaySolution(game);
    Engine::draws = true;
    Engine::Step();
    Engine::draws = false;
    Destroy(level->Parent());
    Engine::Run(5);  // what nobody uses goes bit by bit
  }
}

// Objects, bodies, worlds and textures are all things, and all are given back.
struct LeavingTest : testing::TestWithParam<std::string> {};

TEST_P(LeavingTest, LeavesNothingBehind) {
  AllowLog("UIManager should not be null");
  PellucorGames::GlimmetModule::GlimmetTableBridge::Inject();
  constexpr int Rounds = 4;
  Play(GetParam(), 2);  // what all share is loaded
  auto before = Thing::Count();
  Play(GetParam(), Rounds);
  // What chance has shown for the first time may stay loaded; what is lost is lost in each round.
  EXPECT_LT(Thing::Count(), before + Rounds);
}

INSTANTIATE_TEST_SUITE_P(Games, LeavingTest, testing::ValuesIn(FirstGames()), [](auto& game) { return game.param; });

}  // namespace
