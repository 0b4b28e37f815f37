/*
 * Plays the real game by scripted touches, from the first start over three won levels to the map,
 * and also with a listener that throws in the middle of a win. The touches go by object names, and
 * the waits between them let the panels come and go. Each step starts from the screen that the one
 * before left behind, so neither the order nor the waits can be changed freely.
 */
#include "engine/text/Text.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/meta/building/BuildingMetaCurrencyManager.hpp"
#include "tests/support/LevelGame.hpp"

using namespace Core;
using namespace Core::Managers;
using UI::UIManager;
using namespace LevelGame;

namespace {

void FeedHedgehog() {
  // The comma makes both calls the loop's body, so half a second passes after each apple, 1.5 s in
  // all.
  for (auto apple : {"Apple1", "Apple2", "Apple3"}) finger.Drag(apple, "Hedgehog"), Engine::Run(0.5f);
}
void AccuseSleeper() {
  for (auto place : {"Clock", "Shoes", "Suspect2/Sleeper"}) finger.Tap(place);
}

TEST(LevelPlay, AFaultAtTheMomentOfTheWinLocksNobodyIn) {
  Play([] {
    // Thrown from inside the event that announces the success. The win panel can open only if the
    // exception doesn't end the work that follows the event.
    LevelManager::OnLevelSuccessStart.Add(NoOwner, [] { throw InvalidArgument("somebody listens badly"); });
    FeedHedgehog();
    Await([] { return IsOpen(GuiState::Win); });
  });
}

// From the first start on, with nothing prepared.
TEST(LevelPlay, FingersWinTheirWayThroughTheFirstLevels) {
  EXPECT_TRUE(Game::Run([] {
    SetOrder();
    Game::Begin();
    // At most 60 rounds of half a second. Running out is no failure here; AwaitLevel decides
    // whether the level came.
    for (int i = 0; i < 60 && !Game::IsInLevel(); ++i) Game::AnswerQuestions(), Engine::Run(0.5f);
    AwaitLevel(1);
    EXPECT_EQ(Find("LevelTag/Title")->Get<RichText>()->text, "Level 1");
    LookAt("level");
    FeedHedgehog();
    Await([] { return IsOpen(GuiState::Win); });
    Engine::Run(1);
    LookAt("first-win");
    // The first gift is free, and is there at once.
    int coins = Owned("Coin");
    finger.Tap("Buttons/Claim");
    EXPECT_EQ(Owned("Coin"), coins + 50);
    Engine::Run(0.8f);
    LookAt("claimed");
    finger.Tap("Buttons/Next");
    // The first day's present waits on the map.
    Await([] { return IsOpen(GuiState::DailyBonus); });
    Engine::Run(0.6f);
    finger.Tap("ClaimButton");
    EXPECT_EQ(Owned("Hint"), 2);
    Await([] { return IsOpen(GuiState::LevelStart); });
    Engine::Run(0.6f);
    LookAt("start-panel");
    finger.Tap("LevelStartPanel/Root/Play");
    AwaitLevel(2);
    AccuseSleeper();
    Await([] { return IsOpen(GuiState::Win); });
    // Who is in a hurry taps where the button will be.
    Engine::Run(0.5f);
    // This tap comes half a second after the win opened, the next one 0.6 s later, and after both
    // the start panel still has to open.
    finger.Tap("Buttons/Next");
    Engine::Run(0.6f);
    LookAt("second-win");
    finger.Tap("Buttons/Next");
    Await([] { return IsOpen(GuiState::LevelStart); });
    Engine::Run(0.6f);
    finger.Tap("LevelStartPanel/Root/Play");
    AwaitLevel(3);
    LookAt("third-level");
    for (int i = 0; i < 7; ++i) finger.Tap("Increase");
    finger.Tap("Submit");
    Await([] { return IsOpen(GuiState::Win); });
    Engine::Run(5);
    LookAt("third-win");
    finger.Tap("Buttons/Next");
    Await(Game::IsOnMap);
    EXPECT_EQ(Owned("OpenedLevel"), 4);
    // Still only the 50 of the first claim, as the other two wins were left by Next without a
    // Claim.
    EXPECT_EQ(Owned("Coin"), coins + 50);
    EXPECT_EQ(BuildingMetaCurrencyManager::CurrencyAmount(), 2) << "the hammers begin with the third level";
  }));
}

}  // namespace
