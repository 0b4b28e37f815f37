/*
 * Tests ad units, groups, banners and bid pairs directly on the simulated network, without the
 * game around them. Price, delay and fill of a unit are set in the network, the object under test
 * is told to load or show, and simulated time is run until an answer is due. Two records are then
 * read: the string of event names that the listeners append to, which gives their order, and the
 * network's list of calls, which tells what was asked for. The last tests cover the registry of ad
 * factories and the unit ids taken from the config.
 */
#include "engine/app/Screen.hpp"
#include "engine/ui/Canvas.hpp"
#include "game/ads/core/Zandor.hpp"
#include "game/ads/mediation/AdGroup.hpp"
#include "game/ads/mediation/ApplovinAdFactories.hpp"
#include "game/ads/mediation/ApplovinMediationService.hpp"
#include "game/ads/mediation/BannerGroup.hpp"
#include "game/ads/mediation/BidPair.hpp"
#include "services/amazon/AmazonAds.hpp"
#include "tests/support/Test.hpp"

using namespace PellucorGames::ZandorModule;
using namespace PellucorGames::ZandorModule::Services::Applovin;
using Config = ApplovinMediationServiceConfig;

namespace {

// Units and groups over the network's stand-in, without the rest of the game.
struct MediationTest : testing::Test {
  MaxSdk& sdk = MaxSdk::Instance();
  AdNetwork& network = AdNetwork::Instance();
  Config& config = ApplovinMediationService::ServiceConfig();
  const GroupRules rules{&Config::_androidFirstInterstitialTimeout, &Config::_androidInterstitialForceSwitchInterval,
                         &ZandorConfig::AutoLoadInterstitialAfterClose};
  std::string events;

  void SetUp() override {
    network.player = AdNetwork::Player::Watches;
    SetUnit("a", 0.02);
    SetUnit("b", 0.01);
    sdk.InitializeSdk();
    Engine::Run(0.5f);
  }
  void SetUnit(const std::string& unit, double price, double delay = 1, double fill = 1) {
    // Replaces the unit's whole entry: whatever is not named here, such as expiry and network,
    // falls back to its default.
    network.settings.units[unit] = {.fill = fill, .price = {price}, .delay = delay};
  }
  int Count(const std::string& operation, const std::string& unit = "") {
    int count = 0;
    // Counts matching arguments, not calls. With a unit given, that is normally one per call; with
    // an empty one, each argument of a matching call counts, so such a result is good for a
    // comparison with 0 or with a known number of arguments.
    for (auto& call : sdk.Calls())
      for (auto& argument : call.arguments)
        if (call.operation == operation && (unit.empty() || argument == Value(unit))) ++count;
    return count;
  }
  void Listen(const Ref<Ad>& ad) {
    auto tell = [&](Event<>& event, const char* name) { event.Add(NoOwner, [this, name] { events += name; }); };
    tell(ad->LoadedStatusChanged, "changed "), tell(ad->Loaded, "loaded "), tell(ad->FailedToLoad, "no-load ");
    tell(ad->FailedToShow, "no-show "), tell(ad->Clicked, "clicked "), tell(ad->Hidden, "hidden ");
    ad->Shown.Add(NoOwner, [this] { events += "shown "; });
    ad->AdDataObtained.Add(NoOwner, [this] { events += "data "; });
    ad->RevenueDataObtained.Add(NoOwner, [this] { events += "paid "; });
    ad->ErrorDataObtained.Add(
        NoOwner, [this](const Ref<AdDTO>&, const Ref<AdErrorDTO>& error) { events += "error" + error->Reason + " "; });
    ad->Closed.Add(NoOwner, [this](bool isWatched) { events += isWatched ? "watched " : "left "; });
  }
  void Expect(const std::string& wanted, float seconds = 0.1f) {
    Engine::Run(seconds);
    // Compares everything since the last check, including what happened before this call, and
    // empties the record for the next one.
    EXPECT_EQ(std::exchange(events, ""), wanted);
  }
  Ref<AdGroup> Group() {
    return New<AdGroup>(
        List<Ref<AdUnit>>{New<AdUnit>(AdKind::Interstitial, "a"), New<AdUnit>(AdKind::Interstitial, "b")}, rules);
  }
  // Which unit's ad that was.
  std::string ShownBy(const Ref<Ad>& ad) {
    ad->Show("");
    // Read at once, because the ad that loads during the run below takes its place in State().
    std::string unit = ad->State().ad->Id;
    Engine::Run(10);  // and the next one loads
    return unit;
  }
};

TEST_F(MediationTest, AUnitTellsItsLifeInOrder) {
  auto unit = New<AdUnit>(AdKind::Rewarded, " a ");
  Listen(unit);
  // Calling it twice must not subscribe twice, or each event below would appear double. The spaces
  // around the id are dropped as well: the load is counted under plain "a".
  unit->Initialize(), unit->Initialize();
  unit->Show("Early");
  Expect("no-show ");
  unit->Load(), unit->Load();
  Expect("changed loaded changed data ", 1.1f);
  EXPECT_EQ(Count("Load", "a"), 1);
  auto ad = unit->State().ad;
  EXPECT_EQ(ad->Format + ad->MediationSource + ad->Country, "REWARDEDAppLovinUS");
  EXPECT_DOUBLE_EQ(ad->Ecpm, 2000);
  unit->Show("Hint");
  Expect("shown paid watched ", 5.2f);
  network.player = AdNetwork::Player::Leaves;
  unit->Load();
  Engine::Run(1.1f);
  unit->Show("Hint");
  Expect("changed loaded changed data shown paid left ");
  SetUnit("a", 0.02, 1, 0);
  unit->Load();
  Expect("changed no-load error204 ", 1.1f);
  auto nameless = New<AdUnit>(AdKind::Rewarded, " ");
  ExpectLog("Rewarded Video ID is invalid");
  nameless->Load();
  EXPECT_FALSE(nameless->State().isEnabled);
}

TEST_F(MediationTest, AnUnknownPriceCountsAsNothing) {
  auto unit = New<AdUnit>(AdKind::Rewarded, "a");
  unit->Initialize();
  unit->Load();
  sdk.signalled.Raise(AdSignal::Paid, {.kind = AdKind::Rewarded, .unit = "a", .revenue = -1});
  EXPECT_EQ(unit->State().revenue->Revenue(), 0);
}

TEST_F(MediationTest, AHeldLoadComesOnceAfterwards) {
  auto unit = New<AdUnit>(AdKind::Rewarded, "a");
  unit->Initialize();
  unit->BlockLoad();
  for (int i = 0; i < 3; ++i) unit->Load();
  EXPECT_EQ(Count("Load"), 0);
  // The three held loads are merged into one, and the second release finds nothing left to send.
  unit->UnblockLoad(), unit->UnblockLoad();
  EXPECT_EQ(Count("Load", "a"), 1);
}

TEST_F(MediationTest, OneAdAsksForABidBeforeItsFirstLoadOnly) {
  config.AmazonAdapterEnabled = true;
  auto unit = New<AdUnit>(AdKind::Rewarded, "a");
  unit->Initialize();
  unit->Load();
  EXPECT_EQ(Count("Load", "a"), 0);
  Engine::Run(1.4f);
  EXPECT_EQ(Count("SetLocalExtraParameter", "amazon_ad_response"), 1);
  ShownBy(unit);
  unit->Load();
  // No time passes between this load and the count, so it must have gone out without waiting for
  // another bid.
  EXPECT_EQ(Count("Load", "a"), 2);
}

TEST_F(MediationTest, ABidThatNeverComesIsNotAwaitedForEver) {
  ExpectLog("Amazon cannot be called");
  config.AmazonAdapterEnabled = true;
  for (auto [id, mode] : {std::pair{"a", ServiceMode::Silent}, {"b", ServiceMode::Throwing}}) {
    AmazonAds::Instance().mode = mode;
    auto unit = New<AdUnit>(AdKind::Rewarded, id);
    unit->Initialize();
    unit->Load();
    Engine::Run(12);
    EXPECT_TRUE(unit->State().isLoaded) << id;
  }
}

TEST_F(MediationTest, ALoadWithoutAnAnswerCanBeRepeated) {
  AllowLog("AppLovin cannot be called");
  for (auto& unit : List<Ref<AdUnit>>{New<AdUnit>(AdKind::Rewarded, "a"), New<AdView>(AdKind::Banner, "b")}) {
    unit->Initialize();
    Listen(unit);
    // A throw is known at once; a silence ends only when the unit gives up by itself, for which
    // 125 seconds are allowed. The last load shows that neither leaves the unit stuck in loading.
    for (auto [mode, patience] : {std::pair{ServiceMode::Throwing, 0.1f}, {ServiceMode::Silent, 125.0f}}) {
      sdk.mode = mode;
      unit->Load();
      Expect("changed no-load error-1 ", patience);
    }
    sdk.mode = ServiceMode::Normal;
    unit->Load();
    Engine::Run(2);
    EXPECT_TRUE(unit->State().isLoaded) << unit->Id();
    events.clear();
  }
}

// The network forgot to tell of its end.
TEST_F(MediationTest, AnAdWithoutAnEndDoesNotEndTheNextOne) {
  auto unit = New<AdUnit>(AdKind::Rewarded, "a");
  unit->Initialize();
  unit->Load();
  Listen(unit);
  // The second Displayed stands for a new ad whose predecessor never reported Hidden. The one
  // Hidden that follows must end just one ad, and the load begun earlier must still arrive: its
  // first "changed" came before Listen and is therefore absent.
  for (int i = 0; i < 2; ++i) sdk.signalled.Raise(AdSignal::Displayed, {.kind = AdKind::Rewarded, .unit = "a"});
  sdk.signalled.Raise(AdSignal::Hidden, {.kind = AdKind::Rewarded, .unit = "a"});
  EXPECT_EQ(std::exchange(events, ""), "shown shown left ");
  Expect("loaded changed data ", 10);
}

TEST_F(MediationTest, TheFirstOfAGroupLoadsAlone) {
  for (double delay : {2.0, 60.0}) {  // an answer, or none in time
    SetUnit("a", 0.02, delay);
    sdk.Reset(), sdk.InitializeSdk();
    SetUnit("a", 0.02, delay), SetUnit("b", 0.01);
    Engine::Run(0.5f);
    auto group = Group();
    group->Initialize();
    Engine::Run(1.9f);
    EXPECT_EQ(Count("Load", "b"), 0);
    // With a delay of 2 the answer is there after 2.2 seconds and lets "b" follow. With 60 none
    // has come after 10.2, so the timeout must have let it go ahead.
    Engine::Run(delay < 10 ? 0.3f : 8.3f);
    EXPECT_EQ(Count("Load", "b"), 1);
  }
}

TEST_F(MediationTest, AGroupShowsTheDearestAdThereIs) {
  config._androidInterstitialForceSwitchInterval = 30;
  auto group = Group();
  group->Initialize();
  Engine::Run(4);
  EXPECT_EQ(ShownBy(group), "a");
  EXPECT_EQ(ShownBy(group), "a");
  // Together with the 10 seconds inside ShownBy more than the 30 of the switch interval have
  // passed, so the cheaper "b" gets its turn once.
  Engine::Run(30);
  EXPECT_EQ(ShownBy(group), "b");  // for a change
  EXPECT_EQ(ShownBy(group), "a");
  SetUnit("a", 0.02, 1, 0);
  EXPECT_EQ(ShownBy(group), "a");
  EXPECT_EQ(ShownBy(group), "b");  // its last price was lower, but it has an ad
}

TEST_F(MediationTest, AClosedAdIsNamedWhileTheNextOneLoads) {
  auto group = Group();
  group->Initialize();
  Engine::Run(4);
  std::string source;
  group->Closed.Add(NoOwner, [&] {
    source = group->State().ad->Source;
    EXPECT_TRUE(group->State().isLoading);
  });
  ShownBy(group);
  EXPECT_FALSE(source.empty());
}

// Banners.

struct BannerTest : MediationTest {
  Ref<AdUnit> other = New<AdUnit>(AdKind::Interstitial, "inter");
  Ref<BannerGroup> banner;

  void SetUp() override {
    MediationTest::SetUp();
    config.androidFastBannerAdUnitId = "a";
    banner = New<BannerGroup>(List<Ref<AdView>>{New<AdView>(AdKind::Banner, "a"), New<AdView>(AdKind::Banner, "b")},
                              [this] { return List<Ref<Ad>>{other}; });
    Zandor::Settings().AutoShowBannerAfterLoad = false;
    other->Initialize(), banner->Initialize();
    Listen(banner);
  }
};

TEST_F(BannerTest, OthersWaitForTheFastOne) {
  banner->Load(), other->Load();
  // The ad of "a" is there after 1 second, yet the others are held for about 5 seconds from the
  // load on, not just until it arrives.
  Engine::Run(4.9f);
  EXPECT_EQ(Count("Load", "inter") + Count("Load", "b"), 0);
  Engine::Run(0.2f);
  EXPECT_EQ(Count("Load", "inter"), 1);
  EXPECT_EQ(Count("Load", "b"), 1);
}

TEST_F(BannerTest, OneGivesWayToTheOtherAfterAWhile) {
  banner->Load();
  Engine::Run(1.1f);
  events.clear();
  banner->Show("Map");
  Expect("shown changed paid ");
  Engine::Run(15);  // it looks after 5, 15 and 25 seconds
  EXPECT_EQ(banner->State().ad->Id, "a");
  Engine::Run(10);
  EXPECT_EQ(banner->State().ad->Id, "b");
  EXPECT_TRUE(banner->State().isShowing);
  // Hiding does not stop the change between units: 10 seconds later "a" is current again, but must
  // stay out of sight.
  banner->Hide();
  EXPECT_FALSE(banner->State().isShowing);
  Engine::Run(10);
  EXPECT_EQ(banner->State().ad->Id, "a");
  EXPECT_FALSE(banner->State().isShowing);
}

TEST_F(BannerTest, OneWhoseChangeFailedGivesWayToTheOther) {
  // Rules out the regular change, so that only the failed refresh of "a" can bring "b" forward.
  config.bannerForceSwitchInterval = 1000;
  banner->Load();
  Engine::Run(1.1f);
  banner->Show("Map");
  EXPECT_EQ(banner->State().ad->Id, "a");
  // By then 6.1 seconds have passed since the load: "b" was held for 5 and needs 1 more to have an
  // ad ready.
  Engine::Run(5);
  SetUnit("a", 0.02, 1, 0);
  while (banner->State().isLoaded) Engine::Step();
  banner->Load();
  EXPECT_EQ(banner->State().ad->Id, "b");
  EXPECT_TRUE(banner->State().isShowing);
  Engine::Run(32);
  EXPECT_EQ(banner->State().ad->Tag, "Map");
}

TEST_F(BannerTest, ShowsTheOneThatHasAnAd) {
  SetUnit("a", 0.02, 1, 0);
  banner->Load();
  Engine::Run(7);
  EXPECT_TRUE(banner->State().isLoaded);
  banner->Show("Map");
  EXPECT_EQ(banner->State().ad->Id, "b");
}

TEST_F(BannerTest, TheStandardOneFollowsIfThereMayBeOnlyOne) {
  banner->Load();
  Engine::Run(1.1f);
  // Switched off only when the fast banner is loaded. Showing it must then fetch the standard one
  // at once, as the 2.2 seconds in all are too few for the usual hold.
  config._enableAndroidExtraBannerFeatures = false;
  banner->Show("Map");
  EXPECT_EQ(banner->State().ad->Id, "a");
  Engine::Run(1.1f);
  EXPECT_EQ(banner->State().ad->Id, "b");
  EXPECT_TRUE(banner->State().isShowing);
  events.clear();
  Expect("loaded changed data paid ", 31.1f);  // each change once, from one banner
}

TEST_F(MediationTest, ABannerLiesWhereItIsWanted) {
  // At 400 dpi a density-independent unit is 2.5 pixels, since 160 dpi is the base: 1080 x 2000
  // pixels make 432 x 800 units. The position 710 leaves 90 of them at the foot, and 410.4 is 95
  // percent of 432, the width for the other network.
  Screen::dpi = 400, Screen::safeArea = {0, 0, 1080, 2000};
  config.androidBannerVerticalOffset = 100;
  auto view = New<AdView>(AdKind::Banner, "a");
  view->Initialize();
  view->Load();
  // Count adds up arguments here, so 3 means a single CreateView call with three of them.
  EXPECT_EQ(Count("CreateView"), 3);
  EXPECT_EQ(sdk.Calls().back().operation, "SetViewCustomData");
  for (auto& call : sdk.Calls())
    if (call.operation == "CreateView") EXPECT_EQ(call.arguments[2], Value(Vector2{0, 710}));
  Engine::Run(1.1f);
  view->Show("");
  EXPECT_NEAR(sdk.ViewLayout("a").width, 432, 0.01f);
  network.settings.units["a"].network = "Google AdMob";
  Engine::Run(31);
  EXPECT_NEAR(sdk.ViewLayout("a").width, 410.4f, 0.01f);
}

TEST_F(MediationTest, ABannerWhoseChangeFailedIsTakenAwayByTheNextLoad) {
  auto view = New<AdView>(AdKind::Banner, "a");
  view->Initialize();
  view->Load();
  Engine::Run(1.1f);
  view->Show("");
  SetUnit("a", 0.02, 1, 0);
  Engine::Run(32);
  EXPECT_FALSE(view->State().isLoaded);
  // The failed refresh left the old view on the screen; this load must remove it even before its
  // own answer, which takes 1 second.
  view->Load();
  Engine::Step();
  EXPECT_FALSE(FindFirst<Canvas>());
}

// The second bidder.

struct BidTest : MediationTest {
  Ref<BidPair> pair = New<BidPair>(AdKind::Rewarded, "a", "b");
  void SetUp() override {
    MediationTest::SetUp();
    SetUnit("a", 0.05), SetUnit("b", 0.05);
    pair->Initialize();
    Listen(pair);
  }
};

TEST_F(BidTest, BothUnitsLoadAndEachIsPaidByItsOwnName) {
  int paid = 0;
  pair->RevenueDataObtained.Add(NoOwner, [&](const Ref<AdDTO>& ad, const Ref<AdRevenueDTO>& revenue) {
    EXPECT_EQ(ad->Source, network.UnitOf(ad->Id).network);
    EXPECT_DOUBLE_EQ(revenue->Revenue(), network.UnitOf(ad->Id).price[0]);
    ++paid;
  });
  network.settings.units["b"] = {.fill = 1, .price = {0.06}, .network = "Other"};
  pair->Load();
  Engine::Run(10);
  EXPECT_EQ(ShownBy(pair), "b");
  EXPECT_TRUE(pair->State().isLoaded);
  EXPECT_EQ(ShownBy(pair), "b");
  network.settings.units["b"].fill = 0;
  // Uses up the ad that "b" had loaded before its fill became 0; only then is "a" left.
  ShownBy(pair);
  EXPECT_EQ(ShownBy(pair), "a");
  EXPECT_EQ(paid, 4);
}

TEST_F(BidTest, LoadsWithoutAFloorIfNobodyNamesOne) {
  Nefta::Instance().mode = ServiceMode::Silent;
  pair->Load();
  // The pair waits about 10 seconds for a price floor and then loads without one, which with the
  // load's own second fits into the 2 below.
  Engine::Run(9.9f);
  EXPECT_EQ(Count("Load"), 0);
  Engine::Run(2);
  EXPECT_TRUE(pair->State().isLoaded);
}

TEST_F(BidTest, LoadsAndShowsAlsoIfTheBidderCannotBeCalled) {
  AllowLog("Nefta cannot be called");
  Nefta::Instance().mode = ServiceMode::Throwing;
  pair->Load();
  Engine::Run(12);
  events.clear();
  pair->Show("");
  Expect("shown paid watched ", 5.2f);
}

// Also if it cannot be asked for while the price for the other one is awaited.
TEST_F(BidTest, EachUnitIsTriedUntilItCanBeAskedFor) {
  AllowLog("AppLovin cannot be called");
  SetUnit("b", 0.05, 1, 0);
  pair->Load();
  Engine::Run(3);
  pair->Show("");
  Engine::Run(0.1f);
  sdk.mode = ServiceMode::Throwing;
  Engine::Run(20);
  sdk.mode = ServiceMode::Normal;
  int loads = Count("Load", "b");
  Engine::Run(20);
  EXPECT_GT(Count("Load", "b"), loads);
}

TEST_F(BidTest, AShowThatNobodyAnsweredCanBeRepeated) {
  pair->Load();
  Engine::Run(10);
  sdk.mode = ServiceMode::Silent;
  pair->Show(""), pair->Show("");
  Engine::Run(10);
  EXPECT_FALSE(pair->State().isLoaded);
  sdk.mode = ServiceMode::Normal;
  // No time passes before the checks, so an ad must have been kept through the silence and is
  // offered again instead of being loaded anew.
  pair->Load();
  EXPECT_TRUE(pair->State().isLoaded);
  EXPECT_FALSE(pair->State().isLoading);
  events.clear();
  pair->Show("");
  Expect("shown paid watched ", 5.2f);
}

TEST_F(BidTest, AnAdThatIsGoneIsToldAndReplaced) {
  for (auto unit : {"a", "b"}) network.settings.units[unit].expiry = 60;
  pair->Load();
  Engine::Run(70);
  EXPECT_FALSE(pair->State().isLoaded);
  events.clear();
  pair->Show("");
  Expect("no-show error-1 ");
  pair->Load();
  Engine::Run(5);
  EXPECT_TRUE(pair->State().isLoaded);
}

// Any bidder may bring its own ads.
template <int priority>
struct Factory : IApplovinFullScreenAdFactory {
  std::function<Ref<Ad>()> make;

  explicit Factory(std::function<Ref<Ad>()> make) : make(std::move(make)) {}
  int Priority() const override { return priority; }
  bool CanCreate(AdKind kind) override { return kind == AdKind::Rewarded; }
  Ref<Ad> Create(AdKind) override { return make(); }
};

TEST(AdFactories, OneThatFailsLeavesTheAdToTheNext) {
  Factory<1> good([] { return New<AdUnit>(AdKind::Rewarded, "good"); });
  Factory<2> empty([] { return nullptr; });
  Factory<3> broken([]() -> Ref<Ad> { throw InvalidOperation("no key"); });
  for (auto part : {"is already registered", "failed for Rewarded", "no key", "created null"}) ExpectLog(part);
  // "good" is registered first, yet the logs of the other two are expected, so the higher priority
  // number is tried first: 3 throws, 2 returns null, 1 delivers. Its second registration is the
  // one reported as a duplicate.
  for (auto one : List<IApplovinFullScreenAdFactory*>{&good, &empty, &broken, &good})
    ApplovinAdFactories::Register(one);
  EXPECT_TRUE(ApplovinAdFactories::TryCreate(AdKind::Rewarded));
  EXPECT_FALSE(ApplovinAdFactories::TryCreate(AdKind::Interstitial));
}

TEST(ApplovinConfig, NamesEachUnitOnce) {
  Config config;
  // Ids are compared after their spaces are removed, so these two are one unit. The fast id comes
  // before the standard one, blank ids are dropped, and without the extra features the fast one is
  // left out.
  config.BannerID = " x", config.androidFastBannerAdUnitId = "x ";
  config.InterstitialID = "x", config._androidFastInterstitialAdUnitId = " y";
  config.RewardedVideoID = "x", config._androidFastRewardedVideoAdUnitId = " ";
  EXPECT_EQ(config.UnitsOf(AdKind::Banner), List<std::string>{"x"});
  EXPECT_EQ(config.UnitsOf(AdKind::Interstitial), (List<std::string>{"y", "x"}));
  EXPECT_EQ(config.UnitsOf(AdKind::Rewarded), List<std::string>{"x"});
  config._enableAndroidExtraInterstitialFeatures = false;
  EXPECT_EQ(config.UnitsOf(AdKind::Interstitial), List<std::string>{"x"});
}

}  // namespace
