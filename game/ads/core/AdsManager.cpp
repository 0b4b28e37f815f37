/*
 * Joins the ad module's events with the game's screens, sounds, caps and analytics, and decides
 * whether a wanted ad may come now. A rewarded request runs from WatchRewarded through
 * ShowRewarded, at once or after a short wait in AwaitRewarded, to EndRequest, and Answer calls
 * back a moment later. Only one request is open at a time, and its number tells its own timers and
 * callbacks from those of earlier ones. Interstitials pass a row of checks in WatchInterstitial,
 * while the banner simply follows the screen state.
 */
#include "game/ads/core/AdsManager.hpp"

#include <cmath>

#include "engine/data/Preferences.hpp"
#include "game/ads/core/Zandor.hpp"
#include "game/ads/core/ZandorFullscreenAdWrapper.hpp"
#include "game/analytics/AnalyticsManager.hpp"
#include "game/config/ContentConfigs.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/foundation/InternetConnectionManager.hpp"
#include "game/foundation/StringExtensions.hpp"
#include "game/foundation/dreskel/AudioManager.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/player/ProfileManager.hpp"
#include "game/ui/UIManager.hpp"
#include "game/ui/popups/SystemPopups.hpp"

namespace Core::Managers {

FIELDS(AdsManager)

using namespace PellucorGames::ZandorModule;
using UI::UIManager;

namespace {

// Seconds: how long a request keeps looking for a video that was not loaded, and the pause between
// a request's end and its callback.
constexpr float WaitTimeToRetryRewarded = 1, AnswerSeconds = 0.25f;
// The game stands still under an ad: if it goes on that long, there is none.
constexpr float SilenceSeconds = 10;
// Stored on the player's device: under a changed key the values kept so far would no longer be
// found.
constexpr const char *RewardedCountKey = "PlayerPrefsDisplayedRvCounter",
                     *InterstitialCountKey = "PlayerPrefsDisplayedIntersCounter",
                     *LastLevelKey = "PrefLastIntersShownLevelIndex";

// Without a configuration no interstitial stands in for a video.
bool MayReplaceVideos() {
  auto config = RemoteConfigManager::AdmostConfig();
  return config && config->interForRvEnabled;
}

// Sends a fresh record with just the format and, as its tag, the placement's name. Nothing of the
// ad that is really shown gets into it.
template <class E>
void Tell(AdAction action, const char* format, E from) {
  AnalyticsManager::SendAdActionToFirebase(action, New<AdDTO>(format, EnumName(from)));
}

void CountUp(const char* key, const std::string& what) {
  int count = Preferences::GetInt(key) + 1;
  Preferences::SetInt(key, count);
  LogOf("AdsManager").InfoFormat("Displayed {0} Count so far: {1}", what, count);
}

}  // namespace

int AdsManager::DisplayedRvCount() { return Preferences::GetInt(RewardedCountKey); }
int AdsManager::DisplayedIntersCount() { return Preferences::GetInt(InterstitialCountKey); }
int AdsManager::LastIntersShownLevelIndex() { return Preferences::GetInt(LastLevelKey); }
bool AdsManager::IsInterstitialCapped() { return Zandor::Interstitial().IsCapped(); }
void AdsManager::AwaitResult(ResultCallback callback) { Zandor::Instance().WhenReady(std::move(callback)); }

// Start.

void AdsManager::Initialize(IBaseManagerService*) {
  // The module does it again once it is ready: offline that may never be, but our own ads are there.
  if (Zandor::FirstSession()) Zandor::Interstitial().CapFirst();
  // The listeners stand before follow() below can lead to a banner being shown or hidden, so its
  // height is not missed.
  FollowBanners();
  FollowInterstitials();
  Zandor::RewardedVideo().Shown.Add(this, [] {
    AxonEvents::AdView();
    OnRewardedShownEvent.RaiseGuarded();
  });
  Zandor::RewardedVideo().Clicked.Add(this, [] { AxonEvents::AdClicked(); });
  // Hears of a watched video even after its request was given up. Usually no request is late, and
  // PayLate returns at once.
  Zandor::RewardedVideo().Closed.Add(this, [this](bool isWatched) {
    if (isWatched) PayLate();
  });
  for (AdFacade* ad : List<AdFacade*>{&Zandor::Interstitial(), &Zandor::AppOpen(), &Zandor::RewardedVideo()})
    ad->Closed.Add(this, [](bool) {
      if (auto screens = UIManager::Instance()) screens->ShieldUpperCorners();
    });
  // The configuration may come much later, so the reference is checked again before use.
  RemoteConfigManager::Instance()->NowAndWhenReady([self = Ref<AdsManager>(this)] {
    if (self) self->RefreshAdMuteStatus();
  });
  ProfileManager::OnOpenedLevelUpdate.Add(this, [this](int level) { segments->CheckEngagedLevelCap(level); });
  AudioManager::SoundFxEvent.Add(this, &AdsManager::RefreshAdMuteStatus);
  UIManager::OnGuiStateChange.Add(this, &AdsManager::FollowScreens);
  // This event brings the head state alone; the other half is asked of UIManager.
  UIManager::OnHeadGuiStateChange.Add(
      this, [this](HeadGuiState headState) { FollowScreens(headState, UIManager::CurrentState()); });
  auto follow = [this] { FollowScreens(UIManager::CurrentHeadState(), UIManager::CurrentState()); };
  offlineAds->Changed.Add(this, follow);
  // The events tell of changes only, so the present screen is taken in once by hand.
  follow();
  // The country is known only from a ready service. Without one it stays "--".
  if (auto service = Zandor::Service())
    service->WhenReady([this](InitializationResult result) { OnServiceReady(result); });
  segments->Initialize();
}

void AdsManager::OnServiceReady(InitializationResult result) {
  if (result != InitializationResult::Initialized) return;
  userCountryCode = Utility::StringExtensions::ToUpper(Zandor::Service()->CountryCode());
  segments->CheckCountrySegmentedCapDelay(userCountryCode);
  RefreshAdMuteStatus();
}

// A missing configuration counts as muted: ads stay silent until one says otherwise.
void AdsManager::RefreshAdMuteStatus() {
  auto config = RemoteConfigManager::AdmostConfig();
  SetAdsMute(!config || config->isAdMuted);
}
void AdsManager::SetAdsMute(bool isMuted) {
  // The argument can only add silence. With effects switched off the ads are muted even if false
  // was passed.
  isMuted |= !AudioManager::Instance()->IsSfxOn();
  // Whoever switches the game's own sound must not fail with the ads.
  Guarded("ad sounds", [&] {
    if (auto service = Zandor::Service(); service && service->SetMuted(isMuted))
      LogOf(*this).Debug(isMuted ? "Ad Sounds were Muted" : "Ad Sounds were Not Muted");
  });
}

// Like the two below, passes a cap on only if it differs from the one in force, so repeating the
// same number changes nothing.
void AdsManager::UpdateCap(int cap) {
  if (cap != Zandor::Settings().InterstitialShowCap) Zandor::Interstitial().UpdateCap(cap);
}
void AdsManager::UpdateFirstCap(int cap) {
  if (cap != Zandor::Settings().FirstInterstitialShowCap) Zandor::Interstitial().UpdateFirstCap(cap);
}
void AdsManager::UpdateRewardedCap(int cap) {
  if (cap != Zandor::Settings().RewardedVideoInterstitialCap) Zandor::Interstitial().UpdateRewardedCap(cap);
}

// Rewarded ads.

bool AdsManager::IsAdReady(const std::string& format) {
  bool isInterstitialLoaded = Zandor::Interstitial().State().isLoaded;
  if (format == AdFormat::INTER) return isInterstitialLoaded;
  if (format == AdFormat::BANNER) return Zandor::Banner().State().isLoaded;
  if (format != AdFormat::REWARDED) return false;
  // An interstitial counts as a ready video only if the configuration allows the swap and the
  // wrapper that does it is initialized. With no video but a loaded interstitial, REWARDED is then
  // ready; if either condition is missing, it is not.
  bool mayReplace = MayReplaceVideos() && ZandorFullscreenAdWrapper::IsInitialized();
  return Zandor::RewardedVideo().State().isLoaded || (mayReplace && isInterstitialLoaded);
}

void AdsManager::WatchRewarded(std::function<void()> onSuccess, std::function<void()> onFail, RwType from) {
  // The request stays set until Answer takes it, so another one also fails in the quarter second
  // between end and answer. It gets neither a box nor a report.
  if (request) {
    if (onFail) onFail();
    return;
  }
  // The readiness is noted here because Answer needs it later, when the ad is long used up.
  request = {++requests, std::move(onSuccess), std::move(onFail), from, IsAdReady(AdFormat::REWARDED)};
  // The last resort if the ad calls neither callback. A request that has ended by then is not
  // touched, nor is a later one with another number.
  Later(this, SilenceSeconds, [this, number = requests] { GiveUp(number); });
  Tell(AdAction::Requested, AdFormat::REWARDED, from);
  if (UIManager::CurrentHeadState() == HeadGuiState::GamePlay)
    AnalyticsManager::SendRewardedRequestEvent(std::to_string(LevelManager::CurrentLevelNo),
                                               LevelManager::CurrentQuestionId, from);
  OpenWaitingBox();
  if (!request->isReadyAtOnce) {
    Start(AwaitRewarded(request->number));
    return;
  }
  // The count does not hold this video yet; it rises only in Answer.
  segments->CheckEngagedRvCap(DisplayedRvCount());
  ShowRewarded();
}

Routine AdsManager::AwaitRewarded(int number) {
  // Looks once a frame and counts unscaled time, so a game slowed or paused by its time scale does
  // not stretch the wait.
  for (float left = WaitTimeToRetryRewarded; left > 0; left -= Time::unscaledDt) {
    co_await NextFrame{};
    if (!request || request->number != number || request->hasEnded) co_return;  // a late one was watched meanwhile
    if (IsAdReady(AdFormat::REWARDED)) co_return ShowRewarded();
  }
  EndRequest(number, false);
}

void AdsManager::ShowRewarded() {
  // The number is captured by value, since another request may be open when the ad calls back. If
  // this one was given up, EndRequest ignores the call and PayLate pays instead. If the Closed
  // event was faster, nothing is late any more and it is not paid twice.
  auto succeed = [this, number = request->number] { EndRequest(number, true), PayLate(); };
  auto fail = [this, number = request->number] { EndRequest(number, false); };
  auto tag = EnumName(request->from);
  if (MayReplaceVideos()) {
    LogOf(*this).InfoFormat("Rewarded with a possibility of interstitial is requested for rewarded from {0}", tag);
    ZandorFullscreenAdWrapper::ShowFullscreenAd(succeed, fail, tag);
  } else {
    LogOf(*this).InfoFormat("Rewarded is requested from {0}", tag);
    Zandor::RewardedVideo().Show(succeed, fail, tag);
  }
}

// Only the first end of the request under way counts.
void AdsManager::EndRequest(int number, bool isWatched) {
  // The exchange must stay last: a call with a foreign number returns before it and so cannot mark
  // the open request as ended.
  if (!request || request->number != number || std::exchange(request->hasEnded, true)) return;
  if (isWatched) Tell(AdAction::Watched, AdFormat::REWARDED, request->from);
  else TellFailure(request->from);
  SetIsAdFailed(!isWatched);
  request->isWatched = isWatched;
  // The request stays in place during the pause, which lets PayLate still turn bad news into good.
  Later(this, AnswerSeconds, [this] { Answer(); });
}

// The video may still come.
void AdsManager::GiveUp(int number) {
  // The copy must be made before EndRequest: it keeps both callbacks and an unset hasEnded, so
  // PayLate can put it back and end it as watched.
  if (request && request->number == number && !request->hasEnded) late = request;
  EndRequest(number, false);
}

// After a video that nobody waited for any more. Whoever has asked again and still waits for one is paid by it.
void AdsManager::PayLate() {
  // Say request 3 is late. If none is open, or 3 still awaits its answer, 3 is put back and paid.
  // If 4 is open and has not ended, 4 is paid and 3 dropped. If 4 has ended and only awaits its
  // answer, nothing happens and 3 stays late.
  bool isNext = late && request && request->number != late->number;
  if (!late || (isNext && request->hasEnded)) return;
  if (!isNext) request = late;
  // Cleared before paying, so that the Closed event and the success callback of one video pay once
  // between them.
  late.reset();
  EndRequest(request->number, true);
}

void AdsManager::TellFailure(RwType from) {
  auto state = Zandor::RewardedVideo().State();
  // A module that is not ready outweighs any error of the ad; with neither, the reason is empty.
  auto reason = !Zandor::Instance().Ready() ? "NotInitialized" : state.error ? state.error->Reason : "";
  AnalyticsManager::OnRewardedFail(from, reason, state.ad ? state.ad->NetworkPlacement : "");
}

void AdsManager::Answer() {
  // A video that came just after the bad news has asked for a second answer: not to the next request.
  if (!request || !request->hasEnded) return;
  // Emptied before the callback runs, so the callback may ask for the next video itself.
  auto ended = std::exchange(request, std::nullopt);
  // A video that had to be waited for does not raise the count.
  if (ended->isWatched && ended->isReadyAtOnce) CountUp(RewardedCountKey, "RV");
  if (auto& answer = ended->isWatched ? ended->onSuccess : ended->onFail) answer();
  if (ended->isWatched) Preferences::SaveAside();  // what was paid for stays paid, whatever ends the program now
}

void AdsManager::OpenWaitingBox() {
  auto screens = UIManager::Instance();
  waitingBox = screens ? screens->SetGuiState(GuiState::VideoAdWaiting) : nullptr;
}

// The player may have closed the box meanwhile; bad news opens it again.
void AdsManager::SetIsAdFailed(bool hasFailed) {
  // Good news does not open a box that was closed.
  if (hasFailed && !waitingBox) OpenWaitingBox();
  if (auto box = waitingBox.As<UI::AdFailMessageBoxController>()) box->SetIsAdFailed(hasFailed);
}

// Interstitials.

void AdsManager::FollowInterstitials() {
  auto& ad = Zandor::Interstitial();
  ad.Shown.Add(this, [this](Ref<AdDTO> data) {
    AxonEvents::AdView();
    // Its revenue is told later, by the same record.
    if (!data) data = New<AdDTO>(AdFormat::INTER, "");
    // One in place of a video already bears the video's place.
    if (lastRequestedInter != IntersType::None || data->Tag.empty())
      data->Tag = EnumName(std::exchange(lastRequestedInter, IntersType::None));
    AnalyticsManager::SendAdActionToFirebase(AdAction::Watched, data);
    OnInterstitialShownEvent.RaiseGuarded();
  });
  // Otherwise the next ad to be shown would bear the placement of this one.
  ad.FailedToShow.Add(this, [this] { lastRequestedInter = IntersType::None; });
  ad.Clicked.Add(this, [] { AxonEvents::AdClicked(); });
  ad.AdDataObtained.Add(this, [this](const Ref<AdDTO>& data) {
    OnInterstitialAdDataObtainedEvent.RaiseGuarded(data);
    // Set after the listeners have run: they may still change the shared record, and until they
    // are done the getter gives the previous ad's value.
    lastInterstitialEcpm = data->Ecpm;
  });
}

void AdsManager::WatchInterstitial(IntersType from) {
  auto& log = LogOf(*this);
  if (offlineAds->IsShowing()) return log.Info("Won't show interstitial, offline ad is active...");
  if (request) return log.Info("Won't show interstitial, rewarded ad is active...");
  auto config = RemoteConfigManager::AdmostConfig();
  bool isBeforeWin = !config || config->intersBeforeWinPage;
  // Of the two placements around the win page one is always refused. With intersBeforeWinPage set,
  // or no configuration, AfterWin ends here and BeforeWin goes on. Other placements are not
  // affected.
  if (from == (isBeforeWin ? IntersType::AfterWin : IntersType::BeforeWin))
    return log.DebugFormat("Won't show interstitial, {0} cap for interstitial...", EnumName(from));
  // Comes before the question whether the module is ready, since our own ads do not need it.
  if (IsOfflineAdDue()) return WatchOfflineInterstitial(from, false);
  if (!Zandor::Instance().Ready()) return;  // nobody would answer, and the next ad would bear this placement
  auto& ad = Zandor::Interstitial();
  if (ad.IsCapped()) return log.InfoFormat("Won't show interstitial. Wait {0} seconds...", ad.Cooldown());
  Tell(AdAction::Requested, AdFormat::INTER, from);
  Preferences::SetInt(LastLevelKey, LevelManager::LevelProgressionIndex());
  // Must be set before Show, which may raise Shown before it returns, as the dummy service does.
  // The listener takes the placement from here.
  lastRequestedInter = from;
  ad.Show("");
  CountUp(InterstitialCountKey, "Inters");
}

bool AdsManager::IsOfflineAdDue() {
  auto config = RemoteConfigManager::OfflineAdConfig();
  if (!config || IsAdReady(AdFormat::INTER)) return false;
  bool isOffline = !PellucorGames::Jorbitt::InternetConnectionManager::IsReachable();
  // Mode 1 fills in whenever no interstitial is loaded, mode 2 only if the network is unreachable
  // as well. Any other mode turns these ads off.
  bool isWanted = config->OfflineAdMode == 1 || (config->OfflineAdMode == 2 && isOffline);
  return isWanted && !offlineAds->Order().empty();
}

void AdsManager::WatchOfflineInterstitial(IntersType, bool skipCapCheck) {
  // Our own ads are measured by the interstitial's cap, unless the caller skips it.
  auto& ad = Zandor::Interstitial();
  if (!skipCapCheck && ad.IsCapped())
    return LogOf(*this).InfoFormat("Won't show offline interstitial. Wait {0} seconds...", ad.Cooldown());
  AnalyticsManager::OnFeatureClick(FeatureType::OfflineAds);
  offlineAds->Show();
}

// Banners.

void AdsManager::FollowBanners() {
  auto& ad = Zandor::Banner();
  ad.Shown.Add(this, [this] {
    AxonEvents::AdView();
    // A load begun on the home screen may show its banner after the player has left. It is then
    // hidden again, and its height is not announced.
    if (!isBannerForcedHidden) return SetActiveBannerHeight(Zandor::Service()->BannerHeight());
    LogOf(*this).Info("Attempted to show banner while forcehide is active.");
    HideBanner();
  });
  ad.Hidden.Add(this, [this] { SetActiveBannerHeight(0); });
  ad.Clicked.Add(this, [] { AxonEvents::AdClicked(); });
}

// Leaving home hides the banner at once, while coming home shows it a frame later. ShowBanner asks
// the flag again by then, so whoever has already moved on sees none.
void AdsManager::FollowScreens(HeadGuiState headState, GuiState state) {
  // A banner would lie over our own ads and their button.
  bool isHome = headState == HeadGuiState::Main && state == GuiState::None && !offlineAds->IsShowing();
  SetIsBannerForcedHidden(!isHome);
  // Each load would show a hidden one again.
  SetAutoShowBannerAfterLoad(isHome);
  // A frame later: the way from tab to tab leads over the home screen, and what nobody saw would be counted.
  if (isHome)
    MainThread::Post([self = Ref<AdsManager>(this)] {
      if (self) self->ShowBanner();
    });
}

void AdsManager::ShowBanner() {
  auto state = Zandor::Banner().State();
  if (!isBannerForcedHidden && state.isLoaded && !state.isShowing) Zandor::Banner().Show("");
}
void AdsManager::HideBanner() {
  if (Zandor::Banner().State().isShowing) Zandor::Banner().Hide();
}

void AdsManager::SetIsBannerForcedHidden(bool isHidden) {
  // Set before hiding, so listeners to the hiding already read the new value. Lifting the ban
  // shows nothing by itself.
  isBannerForcedHidden = isHidden;
  if (isHidden) HideBanner();
}
bool AdsManager::AutoShowBannerAfterLoad() { return Zandor::Settings().AutoShowBannerAfterLoad; }
void AdsManager::SetAutoShowBannerAfterLoad(bool on) { Zandor::Settings().AutoShowBannerAfterLoad = on; }

float AdsManager::BannerRoom() {
  auto service = Zandor::Service();
  // Without a service, or with the module disabled, no room needs to be kept.
  return service && Zandor::Settings().Enabled() ? service->BannerRoom() : 0;
}

void AdsManager::SetActiveBannerHeight(float height) {
  // Changes below one percent of the old height are dropped, to spare the listeners: from 100 to
  // 100.5 is ignored, to 102 is told. From 0 the limit is 0, so any height passes, and the first
  // test is needed to stop 0 after 0.
  if (height == activeBannerHeight || std::abs(height - activeBannerHeight) < activeBannerHeight / 100) return;
  activeBannerHeight = height;
  OnBannerHeightChange.RaiseGuarded(height);
}

}  // namespace Core::Managers
