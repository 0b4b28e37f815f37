/*
 * Schedules and cancels notifications by id through the NotificationCenter. Until the module is
 * ready both calls do nothing and are not retried.
 */
#include "game/features/Marnet.hpp"

namespace PellucorGames::MarnetModule {

FIELDS(MarnetConfig, manualNotificationPermissionRequest)
RECORD(NotificationEventData, Name, Parameters)

void NotificationBuilder::Build() const {
  if (!Marnet::Instance().Ready()) return;
  // Cancels first: old and new share the id, so the reverse order would take the new one.
  if (replaces) NotificationCenter::Instance().Cancel(notification.id);
  NotificationCenter::Instance().Schedule(notification);
  Marnet::Instance().Logger().DebugFormat("Scheduled Notification ID: {0}", notification.id);
}

void Marnet::CancelNotification(int id) {
  if (!Instance().Ready()) return;
  NotificationCenter::Instance().Cancel(id);
  Instance().Logger().DebugFormat("Canceled Notification ID: {0}", id);
}

}  // namespace PellucorGames::MarnetModule
