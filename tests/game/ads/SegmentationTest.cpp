/*
 * Checks how texts from the remote config turn into the caps in the Zandor settings. A test writes
 * the texts, imports them through the helper, then reports a country, a level, watched videos or
 * an ad price and reads the caps back. Both interstitial caps start at 1, so another number comes
 * from the helper.
 */
#include "engine/data/Preferences.hpp"
#include "game/ads/core/AdsManager.hpp"
#include "game/ads/core/Zandor.hpp"
#include "game/config/Faldren.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "tests/support/Ads.hpp"
#include "tests/support/Test.hpp"

using namespace Core::Managers;
using PellucorGames::ZandorModule::AdDTO;
using PellucorGames::ZandorModule::Zandor;

namespace {

struct SegmentationTest : testing::Test {
  Ref<PellucorGames::GameUtilities::Models::AdmostRemoteConfig> remote = RemoteConfigManager::AdmostConfig();
  Ref<SegmentedCapDelayHelper> helper = New<SegmentedCapDelayHelper>();

  void SetUp() override {
    AllowLog("No save file found");
    Zandor::Settings().InterstitialShowCap = Zandor::Settings().FirstInterstitialShowCap = 1;
  }
  void Import() {
    // Initialize comes first, so the helper is in place when the remote values are reported as
    // ready.
    helper->Initialize();
    PellucorGames::FaldrenModule::Faldren::Instance().SetState(InitializationResult::Initialized);
  }
  static int Cap() { return Zandor::Settings().InterstitialShowCap; }
  static int Delay() { return Zandor::Settings().FirstInterstitialShowCap; }
  static void Load(double ecpm) {
    auto ad = New<AdDTO>();
    ad->Ecpm = ecpm;
    AdsManager::OnInterstitialAdDataObtainedEvent.Raise(ad);
  }
};

TEST_F(SegmentationTest, ByCountry) {
  ExpectLog("segmentedDelayString has insufficient parameters");
  // Three general caps come first, then a country with its own: TR gets 40, PL the second cap, IN
  // and an empty country the third.
  remote->segmentedCapString = "30,45,60,TR,40", remote->segmentedDelayString = "30,45";
  helper->CheckCountrySegmentedCapDelay("us");  // waits for the remote values
  EXPECT_EQ(Cap(), 1);
  Import();
  EXPECT_EQ(Cap(), 30);
  for (auto [country, cap] : {std::pair{"TR", 40}, {"PL", 45}, {"IN", 60}, {"", 60}}) {
    helper->CheckCountrySegmentedCapDelay(country);
    EXPECT_EQ(Cap(), cap) << country;
  }
  EXPECT_EQ(Delay(), 1);
}

TEST_F(SegmentationTest, ByReachedLevelAndWatchedVideos) {
  // Pairs of a level and a cap: level 12 is past 10 but short of 30, so it gets 45.
  remote->engagedLevelCap = "1,60,10,45,30,30", remote->engagedRvIntersCap = "60,45,30";
  Import();
  // Level 0 lies below the first pair and must find the cap still at 1, so it goes first.
  for (auto [level, cap] : {std::pair{0, 1}, {12, 45}, {30, 30}, {5, 60}}) {
    helper->CheckEngagedLevelCap(level);
    EXPECT_EQ(Cap(), cap) << level;
  }
  for (auto [videos, cap] : {std::pair{0, 60}, {2, 30}, {7, 30}}) {
    helper->CheckEngagedRvCap(videos);
    EXPECT_EQ(Zandor::Settings().RewardedVideoInterstitialCap, cap) << videos;
  }
}

TEST_F(SegmentationTest, ByTheFirstPrice) {
  ExpectLog("Skipping Engaged Level Cap");
  // At level 5 this text would give 99, so a final cap of 20 means the price had precedence.
  remote->firstInterEcpmVariant = 1, remote->engagedLevelCap = "1,99";
  Import();
  Load(85);
  EXPECT_EQ(Cap(), 20);
  EXPECT_EQ(Delay(), 20);
  Load(500000);  // later ones change nothing
  helper->CheckEngagedLevelCap(5);
  EXPECT_EQ(Cap(), 20);
}

TEST_F(SegmentationTest, ByEachPrice) {
  AllowLog("Ecpm value is not set");
  remote->firstInterEcpmVariant = 2, remote->ecpmDelayDist = "7,8";
  Import();
  // The prices go up and down again, so the cap must also fall, from 60 to 20.
  for (auto [price, cap, delay] : {std::tuple{84, 10, 7}, {500000, 60, 7}, {85, 20, 8}}) {
    Load(price);
    EXPECT_EQ(Cap(), cap) << price;
    EXPECT_EQ(Delay(), delay) << price;
  }
}

// Whatever stands in the texts, the game goes on with its own caps.
TEST_F(SegmentationTest, FaultyTextsChangeNothing) {
  for (auto part : {"engagedLevelCap", "engagedRvIntersCap", "segmentation by eCPM", "segmentedCapString"})
    ExpectLog(part);
  // The texts fail in different ways: empty pieces, a level without its cap, a letter for a
  // number, too few leading caps.
  remote->firstInterEcpmVariant = 1, remote->segmentedEcpmDist = ",,";
  remote->engagedLevelCap = "1,2,3", remote->engagedRvIntersCap = "1,x", remote->segmentedCapString = "US,TR,40";
  Import();
  Load(85);
  helper->CheckEngagedLevelCap(5), helper->CheckEngagedRvCap(1), helper->CheckCountrySegmentedCapDelay("US");
  EXPECT_EQ(Cap(), 1);
  EXPECT_EQ(Delay(), 1);
}

}  // namespace
