/*
 * Offers hints for a watched video beside a level, with a panel that slides in, counts down on a
 * bar and slides out by itself. Initialize draws by chance and sets a delayed start; when that
 * fires, Appear marks the level in the prefs and opens the view. Offer then runs as a coroutine up
 * to its own Close, unless the reward from Claim closes the view sooner. Opening, closing and
 * resetting share the handle moving, and each stops what still runs there before it moves the
 * content.
 */
#include "game/levels/gameplay/HintRewardSideButtonController.hpp"

#include "engine/data/Random.hpp"
#include "engine/time/Time.hpp"
#include "game/ads/core/AdsManager.hpp"
#include "game/analytics/AnalyticsManager.hpp"
#include "game/foundation/PrefsExt.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/levels/gameplay/GameScreenController.hpp"
#include "game/player/ProfileManager.hpp"
#include "game/ui/UIManager.hpp"
#include "game/ui/widgets/Relay.hpp"

namespace Core::UI {

FIELDS(HintRewardSideButtonView, anchoredStartPosition, anchoredEndPosition, contentRect, bar, claimButton)
FIELDS(HintRewardSideButtonController)

using Managers::LevelManager;
using Utility::PrefsExt::GetBool, Utility::PrefsExt::SetBool;

namespace {

constexpr float SlideSeconds = 0.5f;
// Draws above 25 give up, so 25 itself still wins: 0 to 25 are 26 lucky draws.
constexpr int CountdownSteps = 20, HighestLuckyDraw = 25;

bool IsCovered() { return UIManager::CurrentState() != GuiState::None; }

}  // namespace

void HintRewardSideButtonView::AddHandlers() { Relay(claimButton, *this, OnClaimButtonClick); }
void HintRewardSideButtonView::RemoveHandlers() { Release(claimButton, *this); }

void HintRewardSideButtonView::InitiateOpen() {
  OnOpenBegin.Raise();
  SetContentEnabled(true);
  claimButton->interactable = true;
  bar->fillAmount = 1;
  moving.Stop();
  moving = Routines::Start(Offer(), object, Bind::Life);
}

// Only the time in which nothing covers the level counts.
Routine HintRewardSideButtonView::Offer() {
  for (float t = 0; t < SlideSeconds;) {
    // The clock stands still under a cover, so the slide goes on from the same place afterwards.
    if (!IsCovered()) Place(t / SlideSeconds), t += Time::dt;
    co_await NextFrame{};
  }
  Place(1);
  OnOpenComplete();
  // The first step leaves 19 / 20, a bar of 0.95, and the last one leaves 0. Each takes 10 / 20 =
  // 0.5 seconds.
  for (int left = CountdownSteps - 1; left >= 0; --left) {
    while (IsCovered()) co_await NextFrame{};
    co_await Seconds{OFFER_DURATION / CountdownSteps};
    bar->fillAmount = static_cast<float>(left) / CountdownSteps;
  }
  Close();
}

void HintRewardSideButtonView::InitiateClose() {
  OnCloseBegin.Raise();
  moving.Stop();
  claimButton->interactable = false;
  // A hidden object has no slide to show, so its content goes at once and the close is still
  // reported as complete.
  if (object->IsActiveInHierarchy()) {
    moving = Routines::Start(SlideOut(), object, Bind::Life);
    return;
  }
  Vanish();
}

Routine HintRewardSideButtonView::SlideOut() {
  for (float t = 0; t < SlideSeconds && object->IsActiveInHierarchy(); t += Time::dt) {
    Place(1 - t / SlideSeconds);
    co_await NextFrame{};
  }
  Vanish();
}

void HintRewardSideButtonView::Vanish() {
  Place(0);
  SetContentEnabled(false);
  OnCloseComplete();
}

void HintRewardSideButtonView::InitiateReset() {
  moving.Stop();
  Place(0);
  // Unlike Vanish, a reset raises no OnCloseComplete.
  SetContentEnabled(false);
}

// Never beside two levels in a row.
void HintRewardSideButtonController::Initialize(int levelNo) {
  // Level 8 looks for the mark that Appear left under the number 7.
  if (GetBool(PlayerPrefKeyExtraHint + std::to_string(levelNo - 1)) || Random::Below(100) > HighestLuckyDraw) return;
  LogOf(*this).Info("Side Hint Sequence Has been started");
  appearing.Stop();
  // The play is remembered because the level may be left or started anew during the delay; the
  // offer then lapses without a mark.
  appearing = LaterScaled(this, INITIAL_DELAY, [this, levelNo, play = LevelManager::CurrentPlay()] {
    if (play == LevelManager::CurrentPlay() && !LevelManager::IsLevelFinalized) Appear(levelNo);
  });
}

void HintRewardSideButtonController::Appear(int levelNo) {
  if (!GameScreenController::IsHintsEnabled())
    return LogOf(*this).Info("Side Hint Button was not displayed for hint is disabled.");
  SetBool(PlayerPrefKeyExtraHint + std::to_string(levelNo), true);
  LogOf(*this).Info("Side Hint Button appeared.");
  Open();
}

void HintRewardSideButtonController::AddHandlers() {
  view->OnClaimButtonClick.Add(this, &HintRewardSideButtonController::Claim);
}

void HintRewardSideButtonController::Open() {
  ViewController::Open();
  Managers::AxonEvents::RewardedAdOpportunity();
}

void HintRewardSideButtonController::ResetController() {
  appearing.Stop();
  ViewController::ResetController();
}

void HintRewardSideButtonController::Claim() {
  auto pay = [self = Ref<HintRewardSideButtonController>(this)] {
    // Paid before the view is looked at, so the hints arrive even when the button is gone by the
    // end of the video.
    Managers::ProfileManager::Instance()->AddHint(REWARDED_ADS_HINT_SIDE_BUTTONS);
    if (self && self->view->IsBound()) self->view->Close();
  };
  Managers::AdsManager::Instance()->WatchRewarded(pay, nullptr, RwType::X2Hint);
}

}  // namespace Core::UI
