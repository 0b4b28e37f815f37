/*
 * Plays the game and checks which analytics events its actions cause, as text lines of service,
 * event name and parameters. Most tests bring the game to the map, do something and then empty the
 * SentEvents collector, so a comparison covers what has happened since the previous one. The order
 * of steps therefore matters: without a Take in between, older lines slip into the next
 * comparison. The last tests turn to ad revenue, play time and retention, where stored Preferences
 * and the clock decide what is sent or counted.
 */
#include <regex>

#include "engine/app/App.hpp"
#include "engine/data/Preferences.hpp"
#include "game/ads/core/AdsManager.hpp"
#include "game/analytics/AnalyticsManager.hpp"
#include "game/analytics/services/AdjustAnalyticsService.hpp"
#include "game/config/Chapters.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/consent/PlayerArea.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "services/facebook/Facebook.hpp"
#include "services/firebase/FirebaseAnalytics.hpp"
#include "tests/support/Ads.hpp"
#include "tests/support/LevelGame.hpp"
#include "tests/support/SentEvents.hpp"

using namespace Core;
using namespace Core::Managers;
using namespace PellucorGames;

namespace {

using Lines = List<std::string>;

// The whole game on the map, and quiet.
void OnMap(std::function<void(SentEvents&)> play) {
  EXPECT_TRUE(Game::Run([play] {
    Game::Begin();
    // ReachMap returns the seconds it took, or a negative number if the map was not reached. A
    // failing ASSERT leaves this lambda, so play does not run then.
    ASSERT_GE(Game::ReachMap(), 0);
    // Created only now, so that the events of the start are not in the collector.
    SentEvents sent;
    play(sent);
  }));
}

bool Ends(const std::string& line, const std::string& end) { return line.ends_with(end); }

// The first start of level 30 gives five lines. The second gives only the AppLovin line, and the
// third gives nothing because enableAXONEvent is off by then, so two calls leave a single line.
// Event names pad the level to three digits, as 30 becomes level_view_030.
TEST(AnalyticsManager, TellsOfEachLevelOnce) {
  OnMap([](SentEvents& sent) {
    AnalyticsManager::OnLevelStart(30);
    EXPECT_EQ(sent.TakeNames(), (Lines{"AppLovin level_start", "FirebaseAnalytics level_start", "Adjust level_view_030",
                                       "FirebaseAnalytics level_view_030", "FirebaseAnalytics ev_level_show"}));
    AnalyticsManager::OnLevelStart(30);
    RemoteConfigManager::AdmostConfig()->enableAXONEvent = false;
    AnalyticsManager::OnLevelStart(30);
    EXPECT_EQ(sent.Take(), (Lines{"AppLovin level_start value=30"}));
    AnalyticsManager::OnLevelComplete(10);
    auto end = sent.Take();
    // The assertion guards the indexing below: with a shorter list the test ends here instead of
    // reading past its end.
    ASSERT_EQ(end.Count(), 4);
    EXPECT_TRUE(Ends(end[0], "level_name=10 success=True")) << end[0];
    EXPECT_EQ(end[1], "Adjust level_complete_010");
    EXPECT_TRUE(Ends(end[2], "level_name=10 success=True curren_code=USD")) << end[2];
    // Skips have no mark that they were told already, so two skips of the same level give two
    // level_end lines.
    for (int i = 0; i < 2; ++i) AnalyticsManager::OnLevelSkip(3);
    EXPECT_EQ(sent.TakeNames(), (Lines{"FirebaseAnalytics level_end", "FirebaseAnalytics level_end"}));
  });
}

// A chapter level is named by its category and number, so Movie and 3 become Movie_3. The key in
// Preferences pads the number, BonusLevelShow_Movie_003. The AppLovin line carries the bare number
// at the start and the full name at the end.
TEST(AnalyticsManager, ChaptersHaveNamesOfTheirOwn) {
  OnMap([](SentEvents& sent) {
    AnalyticsManager::OnBonusLevelStart(BonusCategory::Movie, 3);
    auto start = sent.Take();
    ASSERT_EQ(start.Count(), 2);
    EXPECT_EQ(start[0], "AppLovin level_start value=3");
    EXPECT_TRUE(Ends(start[1], "level_name=Movie_3")) << start[1];
    EXPECT_TRUE(Preferences::Has("BonusLevelShow_Movie_003"));
    AnalyticsManager::OnBonusLevelComplete(BonusCategory::Movie, 3);
    EXPECT_EQ(sent.Take()[0], "AppLovin level_complete value=Movie_3");
  });
}

// The second level of a chapter opens on the screen of the first.
TEST(AnalyticsManager, EachLevelOfAChapterHasItsOwnTime) {
  OnMap([](SentEvents& sent) {
    // The longer time comes first. If the second level went on counting from the start of the
    // first, it would report at least 9.5 + 3 + 4.5 = 17 seconds instead of 4.
    for (int seconds : {9, 4}) {
      AnalyticsManager::OnBonusLevelStart(BonusCategory::Movie, seconds);
      // The extra half second keeps small step errors from leaving the measured time just below
      // the whole second that is searched for.
      Engine::Run(static_cast<float>(seconds) + 0.5f);
      AnalyticsManager::OnBonusLevelComplete(BonusCategory::Movie, seconds);
      auto end = sent.Take().back();
      EXPECT_NE(end.find("playtime=" + std::to_string(seconds)), std::string::npos) << end;
      Engine::Run(3);
    }
  });
}

TEST(AnalyticsManager, TellsOfFeaturesAndVideos) {
  OnMap([](SentEvents& sent) {
    // The same feature is displayed twice and only one line may come of it.
    for (int i = 0; i < 2; ++i)
      AnalyticsManager::OnFeatureDisplay(FeatureType::DailyChallenge, {{"dim_level", "x"}, {"dim_from", 2}});
    auto shown = sent.Take();
    ASSERT_EQ(shown.Count(), 1);
    EXPECT_NE(shown[0].find("dim_level=x"), std::string::npos);
    EXPECT_TRUE(Ends(shown[0], "feature_tag=DailyChallenge dim_from=2")) << shown[0];
    // Neither 0 nor 6 is a rating that is told, so both calls must stay silent.
    AnalyticsManager::OnRateClick(0), AnalyticsManager::OnRateClick(6);
    EXPECT_TRUE(sent.lines.empty());
    // The requests are remembered in their order, repeats included, so the third line lists Hint,
    // Skip and Hint again. The 94 below is the length of the expected text and has to change with
    // it.
    for (auto from : {RwType::Hint, RwType::Skip, RwType::Hint})
      AnalyticsManager::SendRewardedRequestEvent("7", "CatNap", from);
    EXPECT_EQ(sent.Take()[2].substr(0, 94),
              "FirebaseAnalytics LevelRewardedRequest dim_level=7 dim_question=CatNap dim_from=Hint_Skip_Hint");
    for (int i = 0; i < 2; ++i) AnalyticsManager::OnRewardedFail(RwType::Hint, "NotInitialized", "");
    EXPECT_EQ(sent.Take().Count(), 1) << "once a run";
  });
}

// What the screens of side features tell when they open and when the player leaves.
TEST(AnalyticsManager, HearsOfEachSideFeature) {
  // This helper and the next return functions instead of opening a screen at once, because the
  // list of features is built before the game runs.
  auto screen = [](GuiState state) { return [state] { UI::UIManager::Instance()->SetGuiState(state); }; };
  auto intro = [](BonusCategory category) {
    return [category] {
      LevelManager::SetPromotedChapter(EnumName(category));
      UI::UIManager::Instance()->SetSpecialLevelsIntro(category);
    };
  };
  struct Feature {
    std::function<void()> open;
    // The expected events in the order they are sent, from opening the screen until a second after
    // the return to the map, joined by commas.
    std::string told;
  };
  List<Feature> features{
      {screen(GuiState::DailyChallenge), "shown DailyChallenge, offer"},
      {screen(GuiState::TriviaRush), "shown TriviaRush, offer, closed TriviaRush"},
      {screen(GuiState::TraumaTestIntro), "shown TraumaTestIntro"},
      {screen(GuiState::TraumaTest), "shown TraumaTest"},
      {screen(GuiState::TraumaTestComplete), "success TraumaTest, shown TraumaTestResult, offer"},
      {screen(GuiState::TraumaTestResult), "success TraumaTestResult"},
      {[] { UI::UIManager::Instance()->SetSpecialLevelsMain(BonusMainCategory::Challenge); },
       "shown ChallengeLevels, offer"},
      {intro(BonusCategory::Movie), "offer"},
      {intro(BonusCategory::NMFire), "shown NightmareIntro, offer"},
      {intro(BonusCategory::ChallengeRoomSort), "click ChallengeLevelsIntro, shown ChallengeLevelsIntro, offer"}};
  // All cases run one after another in the same game, so a case inherits whatever the ones before
  // it left behind.
  LevelGame::OnMap(100, [&] {
    SentEvents sent;
    for (auto& [open, expected] : features) {
      open();
      Engine::Run(1);
      UI::UIManager::Instance()->ReturnToMap();
      Engine::Run(1);
      List<std::string> told;
      std::smatch found;
      // Shortens each line to what the table above holds: feature_shown with
      // feature_tag=DailyChallenge becomes "shown DailyChallenge", and an ad opportunity becomes
      // "offer". Lines that match neither are left out.
      for (auto& line : sent.Take())
        if (line == "AppLovin rewarded_ad_opportunity") told.push_back("offer");
        else if (std::regex_search(line, found, std::regex("feature_(\\w+) .*feature_tag=(\\w+)")))
          told.push_back(found[1].str() + " " + found[2].str());
      EXPECT_EQ(Join(told, ", "), expected);
    }
  });
}

// However the services are: the game starts, and what they may have comes once.
TEST(AnalyticsManager, WaitsForNoService) {
  for (std::string mode : {"Slow", "Failing", "Offline", "Silent"})
    EXPECT_TRUE(Game::Run([mode] {
      // Stored data outlives a Game::Run, so without this a later mode would meet the marks of the
      // earlier ones and could keep silent for that reason alone.
      Preferences::DeleteAll();
      // The modes have to be set before Game::Begin starts the services. The brackets below make a
      // string of "=" and the mode first, since two plain C strings cannot be added.
      for (auto service : {"Firebase", "FirebaseAnalytics", "Adjust", "Facebook", "Admost"})
        StandIn::SetModes(service + ("=" + mode));
      SentEvents sent;
      Game::Begin();
      float seconds = Game::ReachMap();
      EXPECT_TRUE(seconds >= 0 && seconds < 20) << seconds;
      AnalyticsManager::OnLevelStart(7);
      // Gives the slow services time to answer and to send what was held back for them.
      Engine::Run(15);
      auto names = sent.TakeNames();
      auto count = [&](const char* name) { return std::count(names.begin(), names.end(), name); };
      // The comparison yields 1 or 0, so a slow service must get the event exactly once and the
      // other modes must not get it at all.
      EXPECT_EQ(count("FirebaseAnalytics ev_level_show"), mode == "Slow");
      EXPECT_EQ(count("Adjust level_view_007"), mode == "Slow");
      EXPECT_GE(count("AppLovin level_start"), 1);
    })) << mode;
}

// Who refuses in Europe, and comes through an advertisement: the services are told the one, the makers not the other.
TEST(AnalyticsManager, TellsWhatThePlayerRefused) {
  EXPECT_TRUE(Game::Run([] {
    // Area and link have to be in place before Game::Begin, since the start already asks for
    // consent and looks for the link.
    LetPlayerBeIn(Area::EuropeEconomicArea);
    Facebook::Instance().deferredLink = "riddles://gift";
    SentEvents sent;
    Game::Begin();
    EXPECT_TRUE(Game::PlayUntil([] { return IsInSight("Card/Deny"); }));
    Engine::Run(0.5f);
    finger.Tap("Card/Deny");
    EXPECT_GE(Game::ReachMap(), 0);
    Engine::Run(2);
    std::string told;
    // Strings the consent calls together in the order they were made. The text compared below thus
    // fixes their order and number too: a repeated call would add its words a second time.
    for (auto& call : Adjust::Instance().Calls()) {
      if (call.operation == "TrackMeasurementConsent") told += "measurement " + call.arguments[0].ToText();
      if (call.operation != "TrackThirdPartySharing") continue;
      for (auto& [key, value] : call.arguments[1].Get<OrderedMap<std::string, std::string>>())
        told += " " + key + " " + value;
      // The third argument holds a yes or no for each name, and a refusal must leave no yes among
      // them.
      for (auto& [key, isGranted] : call.arguments[2].Get<OrderedMap<std::string, bool>>()) EXPECT_FALSE(isGranted);
    }
    EXPECT_EQ(told, "measurement False eea 1 ad_personalization 0 ad_user_data 0");
    for (auto& [signal, isGranted] : FirebaseAnalytics::Instance().Consent()) EXPECT_FALSE(isGranted);
    for (auto& line : sent.lines) EXPECT_FALSE(line.starts_with("Firebase")) << line;
    // The refusal stops the telling, not the link itself, which the game still keeps.
    EXPECT_EQ(AnalyticsManager::DeferredLink, "riddles://gift");
  }));
}

TEST(AnalyticsManager, TellsOnceThroughWhichLinkAPlayerCame) {
  // The order matters: the first run is the new player and tells of the link once, the second
  // finds the storage of the first.
  for (int count : {1, 0})
    EXPECT_TRUE(Game::Run([count] {
      // Set in both runs, so the silence of the second comes from what is stored and not from a
      // missing link.
      Facebook::Instance().deferredLink = "riddles://gift";
      SentEvents sent;
      Game::Begin();
      EXPECT_GE(Game::ReachMap(), 0);
      Engine::Run(2);
      EXPECT_EQ(std::count(sent.lines.begin(), sent.lines.end(),
                           "FirebaseAnalytics OnDeeplinkResultAcquired dim_from=riddles://gift"),
                count);
    }));
}

// Milestones of what a player's ads have earned.
TEST(AdRevenue, IsAddedUp) {
  OnMap([](SentEvents& sent) {
    auto earn = [](const char* format, double dollars) {
      auto revenue = New<ZandorModule::AdRevenueDTO>();
      revenue->SetRevenue(dollars);
      AnalyticsManager::OnRevenueDataObtained(New<ZandorModule::AdDTO>(format, "Hint"), revenue);
    };
    auto total = [] { return Preferences::GetFloat("PlayerPrefsCPMCumulative"); };
    // 0.04 and 0.07 make 0.11, which passes the milestones of 0.05 and 0.1 in one step. Both are
    // told, the lower one first, and the impression itself comes last.
    Preferences::SetFloat("PlayerPrefsCPMCumulative", 0.04f);
    earn("INTER", 0.07);
    EXPECT_EQ(sent.TakeNames(),
              (Lines{"FirebaseAnalytics CPMCumulativeGreaterthan005", "Adjust CPMCumulativeGreaterthan005",
                     "Adjust CPMCumulativeCountGreaterthan005", "FirebaseAnalytics CPMCumulativeGreaterthan01",
                     "Adjust CPMCumulativeGreaterthan01", "Adjust CPMCumulativeCountGreaterthan01",
                     "FirebaseAnalytics ad_impression_log"}));
    // Networks that don't know what they pay.
    float before = total();
    // Neither value may change the total. A NaN that was added would stay in the stored sum for
    // good, and the comparison below would notice, since NaN equals nothing.
    earn("INTER", -1), earn("INTER", std::nan(""));
    EXPECT_EQ(total(), before);
    // 4.9 and 0.2 pass the milestone of 5. The two events in cents come in the same step, although
    // 4.9 already lies above both amounts.
    Preferences::SetFloat("PlayerPrefsCPMCumulative", 4.9f);
    sent.Take();
    earn("INTER", 0.2);
    EXPECT_EQ(sent.TakeNames(), (Lines{"Adjust CPMCumulativeGreaterthan5", "Adjust CPMCumulativeCountGreaterthan5",
                                       "Adjust cumulative_above_50cents", "Adjust cumulative_above_200cents",
                                       "FirebaseAnalytics ad_impression_log"}));
    // The total rises further, but milestones that were told are not repeated.
    earn("mrec", 0.2);
    EXPECT_EQ(sent.TakeNames(), (Lines{"FirebaseAnalytics ad_impression_log"}));
  });
}

TEST(AdRevenue, NamesThePlaceOfAnInterstitial) {
  OnMap([](SentEvents& sent) {
    AdsManager::Instance()->UpdateFirstCap(0);
    EXPECT_TRUE(Game::PlayUntil([] { return AdsManager::IsAdReady(AdFormat::INTER); }));
    // Drops what was sent before, so that the impression found below belongs to this interstitial.
    sent.Take();
    AdsManager::Instance()->WatchInterstitial(IntersType::AfterWin);
    Engine::Run(1);
    Ads::Close();
    // The equals sign and the space make INTER a whole value, so that a format whose name only
    // begins with it is not taken. The iterator points into sent.lines, so nothing may be taken
    // from the collector until the last check.
    auto impression = std::find_if(sent.lines.begin(), sent.lines.end(), [](auto& line) {
      return line.starts_with("FirebaseAnalytics ad_impression_log") && line.find("=INTER ") != std::string::npos;
    });
    ASSERT_NE(impression, sent.lines.end());
    EXPECT_NE(impression->find("dim_from=AfterWin"), std::string::npos) << *impression;
  });
}

TEST(PlayTime, CountsWhatIsPlayed) {
  LevelPlayTime level;
  PlayTimeCalculateHelper session;
  // What an earlier session left. It has to be stored before the update below, which hands it on
  // as the cumulative time.
  Preferences::SetInt("PlayerPrefsSessionPlayTime", 120);
  session.UpdateSessionPlayTimeCalculation();
  session.CumulativeSessionPlayTime.WhenReady([](int all) { EXPECT_EQ(all, 120); });
  auto pause = [&](bool on) { level.SetPaused(on), session.SetPause(on); };
  level.Start();
  Engine::Run(10);
  pause(true);
  // The jump of a whole day falls into the pause and must show in neither time: 10 + 5 seconds are
  // played and 30 paused.
  Date::SetUtcNow(Date::UtcNow() + TimeSpan::FromDays(1));  // whatever the phone's clock does
  Engine::Run(30);
  pause(false);
  Engine::Run(5);
  level.End("7");
  EXPECT_NEAR(level.Played(), 15, 0.1);
  EXPECT_NEAR(level.Paused(), 30, 0.1);
  // A pause stores the time of the session, which replaces the 120 by about 15 and does not add to
  // it.
  pause(true);
  EXPECT_NEAR(session.SessionTotalPlayTime, 15, 1);
  EXPECT_EQ(Preferences::GetInt("PlayerPrefsSessionPlayTime"), session.SessionTotalPlayTime);
}

// Desktops close a game without a pause before.
TEST(PlayTime, CountsTheSessionThatIsClosed) {
  // The first run must not find its own 20 seconds in the cumulative time yet. The second does,
  // because its start adds what the first run had left, though no pause ended that one.
  for (bool isSecond : {false, true})
    EXPECT_TRUE(Game::Run([isSecond] {
      Game::Begin();
      EXPECT_GE(Game::ReachMap(), 0);
      Engine::Run(20);
      EXPECT_EQ(Preferences::GetInt("PlayerPrefsCumulativeSessionPlayTime") >= 20, isSecond);
    }));
}

TEST(Retention, CountsTheDaysOfTheFirstWeek) {
  EXPECT_TRUE(Game::Run([] {
    Game::Begin();
    ASSERT_GE(Game::ReachMap(), 0);
    SentEvents sent;
    auto begin = Date::UtcNow();
    // Days count from begin and not from the previous call, so coming on day 3 twice is the same
    // moment. Days 3 and 5 are told once each, and 2, 4 and 8 are not.
    auto comeOn = [&](int day) {
      Date::SetUtcNow(begin + TimeSpan::FromDays(day));
      FirstWeekRetentionCheck();
      return sent.Take();
    };
    EXPECT_TRUE(comeOn(2).empty());
    EXPECT_EQ(comeOn(3), (Lines{"Adjust retentionFirstWeek3Days"}));
    EXPECT_TRUE(comeOn(3).empty());
    EXPECT_TRUE(comeOn(4).empty());
    EXPECT_EQ(comeOn(5), (Lines{"Adjust retentionFirstWeek5Days"}));
    EXPECT_TRUE(comeOn(8).empty());
  }));
}

}  // namespace
