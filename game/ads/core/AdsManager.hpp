#pragma once
#include "game/foundation/Singletons.hpp"
#include "game/startup/Vocabulary.hpp"

namespace Core::Managers {

// When which ad is shown. There are none yet: rewarded ones fail, the others are not there.
class AdsManager : public SingletonWrapper<AdsManager> {
 public:
  void Initialize(IBaseManagerService* managerService) override { (void)managerService; }

  // Both callbacks come later, on the main thread; the second may be none.
  void WatchRewarded(std::function<void()> onSuccess, std::function<void()> onFail, RwType placement);
  void WatchInterstitial(IntersType placement) { (void)placement; }
  void ShowBanner() {}
  void HideBanner() {}

 protected:
  void AwaitResult(ResultCallback callback) override { callback(InitializationResult::Initialized); }

  COMPONENT(AdsManager, SingletonWrapper<AdsManager>)
};

}  // namespace Core::Managers
