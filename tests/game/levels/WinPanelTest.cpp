/*
 * Opens the win panel and plays through what a player can do there: claim a gift for a video,
 * refuse it, spin the wheel, follow another game's card and go on to the map. Each test runs its
 * steps inside Play; most open the panel through Win, while others reach it by finishing a level.
 * Remote settings are changed before the panel opens, videos are answered through Watch, and the
 * results are read from the coins owned, the claimed levels and the state of the screens.
 */
#include "engine/data/Preferences.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/features/promotion/CrossPromoManager.hpp"
#include "game/foundation/PrefsExt.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/levels/win/WinPanelController.hpp"
#include "game/player/Tolvink.hpp"
#include "services/applovin/MaxSdk.hpp"
#include "services/links/LinkOpener.hpp"
#include "tests/support/LevelGame.hpp"
#include "tests/support/Solution.hpp"

using namespace Core;
using namespace Core::Managers;
using namespace Core::UI;
using namespace LevelGame;
using PellucorGames::TolvinkModule::Tolvink;

namespace {

// The panel of any level, without the free claim of a first win.
Ref<WinPanelController> Win(int levelNo) {
  Core::Utility::PrefsExt::SetBool(WinPanelController::PlayerPrefIsFreeRwClaimed, true);
  // The level is set before the panel opens, as the panel belongs to the current level.
  LevelManager::CurrentLevelNo = levelNo;
  auto panel = UIManager::Instance()->SetGuiState(GuiState::Win, HeadGuiState::GamePlay).As<WinPanelController>();
  Engine::Run(0.7f);
  return panel;
}
// Ends the video, watched through or broken off, and leaves half a second for the answer to reach
// the game.
void WatchAndReturn(bool toTheEnd) {
  Watch(toTheEnd);
  Engine::Run(0.5f);
}

TEST(WinPanel, EveryFifthLevelBringsItsGiftOnce) {
  Play([] {
    RemoteConfigManager::FirebaseConfig()->MapGiftsReward = 75;
    struct {
      int level;
      float progress;
      bool isGift;
    } cases[] = {{12, 0.4f, false}, {5, 1, true}, {10, 1, true}, {10, 1, false}};
    // Progress runs in fives: level 12 is two levels past 10, hence 2 / 5 = 0.4, and 5 and 10 are
    // full. The order of the cases matters: level 10 is claimed at the end of its first pass, so
    // its second finds a full bar without a gift.
    for (auto& [level, progress, isGift] : cases) {
      WinProgressHelper helper;
      int reward = 0;
      helper.SetProgressBar(level, reward);
      EXPECT_NEAR(helper.ProgressAmount, progress, 0.001f);
      EXPECT_EQ(helper.IsAnyGiftEarned(), isGift) << level;
      if (level != 10) EXPECT_EQ(reward, isGift ? 100 : 75);
      if (level == 10) WinPanelController::SetRewardClaimed(level);
    }
    EXPECT_EQ(WinProgressHelper::UpdateReward(125), 125);
    // With 75 set, 125 stayed as it was. In proportion, 50 would make it 125 * 50 / 75 = 83.3;
    // rounded down to a multiple of 25, that is the 75 expected.
    RemoteConfigManager::FirebaseConfig()->MapGiftsReward = 50;
    EXPECT_EQ(WinProgressHelper::UpdateReward(125), 75) << "whole steps only";
  });
}

TEST(WinPanel, AClaimIsPaidOnceForItsVideo) {
  Play([] {
    auto panel = Win(5);
    int coins = Owned("Coin");
    LookAt("gift");
    // The claim button's upper edge, taken before the claim changes the panel. Later the middle of
    // "Go" must lie above it.
    float top = MiddleOf("Buttons/Claim").y + Find("Buttons/Claim")->Size().y / 2;
    finger.Tap("Buttons/Claim");
    // A video broken off pays nothing, and after its message is closed the claim can be tried
    // again.
    WatchAndReturn(false);
    EXPECT_EQ(Owned("Coin"), coins);
    finger.Tap("Sheet/OK");
    Engine::Run(3.5f);
    LookAt("gift-refused");
    EXPECT_TRUE(panel->View()->NoThanksView->IsOpen);
    finger.Tap("Buttons/Claim");
    WatchAndReturn(true);
    // The coins are already owned here, before the gift opens and the coins fly.
    EXPECT_EQ(Owned("Coin"), coins + 50);
    EXPECT_TRUE(WinPanelController::IsRewardClaimed(5));
    EXPECT_TRUE(panel->View()->NextButtonGroup->object->IsActive());
    EXPECT_LT(top, MiddleOf("Next/Root/Go").y) << "who taps there as always gets no video";
    Engine::Run(0.8f);
    LookAt("gift-opens");
    EXPECT_TRUE(Find("GiftOpens/Open"));
    Engine::Run(2);
    LookAt("coins-fly");
    EXPECT_GT(Find("CoinFlight")->ChildCount(), 0);
  });
}

TEST(WinPanel, WhoLeavesWhileTheVideoLoadsIsPaidToo) {
  Play([] {
    Win(7);
    int coins = Owned("Coin");
    finger.Tap("Buttons/Claim");
    // The panel is left between the tap and the end of the video; the reward must still be paid
    // and level 7 marked as claimed.
    UIManager::Instance()->ReturnToMap();
    WatchAndReturn(true);
    EXPECT_EQ(Owned("Coin"), coins + 50);
    EXPECT_TRUE(WinPanelController::IsRewardClaimed(7));
  });
}

TEST(WinPanel, LeadsOnAfterAVisitToTheShop) {
  Play([] {
    Win(5);
    finger.Tap("Buttons/Claim");
    Watch(true);
    finger.TapAt(MiddleOf("HeaderCoins"));
    EXPECT_FALSE(IsOpen(GuiState::Shop)) << "it was meant for the video's cross";
    // The answer comes while the panel is covered.
    UIManager::Instance()->SetGuiState(GuiState::Shop);
    // Time for the video's reward to arrive under the shop, which must stay open. Back on the
    // panel, the way on has to work although the claim ended out of sight.
    Engine::Run(1);
    EXPECT_TRUE(IsOpen(GuiState::Shop));
    finger.Tap("Header/Back");
    Engine::Run(1);
    finger.Tap("Buttons/Next/Root/Go");
    Engine::Run(0.5f);
    EXPECT_TRUE(Game::IsOnMap());
  });
}

TEST(WinPanel, TheWheelMultipliesTwice) {
  Play([] {
    RemoteConfigManager::AdmostConfig()->winpageRVVersion = 2;
    auto panel = Win(7);
    LookAt("wheel");
    int coins = Owned("Coin");
    for (int base : {25, 50}) {
      bool isLate = base == 25;  // the player has been told that there is no video
      // In the first round the service is slow, and 11 seconds pass before it is set back to
      // normal and the video is watched. The spin must be paid all the same.
      if (isLate) MaxSdk::Instance().mode = ServiceMode::Slow;
      finger.Tap("Wheel/Stop");
      if (isLate) Engine::Run(11);
      MaxSdk::Instance().mode = ServiceMode::Normal;
      WatchAndReturn(true);
      // Takes the gain since the last round and keeps the new sum for the next one. A base of 25
      // may bring 50, 75 or 125, and a base of 50 may bring 100, 150 or 250.
      int gain = Owned("Coin") - std::exchange(coins, Owned("Coin"));
      EXPECT_TRUE(gain == 2 * base || gain == 3 * base || gain == 5 * base) << gain;
      Engine::Run(1.5f);
    }
    LookAt("wheel-over");
    // After two spins the wheel makes room for the progress bar.
    EXPECT_FALSE(panel->View()->GachaBar->object->IsActive());
    EXPECT_TRUE(panel->View()->ProgressBar->object->IsActive());
  });
}

TEST(WinPanel, OtherGamesAreShownWhereTheRemoteDataSays) {
  Play([] {
    // The record is handed out as const; the cast lets the test write its own row into it before
    // the panel opens.
    auto& promotion = const_cast<CrossPromoManager::Record&>(CrossPromoManager::Instance()->CrossPromo());
    promotion.Row = {{7, 2}};
    RemoteConfigManager::AdmostConfig()->winpageRVVersion = 1;
    auto panel = Win(7);
    LookAt("other-game");
    EXPECT_FALSE(panel->View()->CongratulatePanel->object->IsActive());
    EXPECT_FALSE(panel->View()->GachaBar->object->IsActive());
    finger.Tap("Card/OtherGame");
    Engine::Run(1);
    ASSERT_FALSE(LinkOpener::Instance().Calls().empty());
    auto link = LinkOpener::Instance().Calls().back().arguments[0].ToText();
    EXPECT_TRUE(link.starts_with("https://example.com/moon-bakery?label=7-")) << link;
    Engine::Run(3);
    finger.Tap("Buttons/Next/Root/Go");
    Engine::Run(1);
    EXPECT_TRUE(Game::IsOnMap());
    UIManager::Instance()->SetHeadGuiState(HeadGuiState::GamePlay, false);
    // The row names level 7 only, so level 8 gets its usual panel.
    EXPECT_FALSE(Win(8)->Model().IsBigCrossPromoTime);
  });
}

// Then the player hears that more levels are on their way.
TEST(WinPanel, TheLastLevelEndsWithAnotherGame) {
  Play([] {
    int last = RemoteConfigManager::LevelConfig()->MaxLevelCount();
    // The profile is brought to the last level before the map is shown again and that level is
    // started.
    ProfileManager::Instance()->Set("OpenedLevel", last);
    ProfileManager::Instance()->Set("LevelIndex", last);
    UIManager::Instance()->ReturnToMap();
    Engine::Run(1);
    LevelManager::PlayLevel(last, true);
    AwaitLevel(last);
    LevelManager::Success(0);
    Await([] { return IsOpen(GuiState::Win); });
    finger.TapAt({540, 60});
    Engine::Run(0.5f);
    finger.Tap("NoThanks/Root/Leave");
    Await([] { return IsOpen(GuiState::EndGameCrossPromo); });
    Engine::Run(0.7f);
    LookAt("end-of-levels");
    finger.Tap("EndGame/Root/Close");
    Engine::Run(1);
    EXPECT_TRUE(IsOpen(GuiState::LevelStart));
  });
}

TEST(WinPanel, ANewLevelBringsOneToken) {
  Play([] {
    ProfileManager::Instance()->Set("OpenedLevel", 4);
    // The same level is won twice. The first win brings the token and shows its icon; after the
    // second the player still owns one and no icon appears.
    for (int time = 0; time < 2; ++time) {
      UIManager::Instance()->ReturnToMap();
      LevelManager::PlayLevel(4);
      AwaitLevel(4);
      PlaySolution(LevelManager::CurrentQuestionId);
      Await([] { return IsOpen(GuiState::Win); });
      finger.Tap("HeaderCoins");
      EXPECT_FALSE(IsOpen(GuiState::Shop)) << "it was meant for the level's tick";
      EXPECT_EQ(Tolvink::GetOwnedQuantity("it-meta-token"), 1);
      EXPECT_EQ(Preferences::GetInt("LastTokenGainedLevel"), 5);
      Engine::Run(0.5f);
      EXPECT_EQ(IsInSight("TokenIcon"), time == 0);
      if (time == 0) LookAt("token");
    }
  });
}

TEST(RewardAnimation, StaysThreeSecondsFromItsLastStart) {
  Play([] {
    auto celebrate = [] { return UIManager::Instance()->SetGuiState(GuiState::RewardAnimation); };
    auto screen = celebrate();
    // The second start comes after one second and must give the same screen. It is still there 2.5
    // seconds later, 3.5 after the first start, and gone at 3.2 seconds after the second.
    Engine::Run(1);
    EXPECT_EQ(celebrate(), screen);
    Engine::Run(2.5f);
    EXPECT_TRUE(screen);
    Engine::Run(0.7f);
    EXPECT_TRUE(screen.WasDestroyed());
    // Closed by others, it closes nothing that came after it.
    celebrate();
    UIManager::Instance()->SetGuiState(GuiState::None);
    auto hint = UIManager::Instance()->SetGuiState(GuiState::Hint);
    // Longer than the three seconds of the animation that was closed early, so a timer left over
    // from it would have shown itself by closing the hint.
    Engine::Run(4);
    EXPECT_TRUE(UIManager::Instance()->IsOnTop(hint));
  });
}

}  // namespace
