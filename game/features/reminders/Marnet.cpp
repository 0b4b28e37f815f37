/*
 * Starts the reminders module, then schedules, cancels and stores reminders and reports taps on
 * them. The start waits for Faldren, settles the permission, makes the platform, fetches the store
 * and only then reports its result. A reminder goes from a builder's Build through
 * ScheduleNotification to the platform, which calls back here to update and save the stored list.
 * Taps come the other way, from the platform to OnNotificationClicked, which tells listeners and
 * sends the analytics event carried in the data. Platform, store and list are static and shared by
 * all of this.
 */
#include "game/features/reminders/Marnet.hpp"

#include "engine/data/Json.hpp"
#include "game/analytics/Nimbrel.hpp"
#include "game/config/Faldren.hpp"
#include "game/foundation/MainThreadDispatcher.hpp"

namespace PellucorGames::MarnetModule {

using FaldrenModule::Faldren;
using FaldrenModule::Remote;
using Jorbitt::InitializationResult;
using NimbrelModule::Nimbrel;

FIELDS(MarnetConfig, (enabled, Remote("notificationsEnabled")),
       (manualNotificationPermissionRequest, Remote("manualNotificationPermissionRequest")),
       (timeRangeStart, Remote("notificationTimeRangeStart")), (timeRangeEnd, Remote("notificationTimeRangeEnd")),
       _internetRequiredOnAndroid)
RECORD(ScheduledNotification, Id, Repeating, DeliveryDate)
RECORD(NotificationEventData, Name, Parameters)

namespace {

// Key in the store: another name would leave the reminders of earlier runs unread.
constexpr const char* ListKey = "ScheduledNotifications";

template <class T>
void SendEvent(const NotificationEventData& event) {
  Nimbrel::Send<T>(event.Name, [&](auto& service) {
    service.SendCustom(NimbrelModule::NimbrelUtility::GetToken<T>(event.Name), event.Parameters);
  });
}

}  // namespace

// Defined here because Marnet.hpp includes the builders' header, which therefore can't call Marnet
// itself. Each builder type needs its own line below, or its Build won't link.
template <class Self>
void NotificationBuilder<Self>::Build() const {
  Marnet::ScheduleNotification(*info);
}
template class NotificationBuilder<ConcreteNotificationBuilder>;
template class NotificationBuilder<DelayedNotificationBuilder>;
template class NotificationBuilder<SpecificDateNotificationBuilder>;

void Marnet::Inject() {
  Faldren::RegisterConfig(Config());
  Module::Inject();
}

// Start.

void Marnet::OnInitialize(Jorbitt::ResultCallback setResult) {
  _setResult = std::move(setResult);
  After(Faldren::Instance(), [this] { CheckAvailabilityAndContinue(); });
}

// A refusal found here ends the start as Disabled, while one given during RequestPermission
// doesn't stop it. Both coroutines lead to ContinueInitialization, which reports the result.
void Marnet::CheckAvailabilityAndContinue() {
  switch (NotificationCenter::Instance().UserPermissionToPost()) {
    case PermissionStatus::NotRequested:
    case PermissionStatus::RequestPending: Jorbitt::RoutineExtensions::Start(RequestPermission()); break;
    case PermissionStatus::Allowed: Jorbitt::RoutineExtensions::Start(ContinueInitialization()); break;
    default: SetFailureReason(Jorbitt::FailureReason::Disabled); _setResult(InitializationResult::FailedToInitialize);
  }
}

// Whatever the answer is, the start goes on: a phone shows nothing that its owner doesn't want.
Routine Marnet::RequestPermission() {
  auto start = Date::UtcNow();
  try {
    auto& center = NotificationCenter::Instance();
    // A request that is already pending is only waited for, not made again.
    if (center.UserPermissionToPost() == PermissionStatus::NotRequested) center.RequestPermission();
    while (center.UserPermissionToPost() == PermissionStatus::RequestPending) co_await NextFrame{};
    LogOf(*this).DebugFormat("PermissionRequest: {0}", EnumName(center.UserPermissionToPost()));
  } catch (const std::exception& fault) {
    LogOf(*this).Error("The player cannot be asked for notifications", fault);
  }
  userResponseDuration = (Date::UtcNow() - start).TotalSeconds();
  Jorbitt::RoutineExtensions::Start(ContinueInitialization());
}

Routine Marnet::ContinueInitialization() {
  try {
    // Already tells of the notification by which the player came.
    Platform = std::make_unique<AndroidNotificationPlatform>(
        [this](int id, const std::string& data) { OnNotificationClicked(id, data); },
        [this](int id, const std::string& data) { OnNotificationReceived(id, data); });
    // Fetched after the platform is made: if that throws, _crodle isn't set here. The result below
    // therefore needs to look at the store alone.
    _crodle = co_await CrodleModule::Crodle::PrefsAsync("Marnet", nullptr, true);
  } catch (const std::exception& fault) {
    LogOf(*this).Error("Notifications cannot be used", fault);
  }
  _setResult(_crodle ? InitializationResult::Initialized : InitializationResult::FailedToInitialize);
}

// Reminders.

void Marnet::ScheduleNotification(const NotificationInfo& notification) {
  // Before the module is ready a call is dropped, not queued.
  if (!Instance().Ready()) return;
  // The platform appends to the list without looking for the id, so cancelling first keeps it to
  // one entry.
  if (notification.OverrideIfExists) CancelNotification(notification.Id);
  Platform->ScheduleNotification(notification);
  LogOf("Marnet").DebugFormat("Scheduled Notification ID: {0}", notification.Id);
}

void Marnet::CancelNotification(int id) {
  if (!Instance().Ready()) return;
  Platform->CancelNotification(id);
  LogOf("Marnet").DebugFormat("Canceled Notification ID: {0}", id);
}

void Marnet::CancelAllScheduledNotifications() {
  if (!Instance().Ready()) return;
  Platform->CancelAllScheduledNotifications();
  LogOf("Marnet").Debug("All scheduled notifications are canceled.");
}

void Marnet::CancelAllDisplayedNotifications() {
  if (!Instance().Ready()) return;
  Platform->CancelAllDeliveredNotifications();
  LogOf("Marnet").Debug("All displayed notifications are canceled.");
}

bool Marnet::IsNotificationTimeInvalid(const Date& target) {
  auto parts = target.Parts();
  // Minutes become a fraction of the hour: 22:30 is 22.5, past the default end of 22. The hour
  // only counts for a date already behind; a future one passes at any time of day.
  float hour = static_cast<float>(parts.hour) + static_cast<float>(parts.minute) / 60;
  return Date::Now() > target && (hour < Config()->timeRangeStart || hour > Config()->timeRangeEnd);
}

List<ScheduledNotification>& Marnet::ScheduledNotifications() {
  // What is read before the store is there must not take the stored list's place.
  static List<ScheduledNotification> none;
  if (!_crodle) return none = {};
  // Read once, then served from memory; changes made through the returned reference reach the
  // store only by SaveNotifications.
  if (!_notifications) _notifications = _crodle->Get<List<ScheduledNotification>>(ListKey);
  return *_notifications;
}

void Marnet::SaveNotifications() {
  if (_crodle) _crodle->Set(ListKey, ScheduledNotifications());
}

// What the player taps.

std::optional<NotificationEventData> NotificationEventData::Read(const std::string& text) {
  auto json = ParseJson(text);
  if (!json.is_object() || !json.contains("Name") || !json["Name"].is_string()) return std::nullopt;
  NotificationEventData event{json["Name"].get<std::string>(), {}};
  if (event.Name.empty()) return std::nullopt;
  // A name alone is enough and gives an event without parameters.
  if (!json.contains("Parameters") || !json["Parameters"].is_object()) return event;
  for (auto& [key, value] : json["Parameters"].items()) {
    // Integers are tried before other numbers, as is_number accepts both: 3 stays an integer and
    // 0.5 becomes a double. Null, lists and nested objects are left out.
    if (value.is_string()) event.Parameters.Set(key, value.get<std::string>());
    else if (value.is_boolean()) event.Parameters.Set(key, value.get<bool>());
    else if (value.is_number_integer()) event.Parameters.Set(key, value.get<int64_t>());
    else if (value.is_number()) event.Parameters.Set(key, value.get<double>());
  }
  return event;
}

void Marnet::OnNotificationClicked(int id, const std::string& data) {
  LogOf(*this).DebugFormat("{0} ID: {1}; Data: {2}", "OnNotificationClicked", id, data);
  // Listeners hear of the click even if the data is empty or cannot be read.
  NotificationClicked.RaiseGuarded(id, data);
  if (data.empty()) return;
  try {
    auto event = NotificationEventData::Read(data);
    if (!event) return;
    // Adjust gets only events known to the Nimbrel config; Firebase gets the event either way.
    if (Nimbrel::Config()->events.Has(event->Name)) SendEvent<NimbrelModule::IAdjustAnalyticsService>(*event);
    else LogOf(*this).Error(event->Name + " doesn't exist in NimbrelEvents.");
    SendEvent<NimbrelModule::IFirebaseAnalyticsService>(*event);
  } catch (const std::exception& fault) {
    LogOf(*this).Error("The data of a notification cannot be read", fault);
  }
  // A click can come from inside the platform's constructor, when Platform isn't assigned yet, so
  // this waits for the start to end.
  WhenInitialized([id] {
    if (auto android = dynamic_cast<IAndroidNotificationPlatformExtensions*>(Platform.get()))
      android->CancelDisplayedNotification(id);
  });
}

void Marnet::OnNotificationReceived(int id, const std::string& data) {
  LogOf(*this).DebugFormat("{0} ID: {1}; Data: {2}", "OnNotificationReceived", id, data);
  NotificationReceived.RaiseGuarded(id, data);
}

void MarnetDebugger::InitializeOptionalParameters() {
  AddOptionalButton("LogScheduledNotifications", [] {
    // Empty until the store has been fetched, so a count of 0 before that says nothing about what
    // waits on the phone.
    auto& list = Marnet::ScheduledNotifications();
    auto& log = LogOf(Module());
    log.DebugFormat("Scheduled Notifications Count: {0}", list.Count());
    for (auto& one : list) log.DebugFormat("{0}: {1:G}{2}", one.Id, one.DeliveryDate, one.Repeating ? ", again" : "");
  });
  AddOptionalButton("ValidateNotifications", [] {
    for (auto& one : Marnet::ScheduledNotifications()) Marnet::ValidateNotification(one.Id);
  });
  AddOptionalButton("CancelAllScheduledNotifications", Marnet::CancelAllScheduledNotifications);
}

}  // namespace PellucorGames::MarnetModule
