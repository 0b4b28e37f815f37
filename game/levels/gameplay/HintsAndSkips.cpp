/*
 * Takes a press on hint or skip through its checks, finds the first means of payment that works,
 * and then shows the hint or leaves the level. UseHint and UseSkip are the entries: each tries the
 * player's own stock first, then a video, then coins, and last the shop. Videos and the shop
 * answer later, through callbacks that hold a Ref to the controller and, where it matters, the
 * number of the play they began in. A reward that can't be used at once goes to the profile
 * instead. After the shop or the free hint popup, RepeatLater runs the same entry again, so the
 * second try passes all checks anew.
 */
#include "engine/data/Format.hpp"
#include "game/ads/core/AdsManager.hpp"
#include "game/analytics/AnalyticsManager.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/features/shop/HintSkipShopController.hpp"
#include "game/foundation/PrefsExt.hpp"
#include "game/foundation/dreskel/AudioManager.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/levels/gameplay/FreeHintSkipController.hpp"
#include "game/levels/gameplay/GameScreenController.hpp"
#include "game/levels/gameplay/HintModel.hpp"
#include "game/levels/gameplay/SubButtonController.hpp"
#include "game/player/ProfileManager.hpp"
#include "game/ui/LocalizationManager.hpp"
#include "game/ui/UIManager.hpp"

// How a hint or a skip is paid for and given.
namespace Core::UI {

using Managers::AdsManager, Managers::LevelManager, Managers::ProfileManager, Managers::RemoteConfigManager;

namespace {

constexpr const char* PlayerPrefKeyHintQuestion = "PlayerPrefKeyHintQuestion";
constexpr float SecondsAfterFreeHint = GameScreenView::GameOpenDelay + 0.25f, SecondsAfterHintShop = 0.5f,
                SecondsAfterSkipShop = 0.2f;

// Of questions without an id nothing is kept.
bool TryGetHintUsedKey(std::string& key) {
  // A copy, since it is rewritten below while the manager's id must stay as it is.
  auto question = LevelManager::CurrentQuestionId;
  if (question.empty()) return false;
  int32_t number = 0;
  // The min keeps substr within the text when the id is nothing but zeros and no other digit is
  // found.
  auto digits = question.substr(std::min(question.find_first_not_of('0'), question.size()));
  // "7" and "007" both become "007" and so share one key. An id that ParseInt refuses is used as
  // it stands.
  if (ParseInt(digits, number)) question = Format("{0:000}", number);
  key = PlayerPrefKeyHintQuestion + question;
  return true;
}

ProfileManager& Profile() { return *ProfileManager::Instance(); }

}  // namespace

bool GameScreenController::IsHintUsedInThisLevel() {
  std::string key;
  // Without a key the hint counts as unused.
  return TryGetHintUsedKey(key) && Utility::PrefsExt::GetBool(key);
}
void GameScreenController::SetIsHintUsedInThisLevel(bool on) {
  if (std::string key; TryGetHintUsedKey(key)) Utility::PrefsExt::SetBool(key, on);
}

bool GameScreenController::IsHintsEnabled() {
  return UIManager::Instance()->GameScreen()->Model().Get<bool>("IsHintEnabled");
}

bool GameScreenController::IsHintUsed() {
  // A special hint costs each press, so its mark is ignored here; the kind with one cost per level
  // does heed the mark.
  return HintModel::IsTutorialLevel() || (!HintModel::IsSpecialHint() && IsHintUsedInThisLevel());
}

// A new wish replaces the one that still waits to be fulfilled.
int GameScreenController::Request() {
  repeating.Stop();
  return LevelManager::CurrentPlay();
}

bool GameScreenController::IsStillPlayed(int play) const {
  // The play number tells a restarted level from the one in which the wish was made; the rest
  // makes sure that it is on show, running and not covered by a page.
  return play == LevelManager::CurrentPlay() && LevelManager::IsLevelShown() && LevelManager::IsGamePlayActive &&
         !LevelManager::IsLevelFinalized && UIManager::CurrentState() == GuiState::None;
}

void GameScreenController::RepeatLater(float seconds, void (GameScreenController::*use)()) {
  repeating.Stop();
  // The play is taken now and compared when the time is up, so a wish does not carry over into
  // another level.
  repeating = Later(this, seconds, [this, use, play = LevelManager::CurrentPlay()] {
    if (IsStillPlayed(play)) (this->*use)();
  });
}

// Hints.

// Asked before anything is paid. One that is missing is told for nothing, and the button goes.
bool GameScreenController::HasHint() {
  if (!HintModel::IsHintEnabled()) return false;
  if (HintModel::IsDrawnByLevel()) return true;
  // The translation is asked for first, because IsHintMissing is read right after it.
  Model().HintTranslation();
  if (!Model().IsHintMissing()) return true;
  UIManager::Instance()->SetGuiState(GuiState::Hint);
  return false;
}

void GameScreenController::UseHint() {
  // Request runs first, so even a press that is refused here cancels a waiting repeat. HasHint
  // stands before every payment, as it may open the page for a missing hint.
  if (!IsStillPlayed(Request()) || !HasHint() || RunningHint.IsActive()) return;
  int cost = Model().Get<int>("HintCost");
  // The order is the price list: a used hint reopens for nothing, then come an own hint, the free
  // hint popup, a video, coins and the shop. TryConsumeHint and TryConsumeCoin stand in the
  // conditions, so moving a branch changes what the player pays with.
  if (IsHintUsed()) OpenHintMenu();
  else if (Profile().TryConsumeHint(1)) ShowPaidHint([] { Profile().AddHint(1); });
  else if (hintVariantHelper.IsHintRvEnabledAndGivenByFreeHintSkipMenu()) OfferFreeHint();
  else if (view->HintButton->IsRwEnabled()) WatchForHint();
  else if (Profile().TryConsumeCoin(cost)) ShowPaidHint([cost] { Profile().AddCoin(cost); });
  else OpenHelpShop(true);
}

void GameScreenController::ShowPaidHint(std::function<void()> giveBack) {
  // giveBack must return just what the caller took: one hint, or the captured number of coins.
  if (!OpenHintMenu()) giveBack();
  RecheckCoins();
}

void GameScreenController::WatchForHint() {
  // If the level has changed or a hint is already running when the video ends, the reward is kept
  // as a hint in the profile.
  auto succeed = [self = Ref<GameScreenController>(this), play = LevelManager::CurrentPlay()] {
    if (!self || !self->IsStillPlayed(play) || RunningHint.IsActive()) return Profile().AddHint(1);
    self->ShowPaidHint([] { Profile().AddHint(1); });
  };
  AdsManager::Instance()->WatchRewarded(succeed, nullptr, RwType::Hint);
}

void GameScreenController::OfferFreeHint() {
  auto popup = UIManager::Instance()->SetGuiState(GuiState::FreeHintWithRv).As<FreeHintSkipController>();
  if (!popup) return;
  auto answer = [self = Ref<GameScreenController>(this)](bool isEarned) {
    // The hint is not shown from here; UseHint runs again and chooses the payment afresh.
    // GameOpenDelay is part of the wait.
    if (self && isEarned) self->RepeatLater(SecondsAfterFreeHint, &GameScreenController::UseHint);
  };
  popup->SetForReward(RewardType::Hint, answer, false);
}

bool GameScreenController::OpenHintMenu() {
  Managers::AnalyticsManager::OnLevelHint(LevelManager::CurrentLevelNo);
  SetIsHintUsedInThisLevel(true);
  if (!HintModel::IsDrawnByLevel()) return static_cast<bool>(UIManager::Instance()->SetGuiState(GuiState::Hint));
  // A hint drawn by the level needs a listener that draws it. False lets ShowPaidHint return the
  // payment.
  if (!OnCustomHint.HasListeners()) {
    LogOf(*this).Error("OnCustomHint is unsubscribed.");
    return false;
  }
  OnCustomHint.Raise(Model().HintTranslation());
  return true;
}

// Skips.

// A nightmare takes none while an answer is played out, nor when it is lost.
bool GameScreenController::CanBeSkipped(int play) const {
  return IsStillPlayed(play) && view->SkipButton->IsInteractable();
}

void GameScreenController::UseSkip() {
  if (!CanBeSkipped(Request())) return;
  // Bonus levels and levels with hints disabled are let off, as a demand to use the hint first
  // could not be met where there is none to use.
  if (!LevelManager::IsBonusLevelsActive && skipVariantHelper.IsHintPreconditioned() && !IsHintUsedInThisLevel() &&
      IsHintsEnabled()) {
    UIManager::Instance()->ShowMessageBox(Managers::LocalizationManager::Get("LookHintFirst", "Use a hint first!"));
    return Managers::AudioManager::Instance()->Vibrate(PellucorGames::VibratorModule::UIVibrationType::Heavy);
  }
  // An own skip goes first. Coins are tried only if the button offers no video, and the shop opens
  // only if they don't suffice.
  if (Profile().TryConsumeSkip(1)) return Skip();
  if (view->SkipButton->IsRwEnabled()) return WatchForSkip();
  if (!Profile().TryConsumeCoin(Model().Get<int>("SkipCost"))) return OpenHelpShop(false);
  RecheckCoins();
  Skip();
}

void GameScreenController::WatchForSkip() {
  auto succeed = [self = Ref<GameScreenController>(this), play = LevelManager::CurrentPlay()] {
    // Checked again after the video: a level that can't be skipped any more leaves the player one
    // skip richer.
    if (self && self->CanBeSkipped(play)) self->Skip();
    else Profile().AddSkip(1);
  };
  AdsManager::Instance()->WatchRewarded(succeed, nullptr, RwType::Skip);
}

void GameScreenController::Skip() {
  // A level with its own skip handles it alone. If nobody listens, the usual skip below still
  // runs, so the payment is not lost.
  if (isCustomSkipActive && OnCustomSkip.HasListeners()) return OnCustomSkip.Raise();
  if (isCustomSkipActive) LogOf(*this).Error("Custom Skip is Null");
  LevelManager::SkipLevel();
}

// Coins.

void GameScreenController::OpenHelpShop(bool isHint) {
  auto shop = UIManager::Instance()->SetGuiState(GuiState::HintShop).As<HintSkipShopController>();
  if (!shop) return;
  auto answer = [self = Ref<GameScreenController>(this), isHint, play = LevelManager::CurrentPlay()](bool isPaid) {
    if (!isPaid) return;
    // The coins come before the checks, so they are paid even if the controller is gone or another
    // level is in play.
    Profile().AddCoin(RemoteConfigManager::FirebaseConfig()->ShopRewardedGift);
    if (!self) return;
    self->RecheckCoins();
    if (play != LevelManager::CurrentPlay()) return;  // a late video: nobody has asked for help with the next level
    if (isHint) self->RepeatLater(SecondsAfterHintShop, &GameScreenController::UseHint);
    else self->RepeatLater(SecondsAfterSkipShop, &GameScreenController::UseSkip);
  };
  shop->Initialize(isHint, answer);
}

void GameScreenController::WatchForGift() {
  // The amount is read at the press, so the player gets what was offered then.
  auto succeed = [self = Ref<GameScreenController>(this), coins = Model().Get<int>("RewardedCoinGift")] {
    Profile().AddCoin(coins);
    if (self) self->RecheckCoins();
  };
  AdsManager::Instance()->WatchRewarded(succeed, nullptr, RwType::GamePlay);
}

}  // namespace Core::UI
