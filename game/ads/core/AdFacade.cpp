/*
 * Stands between the game and the service's ad of one format: it checks requests, loads again
 * after failures, and reports shows and revenue. Requests go down to the service's ad; its events
 * come back through the handlers that Initialize attaches. Capped formats add a time for the next
 * show, which interstitials reckon from their own last show and that of the rewarded video. A
 * rewarded video keeps two callbacks until it closes or fails.
 */
#include "game/ads/core/AdFacade.hpp"

#include <cmath>

#include "game/ads/core/Zandor.hpp"
#include "game/ads/core/ZandorUtility.hpp"
#include "game/foundation/DateTimeUtility.hpp"
#include "game/foundation/InternetConnectionManager.hpp"
#include "game/foundation/MainThreadDispatcher.hpp"
#include "game/foundation/StringExtensions.hpp"

namespace PellucorGames::ZandorModule {

using Core::Utility::StringExtensions::ToLower;
using Jorbitt::Utilities::DateTimeUtility::UtcNow;

namespace {

// The first limits how many retries wait at once, the second stops their waits from growing beyond
// 64 seconds.
constexpr int MostWaits = 2, MostDoublings = 6;
constexpr int LongestCap = 2 * 3600;  // seconds, where the settings want no longer one

Date In(int seconds) { return UtcNow() + TimeSpan::FromSeconds(seconds); }

}  // namespace

// Null without a service. State then reports a disabled ad, so code that has passed IsEnabled may
// use the result unchecked; Destroy and the rewarded Show test it themselves.
Ref<Ad> AdFacade::ServiceAd() const {
  auto service = Zandor::Service();
  return service ? service->Find(rules.kind) : nullptr;
}

AdState AdFacade::State() const {
  auto ad = ServiceAd();
  auto state = ad ? ad->State() : AdState();
  state.isEnabled = state.isEnabled && Zandor::Instance().Ready();
  return state;
}

bool AdFacade::IsEnabled() const {
  if (State().isEnabled) return true;
  LogOf("Zandor").Info(rules.name + " is disabled");
  return false;
}

// The class name in front of the key keeps the formats from overwriting each other's times.
Date AdFacade::StoredTime(const std::string& key) const { return Zandor::Store().Get(rules.className + key, UtcNow()); }
// A stored time ahead of the clock counts as now, and so does a missing one.
Date AdFacade::LastShowTime() const { return std::min(StoredTime("LastShowTime"), UtcNow()); }
void AdFacade::StoreTime(const std::string& key, const Date& time) { Zandor::Store().Set(rules.className + key, time); }

void AdFacade::Initialize() {
  // While the format is disabled nothing is attached, and no event of the service's ad comes
  // through.
  if (!IsEnabled()) return;
  auto ad = ServiceAd();
  auto pass = [&](Event<> Ad::*event) { ((*ad).*event).Add(this, [this, event] { (this->*event).RaiseGuarded(); }); };
  pass(&Ad::LoadedStatusChanged), pass(&Ad::Clicked), pass(&Ad::Hidden), pass(&Ad::Destroyed);
  ad->Loaded.Add(this, &AdFacade::OnLoaded);
  ad->FailedToLoad.Add(this, &AdFacade::OnFailedToLoad);
  ad->Shown.Add(this, &AdFacade::OnShown);
  ad->Closed.Add(this, &AdFacade::OnClosed);
  // One that was given up may fail behind the next, which goes on.
  ad->FailedToShow.Add(this, [this] {
    if (!State().isShowing) OnFailedToShow();
  });
  ad->RevenueDataObtained.Add(this, &AdFacade::OnRevenue);
  ad->AdDataObtained.Add(this, [this](const Ref<AdDTO>& data) {
    ZandorUtility::SendAdData(data);
    AdDataObtained.RaiseGuarded(data);
  });
  ad->ErrorDataObtained.Add(this, [this](const Ref<AdDTO>& data, const Ref<AdErrorDTO>& error) {
    ErrorDataObtained.RaiseGuarded(data, error);
    ZandorUtility::SendAdErrorData(data, error);
  });
}

// Loading.

void AdFacade::LoadNow() {
  if (!IsEnabled()) return;
  // Remembered for ReplaceExpired, which must know that an ad was there before it went missing.
  wasLoaded = State().isLoaded;
  if (wasLoaded) return LogOf("Zandor").Info(rules.name + " is already loaded");
  ServiceAd()->Load();
  wasLoaded = State().isLoaded;  // one that nobody could show may still be there
}

void AdFacade::LoadIf(bool ZandorConfig::*isWanted, const std::string& when) {
  // A null member pointer means that the format has no such setting.
  if (!isWanted || !(Zandor::Settings().*isWanted)) return;
  // Cuts the last "Ad" off for the log: RewardedVideoAd becomes RewardedVideo.
  auto format = rules.className.substr(0, rules.className.rfind("Ad"));
  LogOf("Zandor").DebugFormat("AutoLoad{0}{1} is enabled. Loading {2} automatically.", format, when,
                              ToLower(rules.name));
  Load();
}

// A banner may still lie on the screen when its next ad has failed.
void AdFacade::LoadMissing() {
  auto state = State();
  if (state.isLoaded || (state.isShowing && rules.kind != AdKind::Banner)) return;
  LogOf("Zandor").DebugFormat("Reloading {0} after being online", ToLower(rules.name));
  Load();
}

// An ad has expired when it was loaded, is gone now, and neither a load nor a show explains that.
// Of loadsAfterClose only its presence counts here, not the setting it points to.
void AdFacade::ReplaceExpired() {
  auto state = State();
  if (rules.loadsAfterClose && wasLoaded && state.isEnabled && !state.isLoaded && !state.isLoading && !state.isShowing)
    Load();
}

void AdFacade::OnLoaded() {
  wasLoaded = true;
  Loaded.RaiseGuarded();
  // Reset after the event, whose listeners still find the failures counted so far. The next wait
  // starts at 2 seconds again.
  RetryAttempt = 0;
  if (rules.kind == AdKind::Banner && Zandor::Settings().AutoShowBannerAfterLoad) Show("");
}

// Offline the module loads again what is missing, as soon as the network is back.
void AdFacade::OnFailedToLoad() {
  FailedToLoad.RaiseGuarded();
  if (!Jorbitt::InternetConnectionManager::IsReachable()) return;
  // Counted even if no wait is started below, so several units that fail together lengthen the
  // next wait.
  ++RetryAttempt;
  // One load may start several units, and each may fail: their waits must not multiply.
  if (waits == MostWaits) return;
  // The first failure waits 2 seconds, the third 8, and from the sixth on it is 64.
  float seconds = std::exp2(static_cast<float>(std::min(RetryAttempt, MostDoublings)));
  LogOf("Zandor").DebugFormat("Retrying to load {0} in {1} seconds", rules.className, static_cast<int>(seconds));
  ++waits;
  Jorbitt::RoutineExtensions::Start(WaitAndLoad(seconds));
}

Routine AdFacade::WaitAndLoad(float seconds) {
  co_await RealSeconds{seconds};
  // Given back before loading: a load that fails at once needs the free place for its own retry.
  --waits;
  Load();
}

// Showing.

void AdFacade::Show(const std::string& tag) {
  if (!IsEnabled()) return;
  if (State().isShowing) return LogOf("Zandor").Info(rules.name + " is already showing");
  ServiceAd()->Show(tag);
}

void AdFacade::Hide() {
  if (!IsEnabled()) return;
  if (!State().isShowing) return LogOf("Zandor").Info(rules.name + " is already hidden");
  ServiceAd()->Hide();
}

// Unlike Show and Hide it doesn't ask whether the format is enabled, so an ad can still be removed
// after it was switched off.
void AdFacade::Destroy() {
  if (State().isDestroyed) return LogOf("Zandor").Info(rules.name + " is already destroyed");
  if (auto ad = ServiceAd()) ad->Destroy();
}

void AdFacade::OnShown(const Ref<AdDTO>& ad) {
  // The ad is used up, not expired: otherwise ReplaceExpired could take it for one that ran out.
  wasLoaded = false;
  Shown.RaiseGuarded(ad);
  if (rules.movesBannerAside) {
    // OnClosed brings back only a banner that was showing here, not one that the game had hidden
    // itself.
    hasHiddenBanner = Zandor::Banner().State().isShowing;
    if (!hasHiddenBanner) return;
    Zandor::Banner().Hide();
  }
  ZandorUtility::SendAdAction(AdAction::Shown, ad);
}

void AdFacade::OnClosed(bool isWatched) {
  // Taken first, since the callbacks and listeners below may start something that changes the
  // state.
  auto ad = State().ad;
  // Ahead of Closed, so that its listeners already find the new cap, and the callbacks of a
  // rewarded video have run.
  BeforeClosed(isWatched);
  if (rules.movesBannerAside && hasHiddenBanner) Zandor::Banner().Show("");
  // Only a rewarded video can be closed unwatched; the other formats report true.
  Closed.RaiseGuarded(isWatched || rules.kind != AdKind::Rewarded);
  ZandorUtility::SendAdAction(AdAction::Watched, ad);
  LoadAfterClose();
}

void AdFacade::OnFailedToShow() {
  FailedToShow.RaiseGuarded();
  LoadAfterClose();
}

void AdFacade::OnRevenue(const Ref<AdDTO>& ad, const Ref<AdRevenueDTO>& revenue) {
  // Who listens may change both.
  RevenueDataObtained.RaiseGuarded(ad, revenue);
  auto& counter = rules.impressionCounter;
  // An empty name means that this format's impressions aren't counted.
  if (!counter.empty()) Zandor::Store().Set(counter, Zandor::Store().Get(counter, 0) + 1);
  auto& settings = Zandor::Settings();
  // These three member pointers are used untested, so the rules of a format that earns revenue
  // must name them all.
  ZandorUtility::ProcessAndSendRevenueData(ad, revenue, settings.*rules.ecpmThresholds,
                                           settings.*rules.cumulativeRevenueThresholds,
                                           settings.*rules.customRevenueEvents);
}

// Formats with a cap.

double CappedAd::Cooldown() const { return (NextShowTime() - UtcNow()).TotalSeconds(); }

void CappedAd::CapFirst() { SetNextShowTime(In(Zandor::Settings().*rules.firstShowCap)); }

void CappedAd::Initialize() {
  AdFacade::Initialize();
  if (!State().isEnabled) return;
  // The clock may have been ahead when the last one was shown: that must not keep ads away for months.
  auto& settings = Zandor::Settings();
  // The longest wait that the settings can ask for, but at least two hours. A next show beyond
  // that can't come from a cap.
  int longest = std::max(
      {LongestCap, settings.*rules.firstShowCap, settings.*rules.showCap, settings.RewardedVideoInterstitialCap});
  bool isFarAhead = NextShowTime() > In(longest);
  // The first session starts with the first cap whatever is stored. Later, with caps below two
  // hours, a next show three hours ahead is cut to showCap from now, while one an hour ahead
  // stays.
  if (Zandor::FirstSession()) CapFirst();
  else if (isFarAhead) SetNextShowTime(In(settings.*rules.showCap));
  LogNextShowTime();
}

void CappedAd::LogNextShowTime() const {
  LogOf("Zandor").DebugFormat("{0}NextShowTime is {1}", rules.className, NextShowTime());
}

void CappedAd::BeforeClosed(bool) {
  // Where the format's loading after a close is switched off, the next show time stays as it is.
  if (!(Zandor::Settings().*rules.loadsAfterClose)) return;
  SetNextShowTime(In(Zandor::Settings().*rules.showCap));
  LogNextShowTime();
}

// InterstitialAd::Show also comes here when the cap holds it back, without having asked the
// service. Listeners then get FailedToShow and after it Capped, and no load follows.
void CappedAd::OnFailedToShow() {
  FailedToShow.RaiseGuarded();
  if (!IsCapped()) return LoadAfterClose();
  if (rules.kind == AdKind::Interstitial)
    LogOf("Zandor").WarnFormat("Won't show interstitial. Wait {0} seconds...", Cooldown());
  else LogOf("Zandor").ErrorFormat("Can't show open ads. Wait {0} seconds...", Cooldown());
  Capped.RaiseGuarded();
}

// Interstitials.

bool InterstitialAd::IsFirstInterstitialShown() { return isFirstInterstitialShown |= !Zandor::FirstSession(); }

void InterstitialAd::Initialize() {
  auto& store = Zandor::Store();
  auto& settings = Zandor::Settings();
  // Puts back what UpdateCap and UpdateRewardedCap have stored; without a stored value the setting
  // stays.
  auto restore = [&](const std::string& key, int& value, const std::string& name) {
    if (!State().isEnabled || !store.Has(key)) return;
    value = store.Get(key, value);
    LogOf("Zandor").DebugFormat("Crodle Override: {0} is overriden to be: {1}", name, value);
  };
  // First, since they tell how far ahead the next one may be.
  restore("OverrideInterstitialShowCap", settings.InterstitialShowCap, "InterstitialCap");
  restore("OverrideRewardedVideoInterstitialCap", settings.RewardedVideoInterstitialCap,
          "RewardedVideoInterstitialCap");
  CappedAd::Initialize();
  // Nothing has been shown yet, so the start of the session stands in as the time from which
  // UpdateFirstCap reckons.
  if (State().isEnabled && Zandor::FirstSession()) SetLastShowTime(UtcNow());
}

// Leaves the cap out: Show asks for it separately, and ShowForced passes over it.
bool InterstitialAd::CanShow() const {
  auto state = State();
  return state.isEnabled && !state.isShowing;
}

void InterstitialAd::Show(const std::string& tag) {
  // When it is disabled or already showing, the other branch only logs, and no failure is raised.
  if (CanShow() && IsCapped()) OnFailedToShow();
  else AdFacade::Show(tag);
}

void InterstitialAd::ShowForced(const std::string& tag) {
  // Asked before showing, because a show that succeeds sets isShowing and would then look like a
  // failure.
  bool canShow = CanShow();
  AdFacade::Show(tag);  // logs why it can't
  if (!canShow) OnFailedToShow();
}

void InterstitialAd::BeforeClosed(bool isWatched) {
  CappedAd::BeforeClosed(isWatched);
  if (!Zandor::Settings().AutoLoadInterstitialAfterClose) return;
  // Written at the close, so the caps reckon from the end of an ad, not from its start.
  SetLastShowTime(UtcNow());
  // From here on UpdateCap and UpdateRewardedCap move the next show, and UpdateFirstCap no longer
  // does.
  isFirstInterstitialShown = true;
}

void InterstitialAd::UpdateFirstCap(int newFirstInterstitialCap) {
  LogOf("Zandor").DebugFormat("FirstInterstitialCap is overriden to be: {0}", newFirstInterstitialCap);
  Zandor::Settings().FirstInterstitialShowCap = newFirstInterstitialCap;
  // Reckoned from the last show time, not from now: a cap of 60 set 10 seconds after that leaves
  // 50 to wait.
  if (!isFirstInterstitialShown) SetNextShowTime(LastShowTime() + TimeSpan::FromSeconds(newFirstInterstitialCap));
}

void InterstitialAd::UpdateCap(int newInterstitialCap) {
  LogOf("Zandor").DebugFormat("InterstitialCap is overriden to be: {0}", newInterstitialCap);
  Zandor::Settings().InterstitialShowCap = newInterstitialCap;
  Zandor::Store().Set("OverrideInterstitialShowCap", newInterstitialCap);
  // Until the first interstitial has been shown the first cap rules, so the new value must not
  // move the next show yet.
  if (isFirstInterstitialShown) UpdateNextShowTime();
}

void InterstitialAd::UpdateRewardedCap(int newRewardedInterstitialCap) {
  LogOf("Zandor").DebugFormat("RewardedVideoInterstitialCap is overriden to be: {0}", newRewardedInterstitialCap);
  Zandor::Settings().RewardedVideoInterstitialCap = newRewardedInterstitialCap;
  Zandor::Store().Set("OverrideRewardedVideoInterstitialCap", newRewardedInterstitialCap);
  if (isFirstInterstitialShown) UpdateNextShowTime();
}

// Both caps must have run out, so the later end counts. An interstitial at second 100 with cap 30
// and a video at 120 with cap 60 give 180, not 130.
void InterstitialAd::UpdateNextShowTime() {
  auto& settings = Zandor::Settings();
  auto after = [](const Date& time, int cap) { return time + TimeSpan::FromSeconds(cap); };
  SetNextShowTime(std::max(after(LastShowTime(), settings.InterstitialShowCap),
                           after(Zandor::RewardedVideo().LastShowTime(), settings.RewardedVideoInterstitialCap)));
}

// Rewarded videos.

void RewardedVideoAd::Show(std::function<void()> onSuccessCallback, std::function<void()> onFailCallback,
                           const std::string& tag) {
  // Kept before the ad is asked to show, since it may fail at once and OnFailedToShow needs them.
  // They replace those of an earlier request.
  onWatched = std::move(onSuccessCallback), onAborted = std::move(onFailCallback);
  if (auto ad = ServiceAd()) ad->Show(tag);
}

// Both are gone before one is called: it may ask for the next video.
void RewardedVideoAd::BeforeClosed(bool isWatched) {
  auto watched = std::exchange(onWatched, nullptr), aborted = std::exchange(onAborted, nullptr);
  if (auto& callback = isWatched ? watched : aborted) Guarded("end of a rewarded video", callback);
}

void RewardedVideoAd::OnFailedToShow() {
  // A failure ends the request like an aborted video: the fail callback runs before the listeners
  // of FailedToShow, and Closed isn't raised.
  BeforeClosed(false);
  AdFacade::OnFailedToShow();
}

}  // namespace PellucorGames::ZandorModule
