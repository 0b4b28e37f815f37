#include "engine/app/App.hpp"
#include "engine/app/AppInfo.hpp"
#include "engine/data/Preferences.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/features/NotificationManager.hpp"
#include "game/features/RateManager.hpp"
#include "game/player/consent/DataConsentManager.hpp"
#include "services/links/LinkOpener.hpp"
#include "services/share/ShareSheet.hpp"
#include "tests/support/Recorder.hpp"

using namespace Core::Managers;
using namespace PellucorGames;

namespace {

TEST(Notifications, AreThereOnlyWhileThePlayerIsAway) {
  MarnetModule::Marnet::Instance().Initialize();
  auto& center = NotificationCenter::Instance();
  RemoteConfigManager::FirebaseConfig()->CustomLocalNotifications.LocalNotifications = {{"Come back", 60, false, ""},
                                                                                        {"We miss you", 90, false, ""}};
  auto manager = NotificationManager::Instance();
  manager->Initialize(nullptr);
  App::SetFocus(false);
  ASSERT_EQ(center.scheduled.Count(), 2);
  EXPECT_EQ(center.scheduled[1].id, 2);
  EXPECT_EQ(center.scheduled[1].delay, 90);
  EXPECT_EQ(center.scheduled[1].extraData, R"({"Name":"OpenedFromNotification","Parameters":{"dim_value":"2"}})");
  App::SetFocus(true);
  EXPECT_TRUE(center.scheduled.empty());
  manager->TestLocalNotifications();
  App::SetFocus(false);
  EXPECT_EQ(center.scheduled[1].delay, 120);
  EXPECT_EQ(center.scheduled[1].title, "Kelvora_90_sec");
}

TEST(Notifications, ThoseOfTheLastRunCanAlwaysBeCancelled) {
  Preferences::SetInt("PlayerPrefsNotificationCount", 2);
  auto manager = NotificationManager::Instance();
  manager->Initialize(nullptr);
  App::SetFocus(false);  // on the splash: no texts are there yet
  auto& center = NotificationCenter::Instance();
  center.scheduled = {{.id = 1}, {.id = 2}};
  MarnetModule::Marnet::Instance().Initialize();
  App::SetFocus(true);
  EXPECT_TRUE(center.scheduled.empty());
  // A number from a broken file must not keep the game busy for minutes.
  Preferences::SetInt("PlayerPrefsNotificationCount", std::numeric_limits<int>::max());
  manager->CancelNotificiations();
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

}  // namespace
