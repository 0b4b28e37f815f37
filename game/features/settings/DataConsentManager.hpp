/*
 * Declares a manager without state, whose public actions are static and need no instance.
 */
#pragma once
#include "game/foundation/Singletons.hpp"

namespace Core::Managers {

// The legal pages, the store page, and sharing.
class DataConsentManager : public SingletonWrapper<DataConsentManager> {
 public:
  void Initialize(IBaseManagerService* managerService) override { (void)managerService; }

  static void OpenPrivacyPolicy();
  static void OpenTermsOfServices();
  static void FollowUs();
  static void Share();
  // Rating has no page of its own here; it shares the store page.
  static void NavigateToRatePage() { NavigateToStore(); }
  static void NavigateToStore();
  static void OnPrivacyPolicyPopupClose();

 protected:
  // There is nothing to load, so success is reported at once, inside the call.
  void AwaitResult(ResultCallback callback) override { callback(InitializationResult::Initialized); }

  COMPONENT(DataConsentManager, SingletonWrapper<DataConsentManager>)
};

}  // namespace Core::Managers
