#pragma once
#include "game/foundation/Singletons.hpp"

namespace Core::Managers {

// Ratings, in the game and in the store.
class RateManager : public SingletonWrapper<RateManager> {
 public:
  void Initialize(IBaseManagerService* managerService) override { (void)managerService; }

  static bool IsRateUsClicked();
  static void SetIsRateUsClicked(bool on);
  static void OnRateClickInGame(int rate);
  static void CallNativePopup(std::function<void()> onDismiss);
  static void NavigateToStore();
  // No prompt is due when a level opens.
  static bool OnLevelOpen(int levelNo, std::function<void()> callback) { return (void)levelNo, (void)callback, false; }

 protected:
  void AwaitResult(ResultCallback callback) override { callback(InitializationResult::Initialized); }

  COMPONENT(RateManager, SingletonWrapper<RateManager>)
};

}  // namespace Core::Managers
