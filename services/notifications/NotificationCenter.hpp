#pragma once
#include <optional>

#include "engine/scene/SceneObject.hpp"
#include "engine/time/Date.hpp"
#include "engine/time/Routine.hpp"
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

// How the phone shows all notifications of one kind.
struct NotificationChannel {
  enum class Importance { None = 0, Low = 2, Default = 3, High = 4 };
  enum class Visibility { Secret = -1, Private = 0, Public = 1 };

  std::string Id, Name, Description, Group;
  Importance importance = Importance::Default;
  bool CanBypassDnd = false, CanShowBadge = false, EnableLights = false, EnableVibration = false;
  List<int64_t> VibrationPattern;
  Visibility LockScreenVisibility = Visibility::Private;
};

struct PhoneNotification {
  std::string title, text, smallIcon, largeIcon, intentData;
  Date fireTime;           // local
  double repeatAfter = 0;  // seconds; 0: only once
  bool autoCancel = false;
};

// The phone's notifications. A desktop keeps them in a file, and shows those that are due at the top of the game.
class NotificationCenter : public StandIn {
 public:
  enum class Status { Unavailable = -1, Unknown = 0, Scheduled = 1, Delivered = 2 };
  struct Intent {
    int id = 0;
    std::string data;
  };

  static NotificationCenter& Instance();

  PermissionStatus UserPermissionToPost();
  // The phone's own question. Until the player has answered, the status is RequestPending.
  void RequestPermission();

  void RegisterChannel(const NotificationChannel& channel);
  void Initialize(std::function<void(const Intent&)> onReceived);
  // What the player opened the game by, each time once.
  std::optional<Intent> TakeLastIntent();

  void Send(const PhoneNotification& notification, const std::string& channel, int id);
  void CancelScheduled(int id);
  void CancelAllScheduled();
  void CancelDisplayed(int id);
  void CancelAllDisplayed();
  Status StatusOf(int id);

  // For the desktop and for tests: a phone that asks, or one that was asked before.
  PermissionStatus permission = PermissionStatus::Allowed;
  List<int> Scheduled();
  const PhoneNotification& Of(int id) { return Entries()[id].notification; }
  // As if the player had found it on the phone, outside the game. False if there is no such notification.
  bool OpenGameBy(int id);
  void Reset() override;

 private:
  struct Entry {
    PhoneNotification notification;
    bool isDelivered = false;
    Handle delivery;
  };

  NotificationCenter() : StandIn("Notifications") {}
  OrderedMap<int, Entry>& Entries();
  void Await(int id);
  void Deliver(int id);
  void ShowBanner(int id);
  void Remove(bool isDelivered, std::optional<int> id = {});
  void Keep();

  OrderedMap<int, Entry> entries;
  bool isRead = false;
  std::function<void(const Intent&)> onReceived;
  std::optional<Intent> lastIntent;
  Ref<engine::SceneObject> banner;
};
