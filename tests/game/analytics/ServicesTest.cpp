/*
 * Tests the analytics services without the game around them: how they register with Nimbrel, name
 * their events, keep to the limits of Firebase and treat calls that come before they are ready.
 * The Analytics fixture sets up network and consent, and each test then starts the bridges and
 * services it needs, in the order it wants to examine. ExpectLog announces a message and so stands
 * before the step that logs it. What gets through to a service is read from the fixture's
 * collector, and emptying it separates one step from the next.
 */
#include "engine/app/App.hpp"
#include "engine/app/AppInfo.hpp"
#include "game/analytics/services/AdjustAnalyticsService.hpp"
#include "game/analytics/services/AnalyticsServices.hpp"
#include "game/analytics/services/FirebaseAnalyticsService.hpp"
#include "game/analytics/services/FirebaseAnalyticsValidator.hpp"
#include "game/consent/SdkBridges.hpp"
#include "game/consent/UsercentricsDataUsageConsentService.hpp"
#include "services/firebase/Crashlytics.hpp"
#include "services/firebase/FirebaseAnalytics.hpp"
#include "tests/support/SentEvents.hpp"
#include "tests/support/Test.hpp"

using namespace PellucorGames;
using namespace NimbrelModule;
using namespace NimbrelModule::Services;

namespace {

using Lines = List<std::string>;

// A player whom no law asks, before anything else has started.
struct Analytics : testing::Test {
  void SetUp() override {
    AllowLog("No save file found");
    // Forced rather than taken from the machine, so the result does not depend on where the tests
    // run.
    Network::forcedReachability = Reachability::LocalNetwork;
    Jorbitt::InternetConnectionManager::Inject();
    auto& platform = DataUsageConsentModule::UsercentricsDataUsageConsentService::Instance();
    platform.RegisterToModule();
    platform.Initialize();
    Engine::Run(1);
    DataUsageConsentModule::DataUsageConsentManager::Instance().SetState(Jorbitt::InitializationResult::Initialized);
  }
  // A member, so it is new for each test and already collecting while SetUp runs.
  SentEvents sent;
};

TEST_F(Analytics, WithoutServicesFail) {
  ExpectLog("There is no service registered!");
  ExpectLog("Initialization failed with reason: NoService");
  Nimbrel::Instance().Initialize();
  EXPECT_EQ(Nimbrel::Instance().FailureReason(), Jorbitt::FailureReason::NoService);
}

TEST_F(Analytics, AreReadyOnceAllHaveAnswered) {
  ExpectLog("AdjustAnalyticsService is already added to Nimbrel");
  ExpectLog("There is no service for rate");
  // The second Adjust is refused with a message and does not count as another service.
  AdjustAnalyticsService::Inject(), AdjustAnalyticsService::Inject(), NullAnalyticsService::Inject();
  Nimbrel::Instance().Initialize();
  // Readiness asks for an answer from each service, not for a success.
  EXPECT_TRUE(Nimbrel::Instance().Ready()) << "although two of them have failed";
  // No Firebase service was injected, so the callback must not run, and ADD_FAILURE makes the test
  // fail if it does.
  for (int i = 0; i < 2; ++i)
    Nimbrel::Send<IFirebaseAnalyticsService>("rate", [](auto&) { ADD_FAILURE() << "nobody is there"; });
}

TEST_F(Analytics, NamesComeFromTheTable) {
  using namespace NimbrelUtility;
  auto config = Nimbrel::Config();
  // The first name is for Firebase and the second for Adjust. An empty name is returned empty,
  // while an event that is not in the table gets its own key back and a message.
  config->events.Set("won", {"w", ""});
  EXPECT_EQ(GetToken<IFirebaseAnalyticsService>("won"), "w");
  EXPECT_EQ(GetToken<IAdjustAnalyticsService>("won"), "");
  ExpectLog("Event lost not found in Nimbrel.Config.events. Returning lost.");
  EXPECT_EQ(GetToken<IAdjustAnalyticsService>("lost"), "lost");
  EXPECT_EQ(GetLevelEventName(7, "start"), "level7_start");
  // The zeros set a least width: 7 becomes 007, and 1234 keeps its four digits. Before this line
  // the 7 was written as it is.
  config->DefaultLevelEventFormatter = "000";
  EXPECT_EQ(GetLevelEventName(uint64_t{7}, "complete"), "level007_complete");
  EXPECT_EQ(GetLevelEventName(1234, "complete"), "level1234_complete");
  EXPECT_EQ(GetAdImpressionCountEventName(10), "adimpsx10");
}

// The limits of Firebase.
struct ParameterCase {
  const char* key;
  // What goes in and what must come out. An empty Value in sent means that the parameter is
  // dropped.
  Value value, sent;
  int errors = 0;
};
TEST(FirebaseValidator, RepairsWhatItCan) {
  // Longer than the 100 characters allowed for an ordinary parameter, yet page_title keeps all
  // 150. The other cases show the conversions: a bool becomes text, an int becomes 64 bits wide,
  // an unsigned number becomes a double, and an enum becomes its name with an error noted.
  std::string text(150, 'x');
  for (auto& [key, value, sent, errors] :
       {ParameterCase{"a", "b", "b"}, ParameterCase{"page_title", text, text},
        ParameterCase{"a", text, text.substr(0, 100), 1}, ParameterCase{"a", true, "true"},
        ParameterCase{"a", 7, int64_t{7}}, ParameterCase{"a", uint64_t{7}, 7.0}, ParameterCase{"a", 0.5f, 0.5},
        ParameterCase{"a", ServiceMode::Slow, "Slow", 1}, ParameterCase{"a", Value(), Value(), 1},
        ParameterCase{"a", " ", Value(), 1}, ParameterCase{" ", "b", Value(), 1}}) {
    auto result = FirebaseAnalyticsValidator::ValidateEvent("event", {{key, value}});
    // A dropped key makes Get return the empty default, which equals the empty Value of the case.
    EXPECT_EQ(result.ValidatedParameters.Get(key, {}), sent) << key << " " << value.ToText();
    EXPECT_EQ(result.Errors.Count(), errors) << key << " " << value.ToText();
  }
  EventParameters many;
  // Thirty parameters and a name of 41 characters break two limits. That makes two errors, one for
  // the name and one for the list, not one for each of the five parameters dropped.
  for (int i = 0; i < 30; ++i) many.Set("key" + std::to_string(i), i);
  auto result = FirebaseAnalyticsValidator::ValidateEvent(std::string(41, 'e'), many);
  EXPECT_EQ(result.ValidatedEventName, std::string(40, 'e'));
  EXPECT_EQ(result.ValidatedParameters.Count(), 25);
  EXPECT_EQ(result.Errors.Count(), 2);
  auto& reports = Crashlytics::Instance().Calls();
  // Reads the latest report, so no other call that reports may come between the validation and
  // this line.
  EXPECT_EQ(reports.back().arguments[0].ToText(),
            "Parameter list exceeded limit (30 > 25). Extra parameters will be dropped.");
}
TEST(FirebaseValidator, CutsProperties) {
  using FirebaseAnalyticsValidator::ValidateUserId, FirebaseAnalyticsValidator::ValidateUserProperty;
  // 24 and 36 characters are the longest that pass untouched. One more of each is cut to the same
  // result and remains valid, whereas an empty value is not.
  auto whole = ValidateUserProperty(std::string(24, 'n'), std::string(36, 'v'));
  EXPECT_TRUE(whole.isValid && whole.error.empty());
  auto cut = ValidateUserProperty(std::string(25, 'n'), std::string(37, 'v'));
  EXPECT_TRUE(cut.isValid);
  EXPECT_EQ(cut.name, whole.name);
  EXPECT_EQ(cut.value, whole.value);
  EXPECT_FALSE(ValidateUserProperty("name", "").isValid);
  EXPECT_EQ(ValidateUserId(std::string(300, 'i')).value.size(), 256u);
}

TEST_F(Analytics, AnEarlyFirebaseEventIsSentOnceAndABrokenOneDropped) {
  auto& firebase = FirebaseAnalyticsService::Instance();
  ExpectLog("there is no Firebase app");
  ExpectLog("SendCustom (rate) produced an exception, sending WhenInitialized");
  ExpectLog("SendCustom will be invoked after successful initialization");
  // Sent before there is a Firebase app: the attempt throws, and the event is kept until the
  // service is initialized.
  firebase.SendCustom("rate", {{"value", 5}});
  // The bridge has to come first, since it provides the app without which the service cannot
  // start.
  Startup::FirebaseBridge::Instance().Initialize();
  firebase.Initialize();
  Engine::Run(1);
  EXPECT_TRUE(firebase.Ready());
  EXPECT_EQ(sent.Take(), (Lines{"FirebaseAnalytics rate value=5"}));
  // The service is ready now, so a failing event has nothing left to wait for and is dropped. The
  // next Take proves it, as it holds the level end and no rate with value 4.
  FirebaseAnalytics::Instance().mode = ServiceMode::Failing;
  ExpectLog("SendCustom (rate) failed again and is dropped");
  firebase.SendCustom("rate", {{"value", 4}});
  FirebaseAnalytics::Instance().mode = ServiceMode::Normal;
  // SendLevelEnd writes into the caller's parameters: the "?" is replaced by 7 in its old place
  // and success is added at the end.
  EventParameters own{{"level_name", "?"}, {"dim_level", "7"}};
  firebase.SendLevelEnd("7", true, own);
  EXPECT_EQ(sent.Take(), (Lines{"FirebaseAnalytics level_end level_name=7 dim_level=7 success=True"}));
  EXPECT_TRUE(own.Has("success")) << "the milestone event reuses them";
}

TEST_F(Analytics, AdjustEventsWaitForItsStartAndTheNetwork) {
  auto& adjust = AdjustAnalyticsService::Instance();
  ExpectLog("SendCustom will be invoked after successful initialization");
  adjust.SendCustom("level_view_007", {{"a", 1}});
  EXPECT_TRUE(sent.lines.empty());
  adjust.Initialize();
  // The waiting event goes out during Initialize itself, without the engine running on.
  EXPECT_EQ(sent.Take(), (Lines{"Adjust level_view_007 a=1"}));
  ExpectLog("Revenue value is invalid."), ExpectLog("source is invalid!"), ExpectLog("eventName is invalid!");
  // Three calls with one wrong argument each: no revenue, an unknown source, an empty event name.
  // Each is refused with its own message and nothing is kept for later.
  adjust.SendAdRevenue(0, "net", "unit", "Hint", "AppLovin", "USD");
  adjust.SendAdRevenue(0.5, "net", "unit", "Hint", "nobody", "USD");
  adjust.SendECPMEvent("", 0.5, "USD");
  EXPECT_TRUE(sent.lines.empty());
  Network::forcedReachability = Reachability::NotReachable;
  // The change of network is noticed only while the engine runs, so both changes get three seconds
  // before anything is checked.
  Engine::Run(3);
  adjust.SendAdRevenue(0.5, "net", "unit", "Hint", "AppLovin", "USD");
  EXPECT_TRUE(sent.lines.empty());
  Network::forcedReachability = Reachability::CarrierData;
  Engine::Run(3);
  EXPECT_EQ(sent.Take(), (Lines{"Adjust ad_revenue source=applovin_max_sdk revenue=0.5 currency=USD network=net "
                                "unit=unit placement=Hint"}));
}

TEST_F(Analytics, TheAttributionIsAskedUntilItIsKnown) {
  auto& adjust = AdjustAnalyticsService::Instance();
  Jorbitt::ConfigUtility::LoadConfig<AdjustAnalyticsServiceConfig>()->retryAttributionFetchCycle = true;
  // Nothing is known about the player's origin at first, so the service has to ask again and
  // again, as the setting above allows.
  Adjust::Instance().attribution.reset();
  ExpectLog("Attribution Info is set to null.");
  adjust.Initialize();
  std::string tracker;
  adjust.GetAttributionWhenReady([&](const AdjustAttribution& attribution) { tracker = attribution.trackerName; });
  Engine::Run(5);
  EXPECT_EQ(tracker, "");
  AdjustAttribution poster;
  poster.trackerName = "Poster";
  Adjust::Instance().attribution = poster;
  Engine::Run(10);
  EXPECT_EQ(tracker, "Poster");
  // Cleared so that the old text cannot pass for a new answer. The second request is answered at
  // once, with no time running in between.
  tracker.clear();
  adjust.GetAttributionWhenReady([&](const AdjustAttribution& attribution) { tracker = attribution.trackerName; });
  EXPECT_EQ(tracker, "Poster") << "from the store";
}

TEST_F(Analytics, LinksOfAdvertisementsAreTold) {
  auto& adjust = AdjustAnalyticsService::Instance();
  Jorbitt::ConfigUtility::LoadConfig<AdjustAnalyticsServiceConfig>()->deeplink = true;
  // A link can come in three ways: the app was opened with it, it arrives while the app runs, or
  // Adjust delivers it later. The first two are handed to ProcessDeeplink, and only the third is
  // sent as an event.
  AppInfo::facts.openedWith = "riddles://gift";
  Startup::FirebaseBridge::Instance().Initialize();
  Engine::Run(0.5f);
  FirebaseAnalyticsService::Inject();
  FirebaseAnalyticsService::Instance().Initialize();
  adjust.Initialize();
  App::linkOpened.Raise("riddles://more");
  Adjust::Instance().Settings()->deferredDeeplink("riddles://later");
  Engine::Run(2);
  EXPECT_EQ(sent.Take(), (Lines{"Adjust onDeeplink deeplink=riddles://later"}));
  Lines links, properties;
  for (auto& call : Adjust::Instance().Calls())
    if (call.operation == "ProcessDeeplink") links.push_back(call.arguments[0].ToText());
  EXPECT_EQ(links, (Lines{"riddles://gift", "riddles://more"}));
  for (auto& call : FirebaseAnalytics::Instance().Calls())
    if (call.operation == "SetUserProperty") properties.push_back(call.arguments[0].ToText());
  EXPECT_TRUE(properties.Contains("trackerName") && properties.Contains("trackerToken"));
}

// Too late for the others' start, and still in time for the events.
TEST_F(Analytics, FacebookMayComeLate) {
  auto& facebook = FacebookAnalyticsService::Instance();
  StandIn::SetModes("Facebook=Slow");
  ExpectLog("Initialization failed with reason: Timeout");
  ExpectLog("SendAdImpression will be invoked after successful initialization");
  Startup::FacebookBridge::Instance().Initialize();
  facebook.Initialize();
  int answers = 0;
  facebook.WhenReady([&](auto) { ++answers; });
  // Just beyond the ten seconds after which the service gives up waiting.
  Engine::Run(10.5f);
  EXPECT_EQ(facebook.FailureReason(), Jorbitt::FailureReason::Timeout);
  // Sent after the timeout and still kept: it goes out when Facebook answers at last.
  facebook.SendAdImpression(0.5f, "USD");
  Engine::Run(3);
  EXPECT_TRUE(facebook.Ready());
  // The timeout and the late success are two outcomes, but a callback is called for one of them
  // only.
  EXPECT_EQ(answers, 1);
  EXPECT_EQ(sent.Take(), (Lines{"Facebook AdImpression valueToSum=0.5 fb_currency=USD"}));
}

TEST_F(Analytics, NobodyWaitsForFacebookWithoutConsent) {
  ExpectLog("Facebook cannot be called: "), ExpectLog("Initialization failed with reason: ThirdParty");
  auto& bridge = Startup::FacebookBridge::Instance();
  bridge.Initialize();
  Engine::Run(0.1f);
  // Switched after the start, so the exception meets a bridge that is already waiting. It has to
  // end as a ThirdParty failure within the next second.
  StandIn::SetModes("Facebook=Throwing");
  Engine::Run(1);
  EXPECT_EQ(bridge.FailureReason(), Jorbitt::FailureReason::ThirdParty);
}

}  // namespace
