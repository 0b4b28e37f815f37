#include "game/foundation/glimmet/TableLocalizeService.hpp"
#include "tests/support/Finger.hpp"
#include "tests/support/Solution.hpp"
#include "tests/support/Test.hpp"

namespace {

// Each level alone, in the state in which the game opens it.
struct SolutionsTest : testing::TestWithParam<std::string> {};

TEST_P(SolutionsTest, Solves) {
  AllowLog("UIManager should not be null");
  PellucorGames::GlimmetModule::GlimmetTableBridge::Inject();
  ASSERT_TRUE(Engine::Show("Levels/" + GetParam()));
  Engine::Run(0.5f);
  LookAt(GetParam() + "-0");
  PlaySolution(GetParam());
}

INSTANTIATE_TEST_SUITE_P(Levels, SolutionsTest, testing::ValuesIn(SolvedLevels()),
                         [](auto& level) { return level.param; });

}  // namespace
