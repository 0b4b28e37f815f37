/*
 * Drives the panel that follows a won level: it prepares the rewards and buttons, pays claims and
 * returns to the map. Preparation runs from cross promotion to rewards to buttons, as each step
 * reads what the one before has settled. The claim button and the wheel both go through Claim,
 * which grants a free claim at once or asks for a video, and a success ends in OnRewardClaim. The
 * model's RwClaimReward and IsFreeRwClaimEnabled are the state that all these paths share.
 */
#include "game/levels/win/WinPanelController.hpp"

#include "engine/animation/Tween.hpp"
#include "engine/data/Format.hpp"
#include "engine/data/Preferences.hpp"
#include "game/ads/core/AdsManager.hpp"
#include "game/analytics/AnalyticsManager.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/features/selftest/TraumaTestData.hpp"
#include "game/foundation/PrefsExt.hpp"
#include "game/foundation/dreskel/AudioManager.hpp"
#include "game/foundation/dreskel/ClipNames.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/meta/building/BuildingMetaCurrencyManager.hpp"
#include "game/player/ProfileManager.hpp"
#include "game/ui/UIManager.hpp"
#include "game/ui/popups/RewardAnimationController.hpp"
#include "game/ui/widgets/Relay.hpp"
#include "game/ui/widgets/UIExtensions.hpp"

namespace Core::UI {

FIELDS(WinPanelView, RtPool, ButtonAreaRect, HorizontalTraumaBar, CongratulatePanel, GiftBox, BigCrossPromoPanel,
       MiniCrossPromoPanel, RwClaimButtonController, GachaBar, NextButtonGroup, NoThanksView, ProgressBar, ProgressText,
       nextButton, noThanksButton, besideButton, ConfettiParticle, buttonAreaPlace, buttonAreaPlaceWithGacha)
FIELDS(WinPanelController)

using Managers::AdsManager, Managers::AudioManager, Managers::LevelManager, Managers::ProfileManager,
    Managers::RemoteConfigManager;
using Utility::PrefsExt::GetBool, Utility::PrefsExt::SetBool;

namespace {

constexpr const char *MetaIcon = "MetaIcon", *MetaParticle = "MetaParticle";
// All in seconds. TokenSeconds is the length of the sequence in LetTokenFly, 0.3 + 0.2 + 0.5, so a
// change there belongs here too.
constexpr float ButtonDelay = 3, TokenSeconds = 1, ConfettiSeconds = 6, GachaPeriod = 0.5f, SecondGachaDelay = 1,
                GachaStays = 0.5f, ProgressSeconds = 0.8f, LidSeconds = 0.5f, GiftSeconds = 2.5f;

// One preference for each level: level 12 has "rewardClaimed12".
std::string ClaimKey(int levelNo) { return "rewardClaimed" + std::to_string(levelNo); }

// A group that is active but does not open waits for a later Open, as with a free claim. A missing
// view is logged and skipped.
void SetDelayed(Ref<DelayedView> group, const char* name, bool isActive, bool opens, float delay) {
  if (!group) return LogOf("WinPanelController").Error(std::string(name) + ": the view is missing.");
  group->object->SetActive(isActive);
  if (isActive && opens) group->Open(delay);
}

}  // namespace

void WinPanelModel::Initialize() {
  // Starting values; PrepareRewards sets both anew.
  Set("RwClaimReward", RemoteConfigManager::FirebaseConfig()->MapGiftsReward);
  Set("IsFreeRwClaimEnabled", false);
}

void WinPanelView::AddHandlers() {
  Relay(nextButton, *this, OnNextButtonClick);
  Relay(noThanksButton, *this, OnNextButtonClick);
  Relay(besideButton, *this, OnBesideClick);
  RwClaimButtonController->OnRwClaimButtonClick.Add(this, [this] { OnRwClaimButtonClick.Raise(); });
  UIManager::Instance()->TrySubscribeToHeaderShopButton(TypeName(), true);
}
void WinPanelView::RemoveHandlers() {
  // Mirrors AddHandlers: a handler added there must be taken off here.
  for (auto& button : {nextButton, noThanksButton, besideButton}) Release(button, *this);
  RwClaimButtonController->OnRwClaimButtonClick.RemoveAll(this);
  UIManager::Instance()->TryUnsubscribeToHeaderShopButton(TypeName());
}

void WinPanelView::ShowGacha(bool on) {
  Show(GachaBar, on);
  // Wheel and progress bar never show together, and the bar also gives way to the big cross
  // promotion.
  Show(ProgressBar, !on && !Model().IsBigCrossPromoTime);
  Show(HorizontalTraumaBar, !on && TraumaTestData::HasBar());
  ButtonAreaRect->anchoredPosition.y = on ? buttonAreaPlaceWithGacha : buttonAreaPlace;
}

bool WinPanelController::IsRewardClaimed(int levelNo) { return GetBool(ClaimKey(levelNo)); }
void WinPanelController::SetRewardClaimed(int levelNo) { SetBool(ClaimKey(levelNo), true); }

// Opening.

void WinPanelController::Initialize() {
  ModelController::Initialize();
  // First, because the praise, the promotion, the progress and the payment all go by this number.
  Model().LevelNo = LevelManager::CurrentLevelNo;
  view->CongratulatePanel->Initialize(LevelManager::GetCongratulation(), Model().LevelNo);
  PrepareCrossPromo();
  PrepareRewards();
  PrepareButtons();
  AudioManager::Instance()->PlaySfx(ClipNames::WinPanelClap);
  LaterScaled(this, ConfettiSeconds, [this] { HideConfetti(); });
}

void WinPanelController::PrepareCrossPromo() {
  bool isOn = RemoteConfigManager::FirebaseConfig()->IsCrossPromoEnabled;
  auto tile = view->MiniCrossPromoPanel;
  auto slot = view->BigCrossPromoPanel;
  Show(tile, isOn);
  if (isOn) tile->Initialize(), slot->InitializeWithLevel(Model().LevelNo);
  // The slot is asked only after InitializeWithLevel has run, which happens just when the feature
  // is on. Slot and praise take turns in the lines below.
  bool isTime = Model().IsBigCrossPromoTime = isOn && slot->IsCrossPromoTime;
  Show(slot, isTime);
  Show(view->CongratulatePanel, !isTime);
}

void WinPanelController::PrepareRewards() {
  auto& model = Model();
  int reward = 0, gachaReward = 0;
  // Has to come before the questions about gifts, here and in PrepareButtons, and before
  // FillProgressBar reads the amount.
  progressHelper.SetProgressBar(model.LevelNo, reward);
  model.CurrentGachaVersion = RemoteConfigManager::Instance()->GetGachaConfig(gachaReward);
  // The wheel gives way to an earned gift and to the big cross promotion; without it the plain
  // claim button is shown.
  model.IsGachaActive = model.CurrentGachaVersion != GachaVersion::DEFAULT && !progressHelper.IsAnyGiftEarned() &&
                        !model.IsBigCrossPromoTime;
  if (model.IsGachaActive) view->GachaBar->StartGacha(gachaReward, GachaPeriod);
  view->ShowGacha(model.IsGachaActive);
  FillProgressBar();
  // With a wheel this holds until OnGachaClaim puts the stopped reward in its place. Next pays
  // this value if the free claim is still unused.
  model.Set("RwClaimReward", reward);
  model.Set("IsFreeRwClaimEnabled",
            RemoteConfigManager::AdmostConfig()->freeWPClaimEnabled && !GetBool(PlayerPrefIsFreeRwClaimed));
  Show(view->RwClaimButtonController, !model.IsGachaActive);
  view->RwClaimButtonController->SetActiveGroup(progressHelper.IsGiftUiActive);
}

// The step of this level is seen to come.
void WinPanelController::FillProgressBar() {
  constexpr int LevelsPerGift = WinProgressHelper::LevelsPerGift;
  float end = progressHelper.ProgressAmount;
  // Shared, because the tween goes on reading and writing it after this method has returned. If a
  // gift took 5 levels and the end were 0.6, the bar would run from 0.4 to 0.6 and the text say 3
  // / 5. The maximum keeps an end of 0 from starting below zero.
  auto shown = std::make_shared<float>(std::max(0.0f, end - 1.0f / LevelsPerGift));
  auto show = [shown, bar = view->ProgressBar](float ratio) { bar->SetCurrentFillRatio(*shown = ratio); };
  show(*shown);
  Tweens::Value(
      view->ProgressBar, [shown] { return *shown; }, show, end, ProgressSeconds);
  view->ProgressText->text = Format("{0} / {1}", std::lround(end * LevelsPerGift), LevelsPerGift);
}

void WinPanelController::PrepareButtons() {
  bool isFree = Model().Get<bool>("IsFreeRwClaimEnabled"), isGift = progressHelper.IsAnyGiftEarned();
  // Whoever taps where "Next" always is starts no video.
  if (isFree) view->RwClaimButtonController->object->SetSiblingIndex(0);
  else if (isGift && view->NoThanksView) view->NoThanksView->object->SetSiblingIndex(0);
  for (auto& group : {view->NextButtonGroup, view->NoThanksView})
    if (group) group->ResetView();
  bool flies = ShowToken();
  // The buttons wait for the token: 4 seconds when it flies, 3 otherwise.
  SetDelayedButtons(isGift, isFree, ButtonDelay + (flies ? TokenSeconds : 0));
}

void WinPanelController::AddHandlers() {
  view->OnNextButtonClick.Add(this, &WinPanelController::OnNextButtonClick);
  view->OnRwClaimButtonClick.Add(this, &WinPanelController::OnRwClaimButtonClick);
  view->OnBesideClick.Add(this, &WinPanelController::ShowNextAtOnce);
  view->GachaBar->OnGachaClaim.Add(this, &WinPanelController::OnGachaClaim);
  view->CongratulatePanel->OnThumbsUpButtonClick.Add(this, &WinPanelController::OnThumbsUpButtonClick);
  view->CongratulatePanel->OnThumbsDownButtonClick.Add(this, &WinPanelController::OnThumbsDownButtonClick);
  // Back does not leave the panel; it only brings the waiting button forward.
  UIManager::WhenBackIsPressed(this, &WinPanelController::ShowNextAtOnce);
  // Keeps the claim button, the wheel and _showRewardedButton in step, so the flag is changed
  // through the model and not in the views.
  Model().Subscribe("IsFreeRwClaimEnabled", this, [this](bool, const Value& isFree) {
    view->RwClaimButtonController->OnFreeRwClaimEnabledChanged(isFree.Get<bool>());
    view->GachaBar->OnFreeRwClaimEnabledChanged(isFree.Get<bool>());
    _showRewardedButton = !isFree.Get<bool>();
  });
  Model().Subscribe("RwClaimReward", this,
                    [this](bool, const Value& reward) { view->RwClaimButtonController->SetReward(reward.Get<int>()); });
}

void WinPanelController::Open() {
  ModelController::Open();
  // A finger may still be busy with the level: the coins are where its tick was, and claim and wheel start a video.
  UIManager::Instance()->ShieldUpperCorners();
  UIExtensions::Shield(view->RwClaimButtonController->object);
  UIExtensions::Shield(view->GachaBar->object);
  // With a free claim no video is on offer, so none is reported.
  if (_showRewardedButton) Managers::AxonEvents::RewardedAdOpportunity();
}

// The token of the building game is the player's already: it came with the level.

bool WinPanelController::ShowToken() {
  // Reading clears the mark, so one token flies at most once, even if no pool or target is found
  // and nothing is shown.
  bool isNew = std::exchange(Managers::BuildingMetaCurrencyManager::IsHammerNew, false);
  auto target = isNew && view->RtPool ? UIManager::Instance()->HeaderIconMoveTarget() : nullptr;
  if (target) LetTokenFly(target);
  return static_cast<bool>(target);
}

void WinPanelController::LetTokenFly(Ref<SceneObject> target) {
  auto pool = view->RtPool;
  pool->InitializeDictionary();
  auto icon = pool->Get(MetaIcon), particle = pool->Get(MetaParticle);
  icon->SetParent(target);
  icon->SetSiblingIndex(0);
  // The particle hangs on the icon, so moving and scaling the icon carries both.
  particle->SetParent(icon);
  icon->localScale = {0.2f, 0.2f, 1};
  auto picture = icon->Get<Image>();
  picture->color.a = 0;
  AudioManager::Instance()->PlaySfx(ClipNames::BuildingTokenAppear);
  Sequence::Make(icon)
      ->Append(Tweens::Scale(icon, 1, 0.3f)->SetEase(Ease::OutBack))
      ->Join(Tweens::Fade(picture, 1, 0.2f)->SetEase(Ease::Linear))
      ->AppendInterval(0.2f)
      ->Append(Tweens::Move(icon, target->WorldPosition(), 0.5f)->SetEase(Ease::OutSine))
      ->Join(Tweens::Scale(icon, 0.33f, 0.5f)->SetEase(Ease::OutSine))
      ->OnStart([] { AudioManager::Instance()->PlaySfx(ClipNames::BuildingTokenAdd); })
      ->OnComplete([pool, icon, particle] {
        // The icon hangs on the header and not on the panel, so it can outlive the pool it came
        // from.
        if (!pool) return Destroy(icon);  // the panel was left meanwhile
        // The flight ends at a scale of 0.33; the pool gets the icon back at full size for its
        // next use.
        icon->localScale = {1, 1, 1};
        pool->Release(MetaParticle, particle);
        pool->Release(MetaIcon, icon);
        icon->anchoredPosition = {};
      });
}

// Leaving.

void WinPanelController::SetDelayedButtons(bool isGiftEarned, bool isFreeClaim, float delay) {
  // Exactly one group is active: Next without a gift, NoThanks with one. With a free claim neither
  // opens by itself; it takes a claim or ShowNextAtOnce.
  SetDelayed(view->NextButtonGroup, "NextButtonGroup", !isGiftEarned, !isFreeClaim, delay);
  SetDelayed(view->NoThanksView, "NoThanksView", isGiftEarned, !isFreeClaim, delay);
}

// For who is in a hurry.
void WinPanelController::ShowNextAtOnce() {
  // The inactive group is passed over, so a hurried tap cannot bring up both.
  for (auto& group : {view->NextButtonGroup, view->NoThanksView})
    if (group && group->object->IsActive()) group->Open(0);
}

void WinPanelController::OnNextButtonClick() {
  // Further taps while leaving must not pay, show an ad or return a second time.
  if (std::exchange(isLeft, true)) return;
  // Whoever passes by the free claim still gets its coins. If it was claimed before, OnRewardClaim
  // has cleared the flag and nothing is paid twice.
  if (Model().Get<bool>("IsFreeRwClaimEnabled")) {
    UseFreeClaim();
    Pay(Model().LevelNo, Model().Get<int>("RwClaimReward"));
  }
  // The mark is also set by a free claim made with the button or the wheel, so that spares the
  // player this ad as well.
  if (!Model().IsWatchedRewarded) AdsManager::Instance()->WatchInterstitial(IntersType::AfterWin);
  HideConfetti();
  UIManager::Instance()->ReturnToMap();
}

void WinPanelController::Rate(bool isLiked) { Managers::AnalyticsManager::OnLevelRate(Model().LevelNo, isLiked); }

// Claims.

void WinPanelController::Pay(int levelNo, int reward) {
  // Uses nothing of the panel but its arguments, so Claim can still pay when the panel is gone.
  SetRewardClaimed(levelNo);
  ProfileManager::Instance()->AddCoin(reward);
}

void WinPanelController::UseFreeClaim() {
  // The preference ends the offer for later panels, the model value for this one.
  SetBool(PlayerPrefIsFreeRwClaimed, true);
  Model().Set("IsFreeRwClaimEnabled", false);
}

void WinPanelController::Claim(RwType placement, void (WinPanelController::*succeed)(),
                               void (WinPanelController::*fail)()) {
  if (Model().Get<bool>("IsFreeRwClaimEnabled")) return (this->*succeed)();
  auto self = Ref<WinPanelController>(this);
  // Level and reward are copied now, for the video may end after the panel has been left. Then the
  // coins are paid all the same, without celebration; a failure is simply dropped.
  auto onSuccess = [self, succeed, levelNo = Model().LevelNo, reward = Model().Get<int>("RwClaimReward")] {
    if (self) (*self.*succeed)();
    else Pay(levelNo, reward);
  };
  auto onFail = [self, fail] {
    if (self) (*self.*fail)();
  };
  AdsManager::Instance()->WatchRewarded(onSuccess, onFail, placement);
  HideConfetti();
}

void WinPanelController::OnRwClaimButtonClick() {
  // Off before the video is asked for, so a second tap cannot ask for another.
  view->RwClaimButtonController->SetInteractable(false);
  Claim(RwType::WinClaim, &WinPanelController::OnRewardClaim, &WinPanelController::OnClaimFail);
}

void WinPanelController::OnRewardClaim() {
  auto& model = Model();
  int reward = model.Get<int>("RwClaimReward");
  // Both ways lead here, after a video and without one, so the free claim is used up only if it
  // was the one taken.
  if (model.Get<bool>("IsFreeRwClaimEnabled")) UseFreeClaim();
  Pay(model.LevelNo, reward);
  model.IsWatchedRewarded = true;
  // False even when a gift was earned: after a claim there is nothing left to decline, so Next
  // replaces NoThanks without delay.
  SetDelayedButtons(false, false, 0);
  auto celebration = UIManager::Instance()->SetGuiState(GuiState::RewardAnimation).As<RewardAnimationController>();
  // The coins are already paid, so a missing celebration costs the player nothing.
  if (celebration) celebration->Initialize(reward);
  Show(view->RwClaimButtonController, false);
  if (progressHelper.IsGiftUiActive && view->GiftBox) Start(OpenGift(view->GiftBox));
}

// It stands where the praise was.
Routine WinPanelController::OpenGift(Ref<Animator> box) {
  // The praise may already be hidden by the big cross promotion, and must then stay hidden
  // afterwards.
  bool isPraised = view->CongratulatePanel->object->IsActive();
  Show(view->CongratulatePanel, false);
  box->object->SetActive(true);
  // The box is seen shut for half a second before the lid moves; with the 2.5 seconds that follow
  // it stands for 3.
  co_await Seconds{LidSeconds};
  box->SetBool("Open", true);
  AudioManager::Instance()->PlaySfx(ClipNames::GiftOpens);
  co_await Seconds{GiftSeconds};
  box->object->SetActive(false);
  Show(view->CongratulatePanel, isPraised);
}

void WinPanelController::OnGachaClaim(int gachaReward) {
  // Before Claim, which copies this value for the video, and OnRewardClaim, which pays it.
  Model().Set("RwClaimReward", gachaReward);
  Claim(RwType::WinGachaClaim, &WinPanelController::OnGachaSuccess, &WinPanelController::OnGachaFail);
}

void WinPanelController::OnGachaSuccess() {
  OnRewardClaim();
  auto wheel = view->GachaBar;
  wheel->SetInteractable(false);  // it swings again if the video came late
  // The count goes up with every success, so even with TWO_GACHA the second one takes the wheel
  // away.
  bool comesAgain = ++GachaClaimCount == 1 && Model().CurrentGachaVersion == GachaVersion::TWO_GACHA;
  if (!comesAgain) {
    Later(this, GachaStays, [this] { view->ShowGacha(false); });
    return;
  }
  Later(this, SecondGachaDelay, [wheel] {
    // The doubled base stays in the wheel: 20 becomes 40, and a band of 3 then pays 120 instead of
    // 60. The period is kept.
    wheel->StartGachaSecond(wheel->BaseReward * 2);
    wheel->SetInteractable(true);
  });
}

void WinPanelController::OnGachaFail() {
  // StopGecha has switched off both the button and the swing. Both come back, and the pin goes on
  // from where it stopped.
  view->GachaBar->SetInteractable(true);
  view->GachaBar->RestoreGachaClaim();
}

}  // namespace Core::UI
