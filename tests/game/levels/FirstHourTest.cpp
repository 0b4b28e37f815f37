/*
 * Plays longer stretches of the game: the way from a solved level to the next, what follows the
 * last level, and what is newly offered before each level. Each test body runs inside Game::Run
 * and first calls Game::Begin and ReachMap, since the managers are used only once the map is
 * there. Progress is then written straight into the profile, which spares playing the levels
 * before.
 */
#include "engine/text/Text.hpp"
#include "game/config/Chapters.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/meta/phases/MapAdvanceHelper.hpp"
#include "game/player/ProfileManager.hpp"
#include "tests/support/LevelGame.hpp"

using namespace Core;
using Core::Managers::LevelManager;
using UI::UIManager;
using namespace LevelGame;

namespace {

// From a solved level to the next one, by somebody who taps four times a second: wherever Next and Play will be.
TEST(FirstHour, LosesNoTimeForWhoIsInAHurry) {
  EXPECT_TRUE(Game::Run([] {
    Game::Begin();
    ASSERT_GE(Game::ReachMap(), 0);
    Engine::Run(1);
    UIManager::Instance()->ReturnToMap();
    Managers::ProfileManager::Instance()->Set("OpenedLevel", 2);
    LevelManager::PlayLevel(2);
    Await(LevelManager::IsLevelShown);
    LevelManager::Success(0);
    Await([] { return IsInSight("SuccessFail/Root/Revised/Win"); });
    float seconds = 0;
    // Goes on until a level other than 2 is in play and visible. The counter holds game time, a
    // quarter of a second for each tap.
    for (; !Game::IsInLevel() || LevelManager::CurrentLevelNo == 2 || !LevelManager::IsLevelShown(); seconds += 0.25f) {
      // Ends a run that is stuck and names the screen it is stuck on. The real demand, three
      // seconds, comes after the loop.
      ASSERT_LT(seconds, 10) << static_cast<int>(UIManager::CurrentState());
      auto button = IsOpen(GuiState::LevelStart) ? "LevelStartPanel/Root/Play" : "Buttons/Next";
      // While the button is not in sight, the tap lands on a fixed spot, so taps that come too
      // early must do no harm.
      finger.TapAt(IsInSight(button) ? MiddleOf(button) : Vector2{540, 900});
      // One frame is taken off for the tap itself, which keeps the rhythm at four taps a second.
      Engine::Run(0.25f - 1 / 60.0f);
      // Counting starts at 10 so that the names keep two digits and sort well: 0 seconds gives 10,
      // 2.5 seconds give 20, and 9.75 seconds give 49.
      LookAt("hurry" + std::to_string(10 + static_cast<int>(seconds * 4)));
    }
    EXPECT_LE(seconds, 3);
  }));
}

// Whoever has come to the end is led to what he left out, and then to the chapters beside the road.
TEST(FirstHour, GoesOnAfterTheLastLevel) {
  auto profile = [] { return Managers::ProfileManager::Instance(); };
  // Opens the next level's start panel from the map, leaving the promotion first if that is in the
  // way.
  auto play = [] {
    if (IsOpen(GuiState::EndGameCrossPromo)) Touch::Back(), Engine::Run(1);
    if (IsOpen(GuiState::None)) finger.Tap("MainScreen/Root/Play"), Engine::Run(0.7f);
  };
  // Plays the level whose start panel is open, ends it the given way and goes back to the map. It
  // takes a plain function pointer, so the lambdas passed in cannot capture anything.
  auto pass = [](void (*end)()) {
    finger.Tap("LevelStartPanel/Root/Play");
    Await([] { return Game::IsInLevel() && LevelManager::IsLevelShown(); });
    end();
    Await([] { return IsOpen(GuiState::Win) || Game::IsOnMap(); });
    UIManager::Instance()->ReturnToMap();
    Engine::Run(1);
  };
  EXPECT_TRUE(Game::Run([&] {
    Order() = {"DragTarget", "CatNap", "836", "ShakeInput"};
    Game::Begin();
    ASSERT_GE(Game::ReachMap(), 0);
    profile()->SaveLevelProgress(1, "DragTarget", true);
    // Saved with false, this level counts as skipped, whereas 1 and 3 count as solved.
    profile()->SaveLevelProgress(2, "CatNap", false);
    profile()->SaveLevelProgress(3, "836", true);
    profile()->Set("OpenedLevel", 4);
    EXPECT_FALSE(MapAdvanceHelper().IsEndGameCrossPromoTime()) << "the last level is still to be played";
    UIManager::Instance()->ReturnToMap();
    Engine::Run(1);
    play();
    EXPECT_EQ(LevelManager::CurrentLevelNo, 4);
    pass([] { LevelManager::SkipLevel(); });
    EXPECT_TRUE(MapAdvanceHelper().IsEndGameCrossPromoTime());
    // Level 2 was skipped in the profile and level 4 just now. They are offered again in that
    // order, and the solved ones are not.
    for (int skipped : {2, 4}) {
      play();
      EXPECT_EQ(LevelManager::CurrentLevelNo, skipped);
      pass([] { LevelManager::Success(0); });
    }
    EXPECT_EQ(Find("MainScreen/Root/Play/Face/Level")->Get<RichText>()->text, "Extras");
    play();
    EXPECT_TRUE(IsOpen(GuiState::SpecialLevelMain));
  }));
}

// Presents may come along with it.
TEST(FirstHour, OneNewThingAtATime) {
  EXPECT_TRUE(Game::Run([] {
    Game::Begin();
    ASSERT_GE(Game::ReachMap(), 0);
    int found = 0;
    // Adds up what would be new before each level. The results of the three calls are summed as
    // numbers, and a promotion set for level 4 counts toward level 5, since it follows level 4.
    for (int level = 2; level < Managers::ProfileManager::Instance()->LevelCount(); ++level) {
      auto chapter = BonusCategory::None;
      int things = LevelManager::PeekForBonusAtLevel(level, chapter) + LevelManager::CheckTraumaTest(level) +
                   LevelManager::CheckBuildingMeta(level);
      for (auto& promotion : Managers::RemoteConfigManager::FirebaseConfig()->CrossPromoGames.Row)
        things += promotion.Level == level - 1;
      EXPECT_LE(things, 1) << "before level " << level;
      found += things;
    }
    // Without this, an empty configuration would pass, as zero things are never too many.
    EXPECT_GT(found, 30);
  }));
}

}  // namespace
