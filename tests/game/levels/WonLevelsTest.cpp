#include "game/levels/framework/LevelManager.hpp"
#include "game/levels/gameplay/GameScreenController.hpp"
#include "tests/support/Ads.hpp"
#include "tests/support/LevelGame.hpp"
#include "tests/support/Solution.hpp"

using namespace Core::Managers;
using namespace LevelGame;
using Core::UI::UIManager;

namespace {

constexpr int Runs = 16;

// There the last move only sets something in motion: balls, drops, blocks, people, time.
bool IsStillOpen(const std::string& level) {
  constexpr const char* Games[] = {"LoveBalls", "Screw", "Ropes", "ArrowBlocks"};
  constexpr const char* Riddles[] = {"180", "181", "182",  "183",  "505",  "509",
                                     "513", "845", "1226", "1507", "1508", "1509"};
  return std::any_of(std::begin(Games), std::end(Games), [&](auto game) { return level.starts_with(game); }) ||
         std::find(std::begin(Riddles), std::end(Riddles), level) != std::end(Riddles);
}

void PressAllButtons() {
  constexpr const char* Buttons[] = {"Home", "Skip", "Hint", "Reset", "Settings", "Coins", "Gift"};
  auto root = UIManager::Instance()->GameScreen()->object->Child("Root");
  for (auto name : Buttons) {
    auto button = root->Child(name);
    if (!button || !button->IsActive()) continue;
    finger.Press(button->ToWorld(button->LocalCorner() + button->Size() / 2));
    finger.Lift();
  }
  Touch::Back();
}

// As the game opens it, and to its end.
void Win(int levelNo, const std::string& level) {
  SCOPED_TRACE(level);
  LevelManager::PlayLevel(levelNo);
  AwaitLevel(levelNo);
  ASSERT_EQ(LevelManager::CurrentQuestionId, level);
  Own(500, 5, 5);
  afterWinningMove = [&] {
    constexpr float Moment = 0.5f, LongestFall = 70;
    Await([] { return LevelManager::IsLevelFinalized; }, IsStillOpen(level) ? LongestFall : Moment);
    PressAllButtons();
  };
  playground = UIManager::Instance()->GameScreen()->LevelRoot();
  PlaySolution(level);
  playground = nullptr;
  Await([] { return !LevelManager::IsGamePlayActive; }, 15);
  EXPECT_TRUE(ProfileManager::Instance()->CurrentUser().SkippedLevels.empty());
  for (auto [item, count] : {std::pair{"Coin", 500}, {"Hint", 5}, {"Skip", 5}}) EXPECT_EQ(Owned(item), count) << item;
  UIManager::Instance()->ReturnToMap();
  Engine::Run(0.5f);
}

struct WonLevelsTest : testing::TestWithParam<int> {};

// Watchers still cheer, and the player already taps about: the level stays won, and nothing is paid for it.
TEST_P(WonLevelsTest, StayWonWhateverIsPressed) {
  EXPECT_TRUE(Game::Run([] {
    auto& order = Order();
    order.clear();
    auto levels = SolvedLevels();
    std::erase(levels, "84");  // won by touching nothing
    for (size_t i = static_cast<size_t>(GetParam()); i < levels.size(); i += Runs) order.push_back(levels[i]);
    int count = order.Count();
    Ads::End();  // none comes between two levels
    Game::Begin();
    ASSERT_GE(Game::ReachMap(), 0);
    ProfileManager::Instance()->Set("OpenedLevel", count);  // nothing new opens on the map
    for (int i = 0; i < 3; ++i) Engine::Run(1.5f), UIManager::Instance()->ReturnToMap();
    for (int i = 0; i < count && !testing::Test::HasFatalFailure(); ++i) Win(i + 1, std::string(order[i]));
  }));
}

INSTANTIATE_TEST_SUITE_P(All, WonLevelsTest, testing::Range(0, Runs));

}  // namespace
