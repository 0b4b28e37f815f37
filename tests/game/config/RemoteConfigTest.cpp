/*
 * Checks how remote values reach the game's settings and how the lists inside them are read. The
 * first tests answer in place of Firebase and Admost and start the game several times over the
 * same storage, so the order of those runs is part of the test. The others fill config objects
 * directly and look at the level order, the questions of bonus chapters, the weighted draw of
 * promoted games and the footer tabs. Much of it concerns unusable input, which has to end in a
 * defined result.
 */
#include "engine/app/AppInfo.hpp"
#include "engine/data/Files.hpp"
#include "engine/data/Preferences.hpp"
#include "game/config/ContentConfigs.hpp"
#include "game/config/Faldren.hpp"
#include "game/config/LevelOrder.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/features/chapters/SpecialChapterConfig.hpp"
#include "game/features/promotion/CrossPromoManager.hpp"
#include "services/admost/Admost.hpp"
#include "services/firebase/RemoteConfig.hpp"
#include "services/network/Reachability.hpp"
#include "tests/support/Game.hpp"

using namespace Core;
using namespace Core::Managers;
using namespace PellucorGames::GameUtilities::Models;
using PellucorGames::FaldrenModule::Faldren;

namespace {

TEST(RemoteConfig, EveryKeyHasAProvider) {
  auto providers =
      Assets::Load<PellucorGames::FaldrenModule::FaldrenConfig>("Config/FaldrenConfig")->settingProviderMap;
  for (auto& name : Faldren::Config()->configList) {
    auto asset = Assets::LoadThing(*Table::Named(name)->info, "Config/" + name);
    // A marked field is asked for under the name in its mark or, if that is empty, under its own.
    // The provider map must hold that same name.
    for (auto& field : Fields(*asset))
      if (auto mark = field.Mark<PellucorGames::FaldrenModule::RemoteSettingAttribute>())
        EXPECT_TRUE(providers.Has(mark->Name.empty() ? field.name : mark->Name)) << name << "." << field.name;
  }
}

void Answer(const char* hintCost, const char* footer) {
  // Values are given as text, as the services deliver them, and have to be converted to the types
  // of the fields.
  FirebaseRemoteConfigClient::Instance().remote = {
      {"HintCost", hintCost}, {"Custom_Local_Notifications", R"({"LocalNotifications":[{"Message":"Hi","Time":60}]})"}};
  Admost::Instance().remote = {{"footerOptions", footer}, {"dynamicLevelFrequency", "9"}, {"isAdMuted", "false"}};
}

void ExpectValues(int hintCost, const std::string& footer, int frequency) {
  EXPECT_EQ(RemoteConfigManager::FirebaseConfig()->HintCost, hintCost);
  EXPECT_EQ(RemoteConfigManager::FirebaseConfig()->SkipCost, 100);
  EXPECT_EQ(RemoteConfigManager::AdmostConfig()->footerOptions, footer);
  EXPECT_EQ(RemoteConfigManager::AdmostConfig()->dynamicLevelFrequency, frequency);
  // Frequency and muting come from the same service: both are the shipped values, 5 and true, or
  // both the remote ones, 9 and false.
  EXPECT_EQ(RemoteConfigManager::AdmostConfig()->isAdMuted, frequency == 5);
}

TEST(RemoteConfig, ValuesOutliveAnOfflineStartOfTheSameVersion) {
  EXPECT_TRUE(Game::Run([] {
    // The first run begins with the shipped values and has the remote ones by the time the map is
    // reached.
    Answer("70", "1,0");
    Game::Begin();
    ExpectValues(100, "0,4,1,6,2", 5);
    EXPECT_GE(Game::ReachMap(), 0);
    ExpectValues(70, "1,0", 9);
    EXPECT_EQ(RemoteConfigManager::FirebaseConfig()->CustomLocalNotifications.LocalNotifications.Count(), 1);
  }));
  EXPECT_TRUE(Game::Run([] {
    Network::forcedReachability = Reachability::NotReachable;
    // The answer differs from the stored one on purpose: while offline, the 70 of the first run
    // must be used and not the 90.
    Answer("90", "0");
    Game::Begin();
    ExpectValues(70, "1,0", 9);
    EXPECT_GE(Game::ReachMap(), 0);
    // What comes late waits for the next start.
    Network::forcedReachability = Reachability::LocalNetwork;
    EXPECT_TRUE(Game::PlayUntil([] { return Faldren::Instance().Ready(); }, 30));
    ExpectValues(70, "1,0", 9);
  }));
  EXPECT_TRUE(Game::Run([] {
    Network::forcedReachability = Reachability::NotReachable;
    Game::Begin();
    // The late answer of the previous run was stored and takes effect here, still without a
    // network.
    ExpectValues(90, "0", 9);
    EXPECT_GE(Game::ReachMap(), 0);
  }));
  EXPECT_TRUE(Game::Run([] {
    Network::forcedReachability = Reachability::NotReachable;
    // Stored values belong to the version that fetched them, so another version starts with the
    // shipped ones again.
    AppInfo::facts.version = "1.1.0";
    Game::Begin();
    ExpectValues(100, "0,4,1,6,2", 5);
    EXPECT_GE(Game::ReachMap(), 0);
  }));
}

TEST(RemoteConfig, BadValuesKeepTheOldOnes) {
  EXPECT_TRUE(Game::Run([] {
    // Only the hint cost is unusable here. The footer next to it is good and must get through, so
    // one bad value does not hold up the others.
    Answer("many", "0,1");
    FirebaseRemoteConfigClient::Instance().remote.Set("Cross_Promo_Games", "{ broken");
    // Too large for 32 bits. Merely cut to size it would be 1215752191, but the old 100 has to
    // stay.
    FirebaseRemoteConfigClient::Instance().remote.Set("SkipCost", "99999999999");
    FirebaseRemoteConfigClient::Instance().remote.Set("GamePlayRwReward", "");
    // This is 2 to the power of 32 plus 5, so its lower 32 bits alone are the 5 expected below.
    Admost::Instance().remote.Set("specLevelEntryCost", "4294967301");
    Game::Begin();
    EXPECT_GE(Game::ReachMap(), 0);
    ExpectValues(100, "0,1", 9);
    EXPECT_EQ(RemoteConfigManager::FirebaseConfig()->GamePlayRwReward, 100);
    EXPECT_EQ(RemoteConfigManager::FirebaseConfig()->CrossPromoGames.Games.Count(), 3);
    EXPECT_EQ(RemoteConfigManager::AdmostConfig()->specLevelEntryCost, 5);
  }));
}

Ref<LevelRemoteConfig> Levels(const std::string& levels, const std::string& hard = "") {
  auto config = New<LevelRemoteConfig>();
  config->AvailableQuestionSpace = {"12", "3", "1", "2", "007"};
  config->levels = levels, config->hardLevels = hard;
  return config;
}

TEST(LevelOrder, OnlyKnownQuestionsCount) {
  // The x is not among the available questions and falls out of both lists. In the hard levels,
  // the space and the empty entry do no harm either.
  auto config = Levels("12,3,x", "1, 2,,x");
  EXPECT_EQ(config->CurrentLevelList(), (List<std::string>{"12", "3"}));
  // Level 5 lies beyond the two that remain and is given 3, the last of them.
  EXPECT_EQ(config->GetQuestionId(5, false), "3");
  EXPECT_EQ(config->GetHardLevelList(), (List<std::string>{"1", "2"}));
  EXPECT_EQ(Levels("1, 2")->MaxLevelCount(), 1);
  config->DemoLevelList = {"a", "b", "c"};
  config->IsBackupLevelsActive = true;
  // With true, the first three levels come from the demo list. Level 4 is past its end and goes to
  // the ordinary order, and with false the demo list is not used at all.
  EXPECT_EQ(config->GetQuestionId(3, true), "c");
  EXPECT_EQ(config->GetQuestionId(4, true), "3");
  EXPECT_EQ(config->GetQuestionId(1, false), "12");
  ExpectLog("there is no question");
  // Levels count from 1, so 0 has no question and gives an empty id.
  EXPECT_EQ(config->GetQuestionId(0, false), "");
  EXPECT_GT(Levels("unknown,ones")->MaxLevelCount(), 0) << "the shipped order";
}

TEST(LevelOrder, TheJourneyIsToldInItsOrder) {
  int last = 0, episode = 0;
  auto config = Levels("");
  for (auto& id : config->CurrentLevelList()) {
    if (!Configs::SpecialChapterConfig::IsRazovuJourneyLevel(id, episode)) continue;
    EXPECT_GT(episode, last);
    last = episode;
  }
  // Without this the test would also pass if no level of the journey had been found.
  EXPECT_GT(last, 0);
}

TEST(LevelOrder, TextsThatNobodyShowsAreNamed) {
  // Adds the temporary folder to the places where assets are looked for, so the level written
  // below is examined along with the others.
  Assets::AddRoot(TemporaryFolder());
  auto folder = TemporaryFolder() + "/Levels/CatNap/";
  Files::Write(folder + "Level.json", R"({"name": "CatNap", "children": [{"set": {"LocalizedText.key": "Sign"}}]})");
  std::string texts;
  for (auto key : {"QuestionCatNap", "HintCatNap", "CongratulatCatNap", "Sign"})
    texts += std::string(key) + "\ta\tb\tc\td\te\tf\n";
  Files::Write(folder + "Texts.txt", texts);
  auto mistakes = LevelOrder::Mistakes();
  // Keeps what concerns CatNap, so that the test does not depend on the state of the other levels.
  std::erase_if(mistakes, [](auto& mistake) { return mistake.find("CatNap") == std::string::npos; });
  ASSERT_EQ(mistakes.Count(), 2);
  // Sign is not named, because the level's own LocalizedText uses that key.
  EXPECT_EQ(mistakes[0], "Levels/CatNap/Texts.txt: nobody asks for CongratulatCatNap");
  EXPECT_EQ(mistakes[1].find("the level CatNap has no title"), 0u);
}

TEST(LevelOrder, BonusChaptersHaveTheirFamilies) {
  struct Case {
    const char* category;
    int key;
    const char* id;
    bool isInside;
  };
  std::string id;
  // A key outside its family gives false and still fills in an id: NMFire has 172 for key 1, and
  // key 2 returns the same id with false.
  for (auto& one : {Case{"Movie2", 1, "940", true}, Case{"Movie3", 10, "959", true}, Case{"Logo2", 25, "989", false},
                    Case{"Emoji", 10, "149", true}, Case{"NMFire", 1, "172", true}, Case{"NMFire", 2, "172", false},
                    Case{"RushCartoon", 3, "2142", true}, Case{"City", -1, "980", false}}) {
    EXPECT_EQ(LevelRemoteConfig::TryGetQuestionId(one.category, one.key, id), one.isInside) << one.category << one.key;
    EXPECT_EQ(id, one.id);
  }
  EXPECT_EQ(LevelRemoteConfig::DrawSarnixLevels().Count(), 100);
  ExpectLog("Unhandled case: Nothing");
  ExpectLog("Keys are not associated with the level");
  EXPECT_EQ(LevelRemoteConfig::GetQuestionId("Nothing", 1), "");
  ExpectLog("Unhandled Case: Soccer");
  EXPECT_EQ(LevelRemoteConfig::GetTriviaRushLevels(TriviaChapterType::Soccer)[9], "2109");
}

TEST(CrossPromo, GamesAreDrawnByWeight) {
  auto promo = CrossPromoManager::Instance();
  promo->Initialize(nullptr);
  EXPECT_EQ(promo->CrossPromoRates().Count(), 3) << "each of our games has its turn";
  // The text holds pairs of game and weight: game 0 has 3 and game 1 has 1. Three quarters of 4000
  // draws are 3000, and the tolerance of 150 is more than five standard deviations, so chance
  // hardly ever breaks it.
  promo->SetCrossPromoRateSettings("0,3,1,1");
  OrderedMap<int, int> drawn;
  float ratio = 0;
  for (int i = 0; i < 4000; ++i) ++drawn[promo->GetPromotedAdIdWithRate(ratio)];
  EXPECT_NEAR(drawn[0], 3000, 150);
  EXPECT_EQ(drawn.Count(), 2);
  // Game 1 has no weight and 5 is not one of the games, so game 0 remains alone.
  promo->SetCrossPromoRateSettings("1,0,5,2");
  EXPECT_EQ(promo->CrossPromoRates(), (OrderedMap<int, int>{{0, 1}}));
  ExpectLog("two rates");
  promo->SetCrossPromoRateSettings("1,4,1,2,2");
  EXPECT_EQ(promo->GetPromotedAdIdWithRate(ratio), 1);
  EXPECT_EQ(ratio, 1);
  // The two weights together exceed an int, so the sum needs a wider type. The ratio of 0.5 shows
  // that it did not overflow.
  promo->SetCrossPromoRateSettings("0,2147483647,1,2147483647");
  EXPECT_GE(promo->GetPromotedAdIdWithRate(ratio), 0);
  EXPECT_EQ(ratio, 0.5f);
  EXPECT_EQ(promo->ValidateIndex(2), 2);
  EXPECT_EQ(promo->ValidateIndex(7), 0);
  EXPECT_EQ(promo->GetCrossPromoGameConfig(1).Name, "Tiny Harbour");
}

TEST(CrossPromo, TheTestPromotesEveryTenthLevel) {
  auto config = RemoteConfigManager::AdmostConfig();
  auto games = RemoteConfigManager::FirebaseConfig()->CrossPromoGames.Games;
  config->crossPromoTestEnabled = true;
  // Start, step and finish: levels 10, 20 and 30 take games 0, 1 and 0 in turn. 15 is between the
  // steps, 0 before the start and 50 behind the finish, and for these the index is set to 0.
  config->crossPromoStartRangeFinish = "10,10,40";
  CrossPromoTest test;
  Models::CrossPromo::OtherGame game;
  int index = 0;
  for (auto [level, expected] :
       {std::pair(10, 0), std::pair(20, 1), std::pair(30, 0), std::pair(15, -1), std::pair(0, -1), std::pair(50, -1)}) {
    EXPECT_EQ(test.TryGetCrossPromoIndex(level, games, game, index), expected >= 0) << level;
    EXPECT_EQ(index, std::max(0, expected)) << level;
  }
  ExpectLog("CrossPromoStartRangeFinish input format is faulty. Expect 2 or 3 values.");
  config->crossPromoStartRangeFinish = "1,2,3,4";
  EXPECT_FALSE(test.TryGetCrossPromoIndex(10, games, game, index));
}

TEST(FooterData, BadListsFallBack) {
  using enum Configs::FooterElementType;
  auto config = New<Configs::FooterDataConfig>();
  // The table of tabs is filled through the field description, since the test has no assets for
  // it.
  Write(*config, FieldOf(*config, "_data"),
        OrderedMap<Configs::FooterElementType, Configs::FooterData>{{Shop, {}}, {Home, {}}, {Special, {}}});
  auto remote = RemoteConfigManager::AdmostConfig();
  using Tabs = List<Configs::FooterElementType>;
  for (auto& [options, tabs] :
       {std::pair("0,1,2", Tabs{Shop, Home, Special}), std::pair("0,2", Tabs{Shop, Home, Special}),
        std::pair("2,0,2", Tabs{Shop, Home, Special}), std::pair("x,2", Tabs{Home, Special}),
        std::pair("", Tabs{Home})}) {
    remote->footerOptions = options;
    EXPECT_EQ(config->GetList(), tabs) << options;
  }
}

}  // namespace
