#pragma once
#include "services/StandIn.hpp"

// Whether the player lets the game send reminders.
enum class PermissionStatus {
  NotRequested,
  Allowed,
  Denied,
  DeniedDontAskAgain,
  RequestPending,
  NotificationsBlockedForApp
};

struct PhoneNotification {
  int id = 0;
  std::string title, subTitle, body, smallIcon, largeIcon, extraData;
  bool showsInForeground = false, autoCancel = false;
  double delay = 0;  // seconds
};

// The phone's notifications. A desktop only lists what is due.
class NotificationCenter : public StandIn {
 public:
  static NotificationCenter& Instance();

  PermissionStatus UserPermissionToPost() { return Record("UserPermissionToPost"), permission; }
  void Schedule(const PhoneNotification& notification);
  void Cancel(int id);

  PermissionStatus permission = PermissionStatus::Allowed;
  List<PhoneNotification> scheduled;
  void Reset() override { StandIn::Reset(), scheduled.clear(), permission = PermissionStatus::Allowed; }

 private:
  NotificationCenter() : StandIn("Notifications") {}
};
