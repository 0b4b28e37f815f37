/*
 * Plays the game to the places that offer a rewarded video and checks what the player gets when
 * the video is watched, left, missing, late or cut off by the end of the process. A table of
 * places says how to reach the offer, which button to tap and which number rises with the reward.
 * The parameterized tests run the same steps on every row: get a video loaded, open the offer, set
 * how the ad network behaves, tap, and compare the number before and after. A last test starts the
 * game with extreme ad settings.
 */
#include <csignal>

#include "engine/app/App.hpp"
#include "engine/data/Preferences.hpp"
#include "game/ads/core/AdsManager.hpp"
#include "game/ads/core/Zandor.hpp"
#include "game/config/Chapters.hpp"
#include "game/config/ContentConfigs.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/config/TraumaRemoteConfig.hpp"
#include "game/features/chapters/BonusSecondChanceController.hpp"
#include "game/features/daily/DailyChallengeCooldown.hpp"
#include "game/foundation/PrefsExt.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/levels/gameplay/GameScreenController.hpp"
#include "game/levels/gameplay/HintRewardSideButtonController.hpp"
#include "game/levels/win/WinPanelController.hpp"
#include "game/meta/phases/GameManager.hpp"
#include "game/ui/UIManager.hpp"
#include "tests/support/Ads.hpp"
#include "tests/support/LevelGame.hpp"

using namespace Core;
using namespace Core::Managers;
using PellucorGames::ZandorModule::Zandor;
using PellucorGames::ZandorModule::ZandorConfig;
using UI::UIManager;
using namespace LevelGame;

namespace {

// This button belongs to the message that there is no video, so seeing it means the player has
// been told.
constexpr auto NoVideo = "AdFailMessageBox/Root/Paper/Sheet/OK";

// One sum over all goods lets a place be checked without knowing which of them it gives.
int Wealth() { return Owned("Coin") + Owned("Hint") + Owned("Skip") + Owned("LuckyWheel"); }

// Where a video is offered, how a player comes there, and what it brings.
struct Place {
  const char* name;
  const char* button;
  std::function<void()> offer;
  // Must be greater after the reward than before. A yes-or-no state works too, as it goes from 0
  // to 1.
  std::function<int()> reward;

  bool BringsGoods() const {
    // target gives a pointer only if the function holds exactly a plain int(), and null for a
    // lambda. Other plain functions such as IsHintShown pass that step, so the address is compared
    // as well.
    auto counts = reward.target<int (*)()>();
    return counts && *counts == Wealth;
  }
};
// GoogleTest finds this by the type's namespace and names the place in failure messages instead of
// dumping its bytes.
void PrintTo(const Place& place, std::ostream* out) { *out << place.name; }

UIManager& Screens() { return *UIManager::Instance(); }
void Tap(const char* button, float wait = 1) { finger.Tap(button), Engine::Run(wait); }
auto On(GuiState state) {
  // The way is returned, not walked: the table of places is built before a game runs, and the
  // closure is called inside the test.
  return [state] {
    Screens().ReturnToMap();
    Engine::Run(1);
    EXPECT_TRUE(Screens().SetGuiState(state));
    Engine::Run(10);
  };
}
auto Open(GuiState state) {
  // Unlike On, this does not go back to the map first, so it can open a popup over a level that
  // InLevel has started.
  return [state] { Screens().SetGuiState(state), Engine::Run(1); };
}
// Who has nothing to pay with. One tap may lead on to the offer.
auto InLevel(const char* question, const char* button = nullptr) {
  return [question, button] {
    Screens().ReturnToMap();
    Engine::Run(1);
    // The list counts from 0 and levels from 1, so entry 1 is what PlayLevel(2) starts. It must be
    // set before the level is.
    Order()[1] = question;
    Own(0, 0, 0);
    LevelManager::PlayLevel(2);
    AwaitLevel(2);
    if (button) Tap(button);
  };
}
template <class F>
auto With(F prepare, std::function<void()> offer) {
  // Both parts are copied into the closure, since it outlives this call. The preparation runs
  // first, so that settings are in place when the screen opens.
  return [=] { prepare(), offer(); };
}

int IsHintShown() { return IsOpen(GuiState::Hint); }
auto IsGone(const char* object) {
  // Turns a vanished object into a rising number: 0 while the lid or lock is in sight, 1 once it
  // is gone.
  return [object]() -> int { return !IsInSight(object); };
}
int SecondChances() {
  static int chances = 0;
  // The first call subscribes and later ones do not, so a chance is never counted twice. That call
  // has to come before the grant, which holds because the tests read the reward before they tap.
  static int token = UI::BonusSecondChanceController::OnSecondChanceGranted.Add(NoOwner, [] { ++chances; });
  return (void)token, chances;
}

List<Place> Places() {
  // The config is fetched when an offer is prepared, not when the table is built.
  auto admost = [] { return RemoteConfigManager::AdmostConfig(); };
  auto chapters = [](int entrance) {
    ProfileManager::Instance()->Set("OpenedLevel", 100);
    RemoteConfigManager::LevelConfig()->specLevelEntrance = entrance;
    LevelManager::SetPromotedChapter("Logo");
  };
  auto nightmareIntro = [] {
    ProfileManager::Instance()->Set("OpenedLevel", 100);
    RemoteConfigManager::NightmareLevelConfig()->nmSpecLevelEntrance = 1;
    LevelManager::SetPromotedChapter("NMWalls");
    Screens().ReturnToMap();
    Engine::Run(1);
    Screens().SetSpecialLevelsIntro(BonusMainCategory::Nightmare);
    Engine::Run(3);
  };
  auto spinOnce = [] {
    // One spin in hand lets the wheel turn without a video. The offer under test follows after
    // that prize is claimed.
    ProfileManager::Instance()->AddLuckyWheel(1);
    On(GuiState::LuckyWheel)();
    Tap("SpinButton", 4), Tap("Claim/Root/ClaimButton");
  };
  auto giftOnMap = [] {
    ProfileManager::Instance()->Set("OpenedLevel", 18);
    // Raising the event by hand spares playing up to the gift.
    LevelManager::OnGiftUnlocked.Raise({30, 0}, 17);
    Screens().ReturnToMap();
    Engine::Run(6);
  };
  auto missADay = [=] {
    admost()->missedDailyRewardRV = true;
    ProfileManager::Instance()->Set("LastDailyReward", 3);
    // Three days back, so days have been missed since the last reward. Refresh comes after both
    // values are written, so that it works from them.
    auto lastTime = GameManager::Now() - TimeSpan::FromHours(72);
    ProfileManager::Instance()->Set("LastRewardTime", Utility::DateTimeExt::Convert(lastTime));
    GameManager::DailyHelper().Refresh();
    Screens().ReturnToMap();
    Engine::Run(1);
    // The popup may already have opened on the map by itself, and is opened by hand only if not.
    if (!IsOpen(GuiState::DailyMissedBonus)) Screens().SetGuiState(GuiState::DailyMissedBonus);
    Engine::Run(1);
  };
  auto win = [] {
    // With the free reward marked as claimed, the panel's button leads to a video.
    Utility::PrefsExt::SetBool(UI::WinPanelController::PlayerPrefIsFreeRwClaimed, true);
    Screens().SetGuiState(GuiState::Win, HeadGuiState::GamePlay);
    Engine::Run(1);
  };
  auto fetchProgress = [] {
    // The reward for this place is the current level number, so the chapter starts at level 1 and
    // a watched video has to move it on.
    LevelManager::PlaySpecialChapter(BonusCategory::Movie, 1);
    AwaitLevel(1);
    auto popup = Screens().SetGuiState(GuiState::SpecialLevelFetchProgress);
    popup.As<UI::BonusFetchProgressController>()->Initialize(BonusCategory::Movie, 5);
    Engine::Run(1);
  };
  // The name becomes part of a test name, so it must be unique and hold only letters, digits or
  // underscores. Variant numbers are set in the preparation, to bring up the version of the screen
  // that has the video button.
  return {
      {"Shop", "Panel/FreeCoins", On(GuiState::Shop), Wealth},
      {"LuckyWheel", "SpinVideoButton", On(GuiState::LuckyWheel), Wealth},
      {"LuckyWheelAgain", "OfferPanel/ClaimButton", spinOnce, Wealth},
      {"GiftBox", "VideoGift/ClaimButton", giftOnMap, Wealth},
      {"ThreeGifts", "Gift1", On(GuiState::MultiGiftBox), Wealth},
      {"MissedDay", "ClaimButton", missADay, Wealth},
      {"WinPanel", "Buttons/Claim", win, Wealth},
      {"WinWheel", "Wheel/Stop", With([=] { admost()->winpageRVVersion = 2; }, win), Wealth},
      {"GiftInLevel", "Root/Gift", InLevel("DragTarget"), Wealth},
      {"ExtraHints", "ExtraHints/Root",
       With(InLevel("DragTarget"),
            [] { Screens().GameScreen()->View()->HintRewardSideButton->Open(), Engine::Run(1); }),
       Wealth},
      {"HintShop", "Reward/Watch", InLevel("DragTarget", "Root/Hint"), IsHintShown},
      {"Hint", "Root/Hint", With([=] { admost()->hintButtonVersion = 1; }, InLevel("DragTarget")), IsHintShown},
      {"FreeHint", "Card/Watch", With([=] { admost()->hintButtonVersion = 2; }, InLevel("DragTarget", "Root/Hint")),
       IsHintShown},
      {"Skip", "Root/Skip", With([=] { admost()->skipButtonVersion = 1; }, InLevel("DragTarget")), Game::IsOnMap},
      {"FreeSkip", "Card/Watch", With(InLevel("DragTarget"), Open(GuiState::FreeSkipWithRv)), Wealth},
      {"FreeCoins", "Card/Watch", With(InLevel("DragTarget"), Open(GuiState::FreeVornWithRv)), Wealth},
      {"ScrewLid", "Lid2", InLevel("Screw4"), IsGone("Lid2")},
      {"Stall", "Awning5/Lock", InLevel("Sort3"), IsGone("Awning5/Lock")},
      {"Glass", "Glass7", InLevel("WaterSort4"), IsGone("Glass7/Foot/Video")},
      {"Chapter", "Logo/Card/ForVideo/WatchButton", With([=] { chapters(2); }, On(GuiState::SpecialLevelMain)),
       Game::IsInLevel},
      {"ChapterIntro", "WatchButton", With([=] { chapters(1); }, On(GuiState::SpecialLevelIntro)), Game::IsInLevel},
      {"NightmareIntro", "WatchButton", nightmareIntro, Game::IsInLevel},
      {"ChapterProgress", "WatchButton", fetchProgress, [] { return LevelManager::CurrentLevelNo; }},
      {"SecondChance", "WatchButton", On(GuiState::SpecialLevelSecondChance), SecondChances},
      {"MoreTime", "WatchButton", On(GuiState::ChallengeSecondChance), SecondChances},
      {"DailyChallenge", "StartWithVideoButton",
       With([] { RemoteConfigManager::ChallengeLevelConfig()->dailyChallengeSpinVersion = 1; },
            On(GuiState::DailyChallenge)),
       Game::IsInLevel},
      {"DailyChallengeRest", "PlayAgainButton",
       With([] { Managers::DailyChallengeCooldown::SetDailyPlayDateTime(); }, On(GuiState::DailyChallenge)),
       Game::IsInLevel},
      {"SelfTest", "WatchAdButton",
       With([] { RemoteConfigManager::TraumaTestConfig()->traumaTestResultVariant = 1; },
            On(GuiState::TraumaTestComplete)),
       [] { return IsOpen(GuiState::TraumaTestResult); }},
      {"TriviaRush", "SpinWithVideoButton",
       With([] { RemoteConfigManager::LevelConfig()->triviaRushSpinVariant = 1; }, On(GuiState::TriviaRush)),
       Game::IsInLevel},
  };
}

struct VideoPlaces : testing::TestWithParam<Place> {
  static void AwaitVideo() {
    // An earlier case may have left the network failing, and no video would load then.
    MaxSdk::Instance().mode = ServiceMode::Normal;
    EXPECT_TRUE(Game::PlayUntil([] { return AdsManager::IsAdReady("REWARDED"); }, 100));
  }
  static void WatchLate(bool isGone);
};

// However the network behaves, the reward comes once or not at all, and the player can go on.
TEST_P(VideoPlaces, PayOnceOrNotAtAll) {
  // The watched case has to stay last: an opened lid or a started level can be gained once, and
  // later cases would find no rise to measure.
  struct {
    ServiceMode mode;
    bool isShown, isWatched;
  } cases[] = {{ServiceMode::Failing, false, false},
               {ServiceMode::Offline, false, false},
               {ServiceMode::Silent, false, false},
               {ServiceMode::Normal, true, false},
               {ServiceMode::Normal, true, true}};
  Play([&] {
    GetParam().offer();
    for (auto [mode, isShown, isWatched] : cases) {
      SCOPED_TRACE(EnumName(mode));
      // A video is loaded before the mode changes, so the case tests what happens on the tap and
      // not a lack of earlier loading.
      AwaitVideo();
      if (!IsInSight(GetParam().button)) GetParam().offer();  // some leave by themselves
      int before = GetParam().reward();
      MaxSdk::Instance().mode = mode;
      finger.Tap(GetParam().button);
      Engine::Step(5);
      EXPECT_EQ(Ads::AreShowing(), isShown);
      EXPECT_EQ(App::IsPaused(), isShown) << "nothing goes on behind it";
      if (isShown) Ads::Watch(isWatched);
      Engine::Run(12);
      int after = GetParam().reward();
      EXPECT_EQ(after > before, isWatched);
      EXPECT_EQ(IsInSight(NoVideo), !isWatched);
      if (IsInSight(NoVideo)) finger.Tap(NoVideo);
      // More time passes after the answer, and the number must stay the same, so a second payment
      // for one video would be caught here.
      Engine::Run(3);
      EXPECT_EQ(GetParam().reward(), after);
    }
    MaxSdk::Instance().mode = ServiceMode::Normal;
    Screens().ReturnToMap();
    // Whatever the cases left on the screen, a level must still start.
    LevelManager::PlayLevel(1);
    AwaitLevel(1);
  });
}

// The network may show one when the player has long been told that there is none.
void VideoPlaces::WatchLate(bool isGone) {
  // Longer than the game waits for a video before it gives up, as the check for the message after
  // it requires.
  constexpr float Patience = 11;
  Play([&] {
    AwaitVideo();
    GetParam().offer();
    int before = GetParam().reward();
    MaxSdk::Instance().mode = ServiceMode::Slow;
    finger.Tap(GetParam().button);
    Engine::Run(Patience);
    ASSERT_TRUE(IsInSight(NoVideo));
    // Leaves the place before the video ends: the message is closed and another level started.
    if (isGone) finger.Tap(NoVideo), Screens().ReturnToMap(), LevelManager::PlayLevel(1);
    Ads::Watch();
    Engine::Run(12);
    if (isGone) EXPECT_TRUE(IsOpen(GuiState::None)) << "the next level goes on";
    // Goods are paid even to a player who has left. A reward tied to the place, such as an opened
    // lid, is expected only if the player stayed.
    if (!isGone || GetParam().BringsGoods()) EXPECT_GT(GetParam().reward(), before);
    EXPECT_FALSE(IsInSight(NoVideo));
    MaxSdk::Instance().mode = ServiceMode::Normal;
    Screens().ReturnToMap();
    LevelManager::PlayLevel(1);
    AwaitLevel(1);
  });
}
TEST_P(VideoPlaces, PayWhenTheyComeLate) { WatchLate(false); }
TEST_P(VideoPlaces, PayWhoHasLeftMeanwhile) { WatchLate(true); }

// Who ends the game behind the ad finds it as it was.
TEST_P(VideoPlaces, PayNothingIfTheGameIsKilled) {
  constexpr auto Before = "WealthBefore";
  EXPECT_FALSE(Game::Run([] {
    SetOrder();
    Game::Begin();
    ASSERT_GE(Game::ReachMap(), 0);
    AwaitVideo();
    GetParam().offer();
    finger.Tap(GetParam().button);
    ASSERT_TRUE(Game::PlayUntil(Ads::AreShowing));
    // The wealth is noted while the ad is on the screen, and saved at once because nothing can be
    // written after the kill.
    Preferences::SetInt(Before, Wealth());
    Preferences::Save();
    Engine::Run(6);
    // This signal cannot be caught, so no code for an orderly end gets to run. Game::Run then
    // returns false, which the test expects.
    raise(SIGKILL);
  }));
  EXPECT_TRUE(Game::Run([] {
    Game::Begin();
    ASSERT_TRUE(Game::PlayUntil([] { return ProfileManager::Instance() && ProfileManager::Instance()->IsReady(); }));
    // Wealth is a sum of owned goods, so the default of -1 makes a lost note fail instead of
    // passing as 0.
    EXPECT_EQ(Wealth(), Preferences::GetInt(Before, -1));  // before the day's present
    ASSERT_GE(Game::ReachMap(), 0);
  }));
}

// The full test names look like Ads/VideoPlaces.PayOnceOrNotAtAll/Shop, which lets a filter pick a
// single place.
INSTANTIATE_TEST_SUITE_P(Ads, VideoPlaces, testing::ValuesIn(Places()),
                         [](auto& info) { return std::string(info.param.name); });

// The game starts and plays whatever the settings are.
TEST(AdSettings, MayBeAnything) {
  for (int number : {0, -1000000, std::numeric_limits<int>::max()})
    EXPECT_TRUE(Game::Run([number] {
      SetOrder();
      auto& settings = Zandor::Settings();
      // Going through the fields by their type takes in settings added later, as long as they are
      // integers, bools or lists of integers. This has to happen before the game begins.
      for (auto& field : Fields(settings)) {
        if (field.type->kind == Kind::Int32) Write(settings, field, Value(number));
        if (field.type->kind == Kind::Bool) Write(settings, field, Value(number != 0));
        if (*field.type->info == typeid(List<int>)) Write(settings, field, Value(List<int>{number, number}));
      }
      Game::Begin();
      ASSERT_GE(Game::ReachMap(), 0);
      LevelManager::PlayLevel(1);
      AwaitLevel(1);
      UIManager::Instance()->SetGuiState(GuiState::Shop);
      Engine::Run(4);
      finger.Tap("Panel/FreeCoins");
      Engine::Run(1);
      // With such settings an ad may or may not come, and both are accepted. What counts is that
      // no fault is logged, except those that mention the vibrator.
      if (Ads::AreShowing()) Ads::Watch();
      Engine::Run(5);
      for (auto& line : Log::Lines())
        EXPECT_FALSE(line.isFault && line.text.find("vibrator") == std::string::npos) << line.text;
    })) << number;
}

}  // namespace
