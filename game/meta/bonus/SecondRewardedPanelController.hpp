#pragma once
#include "game/ads/core/Placements.hpp"
#include "game/ui/framework/Controller.hpp"
#include "game/ui/popups/PopupViews.hpp"

namespace Core::UI {

// Offers a reward once more for a video.
class SecondRewardedPanelController : public ViewController<BasePopupView> {
 public:
  // One of the two is called in the end: the first when the video was watched, even if the panel has gone by then.
  void Initialize(const std::string& infoKey, std::function<void()> onRewardedSuccess, std::function<void()> onCancel,
                  RwType placement);
  // A copy of some picture of it.
  void ShowReward(Ref<SceneObject> picture);
  void OnClaimButtonClick();
  void OnNoThanksButtonClick();

  using ViewController::Initialize;
  void AddHandlers() override;
  void Open() override;

 private:
  Ref<TextGraphic> MessageText;
  Ref<SceneObject> reward;
  Ref<DelayedView> NoThanksView;
  RwType doubleRwSender = RwType::None;
  std::function<void()> rewardedSuccessCallback, cancelCallback;

  COMPONENT(SecondRewardedPanelController, ViewController<BasePopupView>)
};

}  // namespace Core::UI
