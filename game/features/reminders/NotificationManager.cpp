/*
 * Schedules the remotely configured reminders when the app loses focus and cancels them when it
 * returns, so their delays count from the moment of leaving. Reminders have the ids 1 to count,
 * and the count is kept in the preferences so that a later run can cancel them. In manual mode
 * this code also decides when the notification module may start, and with it the permission
 * question. A test run switches the focus handling off.
 */
#include "game/features/reminders/NotificationManager.hpp"

#include "engine/app/App.hpp"
#include "engine/data/Json.hpp"
#include "engine/data/Preferences.hpp"
#include "game/analytics/AnalyticsManager.hpp"
#include "game/config/Faldren.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/player/PlayerData.hpp"
#include "game/player/ProfileManager.hpp"
#include "game/startup/AppManager.hpp"
#include "game/ui/LocalizationManager.hpp"
#include "game/ui/UIManager.hpp"

namespace Core::Managers {

FIELDS(NotificationManager)

using PellucorGames::MarnetModule::Marnet;
using PellucorGames::MarnetModule::NotificationEventData;

namespace {
constexpr const char* CountKey = "PlayerPrefsNotificationCount";
constexpr int MostReminders = 64;    // what is stored may be anything
constexpr int FirstAskedLevel = 14;  // nothing else is offered there

int StoredCount() { return std::clamp(Preferences::GetInt(CountKey), 0, MostReminders); }
}  // namespace

void NotificationManager::Initialize(IBaseManagerService*) {
  // The manager may be gone when the answer comes, so the callback checks its reference.
  AwaitResult([self = Ref<NotificationManager>(this)](InitializationResult) {
    if (self) self->WhenReadyInternal();
  });
  // Waits for the remote values, as the flag read here is one of them.
  PellucorGames::FaldrenModule::Faldren::Instance().WhenReady([self = Ref<NotificationManager>(this)](auto) {
    if (self && Marnet::Config()->manualNotificationPermissionRequest) self->AskInTime();
  });
}

// Whoever is asked before he knows the game says no.
void NotificationManager::AskInTime() {
  bool isAsked = NotificationCenter::Instance().UserPermissionToPost() != PermissionStatus::NotRequested;
  // With the question already put to the player, there is no dialog left to delay.
  if (isAsked) return Marnet::Instance().Initialize();
  UI::UIManager::OnReturnToMap.Add(this, [this] {
    // At level 13 the handler stays for the next return to the map; from 14 on it removes itself
    // and starts the module.
    if (ProfileManager::Instance()->Get<int>("OpenedLevel") < FirstAskedLevel) return;
    UI::UIManager::OnReturnToMap.RemoveAll(this);
    Marnet::Instance().Initialize();
  });
}

// If the app is out of focus by now, the cancelling is left to the next OnAppFocus.
void NotificationManager::WhenReadyInternal() {
  // At the first focus the module was not ready yet: reminders of the last run would still come.
  if (App::IsFocused() && !isTesting) CancelNotificiations();
  bool isFirstSession = false;
  if (PellucorGames::Startup::PlayerData::TryGetFirstSession(isFirstSession) && isFirstSession)
    AnalyticsManager::SendNotificationPermissionStatus(EnumName(NotificationCenter::Instance().UserPermissionToPost()));
}

void NotificationManager::OnAppFocus(bool on) {
  if (isTesting) return;
  if (on) CancelNotificiations();
  else CreateNotifications(false);
}

void NotificationManager::CancelNotificiations() {
  int count = StoredCount();
  for (int id = 1; id <= count; ++id) Marnet::CancelNotification(id);
}

void NotificationManager::CreateNotifications(bool forTesting) {
  auto config = RemoteConfigManager::FirebaseConfig();
  auto items = config ? config->CustomLocalNotifications.LocalNotifications : List<NotificationItem>();
  // With 3 items now and 5 stored, 5 is kept below, so that ids 4 and 5 are still cancelled next
  // time. Without a config the list is empty and nothing is scheduled.
  int count = std::min(items.Count(), MostReminders);
  // Those of the last run may still be waiting: on the splash nothing could be cancelled yet.
  Preferences::SetInt(CountKey, std::max(count, StoredCount()));
  for (int id = 1; id <= count; ++id) {
    auto& item = items[id - 1];
    // Travels as JSON and is read back on a click; the third reminder sends the text 3.
    NotificationEventData event{"OpenedFromNotification", {{"dim_value", std::to_string(id)}}};
    auto builder = Marnet::GetBuilder();
    builder.Override()
        .ShowInForeground()
        .WithId(id)
        .WithBody(LocalizationManager::Get(item.Message, item.Message))  // our own are keys
        .WithSmallIcon("icon_0")
        .WithLargeIcon("icon_1");
    builder.AutoCancel(true).WithExtraData(ToJsonText(event));
    if (forTesting)
      builder.WithTitle(Format("{0}_{1}_sec", AppManager::APP_NAME, item.Time)).WithSubTitle("This is subtitle");
    else builder.WithTitle(AppManager::APP_NAME);
    // Test reminders come a minute apart, at 60, 120 and 180 seconds and so on, whatever their
    // configured time.
    builder.WithDeliveryDelay(TimeSpan::FromSeconds(forTesting ? id * 60 : item.Time)).Build();
  }
}

void NotificationManager::TestLocalNotifications() {
  // Stays set afterwards, so that leaving the app to wait for the test reminders doesn't replace
  // them, nor coming back cancel them.
  isTesting = true;
  CancelNotificiations();
  CreateNotifications(true);
}

}  // namespace Core::Managers
