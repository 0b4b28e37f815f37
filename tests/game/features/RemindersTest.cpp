/*
 * Drives local notifications through the game's start, changes of focus and taps, and reads the
 * outcome back from the notification centre. The fixture prepares Faldren; a test then sets
 * permission, mode or a waiting tap on the centre and calls Begin(), which starts Marnet. That
 * order matters, because the start acts on what it finds there. Later steps move time or focus and
 * compare Marnet's own list with the centre's. Two tests outside the fixture cover store links and
 * the permission question in the running game.
 */
#include "engine/app/App.hpp"
#include "engine/app/AppInfo.hpp"
#include "engine/data/Preferences.hpp"
#include "game/config/Faldren.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/features/appstore/RateManager.hpp"
#include "game/features/reminders/NotificationManager.hpp"
#include "game/features/settings/DataConsentManager.hpp"
#include "game/foundation/GlobalEventsManager.hpp"
#include "game/player/ProfileManager.hpp"
#include "game/ui/UIManager.hpp"
#include "services/links/LinkOpener.hpp"
#include "services/share/ShareSheet.hpp"
#include "tests/support/Game.hpp"
#include "tests/support/Recorder.hpp"

using namespace Core::Managers;
using namespace PellucorGames;
using Jorbitt::InitializationResult;
using MarnetModule::Marnet;

namespace {

struct Notifications : testing::Test {
  void SetUp() override {
    AllowLog("No save file found");
    AllowLog("Faldren");
    AllowLog("reason: NoService");
    Jorbitt::PauseStateManager::Instance();
    FaldrenModule::Faldren::Instance().Initialize();
    Marnet::Config()->manualNotificationPermissionRequest = false;
  }
  // Returns the state as it is after three frames, so Initializing is an ordinary result: the
  // start is still waiting. A caller that wants the final state has to run more frames itself.
  InitializationResult Begin() {
    Marnet::Instance().Initialize();
    Engine::Step(3);
    return Marnet::Instance().State().Value();
  }
  NotificationCenter& center = NotificationCenter::Instance();
};

// Losing focus schedules the configured texts and regaining it cancels them. Ids follow the
// position in the list from 1, so the second text becomes id 2, and the same number goes into
// dim_value.
TEST_F(Notifications, AreThereOnlyWhileThePlayerIsAway) {
  Begin();
  RemoteConfigManager::FirebaseConfig()->CustomLocalNotifications.LocalNotifications = {{"Come back", 60, false, ""},
                                                                                        {"We miss you", 90, false, ""}};
  auto manager = NotificationManager::Instance();
  manager->Initialize(nullptr);
  App::SetFocus(false);
  ASSERT_EQ(center.Scheduled(), (List<int>{1, 2}));
  // The exact comparison needs Date::Now() to be the same as at the loss of focus, so no frame may
  // be run in between.
  EXPECT_EQ(center.Of(2).fireTime, Date::Now() + TimeSpan::FromSeconds(90));
  EXPECT_EQ(center.Of(2).intentData, R"({"Name":"OpenedFromNotification","Parameters":{"dim_value":"2"}})");
  App::SetFocus(true);
  EXPECT_TRUE(center.Scheduled().empty());
  manager->TestLocalNotifications();
  App::SetFocus(false);
  EXPECT_EQ(center.Of(2).fireTime, Date::Now() + TimeSpan::FromSeconds(120));
  EXPECT_EQ(center.Of(2).title, "Kelvora_90_sec");
}

TEST_F(Notifications, ThoseOfTheLastRunCanAlwaysBeCancelled) {
  // The stored count links this run to the last one: with 2 in it, ids 1 and 2 can be cancelled
  // although this run did not schedule them. Losing focus without any texts must not spoil it.
  Preferences::SetInt("PlayerPrefsNotificationCount", 2);
  auto manager = NotificationManager::Instance();
  manager->Initialize(nullptr);
  App::SetFocus(false);  // on the splash: no texts are there yet
  for (int id : {1, 2}) center.Send({.fireTime = Date::Now() + TimeSpan::FromDays(1)}, "", id);
  Begin();
  App::SetFocus(true);
  EXPECT_TRUE(center.Scheduled().empty());
  // A number from a broken file must not keep the game busy for minutes.
  Preferences::SetInt("PlayerPrefsNotificationCount", std::numeric_limits<int>::max());
  // One cancel call per stored id would mean over two billion calls. There is no assertion; the
  // call just has to return soon.
  manager->CancelNotificiations();
}

// Without a tap the permission is already settled and Begin() gives the final result. With one,
// the question must be answered first. Denying it there still ends in Initialized, while a refusal
// found at the start ends in FailedToInitialize.
TEST_F(Notifications, TheStartGoesOnWhateverThePermission) {
  struct Case {
    PermissionStatus before;
    const char* tap;
    InitializationResult result;
  };
  auto done = InitializationResult::Initialized, failed = InitializationResult::FailedToInitialize;
  for (auto& one : {Case{PermissionStatus::Allowed, nullptr, done}, Case{PermissionStatus::Denied, nullptr, failed},
                    Case{PermissionStatus::DeniedDontAskAgain, nullptr, failed},
                    Case{PermissionStatus::NotificationsBlockedForApp, nullptr, failed},
                    Case{static_cast<PermissionStatus>(9), nullptr, failed},
                    Case{PermissionStatus::NotRequested, "Card/Accept", done},
                    Case{PermissionStatus::NotRequested, "Card/Deny", done}})
    EXPECT_TRUE(Game::Run([&] {
      center.CancelAllScheduled();
      center.permission = one.before;
      auto& marnet = Marnet::Instance();
      if (!one.tap) {
        EXPECT_EQ(Begin(), one.result) << static_cast<int>(one.before);
        EXPECT_EQ(marnet.UserResponseDuration(), 0);
        if (one.result == failed) EXPECT_EQ(marnet.FailureReason(), Jorbitt::FailureReason::Disabled);
        // Building works after a failed start too, but nothing reaches the phone's list then: one
        // entry for Allowed, none for the refusals.
        Marnet::GetBuilder().WithId(1).WithDeliveryDelay(TimeSpan::FromHours(1)).Build();
        EXPECT_EQ(center.Scheduled().Count(), one.result == done ? 1 : 0);
        return;
      }
      EXPECT_EQ(Begin(), InitializationResult::Initializing);
      Engine::Run(2);
      LookAt("permission");
      finger.Tap(one.tap);
      Engine::Step(5);
      EXPECT_EQ(marnet.State().Value(), one.result);
      // The question stood open during Engine::Run(2), so the time measured must be close to two
      // seconds.
      EXPECT_GT(marnet.UserResponseDuration(), 1.9);
      // The phone remembers the answer.
      center.permission = PermissionStatus::NotRequested;
      EXPECT_EQ(center.UserPermissionToPost() == PermissionStatus::Allowed, one.tap == std::string("Card/Accept"));
      // The answer is kept in a file and would settle the question for the next NotRequested case,
      // so the file has to go.
      std::remove((AppInfo::facts.dataFolder + "/StandIns/NotificationPermission.json").c_str());
    }));
}

TEST_F(Notifications, AQuestionThatIsStillOpenIsWaitedFor) {
  center.permission = PermissionStatus::RequestPending;
  EXPECT_EQ(Begin(), InitializationResult::Initializing);
  center.permission = PermissionStatus::Allowed;
  Engine::Step(5);
  EXPECT_TRUE(Marnet::Instance().Ready());
}

TEST_F(Notifications, APhoneThatRefusesThemKeepsNobodyWaiting) {
  center.permission = PermissionStatus::RequestPending;
  Begin();
  // Registered before the mode changes, because the messages arise in the frames after it. The
  // exception has to end the wait with a failure instead of leaving the start at Initializing.
  ExpectLog("cannot be asked"), ExpectLog("cannot be used"), ExpectLog("Notifications cannot be called");
  ExpectLog("Initialization failed with reason: Unknown");
  center.mode = ServiceMode::Throwing;
  Engine::Step(5);
  EXPECT_EQ(Marnet::Instance().State().Value(), InitializationResult::FailedToInitialize);
  App::SetPaused(true);
}

TEST_F(Notifications, TheListIsInStepWithThePhone) {
  Begin();
  auto in = [](double hours) { return Marnet::GetBuilder().WithDeliveryDelay(TimeSpan::FromHours(hours)); };
  // An id may occur twice, so both entries for 3 stay. Override() replaces what its id already
  // has, and the repeating entry for 4 gives way to the single one. That leaves 3, 3 and 4.
  in(15).WithId(3).Build();  // at night, but that lies ahead
  in(2).WithId(3).Build();
  in(1).WithId(4).Repeat(TimeSpan::FromHours(24)).Override().Build();
  in(3).WithId(4).Override().Build();
  auto& list = Marnet::ScheduledNotifications();
  EXPECT_EQ(list.Count(), 3);
  EXPECT_FALSE(list[2].Repeating);
  EXPECT_TRUE(Marnet::ValidateNotification(3) && Marnet::ValidateNotification(4) && !Marnet::ValidateNotification(5));
  // Cancelling goes by id and takes both entries for 3. The list is held by reference and shows
  // this without being fetched again.
  Marnet::CancelNotification(3);
  EXPECT_EQ(list.Count(), 1);
  // Without a time it lies at the beginning of all time, at midnight.
  ExpectLog("Notification 6 won't be scheduled due to invalid delivery date");
  Marnet::GetBuilder().WithId(6).Build();
  // A date one hour ago is accepted, unlike the missing one of id 6, so the list grows from one
  // entry to two.
  Marnet::GetBuilder().WithId(7).WithDeliveryDate(Date::Now() - TimeSpan::FromHours(1)).Build();  // by day
  EXPECT_EQ(list.Count(), 2);
  auto stored = CrodleModule::Crodle::Prefs("Marnet", nullptr, false);
  EXPECT_EQ(stored->Get<List<MarnetModule::ScheduledNotification>>("ScheduledNotifications").Count(), 2);
  Marnet::CancelAllScheduledNotifications();
  EXPECT_TRUE(list.empty() && center.Scheduled().empty());
}

// What comes with a notification is outside text.
TEST_F(Notifications, ATapIsReportedOnce) {
  Recorder recorder;
  List<int> clicks;
  // Added before Begin(), because the tap that opened the game is reported during the start.
  Marnet::NotificationClicked.Add(NoOwner, [&](int id, const std::string&) { clicks.push_back(id); });
  center.Send(
      {.intentData = R"({"Name":"OpenedFromNotification","Parameters":{"a":"2","b":3,"c":true,"d":[1],"e":null}})",
       .fireTime = Date::Now()},
      "", 1);
  center.OpenGameBy(1);
  Begin();
  EXPECT_EQ(clicks, List<int>{1});
  EXPECT_TRUE(recorder.events.Contains("OpenedFromNotification"));
  // Of five parameters three arrive: the text, the number and the boolean. The array and the null
  // are dropped.
  EXPECT_EQ(recorder.last.Count(), 3);
  EXPECT_EQ(center.StatusOf(1), NotificationCenter::Status::Unknown);  // no longer in the phone's list
  for (bool isAway : {true, false}) App::SetFocus(!isAway), App::SetPaused(isAway);
  EXPECT_EQ(clicks.Count(), 1);

  ExpectLog("Unheard doesn't exist in NimbrelEvents.");
  ExpectLog("Event Unheard not found");
  center.Send({.intentData = R"({"Name":"Unheard"})", .fireTime = Date::Now()}, "", 2);
  center.OpenGameBy(2);
  EXPECT_EQ(recorder.events.back(), "Unheard");

  // The seven texts below count as clicks but raise no event. With the first tap and Unheard that
  // makes 1 + 1 + 7 = 9 clicks, while the number of events stays as it is here.
  int count = recorder.events.Count();
  ExpectLog("The data of a notification cannot be read");
  ExpectLog("parse error");
  for (auto data : {"", "{", "7", "null", "{}", R"({"Name":""})", R"({"Name":[]})"}) {
    center.Send({.intentData = data, .fireTime = Date::Now()}, "", 2);
    center.OpenGameBy(2);
  }
  EXPECT_EQ(clicks.Count(), 9);
  EXPECT_EQ(recorder.events.Count(), count);
}

TEST_F(Notifications, OneThatIsDueCanBeTapped) {
  Begin();
  int clicked = 0, received = 0;
  Marnet::NotificationClicked.Add(NoOwner, [&](int id, const std::string&) { clicked = id; });
  Marnet::NotificationReceived.Add(NoOwner, [&](int id, const std::string&) { received = id; });
  Marnet::GetBuilder()
      .WithId(5)
      .WithTitle("Kelvora")
      .WithBody("The snail misses you. It's halfway to your house.")
      .WithDeliveryDelay(TimeSpan::FromSeconds(10))
      .Build();
  // Looks half a second before the delay of ten seconds is over and half a second after. Once
  // delivered, the notification is no longer valid, yet its card can still be tapped.
  Engine::Run(9.5f);
  EXPECT_EQ(received, 0);
  Engine::Run(1);
  EXPECT_EQ(received, 5);
  EXPECT_FALSE(Marnet::ValidateNotification(5));
  LookAt("notification");
  finger.Tap("Notification/Card");
  EXPECT_EQ(clicked, 5);
}

TEST(Links, StorePagesAndSharing) {
  AllowLog("");
  Recorder recorder;
  DataConsentManager::Share();
  DataConsentManager::FollowUs();
  RateManager::NavigateToStore();
  RateManager::OnRateClickInGame(4);
  EXPECT_EQ(recorder.events, (List<std::string>{"ev_cr_share", "ev_cr_followus", "rate"}));
  auto shared = ShareSheet::Instance().Calls()[0].arguments[0].ToText();
  EXPECT_TRUE(shared.starts_with("Hey! Have fun with this game. Download it here: https://") &&
              shared.ends_with(AppInfo::Identifier()));
  EXPECT_EQ(LinkOpener::Instance().Calls().Count(), 2);
}

TEST(Reminders, AreOfferedToWhoKnowsTheGame) {
  constexpr const char* Answer = "Card/Accept";
  EXPECT_TRUE(Game::Run([&] {
    auto& center = NotificationCenter::Instance();
    center.permission = PermissionStatus::NotRequested;
    Game::Begin();
    ASSERT_GE(Game::ReachMap(), 0);
    EXPECT_EQ(center.permission, PermissionStatus::NotRequested) << "a new player only plays";
    ProfileManager::Instance()->Set("OpenedLevel", 14);
    Core::UI::UIManager::Instance()->ReturnToMap();
    ASSERT_TRUE(Game::PlayUntil([&] { return IsInSight(Answer); }, 5));
    finger.Tap(Answer);
    EXPECT_TRUE(Game::PlayUntil([] { return Marnet::Instance().Ready(); }, 5));
  }));
  // Depends on the run above: no permission is set and nothing is tapped here, so Marnet becomes
  // ready through the answer kept from before. The two runs cannot be swapped.
  EXPECT_TRUE(Game::Run([] {
    Game::Begin();
    ASSERT_GE(Game::ReachMap(), 0);
    EXPECT_TRUE(Marnet::Instance().Ready()) << "whoever has agreed is not asked again";
  }));
}

}  // namespace
