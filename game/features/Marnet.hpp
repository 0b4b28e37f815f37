#pragma once
#include "game/foundation/Module.hpp"
#include "services/notifications/NotificationCenter.hpp"

namespace PellucorGames::MarnetModule {

class MarnetConfig : public Jorbitt::OfflineModuleConfig {
 public:
  bool manualNotificationPermissionRequest = false;

  COMPONENT(MarnetConfig, Jorbitt::OfflineModuleConfig)
};

// The event that is sent when the player opens a notification; travels with it as JSON.
struct NotificationEventData {
  std::string Name;
  OrderedMap<std::string, std::string> Parameters;
};

// Describes a notification step by step.
class NotificationBuilder {
 public:
  NotificationBuilder& Override() { return replaces = true, *this; }
  NotificationBuilder& ShowInForeground() { return notification.showsInForeground = true, *this; }
  NotificationBuilder& WithId(int id) { return notification.id = id, *this; }
  NotificationBuilder& WithTitle(const std::string& title) { return notification.title = title, *this; }
  NotificationBuilder& WithSubTitle(const std::string& subTitle) { return notification.subTitle = subTitle, *this; }
  NotificationBuilder& WithBody(const std::string& body) { return notification.body = body, *this; }
  NotificationBuilder& WithSmallIcon(const std::string& icon) { return notification.smallIcon = icon, *this; }
  NotificationBuilder& WithLargeIcon(const std::string& icon) { return notification.largeIcon = icon, *this; }
  NotificationBuilder& AutoCancel(bool on) { return notification.autoCancel = on, *this; }
  NotificationBuilder& WithExtraData(const std::string& data) { return notification.extraData = data, *this; }
  NotificationBuilder& WithDeliveryDelay(TimeSpan delay) { return notification.delay = delay.TotalSeconds(), *this; }
  // Schedules it, if the module is ready.
  void Build() const;

 private:
  PhoneNotification notification;
  bool replaces = false;
};

class MarnetDebugger;

// Reminders outside the game.
class Marnet : public Jorbitt::Module<Marnet, MarnetConfig, MarnetDebugger> {
 public:
  Jorbitt::ILog& Logger() override { return Jorbitt::LogManager::GetLogger("Marnet"); }

  static NotificationBuilder GetBuilder() { return {}; }
  static void CancelNotification(int id);
  // By which messages reach this phone from outside; empty where there are none.
  static inline std::string DeviceToken;

 protected:
  void OnInitialize(Jorbitt::ResultCallback setResult) override {
    setResult(Jorbitt::InitializationResult::Initialized);
  }
};

class MarnetDebugger : public Jorbitt::ModuleDebugger<MarnetDebugger, Marnet, MarnetConfig> {};

}  // namespace PellucorGames::MarnetModule
