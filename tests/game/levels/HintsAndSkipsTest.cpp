/*
 * Checks what hints and skips cost, when they are given back and what a video earns toward them.
 * Own sets the player's coins, hints and skips, in that order, a tap on a button spends them, and
 * Owned tells what is left. A hint once used is remembered, so a test that wants to pay again in
 * the same level clears the mark with SetIsHintUsedInThisLevel(false). A new button version in the
 * remote configuration is followed by setting the GUI state or starting a level, so that the
 * buttons take it up.
 */
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/foundation/PrefsExt.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/levels/gameplay/GameScreenController.hpp"
#include "game/levels/gameplay/SubButtonController.hpp"
#include "game/meta/LevelStartPanelController.hpp"
#include "tests/support/LevelGame.hpp"

using namespace Core;
using namespace Core::Managers;
using UI::GameScreenController;
using UI::UIManager;
using namespace LevelGame;

namespace {

constexpr float LowestThing = -820;  // of any level, from the middle of the screen
// Of a hint, of a skip and of what a video pays for one.
int Price() { return RemoteConfigManager::FirebaseConfig()->HintCost; }

// Expects an open hint, checks how the level looks beneath it, and leaves by the given object, the
// close button unless told otherwise. It returns only when the level is back in place and has had
// half a second more.
void CloseHint(const char* by = "Hint/Root/Close") {
  EXPECT_TRUE(IsOpen(GuiState::Hint));
  Engine::Run(0.5f);
  auto screen = UIManager::Instance()->GameScreen();
  auto level = screen->LevelRoot(), panel = Find("Hint/Root/Panel");
  EXPECT_TRUE(level->IsAsleep()) << "the level waits for who reads";
  EXPECT_FALSE(level->IsAsleepUnseen()) << "and can be looked at";
  // The lowest thing of a level has to lie at or above the panel's upper edge, which is half the
  // panel's height above its middle. Both are compared in world coordinates, as the level is moved
  // while the hint is open.
  EXPECT_GE(level->ToWorld({0, LowestThing}).y, panel->ToWorld(panel->Size() / 2).y) << "as a whole";
  finger.Tap(by);
  Await([] { return IsOpen(GuiState::None); });
  EXPECT_EQ(screen->object->anchoredPosition, Vector2()) << "it goes on where it was";
  EXPECT_EQ(screen->View()->ContentRoot->Get<OpacityGroup>()->opacity, 1) << "with all its buttons";
  Engine::Run(0.5f);
}
TEST(Hints, CostWhatIsShownAndOnlyOnce) {
  Play([] {
    // Exactly one price, so that 0 coins afterwards prove the full price was taken.
    Own(Price(), 0, 0);
    finger.Tap("Root/Hint");
    EXPECT_EQ(Owned("Coin"), 0);
    Engine::Run(0.5f);
    LookAt("hint");
    CloseHint();
    // There are no coins left, and the hint still opens: the second look in the same level is
    // free.
    finger.Tap("Root/Hint");
    CloseHint();
    // Owned ones go first.
    GameScreenController::SetIsHintUsedInThisLevel(false);
    // With both a hint and enough coins at hand, the hint is spent and the coins stay.
    Own(Price(), 1, 0);
    finger.Tap("Root/Hint");
    EXPECT_EQ(Owned("Hint"), 0);
    EXPECT_EQ(Owned("Coin"), Price());
    CloseHint("Hint/BgOverlay");
  });
}

// A whole map is seen at once, and long enough.
TEST(Hints, AColouredMapIsShownForAMoment) {
  EXPECT_TRUE(Game::Run([] {
    SetOrder();
    // The first level is exchanged before the game begins, so that level 1 is the map to be
    // coloured.
    Order()[0] = "ColorMap";
    Game::Begin();
    ASSERT_GE(Game::ReachMap(), 0);
    LevelManager::PlayLevel(1);
    AwaitLevel(1);
    // Counts the spots that have grown to a scale of 50 or more in the five areas. A hint gives
    // five of them, and without one there are none.
    auto coloured = [] {
      int count = 0;
      for (int i = 0; i < 5; ++i)
        for (auto& spot : Find("Area" + std::to_string(i))->Children()) count += spot->localScale.x >= 50;
      return count;
    };
    Own(Price(), 0, 0);
    finger.Tap("Root/Hint");
    EXPECT_EQ(Owned("Coin"), 0);
    EXPECT_EQ(coloured(), 5);
    LookAt("coloured-map");
    Engine::Run(0.8f);
    EXPECT_EQ(coloured(), 5);
    // Still there after 0.8 seconds, and gone after 1.3.
    Engine::Run(0.5f);
    EXPECT_EQ(coloured(), 0);
    Own(Price(), 0, 0);
    for (auto area : {"Area0", "Area1"}) Engine::Run(0.7f), finger.Drag("Red", area);
    // With areas already painted, the hint is refused and the coin count stays as it was.
    finger.Tap("Root/Hint");
    EXPECT_EQ(Owned("Coin"), Price()) << "the rain would wipe it away at once";
  }));
}

TEST(Hints, AMissingOneCostsNothing) {
  Play([] {
    Own(Price(), 1, 0);
    // No hint exists under this name. The panel still opens, but neither the owned hint nor the
    // coins are touched, and the hint button is off afterwards.
    LevelManager::CurrentQuestionId = "Unheard";
    finger.Tap("Root/Hint");
    CloseHint();
    EXPECT_EQ(Owned("Hint"), 1);
    EXPECT_EQ(Owned("Coin"), Price());
    EXPECT_FALSE(GameScreenController::IsHintsEnabled());
  });
}

// Levels that draw their hint themselves.
TEST(Hints, OnesNotShownAreGivenBack) {
  Play([] {
    int shown = 0;
    // Hints of this kind are drawn by the level, which listens to OnCustomHint. Nobody listens
    // yet, so nothing can be shown and the player must end up with as much as before, whether
    // paying with a hint or with coins.
    LevelManager::SetCurrentHintType(HintType::Puzzle);
    Own(0, 1, 0);
    finger.Tap("Root/Hint");
    EXPECT_EQ(Owned("Hint"), 1);
    Own(Price(), 0, 0);
    finger.Tap("Root/Hint");
    EXPECT_EQ(Owned("Coin"), Price());
    int token = GameScreenController::OnCustomHint.Add(NoOwner, [&](auto&) { ++shown; });
    // Enough for two. Unlike the hint in the panel, one drawn by the level costs its price each
    // time.
    Own(2 * Price(), 0, 0);
    finger.Tap("Root/Hint");
    finger.Tap("Root/Hint");
    EXPECT_EQ(shown, 2);
    EXPECT_EQ(Owned("Coin"), 0);
    // No coins are left, and the hint is drawn all the same: this kind costs nothing.
    LevelManager::SetCurrentHintType(HintType::DrawOneTutorial);
    finger.Tap("Root/Hint");
    EXPECT_EQ(shown, 3);
    // The listener refers to the local counter, so it has to go before the counter does.
    GameScreenController::OnCustomHint.Remove(token);
  });
}

// Impatient fingers press again while it is drawn.
TEST(Hints, OneThatIsStillDrawnIsNotPaidAgain) {
  Play([] {
    LevelManager::SetCurrentHintType(HintType::Puzzle);
    Own(0, 3, 0);
    int shown = 0;
    int token = GameScreenController::OnCustomHint.Add(NoOwner, [&](auto&) {
      ++shown;
      // Stands for a drawing that takes one second. While it runs, another tap must neither draw
      // nor charge.
      GameScreenController::RunningHint = Later(NoOwner, 1, [] {});
    });
    finger.Tap("Root/Hint");
    finger.Tap("Root/Hint");
    EXPECT_EQ(shown, 1);
    EXPECT_EQ(Owned("Hint"), 2);
    // Just past the second of drawing, so the next tap counts again and takes the hint count from
    // 2 to 1.
    Engine::Run(1.1f);
    finger.Tap("Root/Hint");
    EXPECT_EQ(shown, 2);
    EXPECT_EQ(Owned("Hint"), 1);
    // What a video has paid for meanwhile is kept.
    RemoteConfigManager::AdmostConfig()->hintButtonVersion = 1;
    UIManager::Instance()->SetGuiState(GuiState::None);
    Engine::Run(1.1f);
    LevelManager::SetCurrentHintType(HintType::Puzzle);
    Own(0, 0, 0);
    finger.Tap("Root/Hint");
    Watch(true);
    // Set after the video was watched and before its reward is used. The hint then finds a drawing
    // under way, so it is not spent but stays with the player.
    GameScreenController::RunningHint = Later(NoOwner, 1, [] {});
    Engine::Run(0.5f);
    EXPECT_EQ(shown, 2);
    EXPECT_EQ(Owned("Hint"), 1);
    GameScreenController::OnCustomHint.Remove(token);
  });
}

TEST(Hints, TheShopPaysForOneThatIsTooDear) {
  Play([] {
    // Too little for a hint, so the tap leads to the shop for hints, and leaving that shop costs
    // nothing.
    Own(10, 0, 0);
    finger.Tap("Root/Hint");
    EXPECT_TRUE(IsOpen(GuiState::HintShop));
    Engine::Run(3.8f);
    LookAt("hint-shop");
    finger.Tap("Root/NoThanks");
    Engine::Run(1);
    EXPECT_TRUE(IsOpen(GuiState::None));
    EXPECT_EQ(Owned("Coin"), 10);
    finger.Tap("Root/Hint");
    Engine::Run(0.5f);
    finger.Tap("Reward/Watch");
    Watch(true);
    Await([] { return IsOpen(GuiState::Hint); });
    // The video pays the price of one hint, and the hint takes it again at once: 10 + Price() -
    // Price() = 10.
    EXPECT_EQ(Owned("Coin"), 10);
    CloseHint();
    // Who goes home meanwhile keeps the coins.
    GameScreenController::SetIsHintUsedInThisLevel(false);
    finger.Tap("Root/Hint");
    Engine::Run(0.5f);
    finger.Tap("Reward/Watch");
    Watch(true);
    // Catches the moment when the coins have arrived but the hint is not yet bought. Going home
    // now must cancel the purchase and leave the coins.
    Await([] { return Owned("Coin") == 10 + Price(); });
    UIManager::Instance()->ReturnToMap();
    Engine::Run(1);
    EXPECT_EQ(Owned("Coin"), 10 + Price());
    EXPECT_FALSE(IsOpen(GuiState::Hint));
  });
}

TEST(Hints, AVideoWatchedForOneGivesItInAnyCase) {
  Play([] {
    auto remote = RemoteConfigManager::AdmostConfig();
    // With version 1 the hint button starts a video directly, although the 50 coins remain
    // untouched.
    remote->hintButtonVersion = 1;
    UIManager::Instance()->SetGuiState(GuiState::None);
    Engine::Run(0.5f);
    Own(50, 0, 0);
    LookAt("hint-for-video");
    finger.Tap("Root/Hint");
    // Broken off, so there is no hint, and a sheet has to be closed before the button can be used
    // again.
    Watch(false);
    Engine::Run(1);
    EXPECT_FALSE(IsOpen(GuiState::Hint));
    finger.Tap("Sheet/OK");
    Engine::Run(1);
    finger.Tap("Root/Hint");
    Watch(true);
    // Leaves the level right after the video. There is nowhere to show the hint now, so it is kept
    // as an owned one.
    UIManager::Instance()->ReturnToMap();
    Engine::Run(1);
    EXPECT_EQ(Owned("Hint"), 1);
    EXPECT_EQ(Owned("Coin"), 50);
    EXPECT_FALSE(IsOpen(GuiState::Hint));
    // The popup's hint is used at once.
    remote->hintButtonVersion = 2;
    LevelManager::PlayLevel(2);
    Engine::Run(2);
    Own(50, 0, 0);
    finger.Tap("Root/Hint");
    EXPECT_TRUE(IsOpen(GuiState::FreeHintWithRv));
    Engine::Run(0.5f);
    LookAt("free-hint");
    finger.Tap("Card/Watch");
    Watch(true);
    Await([] { return IsOpen(GuiState::Hint); });
    // The hint from the video was spent in the same step, so the count is back at 0 while the
    // coins are untouched.
    EXPECT_EQ(Owned("Hint"), 0);
    EXPECT_EQ(Owned("Coin"), 50);
  });
}

TEST(Hints, TheQuestionKeepsThatOneWasUsed) {
  AllowLog("");
  // Pairs a question with the ending of the key it is stored under: 0045 becomes 045, while 1234,
  // q12 and 0 stay as they are. Players have marks stored under these keys, so another rule would
  // lose them.
  for (auto [question, suffix] : {std::pair{"0045", "045"}, {"1234", "1234"}, {"q12", "q12"}, {"0", "0"}}) {
    LevelManager::CurrentQuestionId = question;
    GameScreenController::SetIsHintUsedInThisLevel(true);
    EXPECT_TRUE(Utility::PrefsExt::GetBool(std::string("PlayerPrefKeyHintQuestion") + suffix)) << question;
  }
  LevelManager::CurrentQuestionId = "";
  EXPECT_FALSE(GameScreenController::IsHintUsedInThisLevel());
}

TEST(Skips, MayWaitForTheHint) {
  Play([] {
    // Version 0 refuses a skip until the hint of the level has been used, however many coins there
    // are.
    RemoteConfigManager::AdmostConfig()->skipButtonVersion = 0;
    UIManager::Instance()->SetGuiState(GuiState::None);
    Engine::Run(0.5f);
    // Enough for the hint and the skip together, so the coins must end at 0.
    Own(2 * Price(), 0, 0);
    finger.Tap("Root/Skip");
    Engine::Run(0.3f);
    EXPECT_EQ(Find("MessageBox/Root/Text")->Get<RichText>()->text, "Use a hint first!");
    EXPECT_EQ(Owned("Coin"), 2 * Price());
    Engine::Run(2);
    finger.Tap("Root/Hint");
    CloseHint();
    finger.Tap("Root/Skip");
    // The second tap comes while the level is already being left. It must not skip another one, so
    // OpenedLevel is 2 and not 3.
    finger.Tap("Root/Skip");
    Await(Game::IsOnMap);
    EXPECT_EQ(Owned("Coin"), 0);
    EXPECT_EQ(Owned("OpenedLevel"), 2);
  });
}

// A level that was solved while the video ran must not cost the next one.
TEST(Skips, OnesThatComeTooLateAreKept) {
  Play([] {
    RemoteConfigManager::AdmostConfig()->skipButtonVersion = 1;
    UIManager::Instance()->SetGuiState(GuiState::None);
    Engine::Run(0.5f);
    finger.Tap("Root/Skip");
    Watch(true);
    // The level is won between the end of the video and the use of its skip. The skip stays with
    // the player, and level 1 is not listed as skipped.
    LevelManager::Success(0);
    Await([] { return IsOpen(GuiState::Win); });
    EXPECT_EQ(Owned("Skip"), 1);
    EXPECT_EQ(Owned("OpenedLevel"), 2);
    EXPECT_TRUE(ProfileManager::Instance()->CurrentUser().SkippedLevels.empty());
  });
}

TEST(Skips, AreNotTakenByThingsLetGoOverThem) {
  Play([] {
    UIManager::Instance()->ReturnToMap();
    Engine::Run(1);
    // Level 2 is exchanged while the map is open, before PlayLevel loads it, to have something
    // that can be dragged.
    Order()[1] = "1222";
    LevelManager::PlayLevel(2);
    AwaitLevel(2);
    Own(0, 0, 1);
    // The finger goes down on the apple and comes up over the skip button. A button may only react
    // to a press that began on it, so the skip is not spent.
    finger.Drag("CrateApple1", "Skip/Root/Face");
    EXPECT_EQ(Owned("Skip"), 1);
  });
}

// Levels may be skipped for a video only while the player has nothing else to pay with.
TEST(Skips, AVideoHelpsWhoIsPoor) {
  Play([] {
    auto remote = RemoteConfigManager::AdmostConfig();
    remote->skipButtonVersion = 4;
    UIManager::Instance()->SetGuiState(GuiState::None);
    auto button = UIManager::Instance()->GameScreen()->View()->SkipButton;
    // One coin short and no skip: a video is offered. The exact price or a single owned skip is
    // enough to pay with, so there is none.
    for (auto [coins, skips, isForVideo] : {std::tuple{Price() - 1, 0, true}, {Price(), 0, false}, {0, 1, false}}) {
      Own(coins, 0, skips);
      EXPECT_EQ(button->IsRwEnabled(), isForVideo) << coins;
    }
    remote->skipButtonVersion = 5;  // unknown: the former one stays
    UIManager::Instance()->SetGuiState(GuiState::None);
    Own(0, 0, 0);
    EXPECT_TRUE(button->IsRwEnabled());
  });
}

TEST(Hints, AnOfferCanBeLeftAfterItsDelay) {
  Play([] {
    Own(50, 0, 0);
    RemoteConfigManager::AdmostConfig()->hintButtonVersion = 2;
    // The popup can be left after two seconds. The back key after one second does nothing, and the
    // one after two and a half closes it.
    RemoteConfigManager::FirebaseConfig()->FreeHintPopupExitButtonDelay = 2;
    UIManager::Instance()->SetGuiState(GuiState::None);
    Engine::Run(0.5f);
    finger.Tap("Root/Hint");
    Engine::Run(1);
    Touch::Back();
    Engine::Run(0.5f);
    EXPECT_TRUE(IsOpen(GuiState::FreeHintWithRv));
    Engine::Run(1);
    Touch::Back();
    Engine::Run(1);
    EXPECT_TRUE(IsOpen(GuiState::None));
    EXPECT_EQ(Owned("Coin"), 50);
  });
}

TEST(Hints, TheStartPanelMayGiveOneForAVideo) {
  Play([] {
    Own(50, 0, 0);
    UIManager::Instance()->ReturnToMap();
    Engine::Run(1);
    LevelManager::OpenLevelStartPanel(1);
    Engine::Run(0.5f);
    auto button = FindFirst<UI::LevelStartPanelController>()->View()->FreeItemButton;
    // Switched on by hand, so the test does not depend on when the panel would offer it.
    button->object->SetActive(true);
    finger.Tap("Root/FreeItem");
    Engine::Run(0.5f);
    EXPECT_TRUE(IsOpen(GuiState::FreeHintWithRv));
    finger.Tap("Card/Watch");
    Watch(true);
    Engine::Run(1);
    // No level is running, so the hint is put aside for later. The player is back at the start
    // panel, where the offer has gone.
    EXPECT_EQ(Owned("Hint"), 1);
    EXPECT_TRUE(IsOpen(GuiState::LevelStart));
    EXPECT_FALSE(button->object->IsActive());
    finger.Tap("LevelStartPanel/Root/Play");
    AwaitLevel(1);
  });
}

// The shop may come first; who leaves it is then offered the hint itself.
TEST(Hints, TheShopMayStandAloneFirst) {
  Play([] {
    Own(0, 0, 0);
    RemoteConfigManager::AdmostConfig()->shopBeforeRewardedAd = true;
    finger.Tap("Root/Hint");
    Engine::Run(4);
    Touch::Back();
    Engine::Run(0.5f);
    // The back key does not lead out while the shop stands alone. Its own close button brings up
    // the offer of the hint, still in the same GUI state.
    EXPECT_TRUE(IsOpen(GuiState::HintShop));
    finger.Tap("ShopPanel/Close");
    Engine::Run(2);
    // The offer has a delay of its own that starts when it appears: the back key is ignored after
    // two seconds and works after about four and a half.
    Touch::Back();
    Engine::Run(0.5f);
    EXPECT_TRUE(IsOpen(GuiState::HintShop));
    Engine::Run(2);
    LookAt("hint-shop-later");
    Touch::Back();
    Engine::Run(0.5f);
    EXPECT_TRUE(IsOpen(GuiState::None));
  });
}

}  // namespace
