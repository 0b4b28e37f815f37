/*
 * Lists the fields of the reminders by name for the engine.
 */
#include "game/config/LocalNotifications.hpp"

#include "engine/core/Table.hpp"

namespace Core {

RECORD(NotificationItem, Message, Time, Repeat, Token)
RECORD(CustomLocalNotifications, LocalNotifications)

}  // namespace Core
