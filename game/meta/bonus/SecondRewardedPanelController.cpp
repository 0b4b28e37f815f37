/*
 * Drives a panel that offers a reward for watching a video. The caller hands over the text's key,
 * two callbacks and the placement, and may add a copy of a picture. Claiming starts the video and
 * closes the panel only on success, while declining wraps up the view first. On both ways the
 * controller is finished before the caller's callback runs.
 */
#include "game/meta/bonus/SecondRewardedPanelController.hpp"

#include "game/ads/core/AdsManager.hpp"
#include "game/analytics/AnalyticsManager.hpp"
#include "game/foundation/UtilityExtensions.hpp"
#include "game/ui/LocalizationManager.hpp"
#include "game/ui/UIManager.hpp"

namespace Core::UI {

FIELDS(SecondRewardedPanelController, MessageText, reward, NoThanksView, OnClaimButtonClick, OnNoThanksButtonClick)

using Managers::LocalizationManager;

void SecondRewardedPanelController::Initialize(const std::string& infoKey, std::function<void()> onRewardedSuccess,
                                               std::function<void()> onCancel, RwType placement) {
  Core::Utility::UtilityExtensions::CheckAndFixRTL(MessageText,
                                                   LocalizationManager::Get(infoKey, "Get another reward!"));
  rewardedSuccessCallback = std::move(onRewardedSuccess), cancelCallback = std::move(onCancel);
  doubleRwSender = placement;
}
void SecondRewardedPanelController::ShowReward(Ref<SceneObject> picture) {
  auto shown = Copy(picture, reward);
  // The copy may bring along the position and rotation that it had in its old place, so both are
  // set to zero within the holder.
  shown->anchoredPosition = {};
  shown->SetLocalAngles({});
}

void SecondRewardedPanelController::AddHandlers() {
  SetToUnmountOnClose = true;
  UIManager::WhenBackIsPressed(this, &SecondRewardedPanelController::OnNoThanksButtonClick);
}
void SecondRewardedPanelController::Open() {
  ViewController::Open();
  NoThanksView->Open();
  Managers::AxonEvents::RewardedAdOpportunity();
}

void SecondRewardedPanelController::OnClaimButtonClick() {
  // The callback is copied into the lambda instead of being read from the field later, so it does
  // not depend on the panel still being there.
  Managers::AdsManager::Instance()->WatchRewarded(
      [self = Ref<Controller>(this), succeed = rewardedSuccessCallback] {
        UIManager::Finish(self);
        if (succeed) succeed();
      },
      nullptr, doubleRwSender);
}
void SecondRewardedPanelController::OnNoThanksButtonClick() {
  // The back key lands here too, so this keeps it from declining before NoThanksView has been
  // activated.
  if (!NoThanksView->IsActivated) return;
  view->WrapUpAndFinish([self = Ref<Controller>(this), cancel = cancelCallback] {
    UIManager::Finish(self);
    if (cancel) cancel();
  });
}

}  // namespace Core::UI
