/*
 * Checks the order in which offline ads for other games come up. Games with their ad paths and a
 * text of weights go into the shared config, and a fresh OfflineAds builds its order from them.
 * Order and position are kept in Preferences, so a new instance can go on from an earlier one.
 */
#include "engine/data/Preferences.hpp"
#include "engine/data/Random.hpp"
#include "game/ads/core/OfflineAds.hpp"
#include "game/config/ContentConfigs.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "tests/support/Test.hpp"

using Core::Managers::OfflineAds;
using Core::Managers::RemoteConfigManager;
using Core::Models::CrossPromo::PromoGameType;
namespace PromoGameTypeExtensions = Core::Models::CrossPromo::PromoGameTypeExtensions;

namespace {

constexpr auto Order = "PlayerPrefsOfflineAdsShowOrder", Index = "PlayerPrefsCurrentOfflineAdIndex";

struct OfflineAdsTest : testing::Test {
  Ref<Core::Configs::FakeAdConfig> config = RemoteConfigManager::OfflineAdConfig();
  const std::string second = PromoGameTypeExtensions::ToKey(PromoGameType::Kelvora2),
                    third = PromoGameTypeExtensions::ToKey(PromoGameType::Kelvora3);

  void SetUp() override {
    OrderedMap<PromoGameType, Core::Configs::FakeAdInfo> games;
    games[PromoGameType::Kelvora2].OfflineAdPaths = {"a", "b"};
    games[PromoGameType::Kelvora3].OfflineAdPaths = {"c"};
    Write(*config, FieldOf(*config, "_data"), Value(games));
  }
  static List<PromoGameType> Games() {
    auto ads = New<OfflineAds>();
    List<PromoGameType> games;
    for (auto& [game, index] : ads->Order()) games.push_back(game);
    return games;
  }
};

TEST_F(OfflineAdsTest, ThePlaceHoldsAsLongAsTheGamesDo) {
  using enum PromoGameType;
  // Before any weights are set, a game has one entry per path: two for Kelvora2, one for Kelvora3.
  EXPECT_EQ(Games(), (List<PromoGameType>{Kelvora2, Kelvora2, Kelvora3}));
  EXPECT_EQ(Preferences::GetText(Order), second + "," + third);
  // The default of -1 tells a saved 0 from a missing key.
  EXPECT_EQ(Preferences::GetInt(Index, -1), 0);
  Preferences::SetInt(Index, 2);
  config->OfflineAdId = third + ",1," + second + ",1";
  EXPECT_EQ(Games().Count(), 3);
  EXPECT_EQ(Preferences::GetInt(Index), 2);
  // Dropping a game changes the set, so the saved position 2 gives way to 0.
  config->OfflineAdId = third + ",1";
  EXPECT_EQ(Games(), List<PromoGameType>{Kelvora3});
  EXPECT_EQ(Preferences::GetInt(Index), 0);
}

TEST_F(OfflineAdsTest, HeavierGamesComeFirstMoreOften) {
  using enum PromoGameType;
  AllowLog("Error in");
  Random::Seed(1);
  // A weight that is none, a code given twice and an odd piece are passed over.
  config->OfflineAdId = "XX,0," + second + ",1," + third + ",9," + third + ",-4," + second + ",500,odd";
  int thirdFirst = 0;
  for (int i = 0; i < 500; ++i) thirdFirst += Games()[0] == Kelvora3;
  // The weights that count are 1 and 9, so Kelvora3 should lead in 500 * 9 / 10 = 450 draws.
  EXPECT_NEAR(thirdFirst, 450, 30);
  config->OfflineAdId = "XX,9,,";
  EXPECT_TRUE(Games().empty());
}

}  // namespace
