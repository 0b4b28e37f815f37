#pragma once
#include "game/ads/core/Placements.hpp"
#include "game/foundation/Singletons.hpp"

namespace Core::Managers {

// When which ad is shown. Screens and levels ask here only.
class AdsManager : public SingletonWrapper<AdsManager> {
 public:
  void Initialize(IBaseManagerService* managerService) override { (void)managerService; }

  // "REWARDED" or "INTER".
  static bool IsAdReady(const std::string& format);
  // One of the two is called, a moment after the ad has gone, maybe after the asking screen has. Either may be none.
  void WatchRewarded(std::function<void()> onSuccess, std::function<void()> onFail, RwType placement);
  void WatchInterstitial(IntersType placement);
  // There are no banners yet.
  void ShowBanner() {}
  void HideBanner() {}

 protected:
  void AwaitResult(ResultCallback callback) override { callback(InitializationResult::Initialized); }

 private:
  Routine AwaitRewarded(std::function<void()> onSuccess, std::function<void()> onFail, RwType placement);
  void ShowRewarded(std::function<void()> onSuccess, std::function<void()> onFail, RwType placement);
  void SetIsAdFailed(bool hasFailed);

  Ref<Component> waitingBox;
  bool isAsked = false;  // a rewarded ad is awaited or shown
  double nextInterstitial = -1;

  COMPONENT(AdsManager, SingletonWrapper<AdsManager>)
};

}  // namespace Core::Managers
