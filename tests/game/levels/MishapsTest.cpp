#include "game/foundation/glimmet/TableLocalizeService.hpp"
#include "tests/support/Solution.hpp"
#include "tests/support/Test.hpp"

namespace {

struct Mishap {
  const char *name, *level, *steps;
};

// Too early, too late, too often or too far: nobody gets stuck in a level by it, or loses it in its ending.
constexpr Mishap Mishaps[] = {
    {"ShakenBeforeTheSuitcaseIsIn", "65",
     "tap StartButton\n wait 1.3\n shake\n expect open\n drag Bin PressArea\n expect solved"},
    {"AccusedInTheEndingOfTheBalloons", "1025", "tap Bag3\n wait 0.8\n tap Pig\n tap Bear\n wait 3\n expect solved"},
    {"AccusedInTheEndingOfTheSwimmers", "1026", "tap Bag\n wait 0.8\n tap Pirate\n tap Duck\n wait 3\n expect solved"},
    {"AnsweredBeforeTheNextSumIsThere", "54",
     "tap Right\n tap Right\n tap Wrong\n wait 1.2\n tap Right\n wait 1.4\n expect open\n tap Right\n expect solved"},
    {"ShotWithoutAnArrow", "847",
     "tap ShootButton\n tap ShootButton\n tap ShootButton\n wait 1\n tapping 0.55 ShootButton\n expect solved"},
    {"PinchedTooFar", "89", "pinch MainStar 9\n wait 1.5\n expect open\n pinch MainStar 0.4\n expect solved"},
    {"StackedInTheWrongOrder", "66",
     "drag HatLeft HatRight\n wait 0.5\n drag Hat HatPlace\n wait 0.5\n drag Head HeadPlace\n expect solved"},
};

struct MishapsTest : testing::TestWithParam<Mishap> {};

TEST_P(MishapsTest, LeaveNobodyStuck) {
  AllowLog("UIManager should not be null");
  PellucorGames::GlimmetModule::GlimmetTableBridge::Inject();
  ASSERT_TRUE(Engine::Show(std::string("Levels/") + GetParam().level));
  Engine::Run(0.5f);
  PlaySteps(GetParam().level, GetParam().steps);
}

INSTANTIATE_TEST_SUITE_P(Levels, MishapsTest, testing::ValuesIn(Mishaps),
                         [](auto& mishap) { return mishap.param.name; });

}  // namespace
