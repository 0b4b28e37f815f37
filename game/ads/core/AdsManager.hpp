#pragma once
#include "game/ads/core/AdRecords.hpp"
#include "game/ads/core/OfflineAds.hpp"
#include "game/ads/core/Placements.hpp"
#include "game/ads/core/SegmentedCapDelayHelper.hpp"
#include "game/foundation/Singletons.hpp"

namespace Core {
enum class HeadGuiState : int32_t;
enum class GuiState : int32_t;
}  // namespace Core

namespace Core::Managers {

// When which ad is shown. Screens and levels ask here only.
class AdsManager : public SingletonWrapper<AdsManager> {
 public:
  using AdDTO = PellucorGames::ZandorModule::AdDTO;

  static inline Event<float> OnBannerHeightChange;
  static inline Event<> OnInterstitialShownEvent, OnRewardedShownEvent;
  static inline Event<Ref<AdDTO>> OnInterstitialAdDataObtainedEvent;

  void Initialize(IBaseManagerService* managerService) override;

  // "REWARDED", "INTER" or "BANNER".
  static bool IsAdReady(const std::string& format);
  // One of the two is called, a moment after the ad has gone, maybe after the asking screen has. Either may be none.
  // While a request is under way, others fail at once. If a video comes after its request has failed, it is paid, too.
  void WatchRewarded(std::function<void()> onSuccess, std::function<void()> onFail, RwType from);
  // If it may be shown now, and there is one.
  void WatchInterstitial(IntersType from);
  // An own game's film instead.
  void WatchOfflineInterstitial(IntersType from, bool skipCapCheck);
  void ExtractOfflineAds() { offlineAds->Draw(); }

  // The banner lies at the foot of the home screen, never over a riddle.
  static void ShowBanner();
  static void HideBanner();
  static bool IsBannerForcedHidden() { return isBannerForcedHidden; }
  static void SetIsBannerForcedHidden(bool isHidden);
  static bool AutoShowBannerAfterLoad();
  static void SetAutoShowBannerAfterLoad(bool on);
  // What it may cover at the foot of the screen, in canvas units; 0 if none can come on this start.
  static float BannerRoom();
  // In canvas units; 0 while there is none.
  float ActiveBannerHeight() const { return activeBannerHeight; }
  void SetActiveBannerHeight(float height);

  // Seconds; the interstitial keeps them.
  void UpdateCap(int newInterstitialCap);
  void UpdateFirstCap(int newFirstInterstitialCap);
  void UpdateRewardedCap(int newRewardedInterstitialCap);
  static bool IsInterstitialCapped();

  // Ads are silent where the game's effects are.
  void SetAdsMute(bool isMuted);

  static int DisplayedRvCount();
  static int DisplayedIntersCount();
  static int LastIntersShownLevelIndex();
  // Until it is shown.
  IntersType LastRequestedInter() const { return lastRequestedInter; }
  double LastAcquiredInterstitialEcpm() const { return lastInterstitialEcpm; }
  float EcpmValueUsedInSegmentation() const { return segments->LastEcpmValueUsed; }
  const std::string& UserCountryCode() const { return userCountryCode; }

 protected:
  void AwaitResult(ResultCallback callback) override;

 private:
  // For a rewarded ad. The player stands before a box that shows itself only if there is bad news.
  struct Request {
    int number = 0;
    std::function<void()> onSuccess, onFail;
    RwType from = RwType::None;
    bool isReadyAtOnce = false, hasEnded = false, isWatched = false;
  };
  Routine AwaitRewarded(int number);
  void ShowRewarded();
  void EndRequest(int number, bool isWatched);
  void GiveUp(int number);
  void PayLate();
  void TellFailure(RwType from);
  void Answer();
  void OpenWaitingBox();
  void SetIsAdFailed(bool hasFailed);

  bool IsOfflineAdDue();
  void FollowInterstitials();
  void FollowBanners();
  void FollowScreens(HeadGuiState headState, GuiState state);
  void RefreshAdMuteStatus();
  void OnServiceReady(InitializationResult result);

  const Ref<SegmentedCapDelayHelper> segments = New<SegmentedCapDelayHelper>();
  const Ref<OfflineAds> offlineAds = New<OfflineAds>();
  std::optional<Request> request, late;
  int requests = 0;
  Ref<Component> waitingBox;
  IntersType lastRequestedInter = IntersType::None;
  double lastInterstitialEcpm = 0;
  float activeBannerHeight = 0;
  std::string userCountryCode = "--";
  static inline bool isBannerForcedHidden = true;

  COMPONENT(AdsManager, SingletonWrapper<AdsManager>)
};

}  // namespace Core::Managers
