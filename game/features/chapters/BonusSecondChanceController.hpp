#pragma once
#include "engine/text/Text.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/ads/core/Placements.hpp"
#include "game/config/Chapters.hpp"
#include "game/ui/framework/Controller.hpp"
#include "game/ui/popups/PopupViews.hpp"

namespace Core::UI {

// A video button, and another one that has a view of its own.
class BonusSecondChanceView : public BasePopupView {
 public:
  Ref<PellucorGames::WexmoorCore::View> NoThanksView;
  Event<> OnClaimButtonClick, OnNoClick;

 protected:
  void AddHandlers() override;
  void RemoveHandlers() override;

 private:
  Ref<Button> claimButton, noThanksButton;

  COMPONENT(BonusSecondChanceView, BasePopupView)
};

// Offers a video in a chapter. The way out appears late.
class ChapterOfferController : public ViewController<BonusSecondChanceView> {
 public:
  void AddHandlers() override;
  void Open() override;

 protected:
  void HideExitForAWhile();
  virtual void OnClickApprove() = 0;
  virtual void Exit() = 0;
  virtual void OnBack() { OnClickExit(); }
  void PlayExitEffect();

 private:
  void OnClickExit();
  void ActivateExitButton();

  bool isExitButtonActive = false;

  COMPONENT(ChapterOfferController, ViewController<BonusSecondChanceView>)
};

// After a failure in a chapter: a video lets the level go on.
class BonusSecondChanceController : public ChapterOfferController {
 public:
  static inline Event<> OnSecondChanceGranted;

  void Initialize() override;

 protected:
  void OnClickApprove() override;
  void Exit() override;

  RwType _rwTag = RwType::BonusSecond;

 private:
  void OnSuccess();

  COMPONENT(BonusSecondChanceController, ChapterOfferController)
};

// At the entrance of a chapter that is half done: a video leads on from there.
class BonusFetchProgressController : public ChapterOfferController {
 public:
  void Initialize(BonusCategory category, int levelNo);

  using ChapterOfferController::Initialize;

 protected:
  void OnClickApprove() override;
  void Exit() override;

 private:
  void GoTo(int levelNo);

  BonusCategory bonusCategory = BonusCategory::None;
  int bonusLevelNo = 1;
  Ref<TextGraphic> progressText;

  COMPONENT(BonusFetchProgressController, ChapterOfferController)
};

}  // namespace Core::UI
