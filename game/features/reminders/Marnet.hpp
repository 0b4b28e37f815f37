#pragma once
#include "game/features/reminders/AndroidNotificationPlatform.hpp"
#include "game/features/reminders/NotificationBuilders.hpp"
#include "game/foundation/Module.hpp"
#include "game/foundation/crodle/Crodle.hpp"

namespace PellucorGames::MarnetModule {

class MarnetConfig : public Jorbitt::ModuleConfig {
 public:
  bool InternetRequired() const override { return _internetRequiredOnAndroid; }

  bool manualNotificationPermissionRequest = false;  // somebody else asks the player, and starts the module
  float timeRangeStart = 7, timeRangeEnd = 22;       // hours of the day
  bool _internetRequiredOnAndroid = false;

  COMPONENT(MarnetConfig, Jorbitt::ModuleConfig)
};

// The event that is sent when the player opens a notification; travels with it as JSON.
struct NotificationEventData {
  std::string Name;
  OrderedMap<std::string, Value> Parameters;  // texts, numbers and bools

  // None for a text without a name. Throws BadFormat.
  static std::optional<NotificationEventData> Read(const std::string& text);
};

class MarnetDebugger;

// Reminders outside the game.
class Marnet : public Jorbitt::Module<Marnet, MarnetConfig, MarnetDebugger>, public Jorbitt::IUserResponseHandler {
 public:
  static void Inject();

  static ConcreteNotificationBuilder GetBuilder() { return {}; }
  static void ScheduleNotification(const NotificationInfo& notification);
  static void CancelNotification(int id);
  static void CancelAllScheduledNotifications();
  static void CancelAllDisplayedNotifications();
  static bool ValidateNotification(int id) { return Platform && Platform->ValidateNotification(id); }
  // What lies behind, at an hour at which nobody wants to be disturbed.
  static bool IsNotificationTimeInvalid(const Date& target);

  // What was scheduled, also by earlier runs. Whoever changes it saves it.
  static List<ScheduledNotification>& ScheduledNotifications();
  static void SaveNotifications();

  static inline Event<int, std::string> NotificationClicked, NotificationReceived;
  static inline std::unique_ptr<INotificationPlatform> Platform;  // none until the player has been asked
  // By which messages reach this phone from outside; empty where there are none.
  static inline std::string DeviceToken;
  double UserResponseDuration() const override { return userResponseDuration; }

 protected:
  void OnInitialize(Jorbitt::ResultCallback setResult) override;

 private:
  void CheckAvailabilityAndContinue();
  Routine RequestPermission();
  Routine ContinueInitialization();
  void OnNotificationClicked(int id, const std::string& data);
  void OnNotificationReceived(int id, const std::string& data);

  static inline Jorbitt::ResultCallback _setResult;
  static inline Ref<CrodleModule::Crodle> _crodle;
  static inline std::optional<List<ScheduledNotification>> _notifications;
  double userResponseDuration = 0;
};

class MarnetDebugger : public Jorbitt::ModuleDebugger<MarnetDebugger, Marnet, MarnetConfig> {
 protected:
  void InitializeOptionalParameters() override;
};

}  // namespace PellucorGames::MarnetModule
