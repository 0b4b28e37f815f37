#pragma once
#include "game/features/reminders/Marnet.hpp"
#include "game/foundation/Singletons.hpp"

namespace Core::Managers {

// Reminds players who are away. Whoever comes back in time never sees it.
class NotificationManager : public SingletonWrapper<NotificationManager> {
 public:
  void Initialize(IBaseManagerService* managerService) override;

  // From the debug panel: the reminders come minute by minute, whatever the focus does.
  void TestLocalNotifications();
  void CancelNotificiations();
  void CreateNotifications(bool forTesting);

  void OnAppFocus(bool on) override;

 protected:
  void AwaitResult(ResultCallback callback) override {
    PellucorGames::MarnetModule::Marnet::Instance().WhenReady(std::move(callback));
  }

 private:
  void WhenReadyInternal();
  void AskInTime();

  bool isTesting = false;

  COMPONENT(NotificationManager, SingletonWrapper<NotificationManager>)
};

}  // namespace Core::Managers
