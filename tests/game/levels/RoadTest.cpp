#include <cstdlib>

#include "game/config/LevelOrder.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/ui/UIManager.hpp"
#include "tests/support/LevelGame.hpp"
#include "tests/support/Road.hpp"

using namespace Core;
using Core::Managers::LevelManager;
using UI::UIManager;

namespace {

// First start, consent, then level after level through win panels and the map, by fingers alone; after half of them the
// game is closed and opened again. LEVELS tells how many, 0 is all.
TEST(Road, IsPlayedByFingers) {
  constexpr int UsualCount = 100;
  auto wanted = std::getenv("LEVELS");
  int count = wanted ? std::atoi(wanted) : UsualCount;
  if (count <= 0) count = LevelOrder::Questions().Count() - 1;
  for (int last : {count / 2, count})
    EXPECT_TRUE(Game::Run([&] {
      OrderedMap<GuiState, int> seen;
      int features = 0;
      for (auto event : {&LevelManager::OnBuildingMetaUnlocked, &LevelManager::OnDailyChallengeUnlocked,
                         &LevelManager::OnTriviaRushUnlocked})
        event->Add(NoOwner, [&] { ++features; });
      UIManager::OnGuiStateChange.Add(NoOwner, [&](HeadGuiState, GuiState state) { ++seen[state]; });
      Game::Begin();
      EXPECT_EQ(Road::PlayThrough(last), 0)
          << LevelManager::CurrentQuestionId << ", screen " << static_cast<int>(UIManager::CurrentState());
      if (testing::Test::HasFailure()) LookAt("road" + std::to_string(last));
      if (wanted) return;
      EXPECT_EQ(features, last < count ? 3 : 0) << "each opens once";
      for (auto state : {GuiState::GiftBox, GuiState::LuckyWheel, GuiState::Prodigy, GuiState::SpecialLevelIntro})
        EXPECT_GE(seen[state], 4) << EnumName(state) << " waits at some levels of the map";
    }));
}

}  // namespace
