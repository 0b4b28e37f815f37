/*
 * Runs the popups that offer a rewarded video, to go on after a failure or to resume a chapter at
 * its entrance, and the panel that closes a finished chapter. ChapterOfferController carries what
 * the offers share: it passes on the buttons, shields the popup on opening and holds the exit back
 * for a while. The derived controllers start that delay in Initialize and decide what approving
 * and leaving mean. Video callbacks check that their popup still exists, so a reward that arrives
 * after it has gone changes nothing here.
 */
#include "game/features/chapters/BonusSecondChanceController.hpp"

#include "engine/data/Format.hpp"
#include "game/ads/core/AdsManager.hpp"
#include "game/analytics/AnalyticsManager.hpp"
#include "game/features/chapters/SpecialChapterConfig.hpp"
#include "game/foundation/dreskel/AudioManager.hpp"
#include "game/foundation/dreskel/ClipNames.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/ui/LocalizationManager.hpp"
#include "game/ui/UIManager.hpp"
#include "game/ui/widgets/ButtonSfxController.hpp"
#include "game/ui/widgets/Relay.hpp"
#include "game/ui/widgets/UIExtensions.hpp"

namespace Core::UI {

FIELDS(BonusSecondChanceView, claimButton, noThanksButton, NoThanksView)
FIELDS(ChapterOfferController)
FIELDS(BonusSecondChanceController)
FIELDS(BonusFetchProgressController, progressText)

using Managers::AdsManager;
using Managers::AudioManager;
using Managers::LevelManager;

namespace {

constexpr float ExitDelay = 3, ExitPulse = 1.1f;

}  // namespace

void BonusSecondChanceView::AddHandlers() {
  Relay(claimButton, *this, OnClaimButtonClick);
  Relay(noThanksButton, *this, OnNoClick);
}
void BonusSecondChanceView::RemoveHandlers() {
  Release(claimButton, *this);
  Release(noThanksButton, *this);
}

void ChapterOfferController::AddHandlers() {
  view->OnClaimButtonClick.Add(this, [this] { OnClickApprove(); });
  view->OnNoClick.Add(this, &ChapterOfferController::OnClickExit);
  UIManager::WhenBackIsPressed(this, &ChapterOfferController::OnBack);
}
// It comes by itself, where a finger may still be busy with the level.
void ChapterOfferController::Open() {
  ViewController::Open();
  UIExtensions::Shield(object);
  Managers::AxonEvents::RewardedAdOpportunity();
}

void ChapterOfferController::HideExitForAWhile() {
  // Cleared before the timer starts, so OnClickExit ignores taps until ActivateExitButton sets it
  // again.
  isExitButtonActive = false;
  view->NoThanksView->ResetView();
  Later(this, ExitDelay, [this] { ActivateExitButton(); });
}
void ChapterOfferController::ActivateExitButton() {
  view->NoThanksView->Open();
  isExitButtonActive = true;
  // The button appears where the player may be tapping already, so it gets a shield of its own;
  // the one from Open was put on before it showed.
  UIExtensions::Shield(view->NoThanksView->object);
}
void ChapterOfferController::OnClickExit() {
  if (isExitButtonActive) Exit();
}
void ChapterOfferController::PlayExitEffect() {
  ButtonSfxController::PlayEffect(view->NoThanksView->object, {1, 1}, true, ExitPulse);
}

// After a failure.

void BonusSecondChanceController::Initialize() {
  ViewController::Initialize();
  AudioManager::Instance()->PlaySfx(ClipNames::LevelFailed);
  HideExitForAWhile();
}

void BonusSecondChanceController::OnClickApprove() {
  // The tag is read at the moment of the click, which lets a derived class change it after the
  // base Initialize.
  AdsManager::Instance()->WatchRewarded(
      [self = Ref<BonusSecondChanceController>(this)] {
        if (self) self->OnSuccess();
      },
      nullptr, _rwTag);
}
void BonusSecondChanceController::OnSuccess() {
  // Raised before the popup wraps up, so that listeners are called while it still exists.
  OnSecondChanceGranted.Raise();
  view->WrapUpAndFinish([self = Ref<Controller>(this)] { UIManager::Finish(self); });
}
void BonusSecondChanceController::Exit() {
  PlayExitEffect();
  UIManager::Instance()->ReturnToMap();
}

// The time of a challenge has run out.
class ChallengeSecondChanceController : public BonusSecondChanceController {
 public:
  void Initialize() override {
    BonusSecondChanceController::Initialize();
    // Set after the base Initialize, yet in time: the tag is first needed when the claim button is
    // pressed.
    _rwTag = RwType::ChallengeLevels;
  }
  void AddHandlers() override {
    BonusSecondChanceController::AddHandlers();
    // The last move was made in time, and has only now come to its end.
    LevelManager::OnLevelSuccessStart.Add(this, [this] { UIManager::Finish(this); });
  }

 protected:
  void OnBack() override {
    // Unlike the no-thanks button, the back button does not wait for the exit delay here; it ends
    // the popup and leaves at once.
    UIManager::Finish(this);
    UIManager::Instance()->ReturnToMap();
  }

  COMPONENT(ChallengeSecondChanceController, BonusSecondChanceController)
};
FIELDS(ChallengeSecondChanceController)

// At the entrance.

void BonusFetchProgressController::Initialize(BonusCategory category, int levelNo) {
  AudioManager::Instance()->Vibrate(PellucorGames::VibratorModule::UIVibrationType::Soft);
  // Kept for the video callback. For a player who comes back at level 7, a watched video leads to
  // GoTo(7) and declining to GoTo(1).
  bonusCategory = category, bonusLevelNo = levelNo;
  progressText->SetText(std::to_string(levelNo));
  HideExitForAWhile();
}

void BonusFetchProgressController::OnClickApprove() {
  AdsManager::Instance()->WatchRewarded(
      [self = Ref<BonusFetchProgressController>(this)] {
        if (self) self->GoTo(self->bonusLevelNo);
      },
      nullptr, RwType::BonusFetch);
}
void BonusFetchProgressController::Exit() {
  // The effect and the change of level wait until the view has wrapped up, and self is checked
  // because the popup may have gone by then.
  view->WrapUpAndFinish([self = Ref<BonusFetchProgressController>(this)] {
    if (!self) return;
    self->PlayExitEffect();
    self->GoTo(1);
  });
}
void BonusFetchProgressController::GoTo(int levelNo) {
  // Both outcomes of the offer pass through here, so the level is set before the popup finishes
  // whichever way the player chose.
  LevelManager::SetBonusLevel(levelNo);
  UIManager::Finish(this);
}

// The last level of a chapter is solved.

class BonusSuccessView : public BasePopupView {
 public:
  Ref<TextGraphic> progressText, nameText;
  Event<> OnClick;

 protected:
  void AddHandlers() override { Relay(continueButton, *this, OnClick); }
  void RemoveHandlers() override { Release(continueButton, *this); }

 private:
  Ref<Button> continueButton;

  COMPONENT(BonusSuccessView, BasePopupView)
};
FIELDS(BonusSuccessView, continueButton, progressText, nameText)

class BonusSuccessController : public ViewController<BonusSuccessView> {
 public:
  void Initialize() override {
    ViewController::Initialize();
    int count = LevelManager::BonusCategoryLevelCount();
    // The chapter has just been completed, so the total stands on both sides: a chapter of 12
    // levels shows 12/12.
    view->progressText->SetText(Format("{0}/{1}", count, count));
    std::string key, fallback;
    // The title is taken from the current chapter, so this panel has to be initialized before
    // another chapter becomes current.
    Configs::SpecialChapterConfig::TryGetTitleTexts(LevelManager::CurrentBonusCategory, key, fallback);
    view->nameText->SetText(Managers::LocalizationManager::Get(key, fallback));
    AudioManager::Instance()->PlaySfx(ClipNames::WinPanelClap);
  }
  void AddHandlers() override {
    view->OnClick.Add(this, &BonusSuccessController::OnExit);
    UIManager::WhenBackIsPressed(this, &BonusSuccessController::OnBack);
  }
  void Open() override {
    ViewController::Open();
    UIExtensions::Shield(object);
  }

 private:
  void OnBack() {
    // The back button lets the view wrap up first, while the continue button calls OnExit
    // directly. OnExit is static, so the callback holds no reference to this controller.
    view->WrapUpAndFinish([] { OnExit(); });
  }
  static void OnExit() { UIManager::Instance()->ReturnToMap(); }

  COMPONENT(BonusSuccessController, ViewController<BonusSuccessView>)
};
FIELDS(BonusSuccessController)

}  // namespace Core::UI
