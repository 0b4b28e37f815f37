/*
 * Shows how many coins a rewarded video gives and hands the ads manager the payment to make for
 * it. The gift travels from the remote config into the model, and the subscription made in
 * AddHandlers writes it to the label with a plus sign in front. The view turns its buttons into
 * events, and the controller listens to those and to the back key.
 */
#include "game/features/shop/ShopController.hpp"

#include "game/ads/core/AdsManager.hpp"
#include "game/analytics/AnalyticsManager.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/player/ProfileManager.hpp"
#include "game/ui/UIManager.hpp"
#include "game/ui/widgets/Relay.hpp"

namespace Core::UI {

FIELDS(ShopView, rewardedButton, backButton, RewardedGiftText, TitleText, FooterPaddingArea, GetFreeHintText,
       GetFreeSkipText)
FIELDS(ShopController)

using Managers::ProfileManager, Managers::RemoteConfigManager;

// Declares the key before AddHandlers subscribes to it, since BaseModel::Subscribe refuses a key
// that does not exist.
void ShopModel::Initialize() { Set("ShopRewardedGift", RemoteConfigManager::FirebaseConfig()->ShopRewardedGift); }

void ShopView::AddHandlers() {
  Relay(rewardedButton, *this, OnRewardedButtonClick);
  Relay(backButton, *this, OnBackButtonClick);
  UIManager::Instance()->TrySubscribeToHeaderShopButton(TypeName(), false);
  UIManager::Instance()->TrySubscribeToHeaderBackButton(TypeName());
}
void ShopView::RemoveHandlers() {
  Release(rewardedButton, *this);
  Release(backButton, *this);
  auto screens = UIManager::Instance();
  // The shop's own buttons are released before this check, so they are let go even when there is
  // no manager.
  if (!screens) return;
  screens->TryUnsubscribeToHeaderShopButton(TypeName());
  screens->TryUnsubscribeToHeaderBackButton(TypeName());
}

void ShopController::Initialize() {
  ModelController::Initialize();
  bool hasFooter = UIManager::Instance()->IsFooterActive();
  Show(view->TitleText, !hasFooter);
  Show(view->FooterPaddingArea, hasFooter);
}

void ShopController::AddHandlers() {
  view->OnRewardedButtonClick.Add(this, &ShopController::WatchForCoins);
  view->OnBackButtonClick.Add(this, &ShopController::OnNoThanksButtonClick);
  UIManager::WhenBackIsPressed(this, &ShopController::OnBackButtonClicked);
  Model().Subscribe("ShopRewardedGift", this, [this](bool, const Value& coins) {
    if (view->RewardedGiftText) view->RewardedGiftText->text = "+" + coins.ToText();
  });
}

void ShopController::OnStarted() {
  // The config may become ready later, so the callback tests self before it touches the model.
  RemoteConfigManager::Instance()->NowAndWhenReady([self = Ref<ShopController>(this)] {
    if (self) self->ReadGift();
  });
}
void ShopController::ReadGift() {
  Model().Set("ShopRewardedGift", RemoteConfigManager::FirebaseConfig()->ShopRewardedGift);
}

void ShopController::Open() {
  ModelController::Open();
  Managers::AxonEvents::GameShopEnter();
  Managers::AxonEvents::RewardedAdOpportunity();
}

void ShopController::WatchForCoins() {
  LogOf(*this).Info("Rewarded button click");
  // The amount is taken at the click: a config that arrives during the video does not change what
  // is paid.
  auto pay = [coins = Model().Get<int>("ShopRewardedGift")] { ProfileManager::Instance()->AddCoin(coins); };
  Managers::AdsManager::Instance()->WatchRewarded(pay, nullptr, RwType::Shop);
}

void ShopController::OnNoThanksButtonClick() { UIManager::Finish(this); }

}  // namespace Core::UI
