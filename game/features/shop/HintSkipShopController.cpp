/*
 * Extends the shop with an offer to earn a hint or a skip by watching an ad. Initialize takes the
 * kind of item and the callback that grants it, and must come before the tap on the ad button,
 * which copies that callback. Open then shows either the offer with the shop or the shop alone,
 * and Answer reports the result and finishes the popup.
 */
#include "game/features/shop/HintSkipShopController.hpp"

#include "engine/animation/Tween.hpp"
#include "game/ads/core/AdsManager.hpp"
#include "game/analytics/AnalyticsManager.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/ui/UIManager.hpp"
#include "game/ui/widgets/Relay.hpp"

namespace Core::UI {

FIELDS(HintSkipShopController, hintSkipShopRewardedButton, noThanksButtonView, noThanksButton, exitButton, shopPanel,
       rewardContainer, shopPanelDefaultPosition, shopPanelWithoutRwContainerPosition)

namespace {

constexpr float NoThanksDelay = 3, MoveSeconds = 1;

// Depth stays at 1, so a scale of 0 hides a part on the screen without deactivating it.
void SetScale(Ref<SceneObject> part, float scale) { part->localScale = {scale, scale, 1}; }

}  // namespace

void HintSkipShopController::Initialize(bool isHint, std::function<void(bool)> callback) {
  rewardedCallback = std::move(callback);
  Show(view->GetFreeSkipText, !isHint);
  Show(view->GetFreeHintText, isHint);
}

void HintSkipShopController::OnStarted() {
  ShopController::OnStarted();
  hintSkipShopRewardedButton->click.Add(this, &HintSkipShopController::WatchForItem);
  noThanksButton->click.Add(this, &HintSkipShopController::OnNoThanksButtonClick);
  exitButton->click.Add(this, &HintSkipShopController::BringRewardBack);
}

void HintSkipShopController::Open() {
  ShopController::Open();
  Managers::AxonEvents::RewardedAdOpportunity();
  // The setting asks for the shop first, so it is negated: false shows the reward offer at once.
  ShowRewardFirst(!Managers::RemoteConfigManager::AdmostConfig()->shopBeforeRewardedAd);
}

// Else the shop stands alone until the player wants to leave it.
void HintSkipShopController::ShowRewardFirst(bool on) {
  shopPanel->SetLocalPosition({0, on ? shopPanelDefaultPosition : shopPanelWithoutRwContainerPosition, 0});
  // The exit button and the reward take turns: one is at full size while the other is at 0.
  SetScale(exitButton->object, on ? 0 : 1);
  SetScale(rewardContainer, on ? 1 : 0);
  noThanksButtonView->ResetView();
  if (on) ShowNoThanksLater();
}

// In the layout with the shop alone, exit does not close the popup: it slides the shop to its
// default place, shrinks itself and grows the offer within the same second.
void HintSkipShopController::BringRewardBack() {
  Tweens::MoveLocalAxis(shopPanel, Axis::Y, shopPanelDefaultPosition, MoveSeconds);
  Tweens::Scale(exitButton->object, 0, MoveSeconds);
  Tweens::Scale(rewardContainer, 1, MoveSeconds);
  ShowNoThanksLater();
}

void HintSkipShopController::ShowNoThanksLater() {
  // Reset first, so the delay starts afresh whichever layout led here.
  noThanksButtonView->ResetView();
  noThanksButtonView->Open(NoThanksDelay);
}

// The callback pays, so it is told also when the player has left the popup meanwhile.
void HintSkipShopController::WatchForItem() {
  auto succeed = [self = Ref<HintSkipShopController>(this), callback = rewardedCallback] {
    if (self && self->view->IsOpen) self->Answer(true);
    else if (callback) callback(true);
  };
  Managers::AdsManager::Instance()->WatchRewarded(succeed, nullptr, RwType::HintSkipShop);
}

void HintSkipShopController::Answer(bool isEarned) {
  // The member is emptied before the call, so a second answer, even from inside the callback,
  // finds nothing to call.
  if (auto callback = std::exchange(rewardedCallback, nullptr)) callback(isEarned);
  UIManager::Finish(this);
}

void HintSkipShopController::OnBackButtonClicked() {
  // Back counts as no thanks, but only once that button is open or opening; before that it is
  // ignored.
  if (noThanksButtonView->IsOpen || noThanksButtonView->IsOpening) OnNoThanksButtonClick();
}

}  // namespace Core::UI
