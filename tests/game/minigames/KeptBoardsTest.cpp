#include "game/levels/framework/LevelManager.hpp"
#include "game/levels/gameplay/GameScreenController.hpp"
#include "tests/support/LevelGame.hpp"
#include "tests/support/Solution.hpp"

using namespace Core;
using namespace LevelGame;
using Core::Managers::LevelManager;
using UI::UIManager;

namespace {

Ref<SceneObject> LevelRoot() { return UIManager::Instance()->GameScreen()->LevelRoot(); }

void Open(const std::string& level) {
  Order() = {level};
  Game::Begin();
  ASSERT_GE(Game::ReachMap(), 0);
  LevelManager::PlayLevel(1);
  AwaitLevel(1);
}

// Where everything in the level and its worlds is while it sleeps.
List<std::string> Board() {
  List<std::string> board;
  for (auto& part : FindAll<Component>()) {
    if (!part->IsAsleep()) continue;
    auto place = part->object->WorldPosition();
    board.push_back(part->object->name + " " + std::to_string(place.x) + " " + std::to_string(place.y));
  }
  return board;
}

// False if a finger can't get there now.
bool LookIntoSettings() {
  finger.Tap("Root/Settings");
  if (!IsOpen(GuiState::Settings)) return false;
  auto board = Board();
  EXPECT_FALSE(board.empty());
  Engine::Run(0.6f);
  finger.Tap("Panel/Close");
  EXPECT_EQ(Board(), board);
  Await([] { return !LevelRoot()->IsAsleep(); });
  Engine::Step(10);  // until the last of it has faded
  return true;
}

// Whoever only switches the music off finds the game as it was, also between the winning move and the win.
struct KeptBoardsTest : testing::TestWithParam<std::string> {};

TEST_P(KeptBoardsTest, GoOnAfterTheSettings) {
  EXPECT_TRUE(Game::Run([] {
    Open(GetParam());
    playground = LevelRoot();
    int looks = 0;
    betweenSteps = [&] { looks += LookIntoSettings(); };
    PlaySolution(GetParam());
    EXPECT_GT(looks, 1);
    Await([] { return IsOpen(GuiState::Win); });
  }));
}

INSTANTIATE_TEST_SUITE_P(Games, KeptBoardsTest, testing::ValuesIn(FirstGames()), [](auto& game) { return game.param; });

// The bird has won when it has sung for long enough.
TEST(KeptLevelTest, ASongStopsWhileNobodyListens) {
  EXPECT_TRUE(Game::Run([] {
    Open("846");
    LevelRoot()->SetAsleep(true);
    Engine::Run(30);
    LevelRoot()->SetAsleep(false);
    Engine::Step(5);
    EXPECT_FALSE(LevelManager::IsLevelFinalized);
  }));
}

}  // namespace
