#pragma once
#include <optional>
#include <string>

#include "engine/time/Date.hpp"

namespace PellucorGames::MarnetModule {

// What a reminder says, and when it comes.
struct NotificationInfo {
  int Id = 0;
  std::string Title, SubTitle, Body, SmallIcon, LargeIcon, ExtraData;  // icons by the names of their resources
  bool ShowInForeground = false, OverrideIfExists = false;
  std::optional<Date> DeliveryDate;  // local
  std::optional<TimeSpan> DeliveryDelay, RepeatInterval;
  bool ShouldAutoCancel = false;

  // A delay counts over a date. The earliest moment there is if neither was given.
  Date GetDeliveryDate() const { return DeliveryDelay ? Date::Now() + *DeliveryDelay : DeliveryDate.value_or(Date()); }
};

// One that waits on the phone, as it is stored.
struct ScheduledNotification {
  int Id = 0;
  bool Repeating = false;
  Date DeliveryDate;
};

}  // namespace PellucorGames::MarnetModule
