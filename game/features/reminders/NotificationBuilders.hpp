/*
 * Collects a notification's fields in one shared NotificationInfo through chained calls, then
 * hands it to the module with Build. ConcreteNotificationBuilder creates that info; giving it a
 * date or a delay returns another builder type around the same info. The setters return the
 * caller's own builder type, so calls special to it can follow the common ones.
 */
#pragma once
#include <memory>

#include "game/features/reminders/NotificationInfo.hpp"

namespace PellucorGames::MarnetModule {

// Describes a notification step by step. The same builder can build again.
template <class Self>
class NotificationBuilder {
 public:
  explicit NotificationBuilder(std::shared_ptr<NotificationInfo> info) : info(std::move(info)) {}

  // Schedules it, if the module is ready.
  void Build() const;
  // Build then first cancels a waiting notification with the same id.
  Self& Override() { return Write(info->OverrideIfExists, true); }
  Self& ShowInForeground() { return Write(info->ShowInForeground, true); }
  Self& WithId(int id) { return Write(info->Id, id); }
  Self& WithTitle(const std::string& title) { return Write(info->Title, title); }
  Self& WithSubTitle(const std::string& subTitle) { return Write(info->SubTitle, subTitle); }
  Self& WithBody(const std::string& body) { return Write(info->Body, body); }
  Self& WithSmallIcon(const std::string& icon) { return Write(info->SmallIcon, icon); }
  Self& WithLargeIcon(const std::string& icon) { return Write(info->LargeIcon, icon); }
  Self& WithExtraData(const std::string& data) { return Write(info->ExtraData, data); }
  Self& Repeat(TimeSpan interval) { return Write(info->RepeatInterval, interval); }

 protected:
  template <class T, class V>
  Self& Write(T& field, const V& value) {
    field = value;
    // Valid only if Self is the class that derives from this one.
    return static_cast<Self&>(*this);
  }

  std::shared_ptr<NotificationInfo> info;  // one for all builders of a notification
};

class SpecificDateNotificationBuilder : public NotificationBuilder<SpecificDateNotificationBuilder> {
  using NotificationBuilder::NotificationBuilder;
};

class DelayedNotificationBuilder : public NotificationBuilder<DelayedNotificationBuilder> {
 public:
  using NotificationBuilder::NotificationBuilder;
  DelayedNotificationBuilder& AutoCancel(bool on) { return Write(info->ShouldAutoCancel, on); }
};

class ConcreteNotificationBuilder : public NotificationBuilder<ConcreteNotificationBuilder> {
 public:
  ConcreteNotificationBuilder() : NotificationBuilder(std::make_shared<NotificationInfo>()) {}
  ConcreteNotificationBuilder& AutoCancel(bool on) { return Write(info->ShouldAutoCancel, on); }
  // SpecificDateNotificationBuilder has no AutoCancel, so that has to be set before this call.
  SpecificDateNotificationBuilder WithDeliveryDate(const Date& date) {
    info->DeliveryDate = date;
    return SpecificDateNotificationBuilder(info);
  }
  DelayedNotificationBuilder WithDeliveryDelay(TimeSpan delay) {
    // A date set earlier stays but loses: GetDeliveryDate prefers the delay. It counts from the
    // moment of scheduling, not from this call.
    info->DeliveryDelay = delay;
    return DelayedNotificationBuilder(info);
  }
};

}  // namespace PellucorGames::MarnetModule
