#pragma once
#include "game/ads/core/Ad.hpp"
#include "game/ads/core/ZandorConfig.hpp"

namespace PellucorGames::ZandorModule {

// In what the formats differ.
struct FormatRules {
  AdKind kind;
  std::string className, name;  // for the log
  List<int> ZandorConfig::*ecpmThresholds;
  List<int> ZandorConfig::*cumulativeRevenueThresholds;
  List<std::string> ZandorConfig::*customRevenueEvents;
  std::string impressionCounter;  // in the module's store; none: not counted
  bool ZandorConfig::*loadsAfterInit = nullptr;
  // Of those that cover the screen.
  bool ZandorConfig::*loadsAfterClose = nullptr;
  bool movesBannerAside = false;
  // Of those that are shown only now and then: seconds from the first start, and from one to the next.
  int ZandorConfig::*firstShowCap = nullptr;
  int ZandorConfig::*showCap = nullptr;
};

// A format's face to the game: passes everything to the registered service's ad and adds what all services need, such
// as retries, the banner's way out and back, and the report of what was earned.
class AdFacade : public Ad {
 public:
  explicit AdFacade(const FormatRules& rules) : rules(rules) {}

  int RetryAttempt = 0;  // failed loads since the last good one

  // Of the service's ad. It is enabled only once the module is ready.
  AdState State() const override;
  // Where the format is disabled by now, the facade stays deaf for the run.
  void Initialize() override;
  // Without a loaded ad, the service's ad says what happens.
  void Show(const std::string& tag) override;
  void Hide() override;
  void Destroy() override;
  // Where the configuration says so.
  void LoadAfterInit() { LoadIf(rules.loadsAfterInit, "AfterInit"); }
  // Offline nothing could be loaded.
  void LoadMissing();
  // Nobody tells of an ad that has grown too old.
  void ReplaceExpired();

  // Kept beyond the run; now, if there was none or the clock was ahead.
  Date LastShowTime() const;
  void SetLastShowTime(const Date& time) { StoreTime("LastShowTime", time); }

 protected:
  void LoadNow() override;
  virtual void BeforeClosed(bool isWatched) { (void)isWatched; }
  virtual void OnFailedToShow();

  Ref<Ad> ServiceAd() const;
  bool IsEnabled() const;
  void LoadAfterClose() { LoadIf(rules.loadsAfterClose, "AfterClose"); }
  Date StoredTime(const std::string& key) const;
  void StoreTime(const std::string& key, const Date& time);

  const FormatRules& rules;

 private:
  void OnLoaded();
  void OnFailedToLoad();
  void OnShown(const Ref<AdDTO>& ad);
  void OnRevenue(const Ref<AdDTO>& ad, const Ref<AdRevenueDTO>& revenue);
  void OnClosed(bool isWatched);
  void LoadIf(bool ZandorConfig::*isWanted, const std::string& when);
  Routine WaitAndLoad(float seconds);

  int waits = 0;  // for another try
  bool hasHiddenBanner = false, wasLoaded = false;
};

// One that is shown only from a certain time on.
class CappedAd : public AdFacade {
 public:
  using AdFacade::AdFacade;

  Event<> Capped;  // after a show was refused

  Date NextShowTime() const { return StoredTime("NextShowTime"); }
  void SetNextShowTime(const Date& time) { StoreTime("NextShowTime", time); }
  double Cooldown() const;  // seconds
  bool IsCapped() const { return Cooldown() > 0; }
  // As a new player's first one.
  void CapFirst();

  void Initialize() override;

 protected:
  void BeforeClosed(bool isWatched) override;
  void OnFailedToShow() override;

 private:
  void LogNextShowTime() const;
};

class InterstitialAd : public CappedAd {
 public:
  using CappedAd::CappedAd;

  // Reading it after the first session sets it: debug views must not.
  bool IsFirstInterstitialShown();
  void SetIsFirstInterstitialShown(bool isShown) { isFirstInterstitialShown = isShown; }

  void Initialize() override;
  void Show(const std::string& tag) override;
  // Whatever the cap says.
  void ShowForced(const std::string& tag);

  // New caps, in seconds. The last two hold in later runs, too.
  void UpdateFirstCap(int newFirstInterstitialCap);
  void UpdateCap(int newInterstitialCap);
  void UpdateRewardedCap(int newRewardedInterstitialCap);

 protected:
  void BeforeClosed(bool isWatched) override;

 private:
  bool CanShow() const;
  void UpdateNextShowTime();

  bool isFirstInterstitialShown = false;
};

class RewardedVideoAd : public AdFacade {
 public:
  using AdFacade::AdFacade;

  // One of the two is called: after a watched ad, or after one that was left or could not be shown.
  void Show(std::function<void()> onSuccessCallback, std::function<void()> onFailCallback, const std::string& tag);
  void Show(const std::string& tag) override { Show(nullptr, nullptr, tag); }

 protected:
  void BeforeClosed(bool isWatched) override;
  void OnFailedToShow() override;

 private:
  std::function<void()> onWatched, onAborted;
};

using BannerAd = AdFacade;
using MrecAd = AdFacade;
using AppOpenAd = CappedAd;

}  // namespace PellucorGames::ZandorModule
