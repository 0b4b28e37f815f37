#pragma once
#include "game/features/shop/ShopController.hpp"
#include "game/ui/popups/PopupViews.hpp"

namespace Core::UI {

// Opens in a level when a hint or a skip can't be paid, and gives the coins for it.
class HintSkipShopController : public ShopController {
 public:
  // The callback is told once whether the player has watched a video for it.
  void Initialize(bool isHint, std::function<void(bool)> callback);

  using ShopController::Initialize;
  void OnStarted() override;
  void Open() override;

 protected:
  void OnBackButtonClicked() override;
  void OnNoThanksButtonClick() override { Answer(false); }

 private:
  void ShowRewardFirst(bool on);
  void BringRewardBack();
  void ShowNoThanksLater();
  void WatchForItem();
  void Answer(bool isEarned);

  std::function<void(bool)> rewardedCallback;
  Ref<Button> hintSkipShopRewardedButton, noThanksButton, exitButton;
  Ref<DelayedView> noThanksButtonView;
  Ref<SceneObject> shopPanel, rewardContainer;
  float shopPanelDefaultPosition = 248, shopPanelWithoutRwContainerPosition = 0;

  COMPONENT(HintSkipShopController, ShopController)
};

}  // namespace Core::UI
