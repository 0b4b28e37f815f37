/*
 * Runs a popup in which the player can watch a video to earn one hint, one skip or 100 coins.
 * SetForReward picks the offer, hides the exit button for a configured delay and keeps the
 * callback. UpdateTexts puts the offer's texts into the model, and the subscriptions made in
 * AddHandlers draw them. A tap on the main button leads to WatchVideo, and a watched video to
 * Grant and then Answer(true). Leaving goes through Exit to Answer(false), so both ways out meet
 * in Answer, which tells the callback and finishes the popup.
 */
#include "game/levels/gameplay/FreeHintSkipController.hpp"

#include "engine/data/Format.hpp"
#include "game/ads/core/AdsManager.hpp"
#include "game/analytics/AnalyticsManager.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/foundation/glimmet/LocalizationUtility.hpp"
#include "game/player/ProfileManager.hpp"
#include "game/ui/LocalizationManager.hpp"
#include "game/ui/UIManager.hpp"
#include "game/ui/widgets/Relay.hpp"

namespace Core::UI {

FIELDS(FreeHintSkipView, getFreeHintSkipButton, exitButton, titleText, subTitleText, subTitleText2, buttonText,
       infoText, _hintIconGroup, _skipIconGroup, _vornIconGroup)
FIELDS(FreeHintSkipController)

using Managers::LocalizationManager, Managers::ProfileManager;
using PellucorGames::GlimmetModule::LocalizationUtility::FixRtlForRichText;

namespace {

// Serves both the number in the message and the coins that Grant adds, so that what is promised
// and what is given stay the same.
constexpr int FreeVorns = 100;

}  // namespace

// Each key stands beside the English text that is handed to the lookup with it; the placement goes
// to the ads manager when the video is asked for.
struct FreeHintSkipController::Offer {
  RwType placement;
  const char *titleKey, *title, *buttonKey, *button, *infoKey, *info;
};

// The offers are static, so the returned pointer stays valid and the caller has nothing to free. A
// reward without an offer is logged and gives null, which callers must test for.
const FreeHintSkipController::Offer* FreeHintSkipController::OfferOf(RewardType reward) {
  static const Offer hint{RwType::FreeHintWithRv,
                          "FreeHintTitle",
                          "EARN FREE HINT",
                          "GetMoreCoinFromHint",
                          "GET FREE HINT!",
                          "FreeHintMessage",
                          "Watch a quick video to receive A FREE HINT!"};
  static const Offer skip{RwType::FreeSkipWithRv,
                          "FreeSkipTitle",
                          "EARN FREE SKIP",
                          "GetMoreCoinFromSkip",
                          "GET FREE SKIP!",
                          "FreeSkipMessage",
                          "Watch a quick video to receive A FREE SKIP!"};
  static const Offer vorn{RwType::FreeVornWithRv,
                          "FreeVornTitle",
                          "EARN FREE VORNS",
                          "GetMoreCoinFromVorn",
                          "GET FREE VORNS!",
                          "FreeVornMessage_x",
                          "Watch a quick video to receive {0} VORN POINTS!"};
  switch (reward) {
    case RewardType::Hint: return &hint;
    case RewardType::Skip: return &skip;
    case RewardType::Vorn: return &vorn;
  }
  LogFault(NotSupported(Format("{0} is not supported.", EnumName(reward))), "FreeHintSkipController");
  return nullptr;
}

// Starting texts are those of a hint, in line with the controller's initial _rewardType, until
// UpdateTexts replaces them.
void FreeHintSkipModel::Initialize() {
  Set("TitleMessage", "EARN FREE HINT");
  Set("ButtonMessage", "GET FREE HINT!");
  Set("InfoMessage", "Watch a quick video to receive A FREE HINT!");
}

void FreeHintSkipView::SetSubTitlesActive(bool on) {
  Show(subTitleText, on);
  Show(subTitleText2, on);
}
void FreeHintSkipView::SetIcons(RewardType reward) {
  Show(_hintIconGroup, reward == RewardType::Hint);
  Show(_skipIconGroup, reward == RewardType::Skip);
  Show(_vornIconGroup, reward == RewardType::Vorn);
}
void FreeHintSkipView::AddHandlers() {
  Relay(getFreeHintSkipButton, *this, OnGetFreeHintSkipButtonClick);
  Relay(exitButton, *this, OnExitButtonClick);
}
void FreeHintSkipView::RemoveHandlers() {
  Release(getFreeHintSkipButton, *this);
  Release(exitButton, *this);
}

void FreeHintSkipController::SetForReward(RewardType reward, std::function<void(bool)> callback, bool isSpecialLevel) {
  // Must be set before UpdateTexts runs below, because that method takes the reward from this
  // field.
  _rewardType = reward;
  if (auto offer = OfferOf(reward)) rwFrom = offer->placement;
  view->SetIcons(reward);
  view->SetSubTitlesActive(isSpecialLevel);
  // Exit does nothing while this button is hidden, so the back key is held off for the same delay.
  view->SetIsExitButtonActive(false);
  auto delay = static_cast<float>(Managers::RemoteConfigManager::FirebaseConfig()->FreeHintPopupExitButtonDelay);
  LaterScaled(this, delay, [this] { view->SetIsExitButtonActive(true); });
  UpdateTexts();
  _rewardedCallback = std::move(callback);
}

// Also runs on a language change, which is why it takes no argument and reads _rewardType. Coins
// need a formatted message: with FreeVorns at 100, the {0} of the English text turns into "receive
// 100 VORN POINTS!".
void FreeHintSkipController::UpdateTexts() {
  auto offer = OfferOf(_rewardType);
  if (!offer) return;
  Model().Set("TitleMessage", LocalizationManager::Get(offer->titleKey, offer->title));
  Model().Set("ButtonMessage", LocalizationManager::Get(offer->buttonKey, offer->button));
  Model().Set("InfoMessage", _rewardType == RewardType::Vorn ? LocalizationManager::Instance()->GetFormatted(
                                                                   offer->infoKey, offer->info, {FreeVorns})
                                                             : LocalizationManager::Get(offer->infoKey, offer->info));
}

void FreeHintSkipController::AddHandlers() {
  auto show = [this](const char* key, Ref<RichText> field) {
    Model().Subscribe(key, this, [field](bool, const Value& text) { FixRtlForRichText(field, text.ToText()); });
  };
  show("TitleMessage", view->titleText);
  show("ButtonMessage", view->buttonText);
  show("InfoMessage", view->infoText);
  view->OnGetFreeHintSkipButtonClick.Add(this, &FreeHintSkipController::WatchVideo);
  view->OnExitButtonClick.Add(this, &FreeHintSkipController::Exit);
  UIManager::WhenBackIsPressed(this, &FreeHintSkipController::Exit);
}

void FreeHintSkipController::Open() {
  ModelController::Open();
  Managers::AxonEvents::RewardedAdOpportunity();
}

void FreeHintSkipController::OnEnabled() {
  LocalizationManager::OnLanguageChange.Add(this, &FreeHintSkipController::UpdateTexts);
  // Language changes are not heard while the popup is disabled, so the texts are brought up to
  // date here.
  UpdateTexts();
}
void FreeHintSkipController::OnDisabled() {
  LocalizationManager::OnLanguageChange.Remove(this, &FreeHintSkipController::UpdateTexts);
}

// What was watched for is given also if the popup has gone meanwhile.
void FreeHintSkipController::WatchVideo() {
  // Keeps a reward without an offer away from Grant, whose last branch would pay coins for it.
  if (!OfferOf(_rewardType)) return;
  // The reward is copied, so a later SetForReward cannot change what this video pays. The popup is
  // needed just for the answer, hence the test of self and IsOpen after the grant.
  auto succeed = [self = Ref<FreeHintSkipController>(this), reward = _rewardType] {
    Grant(reward);
    if (self && self->view->IsOpen) self->Answer(true);
  };
  Managers::AdsManager::Instance()->WatchRewarded(succeed, nullptr, rwFrom);
}

void FreeHintSkipController::Grant(RewardType reward) {
  auto profile = ProfileManager::Instance();
  if (reward == RewardType::Hint) profile->AddHint(1);
  else if (reward == RewardType::Skip) profile->AddSkip(1);
  else profile->AddCoin(FreeVorns);
}

void FreeHintSkipController::Exit() {
  if (view->IsExitButtonActive()) Answer(false);
}

void FreeHintSkipController::Answer(bool isEarned) {
  // The field is emptied before the call. A second answer then finds nothing to call, and a
  // callback that stores a new one through SetForReward does not lose it.
  if (auto callback = std::exchange(_rewardedCallback, nullptr)) callback(isEarned);
  UIManager::Finish(this);
}

}  // namespace Core::UI
