#pragma once
#include <string>

#include "engine/core/List.hpp"

namespace Core {

struct NotificationItem {
  std::string Message;
  int Time = 0;  // seconds
  bool Repeat = false;
  std::string Token;
};

// The reminders that the remote side wants to be shown.
struct CustomLocalNotifications {
  List<NotificationItem> LocalNotifications;
};

}  // namespace Core
