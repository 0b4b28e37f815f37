/*
 * Checks the rules the Zandor module adds on top of a mediation service: when ads load again, how
 * far apart interstitials stay, and which callback a video answers with. A test service hands out
 * fake ads that change state and raise events on command, while the engine's clock is run forward
 * to let waits pass. Starting goes through Ads::Begin, and settings meant for the start are
 * written before it. Caps are also followed across separate game runs, and the dummy service is
 * tried by its own switches.
 */
#include "game/ads/core/DummyMediationService.hpp"
#include "game/ads/core/Zandor.hpp"
#include "game/ads/core/ZandorFullscreenAdWrapper.hpp"
#include "game/ads/core/ZandorUtility.hpp"
#include "game/analytics/Nimbrel.hpp"
#include "game/foundation/DateTimeUtility.hpp"
#include "game/foundation/GlobalEventsManager.hpp"
#include "game/foundation/InternetConnectionManager.hpp"
#include "tests/support/Ads.hpp"
#include "tests/support/Game.hpp"

using namespace PellucorGames;
using namespace PellucorGames::ZandorModule;
using Jorbitt::Utilities::DateTimeUtility::UtcNow;

namespace {

// An ad that does only what the test tells it.
struct TestAd : Ad {
  AdState state{.isEnabled = true};
  int loads = 0, shows = 0;

  AdState State() const override { return state; }
  void Initialize() override {}
  // Only counts. The outcome comes when a test calls BeLoaded or raises FailedToLoad.
  void LoadNow() override { ++loads; }
  void Show(const std::string&) override {
    ++shows;
    // The state changes before the event goes out, so a listener that asks for it sees the ad as
    // showing.
    state.isShowing = true;
    Shown.RaiseGuarded(state.ad);
  }
  void Hide() override { state.isShowing = false, Hidden.RaiseGuarded(); }
  void BeLoaded(double ecpm) {
    // The record is filled in before the events, because AdDataObtained hands it on and its price
    // is compared later.
    state.isLoaded = true, state.ad = New<AdDTO>("REWARDED", "");
    state.ad->Ecpm = ecpm;
    Loaded.RaiseGuarded(), AdDataObtained.RaiseGuarded(state.ad);
  }
  // A closed ad is used up, so it is no longer loaded either, and both flags fall before listeners
  // hear of it.
  void Close(bool isWatched) { state.isShowing = state.isLoaded = false, Closed.RaiseGuarded(isWatched); }
};

struct TestService : Jorbitt::Service<TestService, Zandor, ZandorConfig, ZandorDebugger, MediationService> {
  // One ad for each kind, found by the kind's number, so a new AdKind needs another entry here.
  List<Ref<TestAd>> ads{New<TestAd>(), New<TestAd>(), New<TestAd>(), New<TestAd>(), New<TestAd>()};

  std::string LoggerName() const override { return "Zandor"; }
  void RegisterToModule() override { Zandor::RegisterService(*this); }
  Ref<Ad> Find(AdKind kind) override { return ads[static_cast<int>(kind)]; }
  std::string SDKVersion() const override { return ""; }
  void OnInitialize(Jorbitt::ResultCallback setResult) override {
    // Answers at once, so a few engine steps are enough to become ready.
    setResult(Jorbitt::InitializationResult::Initialized);
  }
};

struct ZandorTest : testing::Test {
  // These refer to the very objects the service hands to Zandor, so changing their state here
  // changes what the module sees.
  TestAd& banner = Of(AdKind::Banner);
  TestAd& interstitial = Of(AdKind::Interstitial);
  TestAd& video = Of(AdKind::Rewarded);
  int successes = 0, failures = 0;

  static TestAd& Of(AdKind kind) { return *TestService::Instance().ads[static_cast<int>(kind)]; }
  void SetUp() override {
    // No first wait and no banner by itself, so the tests start with nothing held back or shown.
    Zandor::Settings().FirstInterstitialShowCap = 0;
    Zandor::Settings().AutoShowBannerAfterLoad = false;
    Ads::Begin(TestService::Instance());
    Engine::Step(3);
    ASSERT_TRUE(Zandor::Instance().Ready());
  }
  void ShowVideo() {
    Zandor::RewardedVideo().Show([this] { ++successes; }, [this] { ++failures; }, "Hint");
  }
  // Rounded, since a little time passes between setting the wait and reading it.
  static int Cooldown() { return static_cast<int>(std::lround(Zandor::Interstitial().Cooldown())); }
};

TEST_F(ZandorTest, AFailedLoadIsRepeatedLaterAndLater) {
  EXPECT_EQ(interstitial.loads, 1);
  // The wait doubles with each failure and stays at 64. It is checked from both sides, 0.1 seconds
  // before and after it ends.
  for (int seconds : {2, 4, 8, 16, 32, 64, 64}) {
    int before = interstitial.loads;
    interstitial.FailedToLoad.Raise();
    Engine::Run(static_cast<float>(seconds) - 0.1f);
    EXPECT_EQ(interstitial.loads, before) << seconds;
    Engine::Run(0.2f);
    EXPECT_EQ(interstitial.loads, before + 1) << seconds;
  }
  interstitial.Loaded.Raise();
  EXPECT_EQ(Zandor::Interstitial().RetryAttempt, 0);
}

// Each load may start two units, and both may fail.
TEST_F(ZandorTest, FailuresDoNotMultiply) {
  int before = video.loads;
  for (int second = 0; second < 600; ++second) {
    // Here before counts the loads already answered, and each gets two failures. If each failure
    // started its own load, the number would double every round.
    for (int seen = video.loads; before < seen; ++before) video.FailedToLoad.Raise(), video.FailedToLoad.Raise();
    Engine::Run(1);
  }
  // With waits like those of the interstitial above, 600 seconds hold about 13 retries: six in the
  // first 126 seconds, then one every 64.
  EXPECT_LT(video.loads, 40);
}

TEST_F(ZandorTest, OfflineItWaitsForTheNetwork) {
  Network::forcedReachability = Reachability::NotReachable;
  Engine::Run(3);
  int before = interstitial.loads;
  interstitial.FailedToLoad.Raise();
  // Longer than the longest wait of 64 seconds, so the retry is held back and not merely late.
  Engine::Run(100);
  EXPECT_EQ(interstitial.loads, before);
  interstitial.state.isShowing = true;
  int banners = banner.loads;
  Network::forcedReachability = Reachability::LocalNetwork;
  Engine::Run(3);
  EXPECT_EQ(banner.loads, banners + 1);
  EXPECT_EQ(interstitial.loads, before) << "it is on the screen";
}

TEST_F(ZandorTest, AnExpiredAdIsReplaced) {
  video.BeLoaded(1);
  int before = video.loads;
  Engine::Run(70);
  EXPECT_EQ(video.loads, before);
  // No event is raised, as the ad just stops being loaded. The module has to notice this by
  // looking, within the 70 seconds.
  video.state.isLoaded = false;
  Engine::Run(70);
  EXPECT_EQ(video.loads, before + 1);
}

TEST_F(ZandorTest, EachVideoHasOneAnswer) {
  ShowVideo(), video.Close(true);
  ShowVideo(), video.Close(false);
  ShowVideo(), video.state.isShowing = false, video.FailedToShow.Raise();
  // The third video has already failed, so this late close must not bring a success as well.
  video.Close(true);
  EXPECT_EQ(successes, 1);
  EXPECT_EQ(failures, 2);
}

TEST_F(ZandorTest, BannersMakeRoomForWhatCoversTheScreen) {
  Zandor::Banner().Show("");
  ShowVideo();
  EXPECT_FALSE(banner.state.isShowing);
  video.Close(true);
  EXPECT_TRUE(banner.state.isShowing);
  // Once for the call above and once for coming back after the video.
  EXPECT_EQ(banner.shows, 2);
}

TEST_F(ZandorTest, InterstitialsKeepTheirDistance) {
  auto& ad = Zandor::Interstitial();
  auto& settings = Zandor::Settings();
  settings.InterstitialShowCap = 45;
  ad.Show("");
  interstitial.Close(true);
  // The wait starts when the interstitial is closed and takes the full cap of 45.
  EXPECT_EQ(Cooldown(), 45);
  int capped = 0;
  AllowLog("Won't show interstitial");
  ad.Capped.Add(NoOwner, [&] { ++capped; });
  ad.Show("");
  EXPECT_EQ(interstitial.shows, 1);
  EXPECT_EQ(capped, 1);
  // A video by choice pushes the next one away, but never brings it nearer.
  settings.RewardedVideoInterstitialCap = 60;
  ShowVideo(), video.Close(false);
  // The longer wait wins: 60 replaces the 45, and the cap of 5 below leaves the 60 alone. A video
  // that was not watched to the end counts too.
  EXPECT_EQ(Cooldown(), 60);
  settings.RewardedVideoInterstitialCap = 5;
  ShowVideo(), video.Close(true);
  EXPECT_EQ(Cooldown(), 60);
  ad.UpdateCap(30);
  // A new cap applies to the wait already running and, unlike a video, may shorten it.
  EXPECT_EQ(Cooldown(), 30);
  ad.UpdateRewardedCap(90);
  EXPECT_EQ(Cooldown(), 90);
  ad.UpdateFirstCap(500);  // too late for the first one
  EXPECT_EQ(Cooldown(), 90);
  // A forced one is shown although 90 seconds of waiting remain.
  ad.ShowForced("");
  EXPECT_EQ(interstitial.shows, 2);
}

TEST(ZandorCaps, OutliveTheRun) {
  EXPECT_TRUE(Game::Run([] {
    Zandor::Settings().FirstInterstitialShowCap = 24 * 3600;
    Ads::Begin(TestService::Instance());
    Engine::Step(3);
    EXPECT_NEAR(Zandor::Interstitial().Cooldown(), 24 * 3600, 1);
    Zandor::Interstitial().UpdateCap(33);
    // The next run reads what this event makes the module store, both the running wait and the new
    // cap.
    Jorbitt::GlobalEventsManager::Save.Raise();
  }));
  EXPECT_TRUE(Game::Run([] {
    // A different first cap than before, so a wait of 24 hours can only come from the earlier run.
    // The wider tolerance allows for the time between the runs.
    Zandor::Settings().FirstInterstitialShowCap = 25 * 3600;
    Ads::Begin(TestService::Instance());
    Engine::Step(3);
    EXPECT_FALSE(Zandor::FirstSession());
    EXPECT_NEAR(Zandor::Interstitial().Cooldown(), 24 * 3600, 60);
    EXPECT_EQ(Zandor::Settings().InterstitialShowCap, 33);
    EXPECT_TRUE(Zandor::Interstitial().IsFirstInterstitialShown());
    Zandor::Interstitial().UpdateCap(30 * 3600);
    Jorbitt::GlobalEventsManager::Save.Raise();
  }));
  EXPECT_TRUE(Game::Run([] {
    Ads::Begin(TestService::Instance());
    Engine::Step(3);
    EXPECT_NEAR(Zandor::Interstitial().Cooldown(), 30 * 3600, 60);
  }));
}

// The dearer one is shown, but after two interstitials it is a video's turn.
TEST_F(ZandorTest, AnInterstitialMayStandInForAVideo) {
  AllowLog("Won't show interstitial");
  auto ask = [this] {
    // Both are ready and the interstitial is worth twice as much, so a video is chosen only
    // because of its turn.
    interstitial.BeLoaded(20), video.BeLoaded(10);
    int before = video.shows;
    ZandorFullscreenAdWrapper::ShowFullscreenAd([this] { ++successes; }, [this] { ++failures; }, "Hint");
    bool isVideo = video.shows > before;
    isVideo ? video.Close(true) : interstitial.Close(true);
    return isVideo;
  };
  Zandor::Interstitial().SetNextShowTime(UtcNow() + TimeSpan::FromSeconds(600));
  EXPECT_FALSE(ask());
  EXPECT_EQ(Cooldown(), 600) << "what the player chose brings the next one no nearer";
  EXPECT_FALSE(ask());
  // The video comes third in spite of its lower price, and then the count starts again with an
  // interstitial.
  EXPECT_TRUE(ask());
  EXPECT_FALSE(ask());
  EXPECT_EQ(successes, 4);
  video.state.isLoaded = interstitial.state.isLoaded = false;
  ZandorFullscreenAdWrapper::ShowFullscreenAd([this] { ++successes; }, [this] { ++failures; }, "Hint");
  interstitial.state.isShowing = false, interstitial.FailedToShow.Raise();
  EXPECT_EQ(failures, 1);
}

// What comes before the service.
struct Integration : IZandorIntegration {
  std::string name;
  int order, timeout;
  Task<ZandorIntegrationResult> task;
  // Shared by the integrations of one test, so their names line up in the order they were started.
  // The string must outlive them.
  std::string& started;

  Integration(std::string name, int order, int timeout, std::string& started)
      : name(std::move(name)), order(order), timeout(timeout), started(started) {}
  std::string Name() const override { return name; }
  int Order() const override { return order; }
  int TimeoutSeconds() const override { return timeout; }
  // Notes the start and hands out the task, which stays open until the test completes it.
  Task<ZandorIntegrationResult> InitializeAsync() override { return started += name, task; }
};
// Behaves the same but is a type of its own, so the two integrations differ in type as well as in
// name.
struct OtherIntegration : Integration {
  using Integration::Integration;
};

TEST(ZandorStart, IntegrationsComeFirstInTheirOrder) {
  std::string started;
  Integration late("B", 2, 5, started);
  OtherIntegration early("A", 1, 0, started);
  ExpectLog("is already registered");
  ExpectLog("timed out after 5 seconds");
  // B is registered first and once more at the end, yet A has to start first by its order number.
  for (IZandorIntegration* one : List<IZandorIntegration*>{&late, &early, &late}) Zandor::RegisterIntegration(one);
  Ads::Begin(TestService::Instance());
  Engine::Run(20);
  EXPECT_EQ(started, "A");  // without a limit it is awaited
  // The task ends with a failed result. The start goes on to B regardless, and the failure is kept
  // as the reason.
  early.task.Succeed(ZandorIntegrationResult::Failed("no network"));
  Engine::Run(4);
  EXPECT_EQ(started, "AB");
  EXPECT_FALSE(Zandor::Instance().Ready());
  // Six seconds have now passed for B, more than its limit of 5, so the module becomes ready
  // without its answer.
  Engine::Run(2);
  EXPECT_TRUE(Zandor::Instance().Ready());
  EXPECT_EQ(Zandor::Instance().FailureReason(), Jorbitt::FailureReason::ThirdParty);
}

TEST(DummyAds, LoadShowAndFailByTheirSwitches) {
  using namespace Services::Dummy;
  auto& config = DummyMediationService::ServiceConfig();
  Ads::Begin(DummyMediationService::Instance());
  auto& ad = Zandor::RewardedVideo();
  // The dummy video takes between 2.5 and 3.5 seconds to load.
  Engine::Run(2.5f);
  EXPECT_FALSE(ad.State().isLoaded);
  Engine::Run(1);
  EXPECT_TRUE(ad.State().isLoaded);
  EXPECT_FALSE(Zandor::Mrec().State().isEnabled);
  std::string told;
  ad.Shown.Add(NoOwner, [&](const Ref<AdDTO>&) { told += "shown "; });
  ad.Closed.Add(NoOwner, [&](bool isWatched) { told += isWatched ? "watched " : "left "; });
  ad.FailedToShow.Add(NoOwner, [&] { told += "failed "; });
  ad.Show("");
  EXPECT_FALSE(ad.State().isLoaded);
  config.GiveRewardAfterRewardedVideo = false, ad.Show("");
  ExpectLog("Dummy Rewarded Video is failed to be shown");
  config.ShowRewardedVideoSuccessfully = false, ad.Show("");
  // No engine time passes between the calls, so the dummy raises its events within Show.
  EXPECT_EQ(told, "shown watched shown left failed ");
}

}  // namespace
