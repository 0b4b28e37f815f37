/*
 * Answers a request for a rewarded video with either that video or a loaded interstitial,
 * whichever promises more. Handlers on both facades keep the prices of loaded ads, and each
 * request compares the highest of each kind. When an interstitial steps in, the caller's callbacks
 * and the cap's values are kept in one shared state until it closes or fails. Initialize must run
 * first; without it requests go straight to the video.
 */
#include "game/ads/core/ZandorFullscreenAdWrapper.hpp"

#include "engine/data/Format.hpp"
#include "game/ads/core/Zandor.hpp"
#include "game/analytics/Nimbrel.hpp"
#include "game/foundation/DateTimeUtility.hpp"

namespace PellucorGames::ZandorModule::ZandorFullscreenAdWrapper {

using Jorbitt::Utilities::DateTimeUtility::UtcNow;

namespace {

// Of each unit's loaded ad that was not shown yet. The next one takes the place of one that grew too old.
using Prices = OrderedMap<std::string, double>;

// Holds one replacement at a time: a new one overwrites the callbacks and saved values of the
// last.
struct Wrapper {
  bool isInitialized = false;
  Prices interstitials, videos;
  int64_t replacements = 0;  // interstitials in place of videos since the last video
  // Of the request that an interstitial serves just now.
  bool isReplacing = false;
  // Both are set by Replace and dropped together, so a request is answered by one of them at most.
  std::function<void()> success, fail;
  // The interstitial's show time from before the replacement, against which the new one is
  // measured.
  Date nextShowTime;
  // Keeps what IsFirstInterstitialShown gave before the replacement.
  bool wasOneForced = false;
};
Wrapper& State() {
  static Wrapper wrapper;
  return wrapper;
}

// Without a known price the result is 0, so an unknown price never beats a positive one.
double Highest(const Prices& prices) {
  double highest = 0;
  for (auto& [id, price] : prices) highest = std::max(highest, price);
  return highest;
}

void LogAdInfo(const AdDTO& ad) {
  LogOf("Zandor-FullscreenAdWrapper")
      .DebugFormat(
          "Ad Data - {0}:\n  Creative ID: {1}\n  Ecpm: {2}\n  Start Loading Time: {3}\n  End Loading Time: {4}\n"
          "  Ad Format: {5}",
          ad.UID, ad.CreativeId, ad.Ecpm, ad.StartLoadingTime, ad.EndLoadingTime, ad.Format);
}

// The handlers keep a reference to prices, which must therefore live as long as the facades; the
// maps inside State() do.
void Follow(AdFacade& facade, Prices& prices, const std::string& name) {
  facade.Shown.Add(NoOwner, [&prices, name](const Ref<AdDTO>& ad) {
    if (!ad) return;
    LogOf("Zandor-FullscreenAdWrapper")
        .DebugFormat("{0} {1} was shown by Zandor. Removing from dictionary.", name, ad->UID);
    // A shown ad is used up, and its price must not sway the next decision.
    prices.Remove(ad->Id);
  });
  facade.AdDataObtained.Add(NoOwner, [&prices](const Ref<AdDTO>& ad) {
    LogAdInfo(*ad);
    prices.Set(ad->Id, ad->Ecpm);
  });
}

// Gives the callback of the two that is due.
void Conclude(std::function<void()> Wrapper::*due) {
  // Copied out before the state is cleared, so a callback that asks for the next ad at once does
  // not have its new request wiped.
  auto callback = State().*due;
  State().isReplacing = false;
  State().success = State().fail = nullptr;
  if (callback) Guarded("end of an ad in place of a video", callback);
}

void OnInterstitialClosed() {
  // Ordinary interstitials close through the same event and have no caller waiting here.
  if (!State().isReplacing) return;
  Conclude(&Wrapper::success);
  // The facade has just set the time after an ordinary interstitial; this one was the player's choice, and brings the
  // next one no nearer.
  auto& ad = Zandor::Interstitial();
  // With a cap of 30 seconds and 20 left on the saved time, the next interstitial is due in 30.
  // With 50 left, nothing is extended and at least those 50 remain.
  auto now = UtcNow(), next = now + TimeSpan::FromSeconds(Zandor::Settings().RewardedVideoInterstitialCap);
  bool isExtended = next > State().nextShowTime;
  ad.SetNextShowTime(isExtended ? next : std::max(State().nextShowTime, ad.NextShowTime()));
  // Puts the flag back, so that a replacement does not pass for the first ordinary interstitial.
  ad.SetIsFirstInterstitialShown(State().wasOneForced);
  auto& log = LogOf("Zandor-FullscreenAdWrapper");
  if (isExtended)
    log.DebugFormat("INTERSFORREWARDED: Interstitial cap extended\nOld Show Time: {0} secs\nNew Show Time: {1} secs",
                    (State().nextShowTime - now).TotalSeconds(), ad.Cooldown());
  else log.DebugFormat("INTERSFORREWARDED: Interstitial cap NOT extended\nShow Time: {0} secs", ad.Cooldown());
}

void OnInterstitialFailed() {
  if (State().isReplacing) Conclude(&Wrapper::fail);
}

void LogRequestContextAndDecision(const DecisionParams& d) {
  // If neither reason holds and the video was still picked, Decide leaves only one cause: no
  // interstitial was loaded.
  bool isPreferred = d.RewardedRevenueIsHigher || d.InterstitialForRewardedCountExceeded;
  LogOf("Zandor-FullscreenAdWrapper")
      .DebugFormat(
          "Request Context:\n  Rewarded Video Loaded: {0}\n  Interstitial Loaded: {1}\n  Rewarded Revenue Higher: {2}\n"
          "  Interstitial For Rewarded Count Exceeded: {3}\n  Decision: Pick {4}.",
          d.RewardedVideoLoaded, d.InterstitialLoaded, d.RewardedRevenueIsHigher,
          d.InterstitialForRewardedCountExceeded,
          !d.IsRewardedShown ? "Interstitial"
          : isPreferred      ? "Rewarded because it has higher revenue or Interstitial for Rewarded count exceeded"
                             : "Rewarded because Interstitial is not loaded");
}

// Takes the video only if it is loaded and also pays at least as much, is due after too many
// replacements, or has no loaded rival. At 12 against 8 with both loaded and a limit of 2, two
// requests get the interstitial and the third gets the video.
DecisionParams Decide(double interstitial, double video) {
  DecisionParams d;
  d.InterstitialLoaded = Zandor::Interstitial().State().isLoaded;
  d.RewardedVideoLoaded = Zandor::RewardedVideo().State().isLoaded;
  // A tie goes to the video, as does the case where neither price is known.
  d.RewardedRevenueIsHigher = video >= interstitial;
  // A limit of 0 is met from the start, so a loaded video then always wins.
  d.InterstitialForRewardedCountExceeded =
      State().replacements >= Zandor::Settings().FullscreenAdWrapperIntersBeforeForcedRewarded;
  d.IsRewardedShown = d.RewardedVideoLoaded &&
                      (d.RewardedRevenueIsHigher || d.InterstitialForRewardedCountExceeded || !d.InterstitialLoaded);
  LogRequestContextAndDecision(d);
  return d;
}

void Replace(std::function<void()> success, std::function<void()> fail, const std::string& adTag) {
  auto& state = State();
  state.success = std::move(success), state.fail = std::move(fail);
  ++state.replacements;
  state.isReplacing = true;
  // Read before the showing, which changes both values; OnInterstitialClosed needs the old ones.
  // The flag and callbacks are also set first, since the handlers ignore events while isReplacing
  // is false.
  state.nextShowTime = Zandor::Interstitial().NextShowTime();
  state.wasOneForced = Zandor::Interstitial().IsFirstInterstitialShown();
  Zandor::Interstitial().ShowForced(adTag);
}

// Reports the prices the decision was based on. The last value tells a video that was outbid from
// one that was not loaded.
void TellReplacement(double interstitial, double video, bool isVideoLoaded) {
  NimbrelModule::Nimbrel::SendCustom<NimbrelModule::IFirebaseAnalyticsService>(
      "ad_format_repurpose", {{"request_format", "rewarded_video"},
                              {"displayed_format", "interstitial"},
                              {"ecpm_interstitial", interstitial},
                              {"ecpm_rewardedVideo", video},
                              {"rewarded_video_loaded", TextOf(isVideoLoaded)}});
}

}  // namespace

bool IsInitialized() { return State().isInitialized; }

// Call it once, as each call adds the handlers again. When disabled, it adds none and leaves
// isInitialized false.
void Initialize() {
  if (!Zandor::Settings().FullscreenAdWrapperEnabled)
    return LogOf("Zandor-FullscreenAdWrapper")
        .Info(
            "Not initializing ZandorFullscreenAdWrapper because it is disabled in the config. Requests will fallback "
            "to rewarded video...");
  State().isInitialized = true;
  Follow(Zandor::Interstitial(), State().interstitials, "Interstitial");
  Follow(Zandor::RewardedVideo(), State().videos, "Rewarded Video");
  Zandor::Interstitial().Closed.Add(NoOwner, OnInterstitialClosed);
  Zandor::Interstitial().FailedToShow.Add(NoOwner, OnInterstitialFailed);
}

void ShowFullscreenAd(std::function<void()> success, std::function<void()> fail, const std::string& adTag) {
  if (!IsInitialized()) {
    LogOf("Zandor-FullscreenAdWrapper")
        .Error("Attempted to use ApplovinFullscreenAd ad when not initialized. Falling back to rewarded video.");
  } else {
    double interstitial = Highest(State().interstitials), video = Highest(State().videos);
    auto decision = Decide(interstitial, video);
    // Listeners hear of the decision before anything is shown, whichever way it went.
    OnDecision.RaiseGuarded(decision);
    if (!decision.IsRewardedShown) {
      TellReplacement(interstitial, video, decision.RewardedVideoLoaded);
      // Returns here so that the count of replacements is kept; only the path to a video resets
      // it.
      return Replace(std::move(success), std::move(fail), adTag);
    }
  }
  // Also reached without initialization, where the video is requested whether or not it is loaded.
  State().replacements = 0;
  Zandor::RewardedVideo().Show(std::move(success), std::move(fail), adTag);
}

}  // namespace PellucorGames::ZandorModule::ZandorFullscreenAdWrapper
