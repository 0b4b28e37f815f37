/*
 * Plays inside a level and checks what surrounds the puzzle: the buttons, the title, the timer of
 * challenges, the offer of extra hints and the shop. Play brings up a level and runs the given
 * steps; taps go in by the path of an object, and screens, texts and the player's goods are read
 * back. Time has to run between a tap and its check, because panels move and rewards arrive over
 * several frames. The last test does the same with random input and compares what was earned with
 * what was paid out.
 */
#include "engine/app/App.hpp"
#include "engine/app/Screen.hpp"
#include "engine/data/Random.hpp"
#include "game/config/Chapters.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/features/chapters/BonusSecondChanceController.hpp"
#include "game/foundation/PrefsExt.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/levels/gameplay/GameScreenController.hpp"
#include "game/levels/gameplay/HintRewardSideButtonController.hpp"
#include "game/levels/gameplay/LevelTimerController.hpp"
#include "game/levels/gameplay/ShowYourProofBehaviour.hpp"
#include "game/levels/win/WinPanelController.hpp"
#include "game/player/Tolvink.hpp"
#include "game/ui/LocalizationManager.hpp"
#include "tests/support/Ads.hpp"
#include "tests/support/LevelGame.hpp"

using namespace Core;
using namespace Core::Managers;
using namespace LevelGame;
using PellucorGames::TolvinkModule::Tolvink;
using UI::GameScreenController;
using UI::UIManager;

namespace {

auto HeadScreen() { return UIManager::Instance()->GameScreen(); }
std::string TextOf(const char* path) { return Find(path)->Get<RichText>()->text; }

TEST(GameScreen, LeadsHomeAndStartsPuzzlesAnew) {
  Play([] {
    int resets = 0;
    GameScreenController::OnResetClick.Add(NoOwner, [&] { ++resets; });
    // The reset button is switched on first, so that the tap below has something to hit.
    HeadScreen()->TrySetResetButton(true, true);
    finger.Tap("Root/Reset");
    EXPECT_EQ(resets, 1);
    HeadScreen()->DisplayShowYourProofText();
    Engine::Run(0.5f);
    LookAt("proof");
    EXPECT_NEAR(Find("ShowYourProof")->Get<Image>()->color.a, 1, 0.01f);
    // The text has faded in after half a second and is gone again after two.
    Engine::Run(1.5f);
    EXPECT_NEAR(Find("ShowYourProof")->Get<Image>()->color.a, 0, 0.01f);
    // The gift is read from the configuration, so a new amount there does not break the test.
    int coins = Owned("Coin"), gift = RemoteConfigManager::FirebaseConfig()->GamePlayRwReward;
    finger.Tap("Root/Gift");
    Watch(true);
    Engine::Run(1);
    EXPECT_EQ(Owned("Coin"), coins + gift);
    EXPECT_EQ(TextOf("Coins/Count"), std::to_string(coins + gift));
    finger.Tap("Root/Home");
    EXPECT_TRUE(Game::IsOnMap());
    LevelManager::PlayLevel(2);
    AwaitLevel(2);
    LevelManager::Failure(0);
    Engine::Run(2);
    // After a lost level the back key, too, has to lead to the map.
    Touch::Back();
    Engine::Step(2);
    EXPECT_TRUE(Game::IsOnMap());
  });
}

TEST(GameScreen, NothingOpensOverAClosingScene) {
  Play([] {
    // The level is already closing as solved when the finger hits Settings. The panel must stay
    // shut, or it would lie over the scene that follows.
    LevelManager::SendLevelSuccessStart(true);
    finger.TapAt(MiddleOf("Root/Settings"));
    Engine::Run(0.5f);
    EXPECT_FALSE(IsOpen(GuiState::Settings));
  });
}

TEST(GameScreen, TextsFollowTheLanguageInALevelAndBackOnTheMap) {
  Play([] {
    finger.Tap("Root/Settings");
    Engine::Run(0.6f);
    // Changed while the settings cover the level. The title has to follow at once, and the map,
    // which is not on screen now, has to show the new language when the player returns.
    LocalizationManager::Instance()->TrySetLanguage("es");
    finger.Tap("Panel/Close");
    Engine::Run(0.6f);
    EXPECT_EQ(TextOf("LevelTag/Title"), "Nivel 1");
    finger.Tap("Root/Home");
    Engine::Run(0.6f);
    EXPECT_EQ(Find("Village/Locked")->GetDown<TextGraphic>()->text, "Se abre en el nivel 3");
  });
}

TEST(GameScreen, ChallengesHaveATimeLimit) {
  Play([] {
    auto timer = HeadScreen()->View()->LevelTimerController;
    // Set before the screen is prepared, so that it is prepared for a challenge.
    LevelManager::CurrentBonusCategory = BonusCategory::ChallengeKnifeHit;
    HeadScreen()->PrepareForBonusLevel(2, true);
    EXPECT_EQ(TextOf("LevelTag/Title"), "2 / 3");
    Engine::Run(3);  // the level is not there yet
    HeadScreen()->EnterLevelWhenReady();
    // The clock starts with EnterLevelWhenReady. Had the three seconds before it counted, 00:36
    // would stand here and not 00:39.
    Engine::Run(5.5f);
    EXPECT_EQ(TextOf("Timer/Root/Seconds"), "00:39");
    LookAt("timer");
    // It stands still while another screen has taken the level's place.
    UIManager::Instance()->SetGuiState(GuiState::Shop);
    // Of these five seconds in the shop and the one after leaving it, only the last counts: 00:39
    // becomes 00:38.
    Engine::Run(5);
    finger.Tap("Header/Back");
    Engine::Run(1);
    EXPECT_EQ(TextOf("Timer/Root/Seconds"), "00:38");
    int ends = 0;
    timer->TimeRunOut.Add(NoOwner, [&] { ++ends; });
    // Longer than the 38 seconds left, so the time runs out, and TimeRunOut must be raised just
    // once.
    Engine::Run(40);
    EXPECT_EQ(ends, 1);
    // A second chance sets the clock going again with new time: 00:44 after one second.
    UI::BonusSecondChanceController::OnSecondChanceGranted.Raise();
    Engine::Run(1);
    EXPECT_EQ(TextOf("Timer/Root/Seconds"), "00:44");
    LevelManager::CurrentBonusCategory = BonusCategory::None;
    HeadScreen()->PrepareForLevel(2);
    EXPECT_EQ(TextOf("LevelTag/Title"), "Level 2");
    // In an ordinary level the same event must not start a clock. Fifty seconds would be enough
    // for it to run out, yet ends stays at 1.
    UI::BonusSecondChanceController::OnSecondChanceGranted.Raise();
    Engine::Run(50);
    EXPECT_EQ(ends, 1);
  });
}

TEST(GameScreen, ExtraHintsSlideInForAWhile) {
  Play([] {
    auto offer = HeadScreen()->View()->HintRewardSideButton;
    Own(0, 0, 0);
    offer->ResetController();
    // Marks level 7 as one that had the offer, which rules it out for level 8 but not for level 9.
    Utility::PrefsExt::SetBool("PlayerPrefKeyExtraHint7", true);
    // Asked fifty times, so that a single lucky refusal cannot pass for the rule.
    for (int i = 0; i < 50; ++i) offer->Initialize(8);
    Engine::Run(11);
    EXPECT_FALSE(offer->View()->ContentRoot->IsActive()) << "never in two levels in a row";
    for (int i = 0; i < 50; ++i) offer->Initialize(9);
    Engine::Run(12);
    // The offer has left its mark for level 9, the same kind of mark that kept it away from level
    // 8.
    EXPECT_TRUE(Utility::PrefsExt::GetBool("PlayerPrefKeyExtraHint9"));
    LookAt("extra-hints");
    finger.Tap("ExtraHints/Root");
    Watch(true);
    Engine::Run(1.5f);
    EXPECT_EQ(Owned("Hint"), 2);
    EXPECT_FALSE(offer->View()->ContentRoot->IsActive());
    offer->Open();
    Engine::Run(1);
    EXPECT_TRUE(offer->View()->ContentRoot->IsActive());
    Engine::Run(11);
    EXPECT_FALSE(offer->View()->ContentRoot->IsActive()) << "it leaves by itself";
  });
}

TEST(Shop, PaysForEachVideo) {
  Play([] {
    int coins = Owned("Coin"), gift = RemoteConfigManager::FirebaseConfig()->ShopRewardedGift;
    finger.Tap("Root/Coins");
    Engine::Run(0.5f);
    LookAt("shop");
    // Two rounds, because the first video must not use up the button: coins + gift, then coins + 2
    // * gift.
    for (int i = 1; i <= 2; ++i) {
      finger.Tap("Panel/FreeCoins");
      Watch(true);
      Engine::Run(0.7f);
      EXPECT_EQ(Owned("Coin"), coins + gift * i);
    }
    // The shop was opened from the level, so leaving it leads back there and not to the map.
    Touch::Back();
    Engine::Run(1);
    EXPECT_TRUE(IsOpen(GuiState::None));
    EXPECT_TRUE(Game::IsInLevel());
  });
}

// Whoever plays wildly loses nothing, makes nothing, and can always go on.
TEST(GameScreen, RandomFingersLockNothingAndLoseNoCoin) {
  uint64_t seed = WantedSeed(14);
  // Prints the seed with any failure, so that the same run can be repeated.
  SCOPED_TRACE("SEED=" + std::to_string(seed));
  Play([seed] {
    Random::Seed(seed);
    auto chance = [](int percent) { return Random::Below(100) < percent; };
    // The books of the run: goods received, goods spent, videos that earned something, videos not
    // yet paid out, and hints or skips the player got.
    int gains = 0, costs = 0, watched = 0, due = 0, given = 0;
    // What waits on the map has rules of its own.
    auto isOurs = [] {
      auto state = UIManager::CurrentState();
      return state == GuiState::None || state == GuiState::Win || state == GuiState::Shop ||
             state == GuiState::HintShop;
    };
    // What a video has earned may come when another screen is open.
    Tolvink::ItemAdded.Add(NoOwner, [&](auto& item, int) {
      if (item == "it-meta-token") return;
      // Counts a gain if a video is still owed or one of the screens around a level is open. The
      // debt has to be looked at before the next line lowers it.
      gains += due > 0 || isOurs();
      due = std::max(0, due - 1);
    });
    Tolvink::ItemRemoved.Add(NoOwner, [&](auto&, int) { ++costs; });
    UIManager::OnGuiStateChange.Add(NoOwner, [&](auto, GuiState next) { given += next == GuiState::Hint; });
    // A level that ends without being solved was skipped, which is something given for a price.
    LevelManager::OnLevelSuccessStart.Add(NoOwner, [&](bool isSolved) { given += !isSolved; });
    auto& ads = MaxSdk::Instance();
    // Only faults logged during the random play are to count at the end.
    Log::Clear();
    for (int64_t end = Time::frame + 10000; Time::frame < end;) {
      if (ads.IsShowing()) {
        if (chance(50)) Engine::Step(Random::Below(60));
        // Only a rewarded video can earn anything, and in four of ten cases it is broken off.
        bool toTheEnd = Ads::LastKind() == AdKind::Rewarded && chance(60);
        // A video for OpenGift is left out, because its reward is not booked as one item for one
        // video.
        bool pays = toTheEnd && Ads::LastPlacement() != "OpenGift";
        // Entered before Watch, since the reward may arrive while Watch is still running, and
        // ItemAdded has to find the debt by then.
        watched += pays, due += pays;
        Watch(toTheEnd);
      }
      // Only the screens around a level are meant here.
      if (Game::IsOnMap()) LevelManager::PlayLevel(std::min(Owned("OpenedLevel"), 28));
      if (IsOpen(GuiState::Settings)) UIManager::Instance()->SetGuiState(GuiState::None);
      if (chance(2)) LevelManager::Success(Random::Real01());
      if (chance(2)) LevelManager::Failure(Random::Real01());
      if (chance(4)) Touch::Back();
      // When the mode changes, it becomes Normal in 60 of 100 cases and Failing or Offline in 20
      // each, since the second draw halves the remaining 40.
      if (chance(3))
        ads.mode = chance(60) ? ServiceMode::Normal : chance(50) ? ServiceMode::Failing : ServiceMode::Offline;
      if (chance(2)) App::SetPaused(true), App::SetPaused(false);
      Vector2 place{Random::Real(0, 1079), Random::Real(0, 1919)};
      auto buttons = FindAll<Button>();
      // Six taps in ten aim at the middle of some button, as purely random places would seldom hit
      // one. A button may lie off the screen, and then the tap is left out.
      if (auto button = buttons[Random::Below(buttons.Count())]->object; chance(60))
        place = button->ToWorld(button->LocalCorner() + button->Size() / 2);
      if (Screen::Area().Contains(place)) finger.TapAt(place);
      if (chance(20)) Engine::Step(Random::Below(60));
    }
    ads.mode = ServiceMode::Normal;
    // Closes what is still playing and gives late rewards time to arrive, or the comparison below
    // would miss them.
    for (int i = 0; i < 4; ++i) {
      if (ads.IsShowing()) Watch(false);
      Engine::Run(1.5f);
    }
    bool wasFree = Utility::PrefsExt::GetBool(UI::WinPanelController::PlayerPrefIsFreeRwClaimed);
    // The win panel can give one reward without a video, so the flag adds 1: with 12 videos that
    // paid, 13 gains are right.
    EXPECT_EQ(gains, watched + wasFree);
    // Not an equality: a hint already paid for in a level opens again for free, so more may be
    // given than is spent.
    EXPECT_LE(costs, given);
    // Makes sure that the run did watch videos and use hints, since books without entries would
    // balance too.
    EXPECT_GT(watched, 5);
    EXPECT_GT(given, 2);
    for (auto& line : Log::Lines()) EXPECT_FALSE(line.isFault) << line.text;
    // Nothing is left in the way.
    UIManager::Instance()->ReturnToMap();
    // Level 1 is played by hand to its end, which shows that no leftover panel or lock blocks the
    // fingers.
    LevelManager::PlayLevel(1);
    AwaitLevel(1);
    for (auto apple : {"Apple1", "Apple2", "Apple3"}) finger.Drag(apple, "Hedgehog"), Engine::Run(0.5f);
    Await([] { return IsOpen(GuiState::Win); });
  });
}

}  // namespace
