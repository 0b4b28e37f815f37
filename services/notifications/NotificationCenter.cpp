#include "services/notifications/NotificationCenter.hpp"

ENUMERATION(PermissionStatus, NotRequested, Allowed, Denied, DeniedDontAskAgain, RequestPending,
            NotificationsBlockedForApp)

NotificationCenter& NotificationCenter::Instance() {
  static auto& center = *new NotificationCenter;
  return center;
}

void NotificationCenter::Schedule(const PhoneNotification& notification) {
  Record("Schedule", notification.id);
  scheduled.push_back(notification);
}

void NotificationCenter::Cancel(int id) {
  Record("Cancel", id);
  std::erase_if(scheduled, [id](const PhoneNotification& one) { return one.id == id; });
}
