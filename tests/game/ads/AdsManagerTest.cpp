/*
 * Runs the ads manager inside the game against a simulated network and checks what reaches the
 * player: rewards, refusals, pauses, interstitials, the banner and the game's own promotions. The
 * fixture first initializes the manager and then starts the ads through a hook that derived
 * fixtures replace. Requests for videos go through a helper whose two callbacks only count, and a
 * second helper lets time pass and compares the totals. The banner tests need no such counts and
 * run in a game of their own.
 */
#include "engine/app/App.hpp"
#include "engine/data/Preferences.hpp"
#include "game/ads/core/AdsManager.hpp"
#include "game/ads/mediation/ApplovinMediationService.hpp"
#include "game/config/ContentConfigs.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/features/promotion/FakeAdController.hpp"
#include "game/foundation/GlobalEventsManager.hpp"
#include "tests/support/Ads.hpp"
#include "tests/support/LevelGame.hpp"
#include "tests/support/ScreenTest.hpp"

using namespace Core;
using Core::Managers::AdsManager;
using Core::Managers::RemoteConfigManager;
using Core::UI::UIManager;
using PellucorGames::Jorbitt::GlobalEventsManager;
using PellucorGames::ZandorModule::Zandor;
using PellucorGames::ZandorModule::Services::Applovin::ApplovinMediationService;

namespace {

constexpr auto NoVideo = "AdFailMessageBox/Root/Paper/Sheet/OK";

struct AdsTest : ScreenTest {
  int rewards = 0, refusals = 0;

  void SetUp() override {
    ScreenTest::SetUp();
    AdsManager::Instance()->Initialize(nullptr);
    // The manager is initialized before the hook runs, so an override of StartAds decides only how
    // the ads begin, or that they don't.
    StartAds();
  }
  virtual void StartAds() { Ads::Begin(); }
  void Ask() {
    AdsManager::Instance()->WatchRewarded([this] { ++rewards; }, [this] { ++refusals; }, RwType::Hint);
  }
  // Both numbers are totals since the fixture began or the test last reset them, not what the
  // latest request added. The 0.6 seconds let a pending answer arrive first, and whatever the
  // answer was, the game must run on afterwards.
  void ExpectAnswer(int wantedRewards, int wantedRefusals) {
    Engine::Run(0.6f);
    EXPECT_EQ(rewards, wantedRewards);
    EXPECT_EQ(refusals, wantedRefusals);
    EXPECT_FALSE(App::IsPaused());
  }
  static bool ShowsInterstitial(IntersType from) {
    AdsManager::Instance()->WatchInterstitial(from);
    Engine::Run(0.2f);
    bool isShown = Ads::AreShowing();
    Ads::Close();
    return isShown;
  }
};

TEST_F(AdsTest, PaysOnceAndOnlyForAVideoWatchedToItsEnd) {
  MaxSdk::Instance().initialized.Raise(MaxSdk::Instance().Configuration());  // it may tell of its start twice
  Ask();
  Engine::Step(2);
  EXPECT_TRUE(App::IsPaused());
  Ads::Watch();
  ExpectAnswer(1, 0);
  EXPECT_EQ(AdsManager::DisplayedRvCount(), 1);
  EXPECT_FALSE(IsInSight(NoVideo));
  // Of these two requests the second is refused while the first one's video is on, and leaving
  // that video refuses the first: two refusals in all, with the reward count staying at 1.
  Ask();
  Ask();  // others are refused at once
  EXPECT_EQ(refusals, 1);
  Ads::Watch(false);
  ExpectAnswer(1, 2);
  EXPECT_TRUE(IsInSight(NoVideo));
  finger.Tap(NoVideo);
  Engine::Run(1);
  EXPECT_TRUE(HomeIsFree());
  EXPECT_EQ(AdsManager::DisplayedRvCount(), 1);
  // With no reward callback a video watched to its end must pass quietly: no crash and no refusal
  // in its place, so the totals stay at 1 and 2.
  AdsManager::Instance()->WatchRewarded(
      nullptr, [this] { ++refusals; }, RwType::Hint);
  Ads::Watch();
  ExpectAnswer(1, 2);
}

// Whatever the network does, whoever asks hears of it and can ask again.
TEST_F(AdsTest, AnswersWhenThereIsNoVideo) {
  AllowLog("cannot be called");
  // Only the silent network gets 11 seconds: nothing comes back from it, so the request has to be
  // given up without an answer. In the other modes the refusal is due after 1 second, plus the 0.6
  // in ExpectAnswer.
  for (auto [mode, patience] : {std::pair{ServiceMode::Failing, 1},
                                {ServiceMode::Offline, 1},
                                {ServiceMode::Throwing, 1},
                                {ServiceMode::Silent, 11}}) {
    MaxSdk::Instance().mode = mode;
    refusals = 0;
    Ask();
    Engine::Run(static_cast<float>(patience));
    ExpectAnswer(0, 1);
  }
}

// The network may get to a request that was given up while the next one's video is on.
TEST_F(AdsTest, PaysForAVideoBehindWhichAnotherCantBeShown) {
  MaxSdk::Instance().mode = ServiceMode::Slow;
  Ask();
  Engine::Run(11);
  MaxSdk::Instance().mode = ServiceMode::Normal;
  Ask();
  Ads::Watch();
  ExpectAnswer(1, 1);
}

struct EarlyAdsTest : AdsTest {
  void StartAds() override { Ads::Begin(ApplovinMediationService::Instance()); }
};

TEST_F(EarlyAdsTest, AVideoThatIsNearlyLoadedIsAwaited) {
  Engine::Run(0.6f);
  ASSERT_FALSE(AdsManager::IsAdReady("REWARDED"));
  Ask();
  Ads::Watch();
  ExpectAnswer(1, 0);
  EXPECT_EQ(AdsManager::DisplayedRvCount(), 0);  // of those only that were there at once
}

TEST_F(AdsTest, InterstitialsLeaveThePlayerInPeace) {
  auto& settings = Zandor::Settings();
  EXPECT_FALSE(ShowsInterstitial(IntersType::AfterWin)) << "right after the first start";
  Engine::Run(static_cast<float>(settings.FirstInterstitialShowCap));
  EXPECT_FALSE(ShowsInterstitial(IntersType::BeforeWin)) << "they come after the win page";
  EXPECT_TRUE(ShowsInterstitial(IntersType::AfterWin));
  EXPECT_EQ(AdsManager::DisplayedIntersCount(), 1);
  EXPECT_FALSE(ShowsInterstitial(IntersType::Settings));
  // The 5 seconds missing here are more than made up by the 100 below, so the plain interstitial
  // cap has run out by then and only the video's own cap can refuse. The last wait completes that
  // cap.
  Engine::Run(static_cast<float>(settings.InterstitialShowCap - 5));
  Ask();
  Ads::Watch();
  Engine::Run(100);
  EXPECT_FALSE(ShowsInterstitial(IntersType::AfterWin)) << "after a video by choice";
  Engine::Run(static_cast<float>(settings.RewardedVideoInterstitialCap - 100));
  EXPECT_TRUE(ShowsInterstitial(IntersType::AfterWin));
}

// The tabs keep the same place before it comes and after it has gone: a finger that was meant for them never meets it.
TEST(Banners, LieAtTheFootOfTheHomeScreenOnly) {
  LevelGame::Play([] {
    for (int second = 0; second < 60; ++second) {
      Engine::Run(1);
      ASSERT_FALSE(Zandor::Banner().State().isShowing) << "over a riddle";
    }
    UIManager::Instance()->ReturnToMap();
    Engine::Step();
    auto footer = Find("Footer");
    auto place = footer->WorldPosition();
    Engine::Run(2);
    EXPECT_TRUE(Zandor::Banner().State().isShowing);
    LookAt("home-with-banner");
    EXPECT_EQ(footer->WorldPosition(), place);
    UIManager::Instance()->SetGuiState(GuiState::Settings);
    Engine::Run(0.5f);
    EXPECT_FALSE(Zandor::Banner().State().isShowing);
    EXPECT_EQ(footer->WorldPosition(), place);
    // Listens only from here on, when the banner has had its rightful appearance on the map, so a
    // Shown event while the tabs are tapped is a failure.
    Zandor::Banner().Shown.Add(NoOwner, [] { ADD_FAILURE() << "counted, though nobody sees it"; });
    for (auto tab : {"Tabs/ShopTab", "Tabs/SpecialTab", "Tabs/ShopTab"}) finger.Tap(tab), Engine::Run(1);
  });
}

TEST(Banners, LeaveTheirPlaceToTheTabsIfThereAreNone) {
  EXPECT_TRUE(Game::Run([] {
    auto& config = ApplovinMediationService::ServiceConfig();
    config.BannerID = config.androidFastBannerAdUnitId = "";
    Game::Begin();
    ASSERT_GE(Game::ReachMap(), 0);
    EXPECT_EQ(Find("Footer")->WorldPosition().y, 0);
  }));
}

// In place of an interstitial that isn't there; everything else sleeps behind it.
TEST_F(AdsTest, OwnGamesArePromotedWhereThereIsNoAd) {
  auto config = RemoteConfigManager::OfflineAdConfig();
  config->OfflineAdMode = 1;
  AdsManager::Instance()->UpdateFirstCap(0);
  MaxSdk::Instance().mode = ServiceMode::Offline;
  Engine::Run(3700);  // what is loaded grows old
  ASSERT_FALSE(AdsManager::IsAdReady("INTER"));
  AdsManager::Instance()->WatchInterstitial(IntersType::AfterWin);
  ui()->ReturnToMap();
  MaxSdk::Instance().mode = ServiceMode::Normal;
  // The banner is loaded on purpose: only if it is ready does its absence show that the promotion
  // holds it back.
  Zandor::Banner().Load();
  Engine::Run(3);
  LookAt("own-game");
  EXPECT_TRUE(AdsManager::IsAdReady("BANNER"));
  EXPECT_FALSE(Zandor::Banner().State().isShowing) << "it would lie over the button";
  EXPECT_EQ(GlobalEventsManager::ActiveUI(), "FakeAdController") << "the back key would act on what it covers";
  EXPECT_FALSE(HomeIsFree());
  AdsManager::Instance()->WatchInterstitial(IntersType::AfterWin);  // one is enough
  // The exit button may take time to appear, so it is looked for once a second, for 40 seconds at
  // most, until the controller is gone. Should that fail, the checks below do.
  for (int i = 0; i < 40 && FindFirst<UI::FakeAdController>(); ++i) {
    if (IsInSight("OfflineAd/ExitButton")) finger.Tap("OfflineAd/ExitButton");
    Engine::Run(1);
  }
  EXPECT_TRUE(Zandor::Banner().State().isShowing);
  EXPECT_TRUE(HomeIsFree());
  EXPECT_TRUE(AdsManager::IsInterstitialCapped());
}

struct NeverOnlineTest : AdsTest {
  void StartAds() override {}
};

TEST_F(NeverOnlineTest, OwnGamesWaitAsLongAsOtherAds) {
  RemoteConfigManager::OfflineAdConfig()->OfflineAdMode = 1;
  // The first request comes right at the start and must show nothing; the second follows 601
  // seconds later and must show the promotion.
  for (bool isDue : {false, true}) {
    AdsManager::Instance()->WatchInterstitial(IntersType::AfterWin);
    Engine::Run(1);
    EXPECT_EQ(static_cast<bool>(FindFirst<UI::FakeAdController>()), isDue);
    Engine::Run(600);
  }
}

}  // namespace
