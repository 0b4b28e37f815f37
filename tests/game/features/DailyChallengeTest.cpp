#include "engine/data/Files.hpp"
#include "engine/data/Format.hpp"
#include "engine/text/Text.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/features/daily/DailyChallengeCooldown.hpp"
#include "game/features/daily/DailyChallengeGameSelectionSpinner.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/player/ProfileManager.hpp"
#include "game/ui/gameplay/GameScreenController.hpp"
#include "tests/support/LevelGame.hpp"
#include "tests/support/ScreenTest.hpp"
#include "tests/support/Solution.hpp"

using namespace Core;
using namespace Core::UI;
using namespace LevelGame;
using Managers::LevelManager;
using Managers::ProfileManager;
using Managers::RemoteConfigManager;
namespace DailyChallengeCooldown = Managers::DailyChallengeCooldown;

namespace {

constexpr float StopWay = 400;  // units from the tap to the rest

// The whole game, of a player who has come so far and stands on the map.
void OnMap(int openedLevel, std::function<void()> play) {
  EXPECT_TRUE(Game::Run([=] {
    Game::Begin();
    ASSERT_GE(Game::ReachMap(), 0);
    ProfileManager::Instance()->Set("OpenedLevel", openedLevel);
    for (int i = 0; i < 3; ++i) {
      Engine::Run(1.5f);
      if (!IsOpen(GuiState::None)) UIManager::Instance()->ReturnToMap();
    }
    play();
  }));
}

void Enter() {
  finger.Tap("MainScreen/Root/RightSide/DailyChallenge");
  Await([] { return IsOpen(GuiState::DailyChallenge); });
  Engine::Run(0.5f);
}

Ref<ChallengeOptionController> OnStrip(BonusCategory game) {
  for (auto& option : Find("Window/Games")->GetAllDown<ChallengeOptionController>())
    if (option->CurrentType == game) return option;
  return nullptr;
}

// Whoever has an eye for it gets the game he wants.
void Draw(BonusCategory game, const char* button = "StartButton") {
  auto option = OnStrip(game);
  ASSERT_TRUE(option);
  Await([&] { return std::abs(option->object->LocalPosition().x - StopWay) < 20; }, 10);
  finger.Tap(button);
}

void Solve() {
  auto steps = Files::Read(Assets::Find("Levels/" + LevelManager::CurrentQuestionId + "/Solution", {".txt"}));
  // On the blackboard only the time can be lost.
  if (LevelManager::CurrentBonusCategory == BonusCategory::ChallengeYouCantDraw)
    steps = Replaced(steps, "expect failed", "");
  playground = UIManager::Instance()->GameScreen()->LevelRoot();
  PlaySteps(LevelManager::CurrentQuestionId, steps);
  playground = nullptr;
}

struct DailyGames : testing::TestWithParam<BonusCategory> {};
INSTANTIATE_TEST_SUITE_P(Families, DailyGames,
                         testing::Values(BonusCategory::ChallengeConnectTwoDots, BonusCategory::ChallengeScrewPinPuzzle,
                                         BonusCategory::ChallengeYouCantDraw, BonusCategory::ChallengeRoomSort,
                                         BonusCategory::ChallengeKnifeHit, BonusCategory::ChallengeSwingingSort,
                                         BonusCategory::ChallengeColorSort),
                         [](auto& info) { return EnumName(info.param); });

TEST_P(DailyGames, AreDrawnPlayedAndWon) {
  auto game = GetParam();
  OnMap(10, [game] {
    Enter();
    LookAt("daily-" + EnumName(game));
    Draw(game);
    AwaitLevel(1);
    EXPECT_EQ(LevelManager::CurrentBonusCategory, game);
    for (int level = 1; level <= 3; ++level) {
      AwaitLevel(level);
      Await([] { return IsOpen(GuiState::None); });
      Solve();
    }
    Await([] { return IsOpen(GuiState::SpecialLevelSuccess); });
    Engine::Run(1);
    finger.Tap("ContinueButton");
    Await(Game::IsOnMap);
    Engine::Run(2);
    LookAt("home-resting");
    Enter();
    LookAt("daily-resting");
  });
}

}  // namespace
