#include "game/ads/core/AdsManager.hpp"

#include "engine/time/Time.hpp"
#include "game/ads/core/Zandor.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/foundation/Logger.hpp"
#include "game/ui/UIManager.hpp"
#include "game/ui/popups/SystemPopups.hpp"
#include "services/applovin/FullscreenAds.hpp"

namespace Core::Managers {

using PellucorGames::Jorbitt::LogOf;

FIELDS(AdsManager)

namespace {

constexpr float WaitTimeToRetryRewarded = 1, AnswerSeconds = 0.25f;

void AnswerSoon(std::function<void()> answer) {
  if (answer) LaterScaled(NoOwner, AnswerSeconds, std::move(answer));
}

}  // namespace

bool AdsManager::IsAdReady(const std::string& format) {
  auto& ads = FullscreenAds::Instance();
  if (format == "REWARDED") return ads.IsReady(FullscreenAd::Rewarded);
  return format == "INTER" && ads.IsReady(FullscreenAd::Interstitial);
}

void AdsManager::WatchRewarded(std::function<void()> onSuccess, std::function<void()> onFail, RwType placement) {
  if (std::exchange(isAsked, true)) return AnswerSoon(std::move(onFail));
  auto screens = UI::UIManager::Instance();
  waitingBox = screens ? screens->SetGuiState(GuiState::VideoAdWaiting) : nullptr;
  if (IsAdReady("REWARDED")) return ShowRewarded(std::move(onSuccess), std::move(onFail), placement);
  Start(AwaitRewarded(std::move(onSuccess), std::move(onFail), placement));
}

Routine AdsManager::AwaitRewarded(std::function<void()> onSuccess, std::function<void()> onFail, RwType placement) {
  for (float left = WaitTimeToRetryRewarded; left > 0; left -= Time::dt) {
    co_await NextFrame{};
    if (IsAdReady("REWARDED")) co_return ShowRewarded(std::move(onSuccess), std::move(onFail), placement);
  }
  isAsked = false;
  SetIsAdFailed(true);
  AnswerSoon(std::move(onFail));
}

void AdsManager::ShowRewarded(std::function<void()> onSuccess, std::function<void()> onFail, RwType placement) {
  LogOf(*this).InfoFormat("Rewarded is requested from {0}", EnumName(placement));
  FullscreenAds::Instance().Show(FullscreenAd::Rewarded, EnumName(placement), [=, this](bool isWatched) {
    isAsked = false;
    SetIsAdFailed(!isWatched);
    AnswerSoon(isWatched ? onSuccess : onFail);
  });
}

// The box shows itself only after a failure.
void AdsManager::SetIsAdFailed(bool hasFailed) {
  if (auto box = waitingBox.As<UI::AdFailMessageBoxController>()) box->SetIsAdFailed(hasFailed);
}

void AdsManager::WatchInterstitial(IntersType placement) {
  bool isBefore = RemoteConfigManager::AdmostConfig()->intersBeforeWinPage;
  if (placement == (isBefore ? IntersType::AfterWin : IntersType::BeforeWin))
    return LogOf(*this).DebugFormat("Won't show interstitial, {0} cap for interstitial...", EnumName(placement));
  auto caps = PellucorGames::ZandorModule::Zandor::Config();
  if (!caps || !IsAdReady("INTER")) return;
  if (nextInterstitial < 0) nextInterstitial = caps->FirstInterstitialShowCap;
  if (double wait = nextInterstitial - Clock::SinceStart(); wait > 0)
    return LogOf(*this).InfoFormat("Won't show interstitial. Wait {0} seconds...", wait);
  FullscreenAds::Instance().Show(FullscreenAd::Interstitial, EnumName(placement), [this, caps](bool) {
    nextInterstitial = Clock::SinceStart() + caps->InterstitialShowCap;
  });
}

}  // namespace Core::Managers
