#include "game/foundation/glimmet/TableLocalizeService.hpp"
#include "game/levels/gameplay/HintRewardSideButtonController.hpp"
#include "tests/support/Finger.hpp"
#include "tests/support/Solution.hpp"
#include "tests/support/Test.hpp"

namespace {

// Each level alone, in the state in which the game opens it, with room for the buttons around it.
struct SolutionsTest : testing::TestWithParam<std::string> {};

TEST_P(SolutionsTest, Solves) {
  AllowLog("UIManager should not be null");
  PellucorGames::GlimmetModule::GlimmetTableBridge::Inject();
  auto level = ShowLevel(GetParam());
  ASSERT_TRUE(level);
  surroundings = CopyInactive(Assets::LoadTemplate("Wexmoor/GameScreenControllerRevised"), level->Parent());
  auto offer = surroundings->GetDown<Core::UI::HintRewardSideButtonView>(WithInactive)->object->Child(0);
  offer->anchoredPosition = {}, offer->SetActive(true);  // it may slide in at any moment
  Engine::Run(0.5f);
  LookAt(GetParam() + "-0");
  PlaySolution(GetParam());
}

INSTANTIATE_TEST_SUITE_P(Levels, SolutionsTest, testing::ValuesIn(SolvedLevels()),
                         [](auto& level) { return level.param; });

}  // namespace
