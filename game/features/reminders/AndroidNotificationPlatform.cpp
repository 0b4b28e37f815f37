/*
 * Passes reminders on to Android's notification center and writes changes of what is scheduled
 * into Marnet's stored list. The constructor registers the channel, hooks up the center and at
 * once looks for the notification by which the app was opened, so the clicked callback can run
 * before the constructor returns. Scheduling and cancelling go to the phone first and to the list
 * after it. Cancelling notifications that are already displayed leaves the list alone.
 */
#include "game/features/reminders/AndroidNotificationPlatform.hpp"

#include "engine/app/AppInfo.hpp"
#include "game/features/reminders/Marnet.hpp"
#include "game/foundation/GlobalEventsManager.hpp"

namespace PellucorGames::MarnetModule {

AndroidNotificationPlatform::AndroidNotificationPlatform(NotificationDelegate notificationClicked,
                                                         NotificationDelegate notificationReceived)
    : NotificationReceived(std::move(notificationReceived)), NotificationClicked(std::move(notificationClicked)) {
  // Android keeps the player's sound and visibility choices by channel id, so a changed id would
  // lose them.
  Channel.Id = AppInfo::Identifier() + "_notifications";
  Channel.Name = AppInfo::facts.product + " Notification Channel";
  Channel.Description = "Application local notifications";
  auto& center = NotificationCenter::Instance();
  // Comes before anything is sent, since newer Android shows nothing from a channel it doesn't
  // know.
  center.RegisterChannel(Channel);
  center.Initialize([this](const NotificationCenter::Intent& intent) { ReceivedNotificationHandler(intent); });
  CheckLastNotification();
  // Last: nobody may call one that could not be made.
  Jorbitt::PauseStateManager::Paused.Subscribe(NoOwner, [this](bool init, bool) {
    if (!init) CheckLastNotification();
  });
}

void AndroidNotificationPlatform::CheckLastNotification() {
  // Without a callback the intent is left untaken.
  if (!NotificationClicked) return;
  if (auto intent = NotificationCenter::Instance().TakeLastIntent()) NotificationClicked(intent->id, intent->data);
}

void AndroidNotificationPlatform::ReceivedNotificationHandler(const NotificationCenter::Intent& intent) {
  if (NotificationReceived) NotificationReceived(intent.id, intent.data);
}

void AndroidNotificationPlatform::ScheduleNotification(const NotificationInfo& notification) {
  // Read once: a delay is added to the current time, so a second call would give the list a later
  // moment than the phone.
  auto date = notification.GetDeliveryDate();
  auto& log = LogOf("Marnet");
  if (Marnet::IsNotificationTimeInvalid(date))
    return log.ErrorFormat("Notification {0} won't be scheduled due to invalid delivery date: {1}", notification.Id,
                           date);
  PhoneNotification sent;
  sent.title = notification.Title, sent.text = notification.Body, sent.fireTime = date;
  sent.smallIcon = notification.SmallIcon, sent.largeIcon = notification.LargeIcon;
  sent.intentData = notification.ExtraData, sent.autoCancel = notification.ShouldAutoCancel;
  if (notification.RepeatInterval) sent.repeatAfter = notification.RepeatInterval->TotalSeconds();
  // The id is the caller's own, so that cancelling and asking for the status find the notification
  // again.
  NotificationCenter::Instance().Send(sent, Channel.Id, notification.Id);
  log.InfoFormat("Notification {0} scheduled! ({1:G})", notification.Id, date);
  Marnet::ScheduledNotifications().push_back({notification.Id, notification.RepeatInterval.has_value(), date});
  Marnet::SaveNotifications();
}

void AndroidNotificationPlatform::CancelNotification(int id) {
  NotificationCenter::Instance().CancelScheduled(id);
  auto isThis = [id](const ScheduledNotification& one) { return one.Id == id; };
  // Every entry with this id goes; the store is written only if there was one.
  if (std::erase_if(Marnet::ScheduledNotifications(), isThis) > 0) Marnet::SaveNotifications();
}

void AndroidNotificationPlatform::CancelAllScheduledNotifications() {
  NotificationCenter::Instance().CancelAllScheduled();
  Marnet::ScheduledNotifications().clear();
  Marnet::SaveNotifications();
}

void AndroidNotificationPlatform::CancelDisplayedNotification(int id) {
  NotificationCenter::Instance().CancelDisplayed(id);
}
void AndroidNotificationPlatform::CancelAllDeliveredNotifications() {
  NotificationCenter::Instance().CancelAllDisplayed();
}

bool AndroidNotificationPlatform::ValidateNotification(int id) {
  // Any other status gives false, so this tells whether the notification still waits.
  return NotificationCenter::Instance().StatusOf(id) == NotificationCenter::Status::Scheduled;
}

}  // namespace PellucorGames::MarnetModule
