/*
 * Checks which analytics events an ad impression leads to. A listener stands in for the Adjust
 * service and writes down the names it is told, while a Recorder takes the other events. Most
 * tests send a paid impression through ZandorUtility and compare what was heard, including its
 * order. The revenue total and the impression counts live in Zandor and carry over from one call
 * to the next within a test.
 */
#include "game/ads/core/Zandor.hpp"
#include "game/ads/core/ZandorUtility.hpp"
#include "game/analytics/Nimbrel.hpp"
#include "tests/support/Recorder.hpp"

using namespace PellucorGames::NimbrelModule;
using namespace PellucorGames::ZandorModule;

namespace {

// Writes down what it is told.
template <class Interface>
struct Listener : Interface {
  std::string heard;
  std::string ServiceName() const override { return "Listener"; }
  void Initialize() override {}
  void SendCustom(const std::string& name, const EventParameters&) override { heard += name + " "; }
  bool Ready() const override { return true; }
  void WhenReady(PellucorGames::Jorbitt::ResultCallback) override {}
};
struct AdjustListener : Listener<IAdjustAnalyticsService> {
  void SendAdRevenue(double, const std::string&, const std::string&, const std::string&, const std::string&,
                     const std::string&) override {
    heard += "revenue ";
  }
  void SendECPMEvent(const std::string& name, double, const std::string&) override { heard += name + " "; }
  void GetAttributionWhenReady(std::function<void(const AdjustAttribution&)>) override {}
};

struct RevenueTest : testing::Test {
  AdjustListener adjust;
  Ref<AdDTO> ad = New<AdDTO>("REWARDED", "Hint");

  void SetUp() override {
    AllowLog("There is no service for");
    AllowLog("No save file found");
    // The listener becomes the sole service, so logs about missing ones are allowed.
    Nimbrel::Services = {&adjust};
    ad->Id = "unit";
    Zandor::Settings().SendCumulativeRevenueEventsToAdjust = true;
  }
  // What one paid impression of so many dollars a thousand makes Adjust hear.
  std::string Pay(double ecpmInDollar) {
    auto revenue = New<AdRevenueDTO>();
    // The record takes hundredths of a dollar, so 12.5 dollars are passed as 1250.
    revenue->SetEcpm(ecpmInDollar * 100);
    adjust.heard.clear();
    // The price thresholds are given unsorted, so the order of the events cannot come from the
    // order of the list.
    ZandorUtility::ProcessAndSendRevenueData(ad, revenue, {100, 1000, 500}, {50, 200}, {});
    return adjust.heard;
  }
};

TEST_F(RevenueTest, ThresholdsFireFromTheHighestDown) {
  EXPECT_EQ(Pay(12.5), "revenue ");
  // The total is now 0.0125 + 0.6 = 0.6125 dollars, or 61.25 cents, which passes the 50.
  EXPECT_EQ(Pay(600),
            "ecpmGreaterThan500 ecpmGreaterThan100 revenue cumulativeRevenueGreaterThan50 "
            "cumulativeRevenueCountGreaterThan50 ");
  Zandor::Settings().CumulativeEcpmEvents = false;
  // A price equal to the threshold counts as reached. Without cumulative events, the lower
  // thresholds stay silent.
  EXPECT_EQ(Pay(1000), "ecpmGreaterThan1000 revenue ");
  ExpectLog("is higher than maxEcpmThreshold");
  EXPECT_EQ(Pay(2500), "revenue cumulativeRevenueGreaterThan200 cumulativeRevenueCountGreaterThan200 ");
  // A price is for a thousand impressions, so the four add up to 0.0125 + 0.6 + 1 + 2.5.
  EXPECT_NEAR(Zandor::CumulativeRevenue(), 4.1125, 1e-9);
}

TEST_F(RevenueTest, MilestonesCountWhatCoversTheScreen) {
  Zandor::Store().Set("InterstitialImpressionCount", 10);
  Zandor::Store().Set("RewardedImpressionCount", 20);
  // The milestone goes by the sum of both counts, 10 + 20 = 30.
  EXPECT_EQ(Pay(1), "revenue adimpsx30 ");
}

// A banner's next ad is told by the same record.
TEST_F(RevenueTest, OnlyTheSameNetworkAndPriceAreADuplicate) {
  Recorder firebase;
  auto isDuplicate = [&](const char* source) {
    firebase.events.clear();
    ad->Source = source;
    Pay(1);
    return firebase.events.Contains("ad_revenue_duplicate");
  };
  EXPECT_FALSE(isDuplicate("one"));
  // The price is the same as before but the network is not, so this is a new ad.
  EXPECT_FALSE(isDuplicate("other"));
  EXPECT_TRUE(isDuplicate("other"));
}

TEST_F(RevenueTest, AMissingRecordIsNothingToTell) {
  Recorder firebase;
  ZandorUtility::SendAdAction(AdAction::Shown, nullptr);
  ZandorUtility::SendAdData(nullptr);
  ZandorUtility::SendAdErrorData(ad, nullptr);
  ZandorUtility::ProcessAndSendRevenueData(nullptr, nullptr, {}, {}, {"ad_revenue_total"});
  EXPECT_EQ(firebase.events, List<std::string>());
  // The same call with a record is heard, so the empty list above is not due to a deaf recorder.
  ZandorUtility::SendAdAction(AdAction::Shown, ad);
  EXPECT_EQ(firebase.events, List<std::string>{"ad_shown"});
}

TEST(ZandorConfigTest, NamesWhatItsThresholdsMiss) {
  // An empty list gives a text but no error, while a threshold without an event is an error that
  // names it.
  EXPECT_FALSE(ZandorConfig::ValidateEcpmEvents({}).isError);
  EXPECT_NE(ZandorConfig::ValidateEcpmEvents({}).text, "");
  EXPECT_TRUE(ZandorConfig::ValidateEcpmEvents({7}).isError);
  EXPECT_NE(ZandorConfig::ValidateEcpmEvents({7}).text.find("ecpmGreaterThan7"), std::string::npos);
}

}  // namespace
