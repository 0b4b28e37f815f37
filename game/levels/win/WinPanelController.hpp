#pragma once
#include "game/ads/core/Placements.hpp"
#include "game/config/GachaRemoteHelper.hpp"
#include "game/features/promotion/BigCrossPromoController.hpp"
#include "game/features/promotion/MiniCrossPromoController.hpp"
#include "game/foundation/Pools.hpp"
#include "game/levels/win/GachaController.hpp"
#include "game/levels/win/WinProgressHelper.hpp"
#include "game/levels/win/WinWidgets.hpp"
#include "game/ui/framework/Controller.hpp"
#include "game/ui/popups/PopupViews.hpp"
#include "game/ui/widgets/LoadingBar.hpp"

namespace Core::UI {

class WinPanelModel : public BaseModel {
 public:
  int LevelNo = 0;
  GachaVersion CurrentGachaVersion = GachaVersion::DEFAULT;
  bool IsBigCrossPromoTime = false, IsGachaActive = false, IsWatchedRewarded = false;

  void Initialize() override;
};

class WinPanelView : public ModelView<WinPanelModel> {
 public:
  Ref<Utility::UiRectPool> RtPool;
  Ref<SceneObject> ButtonAreaRect, ConfettiParticle;
  Ref<SceneObject> HorizontalTraumaBar;  // the way to the self-test's result
  Ref<CongratulatePanelController> CongratulatePanel;
  Ref<BigCrossPromoController> BigCrossPromoPanel;  // after some levels, in place of the praise
  Ref<MiniCrossPromoController> MiniCrossPromoPanel;
  Ref<WinRwClaimController> RwClaimButtonController;
  Ref<GachaController> GachaBar;
  Ref<Animator> GiftBox;  // the one of the full bar, as it opens
  Ref<DelayedView> NextButtonGroup, NoThanksView;
  Ref<LoadingBarView> ProgressBar;
  Ref<TextGraphic> ProgressText;
  Event<> OnNextButtonClick, OnRwClaimButtonClick, OnBesideClick;

  void ShowGacha(bool on);

 protected:
  void AddHandlers() override;
  void RemoveHandlers() override;

 private:
  Ref<Button> nextButton, noThanksButton, besideButton;
  float buttonAreaPlace = 0, buttonAreaPlaceWithGacha = 0;  // the wheel needs room

  COMPONENT(WinPanelView, ModelView<WinPanelModel>)
};

// Follows a solved level: it praises, pays and leads on. Coins and tokens are the player's before anything flies.
class WinPanelController : public ModelController<WinPanelView> {
 public:
  static constexpr const char* PlayerPrefIsFreeRwClaimed = "PlayerPrefIsFreeRwClaimed";

  static bool IsRewardClaimed(int levelNo);
  static void SetRewardClaimed(int levelNo);

  void OnNextButtonClick();
  void OnRwClaimButtonClick();
  void OnGachaClaim(int gachaReward);
  void OnThumbsUpButtonClick() { Rate(true); }
  void OnThumbsDownButtonClick() { Rate(false); }

  void Initialize() override;
  void AddHandlers() override;
  void Open() override;

 private:
  void PrepareCrossPromo();
  void PrepareRewards();
  void PrepareButtons();
  void FillProgressBar();
  Routine OpenGift(Ref<Animator> box);
  // Whether one flies.
  bool ShowToken();
  void LetTokenFly(Ref<SceneObject> target);
  void SetDelayedButtons(bool isGiftEarned, bool isFreeClaim, float delay);
  void ShowNextAtOnce();

  // Claims are paid also when the panel has gone meanwhile.
  static void Pay(int levelNo, int reward);
  void UseFreeClaim();
  void Claim(RwType placement, void (WinPanelController::*succeed)(), void (WinPanelController::*fail)());
  void OnRewardClaim();
  void OnGachaSuccess();
  void OnGachaFail();
  void OnClaimFail() { view->RwClaimButtonController->SetInteractable(true); }

  void Rate(bool isLiked);
  void HideConfetti() { view->ConfettiParticle->SetActive(false); }

  WinProgressHelper progressHelper;
  int GachaClaimCount = 0;  // those paid
  bool _showRewardedButton = false, isLeft = false;

  COMPONENT(WinPanelController, ModelController<WinPanelView>)
};

}  // namespace Core::UI
