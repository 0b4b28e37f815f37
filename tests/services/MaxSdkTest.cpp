/*
 * Plays ads of each kind through the SDK and compares the signals it raises, in their order. The
 * fixture appends each signal to a list, and ExpectSignals takes the list away, so an expectation
 * covers just what came since the one before. Ads must be loaded before they are shown, and time
 * passes only when the engine is run.
 */
#include "engine/app/App.hpp"
#include "engine/ui/Canvas.hpp"
#include "services/applovin/MaxSdk.hpp"
#include "tests/support/Finger.hpp"
#include "tests/support/Test.hpp"

namespace {

struct MaxSdkTest : testing::Test {
  MaxSdk& sdk = MaxSdk::Instance();
  List<AdSignal> signals;
  AdInfo last;

  void SetUp() override {
    // The price of 0.02 comes back as the revenue of a shown ad, and it is what the floor of 0.05
    // in a later test has to exceed.
    for (auto unit : {"video", "inter", "banner", "mrec"}) Settings(unit) = {.fill = 1, .price = {0.02}};
    sdk.signalled.Add(NoOwner, [this](AdSignal signal, const AdInfo& info) { signals.push_back(signal), last = info; });
    sdk.InitializeSdk();
    Engine::Run(0.5f);
  }
  AdUnitSettings& Settings(const std::string& unit) { return AdNetwork::Instance().settings.units[unit]; }
  void ExpectSignals(List<AdSignal> wanted) {
    Engine::Step(2);
    // The exchange empties the list even when the comparison fails, so one mismatch does not spill
    // into the next expectation.
    EXPECT_EQ(std::exchange(signals, {}), wanted);
  }
  void Load(AdKind kind, const std::string& unit) {
    sdk.Load(kind, unit);
    Engine::Run(1.1f);
    ExpectSignals({AdSignal::Loaded});
  }
};

TEST_F(MaxSdkTest, RewardsWhoWatchesToTheEnd) {
  for (bool watches : {true, false}) {
    Load(AdKind::Rewarded, "video");
    sdk.Show(AdKind::Rewarded, "video", "Hint", "{}");
    // Taken once the ad is up. Engine::Run still moves the ad's time on, but the game's frame
    // count must not change until the ad is closed.
    int64_t frame = Time::frame;
    // 5.1 s is long enough to earn the reward and 2 s is not, so the second round ends without
    // Rewarded.
    Engine::Run(watches ? 5.1f : 2);
    LookAt(watches ? "ad-watched" : "ad-early");
    EXPECT_EQ(Time::frame, frame);  // the game stands still
    // Signals are held back while the ad covers the game and arrive together, in order, after it
    // closes.
    EXPECT_TRUE(signals.empty());
    if (watches) finger.Tap("TestAd/StoreButton");
    finger.Tap("TestAd/CloseButton");
    EXPECT_FALSE(App::IsPaused());
    if (watches)
      ExpectSignals({AdSignal::Displayed, AdSignal::Paid, AdSignal::Clicked, AdSignal::Rewarded, AdSignal::Hidden});
    else ExpectSignals({AdSignal::Displayed, AdSignal::Paid, AdSignal::Hidden});
    // The last signal is Hidden, so this shows that placement and revenue are still filled in at
    // the very end.
    EXPECT_EQ(last.placement, "Hint");
    EXPECT_DOUBLE_EQ(last.revenue, 0.02);
  }
}

TEST_F(MaxSdkTest, LosesAndRefusesAds) {
  // Nothing has been loaded yet, so showing must end in a signal of failure and not in silence.
  sdk.Show(AdKind::Interstitial, "inter", "", "");
  ExpectSignals({AdSignal::DisplayFailed});
  Settings("inter").expiry = 60;
  Load(AdKind::Interstitial, "inter");
  EXPECT_TRUE(sdk.IsReady(AdKind::Interstitial, "inter"));
  // The ad arrived before Load returned, so another 60 s carries it past its expiry of 60.
  Engine::Run(60);
  EXPECT_FALSE(sdk.IsReady(AdKind::Interstitial, "inter"));
  sdk.SetExtraParameter(AdKind::Interstitial, "inter", "dM0Gr", "0.05");  // nobody pays as much
  sdk.Load(AdKind::Interstitial, "inter");
  Engine::Run(1.1f);
  ExpectSignals({AdSignal::LoadFailed});
  EXPECT_EQ(last.error, 204);
  // In this mode a load brings neither Loaded nor LoadFailed, even after 20 s.
  sdk.mode = ServiceMode::Silent;
  sdk.Load(AdKind::Interstitial, "inter");
  Engine::Run(20);
  ExpectSignals({});
}

TEST_F(MaxSdkTest, ShowsBannersBesideTheGame) {
  sdk.CreateView(AdKind::Banner, "banner", AdPosition::BottomCenter);
  sdk.CreateView(AdKind::Mrec, "mrec", AdPosition::Centered);
  Engine::Run(1.1f);
  ExpectSignals({AdSignal::Loaded, AdSignal::Loaded});
  for (auto unit : {"banner", "mrec"}) sdk.ShowView(unit);
  // Loading a view earns nothing; each pays once it is shown.
  ExpectSignals({AdSignal::Paid, AdSignal::Paid});
  LookAt("ad-views");
  finger.Tap("TestBanner/Ad");
  ExpectSignals({AdSignal::Clicked});
  sdk.HideView("mrec");
  // Long enough for one refresh of the banner. If the hidden view were refreshed too, there would
  // be more than these two signals.
  Engine::Run(31);
  ExpectSignals({AdSignal::Loaded, AdSignal::Paid});  // only the one that is seen changes
  sdk.DestroyView("banner");
  Engine::Step();
  // The other view was hidden but not destroyed, and it must leave no canvas to be found either.
  EXPECT_FALSE(FindFirst<Canvas>());
}

}  // namespace
