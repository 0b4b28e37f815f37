#pragma once
#include "game/features/reminders/NotificationInfo.hpp"
#include "services/notifications/NotificationCenter.hpp"

namespace PellucorGames::MarnetModule {

using NotificationDelegate = std::function<void(int notificationId, const std::string& data)>;

// What the notification module asks of a device.
struct INotificationPlatform {
  virtual ~INotificationPlatform() = default;
  virtual void CancelAllScheduledNotifications() = 0;
  virtual void ScheduleNotification(const NotificationInfo& notification) = 0;
  virtual void CancelNotification(int id) = 0;
  virtual bool ValidateNotification(int id) = 0;
  virtual void CancelAllDeliveredNotifications() = 0;
};
struct IAndroidNotificationPlatformExtensions {
  virtual ~IAndroidNotificationPlatformExtensions() = default;
  virtual void CancelDisplayedNotification(int id) = 0;
};

// Keeps the module's list in step with what waits on the phone, and tells it by which notification the player came.
// Lives for the whole run.
class AndroidNotificationPlatform : public INotificationPlatform, public IAndroidNotificationPlatformExtensions {
 public:
  AndroidNotificationPlatform(NotificationDelegate notificationClicked, NotificationDelegate notificationReceived);

  void CancelAllScheduledNotifications() override;
  void ScheduleNotification(const NotificationInfo& notification) override;
  void CancelNotification(int id) override;
  bool ValidateNotification(int id) override;
  void CancelAllDeliveredNotifications() override;
  void CancelDisplayedNotification(int id) override;

  NotificationDelegate NotificationReceived, NotificationClicked;
  NotificationChannel Channel;

 private:
  void CheckLastNotification();
  void ReceivedNotificationHandler(const NotificationCenter::Intent& intent);
};

}  // namespace PellucorGames::MarnetModule
