/*
 * Plays hours and whole days of simulated time in the running game and compares two accounts of
 * the same ads: the signals of the simulated network and the events that the game's ads raise. The
 * fixture subscribes to the network before the game starts and to the rewarded and interstitial
 * ads once the map is reached. A long loop then changes prices, connection and the age limit of
 * ads while it asks for shows, and at the end the counts must agree. Other tests silence or break
 * a service and look whether ads still load.
 */
#include <set>

#include "game/ads/core/AdsManager.hpp"
#include "game/ads/core/Zandor.hpp"
#include "game/ads/mediation/ApplovinMediationService.hpp"
#include "game/ads/mediation/NeftaIntegration.hpp"
#include "services/amazon/AmazonAds.hpp"
#include "services/applovin/MaxSdk.hpp"
#include "services/network/Reachability.hpp"
#include "tests/support/Game.hpp"
#include "tests/support/Test.hpp"

using namespace PellucorGames::ZandorModule;
using Services::Applovin::ApplovinMediationService;
using Services::Applovin::NeftaConfig;

namespace {

// The whole game stands on its map for a day; now and then the player watches an ad.
struct Day : testing::Test {
  MaxSdk& sdk = MaxSdk::Instance();
  AdNetwork& network = AdNetwork::Instance();
  AdInfo displayed;
  int shows = 0, failedShows = 0, paid = 0, closed = 0, answers = 0, wrong = 0;
  std::set<std::string> units, seen;
  std::map<std::string, int> failedLoads;

  void SetUp() override {
    AllowLog("");
    sdk.signalled.Add(NoOwner, [this](AdSignal signal, const AdInfo& info) {
      if (signal == AdSignal::Displayed) ++shows, displayed = info, units.insert(info.unit);
      if (signal == AdSignal::DisplayFailed) ++failedShows;
      if (signal == AdSignal::LoadFailed) ++failedLoads[info.unit];
    });
  }
  void Begin(bool hasSecondBidder) {
    PellucorGames::Jorbitt::ConfigUtility::LoadConfig<NeftaConfig>()->neftaEnabled = hasSecondBidder;
    Game::Begin();
    ASSERT_GE(Game::ReachMap(), 0);
    network.player = AdNetwork::Player::Watches;
    // Subscribed only now, while shows counts from SetUp on: the totals agree only if no ad is
    // displayed before the map is reached.
    Watch(Zandor::RewardedVideo());
    Watch(Zandor::Interstitial());
  }
  void Watch(Ad& ad) {
    ad.RevenueDataObtained.Add(NoOwner, [this](const Ref<AdDTO>& record, const Ref<AdRevenueDTO>& revenue) {
      ++paid;
      wrong += record->Id != displayed.unit || record->Source != displayed.network ||
               record->CreativeId != displayed.creative || revenue->Revenue() != displayed.revenue;
    });
    ad.Shown.Add(NoOwner, [this](const Ref<AdDTO>& record) { wrong += !seen.insert(record->UID).second; });
    ad.Closed.Add(NoOwner, [this, &ad] { ++closed, wrong += ad.State().ad->Source != displayed.network; });
  }
  void Pass(int seconds) {
    // One frame a second keeps a day affordable: 24 hours of 12 turns with 300 seconds each are
    // 86,400 frames.
    for (int i = 0; i < seconds; ++i) Clock::Step(Time::TicksPerSecond), Engine::Frame(Time::TicksPerSecond);
  }
  void SetOnline(bool on) {
    sdk.mode = on ? ServiceMode::Normal : ServiceMode::Offline;
    Network::forcedReachability = on ? Reachability::LocalNetwork : Reachability::NotReachable;
  }
  // Each hour brings other prices, and its last minutes no connection. In every other one ads soon grow too old.
  void Live() {
    constexpr int Hours = 24, Turns = 12, SecondsOfTurn = 300;
    int asked = 0;
    for (int hour = 0; hour < Hours; ++hour) {
      // Holds only units that have been displayed, so the first hour runs on the network's own
      // settings. Afterwards the first price moves between 0 and 0.006 and begins again every
      // seven hours. In odd hours an ad lives 200 seconds, less than the 300 of a turn, so it must
      // be replaced between two requests.
      for (auto& unit : units) {
        network.settings.units[unit].price = {0.001 * (hour % 7), 0.03};
        network.settings.units[unit].expiry = hour % 2 ? 200 : 3600;
      }
      for (int turn = 0; turn < Turns; ++turn) {
        SetOnline(turn < Turns - 2);
        Pass(SecondsOfTurn);
        auto answer = [this] { ++answers; };
        if (sdk.mode == ServiceMode::Offline) continue;
        // A request is made only when an ad is ready, so each must lead to exactly one show. With
        // 10 of 12 turns online, half of them for each kind, a day allows 240 requests, 120 of
        // them rewarded; the limits of 200 and 100 below leave room for turns without a ready ad.
        if (turn % 2 && Zandor::RewardedVideo().State().isLoaded) {
          ++asked, Zandor::RewardedVideo().Show(answer, answer, "Hint");
        } else if (turn % 2 == 0 && Zandor::Interstitial().State().isLoaded && !Zandor::Interstitial().IsCapped()) {
          ++asked, Zandor::Interstitial().Show("AfterWin");
        }
      }
    }
    SetOnline(true);
    // Lets the last ad end, so that it is paid and closed before the totals are compared.
    Pass(60);
    EXPECT_GT(asked, 200);
    EXPECT_GT(answers, 100);
    EXPECT_EQ(failedShows, 0);
    EXPECT_EQ(shows, asked);
    EXPECT_EQ(paid, asked);
    EXPECT_EQ(closed, asked);
    EXPECT_EQ(wrong, 0);
  }
  void ExpectFewLoads(bool hasSecondBidder) {
    constexpr int MostAnHour = 130;  // two waits side by side, a minute each
    Begin(hasSecondBidder);
    for (auto& [unit, settings] : network.settings.units) network.settings.units[unit].fill = 0;
    // Two hours let the waits between loads settle; only the third is counted. Two waits of a
    // minute make 120 loads an hour, to which the limit adds 10.
    Pass(7200);
    failedLoads.clear();
    Pass(3600);
    for (auto& [unit, count] : failedLoads) EXPECT_LE(count, MostAnHour) << unit;
    // Shows that the intended set of units was really in use, since a limit holds trivially for
    // units that are not asked for.
    EXPECT_EQ(failedLoads.contains("rewarded-a"), hasSecondBidder);
  }
};

TEST_F(Day, EachAdIsShownPaidAndEndedOnce) {
  Begin(false);
  Live();
  EXPECT_EQ(units, (std::set<std::string>{"inter", "inter-fast", "rewarded", "rewarded-fast"}));
}

TEST_F(Day, ASecondBidderChangesOnlyWhoseAdsTheyAre) {
  Begin(true);
  Live();
  EXPECT_EQ(units, (std::set<std::string>{"inter-a", "inter-b", "rewarded-a", "rewarded-b"}));
}

TEST_F(Day, ASecondBidderThatCannotStartLeavesTheAdsToTheFirst) {
  Nefta::Instance().mode = ServiceMode::Throwing;
  Begin(true);
  Pass(60);
  EXPECT_TRUE(Zandor::RewardedVideo().State().isLoaded);
}

TEST_F(Day, WithoutAnyAdFewAreAskedFor) { ExpectFewLoads(false); }
TEST_F(Day, WithoutAnyAdTheSecondBidderAsksForFew) { ExpectFewLoads(true); }

// One unit finds nothing after its video was watched; hours later the ad of the other is too old.
TEST_F(Day, AnAdThatGrewOldIsReplacedAlthoughAnotherIsMissing) {
  Begin(false);
  auto fill = [this](double share) {
    for (auto unit : {"rewarded", "rewarded-fast"}) network.settings.units[unit].fill = share;
  };
  fill(1);
  Pass(60);
  fill(0);
  Zandor::RewardedVideo().Show("Hint");
  Pass(60);
  EXPECT_EQ(closed, 1);
  fill(1);
  Pass(7200);
  EXPECT_TRUE(Zandor::RewardedVideo().State().isLoaded);
}

// The second bidder has two ads at once. Each is there again although nobody answered when it was to be shown.
TEST_F(Day, VideosComeAgainAfterASilence) {
  Begin(true);
  Pass(60);
  sdk.mode = ServiceMode::Silent;
  for (int i = 0; i < 4; ++i) Zandor::RewardedVideo().Show("Hint"), Pass(60);
  sdk.mode = ServiceMode::Normal;
  Pass(300);
  EXPECT_TRUE(Zandor::RewardedVideo().State().isLoaded);
}

// It comes when he was told that there is none, has asked again, and no other is loaded.
TEST_F(Day, ALateVideoPaysWhoHasAskedAgain) {
  int rewards = 0;
  auto ask = [&](float wait) {
    Core::Managers::AdsManager::Instance()->WatchRewarded([&] { ++rewards; }, nullptr, Core::RwType::Hint);
    Engine::Run(wait);
  };
  network.settings.units["rewarded-b"].fill = 0;
  Begin(true);
  Pass(60);
  sdk.mode = ServiceMode::Slow;
  // The first request outlasts the player's patience and the second is open when the video comes.
  // One show and one reward mean that just one of the two callbacks is called.
  ask(11.5f), ask(30);
  EXPECT_EQ(rewards, 1);
  EXPECT_EQ(shows, 1);
}

TEST_F(Day, BeginsAsFastWhileTheNetworkIsSilent) {
  constexpr float Usual = 5;
  for (auto mode : {ServiceMode::Normal, ServiceMode::Silent})
    EXPECT_TRUE(Game::Run([&] {
      sdk.mode = mode;
      Game::Begin();
      float seconds = Game::ReachMap();
      EXPECT_GT(seconds, 0);
      EXPECT_LE(seconds, Usual);
    }));
}

TEST_F(Day, ABidderThatCannotBeCalledCostsNoAd) {
  ApplovinMediationService::ServiceConfig().AmazonAdapterEnabled = true;
  AmazonAds::Instance().mode = ServiceMode::Throwing;
  Begin(false);
  Engine::Run(30);
  EXPECT_TRUE(Zandor::Banner().State().isLoaded);
  EXPECT_TRUE(Zandor::RewardedVideo().State().isLoaded);
}

TEST_F(Day, BeginsWithThePlayersAnswerAndGoesOnWithoutAKey) {
  EXPECT_TRUE(Game::Run([&] {
    Begin(false);
    List<std::string> calls;
    for (auto& call : sdk.Calls()) calls.push_back(call.operation);
    // The calls are recorded in order, so positions in the list tell whether consent and key were
    // handed over before the SDK was started.
    EXPECT_LT(calls.IndexOf("SetHasUserConsent"), calls.IndexOf("InitializeSdk"));
    EXPECT_LT(calls.IndexOf("SetSdkKey"), calls.IndexOf("InitializeSdk"));
  }));
  EXPECT_TRUE(Game::Run([&] {
    ApplovinMediationService::ServiceConfig().ApplicationID = "";
    Begin(false);
    EXPECT_FALSE(Zandor::Instance().Ready());
    EXPECT_FALSE(sdk.IsInitialized());
  }));
}

}  // namespace
