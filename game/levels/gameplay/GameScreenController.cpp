/*
 * Keeps the game screen in step with the level, the player's profile and the remote configuration.
 * Sources write into the model through the Refresh and Prepare methods, and the subscriptions made
 * in ShowValues carry each value on to its widget. A level begins with PrepareForLevel or
 * PrepareForBonusLevel; when the view then opens, its events put the level to sleep, wake and
 * activate it, and check bonus progress. The challenge timer is started paused and runs after
 * LetTimeRun. KeepInSight lifts the screen above a page that covers its foot.
 */
#include "game/levels/gameplay/GameScreenController.hpp"

#include "engine/animation/Tween.hpp"
#include "engine/data/Format.hpp"
#include "game/analytics/AnalyticsManager.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/features/chapters/SpecialChapterConfig.hpp"
#include "game/foundation/glimmet/LocalizationUtility.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/levels/gameplay/HintModel.hpp"
#include "game/levels/gameplay/HintRewardSideButtonController.hpp"
#include "game/levels/gameplay/LevelTimerController.hpp"
#include "game/levels/gameplay/ShowYourProofBehaviour.hpp"
#include "game/levels/gameplay/SubButtonController.hpp"
#include "game/player/BonusCategoryInfo.hpp"
#include "game/player/ProfileManager.hpp"
#include "game/ui/LocalizationManager.hpp"
#include "game/ui/UIManager.hpp"
#include "game/ui/widgets/Relay.hpp"
#include "game/ui/widgets/RunningNumber.hpp"
#include "game/ui/widgets/UIExtensions.hpp"

// What the screen shows, and how it is prepared for a level.
namespace Core::UI {

FIELDS(GameScreenController, backupTaggedIcons)

using Managers::AnalyticsManager, Managers::LevelManager, Managers::LocalizationManager, Managers::ProfileManager,
    Managers::RemoteConfigManager;
using PellucorGames::GlimmetModule::LocalizationUtility::FixRtlForRichText;

void GameScreenController::Initialize() {
  ModelController::Initialize();
  Show(view->QuestionTitleText, false);
}

void GameScreenController::AddHandlers() {
  ShowValues();
  ListenToButtons();
  ListenToLevel();
}

void GameScreenController::ShowValues() {
  // Binds one model key to one action and drops the bool that the subscription also passes.
  auto when = [this](const char* key, auto show) {
    Model().Subscribe(key, this, [show](bool, const Value& value) { show(value); });
  };
  // The lambdas below hold a plain reference to the view, so it has to live as long as these
  // subscriptions.
  auto& v = *view;
  // The parameter's type is deduced, so Get depends on it and needs the word template before its
  // name.
  when("Coin", [&v](auto& coins) { RunningNumber::Show(v.CoinText, coins.template Get<int>()); });
  when("Hint", [&v](auto& count) { v.HintButton->SetFreeCount(count.template Get<int>()); });
  when("Skip", [&v](auto& count) { v.SkipButton->SetFreeCount(count.template Get<int>()); });
  when("HintCost", [&v](auto& cost) { v.HintButton->SetShortInfo("x" + cost.ToText()); });
  when("SkipCost", [&v](auto& cost) { v.SkipButton->SetShortInfo("x" + cost.ToText()); });
  when("RewardedCoinGift", [&v](auto& coins) { v.RewardedButton->SetShortInfo("+" + coins.ToText()); });
  when("IsHintWithRwEnabled", [&v](auto& on) { v.HintButton->SetIsRwEnabled(on.template Get<bool>()); });
  when("IsSkipWithRwEnabled", [&v](auto& on) { v.SkipButton->SetIsRwEnabled(on.template Get<bool>()); });
  when("IsHintFreeBadgeActive", [&v](auto& on) { v.HintButton->SetIsRwFreeBadgeActive(on.template Get<bool>()); });
  when("IsSkipFreeBadgeActive", [&v](auto& on) { v.SkipButton->SetIsRwFreeBadgeActive(on.template Get<bool>()); });
  when("IsHintEnabled", [&v](auto& on) { Show(v.HintButton, on.template Get<bool>()); });
  when("IsRewardedEnabled", [&v](auto& on) { Show(v.RewardedButton, on.template Get<bool>()); });
  when("IsSkipEnabled", [&v](auto& on) { Show(v.SkipButton, on.template Get<bool>()); });
  when("IsSpecialLevel", [this](auto&) { UpdateButtonsForLevel(); });
  when("LevelNo", [this](auto&) { ShowTitle(); });
  view->RewardedButton->SetIsRwEnabled(true);
}

void GameScreenController::ListenToButtons() {
  // Returns a handler for later, not an action: open(state) alone changes nothing, which is why
  // the shop handler below calls the result with a second pair of parentheses.
  auto open = [](GuiState state) { return [state] { UIManager::Instance()->SetGuiState(state); }; };
  view->OnSettingsButtonClick.Add(this, open(GuiState::Settings));
  view->OnCoinBarShopButtonClick.Add(this, [open] {
    AnalyticsManager::OnShopButtonClick(Models::Analytics::Variants::Shop::GamePlay);
    open(GuiState::Shop)();
  });
  view->OnHintButtonClick.Add(this, &GameScreenController::UseHint);
  view->OnRewardedButtonClick.Add(this, &GameScreenController::WatchForGift);
  view->OnSkipButtonClick.Add(this, &GameScreenController::UseSkip);
  view->OnResetButtonClick.Add(this, [] {
    if (!LevelManager::IsLevelFinalized) OnResetClick.Raise();
  });
  view->OnHomeButtonClick.Add(this, &GameScreenController::GoHome);
  view->OnDemoWinButtonClick.Add(this, [] { LevelManager::Success(0); });
  view->OnOpenBegin.Add(this, &GameScreenController::RefreshAll);
  // The level sleeps from here until EnterLevelWhenReady wakes it, so it does not play on behind
  // the opening screen.
  view->OnOpenAnimationStart.Add(this, [this] { LevelRoot()->SetAsleep(true); });
  view->OnOpenAnimationComplete.Add(this, &GameScreenController::EnterLevelWhenReady);
  // The view raises this event right after OnOpenAnimationComplete, so the level has been asked to
  // activate before progress is checked.
  view->OnFirstOpenAnimationComplete.Add(this, &GameScreenController::CheckProgressOnce);
  UIManager::WhenBackIsPressed(this, &GameScreenController::GoHome);
}

void GameScreenController::ListenToLevel() {
  // The timer is optional in a view, so whatever uses it tests for it first.
  if (auto timer = view->LevelTimerController) {
    timer->TimeRunOut.Add(this, [] { UIManager::Instance()->SetGuiState(GuiState::ChallengeSecondChance); });
    LevelManager::OnLevelSuccessStart.Add(this, [timer] { timer->StopTimer(); });
    LevelManager::OnLevelFailStart.Add(this, [timer] { timer->StopTimer(); });
  }
  LevelManager::OnLevelSuccessStart.Add(this, [this] { SetInputLock(true); });
  LevelManager::OnHintTypeChange.Add(this, &GameScreenController::UpdateButtonsForLevel);
  ProfileManager::OnUserUpdate.Add(this, &GameScreenController::RefreshProfile);
  LocalizationManager::OnLanguageChange.Add(this, &GameScreenController::ShowTitle);
}

void GameScreenController::RemoveHandlers() {
  // UIManager may already be gone when the handlers are removed, so its instance is tested here.
  if (auto screens = UIManager::Instance()) screens->TryUnsubscribeToHeaderShopButton(TypeName());
}

void GameScreenController::OnStarted() {
  // The configuration may arrive after the screen has gone, hence the test of self. If it is not
  // there yet, RefreshRemote returns without changing a value.
  RemoteConfigManager::Instance()->NowAndWhenReady([self = Ref<GameScreenController>(this)] {
    if (self) self->RefreshRemote();
  });
}

void GameScreenController::Open() {
  ModelController::Open();
  Managers::AxonEvents::RewardedAdOpportunity();
}
void GameScreenController::Close() {
  if (view->LevelTimerController) view->LevelTimerController->Pause();
  LevelRoot()->SetAsleep(true);
  ModelController::Close();
}

// Values.

void GameScreenController::RefreshRemote() {
  auto prices = RemoteConfigManager::FirebaseConfig();
  auto variants = RemoteConfigManager::AdmostConfig();
  // Both configurations are needed. Until they are there the model keeps what it had, at first the
  // zeros and flags from its Initialize.
  if (!prices || !variants) return;
  Model().Set("HintCost", prices->FinalHintCost());
  Model().Set("SkipCost", prices->FinalSkipCost());
  Model().Set("RewardedCoinGift", prices->GamePlayRwReward);
  // The helpers must know their versions before RecheckCoins and the two hint flags below ask them
  // anything.
  skipVariantHelper.SetSkipVersionConfig(variants->skipButtonVersion);
  hintVariantHelper.SetHintVersionConfig(variants->hintButtonVersion);
  RecheckCoins();
  Model().Set("IsHintWithRwEnabled", hintVariantHelper.IsHintRvEnabled());
  Model().Set("IsHintFreeBadgeActive", hintVariantHelper.IsHintRvEnabledAndGivenByFreeHintSkipMenu());
}

void GameScreenController::RefreshProfile(const Models::UserModel& user) {
  Model().Set("Coin", user.Coin);
  Model().Set("Hint", user.Hint);
  Model().Set("Skip", user.Skip);
  RecheckCoins();
  view->HintButton->SetIsInteractable(true);
}

// RecheckCoins runs in both calls: after the profile because the coins may have changed, and after
// the configuration because the skip version may have.
void GameScreenController::RefreshAll() {
  RefreshProfile(ProfileManager::Instance()->CurrentUser());
  RefreshRemote();
}

// One way to pay for a skip depends on the player's coins.
void GameScreenController::RecheckCoins() { Model().Set("IsSkipWithRwEnabled", skipVariantHelper.IsSkipRvEnabled()); }

void GameScreenController::UpdateButtonsForLevel() {
  bool isSpecial = Model().Get<bool>("IsSpecialLevel");
  // Three things can hide the hint button: a level of hint type None, a hint found missing by
  // HintTranslation, or a special level. The rewarded button depends on the last alone.
  Model().Set("IsHintEnabled", HintModel::IsHintEnabled() && !Model().IsHintMissing() && !isSpecial);
  Model().Set("IsRewardedEnabled", !isSpecial);
}

void GameScreenController::UpdateLevelTitle(const std::string& title) {
  Model().Set("LevelNo", title);
  ShowTitle();  // the same number may be that of another chapter
}

void GameScreenController::ShowTitle() {
  // LevelNo keeps the bare title, so that a language change can build the shown text anew. In a
  // special level "3" becomes "3 / 5" if the category has five levels and stays "3" if it has one;
  // in an ordinary level the number goes through LocalizedLevelText.
  auto title = Model().Get<std::string>("LevelNo");
  int count = LevelManager::BonusCategoryLevelCount();
  if (!Model().Get<bool>("IsSpecialLevel")) title = LocalizationManager::Instance()->LocalizedLevelText(title);
  else if (count > 1) title = Format("{0} / {1}", title, count);
  FixRtlForRichText(view->TitleText, title);
}

// Levels.

void GameScreenController::PrepareForLevel(int levelNo) {
  // Comes first because it clears the missing-hint mark that UpdateButtonsForLevel reads.
  // Otherwise a level without a hint would hide the button in the next one too.
  PrepareHelpers();
  Model().Set("IsSpecialLevel", false);
  // Called directly although IsSpecialLevel has a subscription for it: between two ordinary levels
  // that value stays false, while the hint type may differ.
  UpdateButtonsForLevel();
  UpdateLevelTitle(std::to_string(levelNo));
  if (view->LevelTimerController) view->LevelTimerController->Close();
  view->HintRewardSideButton->Initialize(levelNo);
  isCustomSkipActive = false;
}

void GameScreenController::PrepareForBonusLevel(int levelNo, bool isChapterEntrance) {
  PrepareHelpers();
  // Progress is checked once per visit to a chapter: entering it clears the mark, and moving on to
  // its next level leaves the mark as it is.
  if (isChapterEntrance) isBonusLevelProgressChecked = false;
  Model().Set("IsSpecialLevel", true);
  UpdateButtonsForLevel();
  auto category = LevelManager::CurrentBonusCategory;
  std::string title = std::to_string(levelNo), key, fallback;
  isCustomSkipActive = BonusCategoryInfo::IsNightmare(category);
  // Key and fallback are read only if the lookup succeeds; otherwise the title remains the level
  // number.
  if (isCustomSkipActive && Configs::SpecialChapterConfig::TryGetTitleTexts(category, key, fallback))
    title = LocalizationManager::Get(key, fallback);
  UpdateLevelTitle(title);
  UIExtensions::Shield(view->SkipButton->object);  // whoever taps it twice skips one level
  // The variable timer is also in scope in the else branch, so a bonus level that is no challenge
  // closes a timer left open by an earlier one.
  if (auto timer = view->LevelTimerController; timer && BonusCategoryInfo::IsChallenge(category)) {
    timer->Open();
    timer->StartTimer(static_cast<float>(RemoteConfigManager::ChallengeLevelConfig()->challengeLevelTimerDuration));
    timer->Pause();  // until the level is shown
  } else if (timer) {
    timer->Close();
  }
}

// The level script shows the reset button again when it starts.
void GameScreenController::PrepareHelpers() {
  // A request of the last level that still waits to be repeated must not be carried out, or paid
  // for, in this one.
  repeating.Stop();
  Model().ClearHintTranslation();
  RecheckCoins();
  view->HintRewardSideButton->ResetController();
  view->SkipButton->SetIsInteractable(true);  // a nightmare may have been left while an answer was played out
  TrySetResetButton(false, false);
  // The first argument is ignored: this shows the large home button, or the small one if there is
  // no large one. The call for the reset button above does hide both sizes.
  TrySetHomeButton(false, false);
}

void GameScreenController::EnterLevelWhenReady() {
  LevelRoot()->SetAsleep(false);
  LevelManager::ActivateLevelWhenReady();
}

void GameScreenController::LetTimeRun() {
  // Close pauses the timer, and a level that becomes ready while the screen is closed must not set
  // it going again.
  if (view->LevelTimerController && view->IsOpen) view->LevelTimerController->Resume();
}

void GameScreenController::CheckProgressOnce() {
  // The exchange returns the old mark and sets it to true in one step. It is reached only in a
  // special level, so an ordinary one does not use up the check.
  if (Model().Get<bool>("IsSpecialLevel") && !std::exchange(isBonusLevelProgressChecked, true))
    LevelManager::CheckForProgress();
}

void GameScreenController::DisplayShowYourProofText() {
  if (view->ShowYourProof) view->ShowYourProof->StartTransitions();
}

void GameScreenController::KeepInSight(float coveredHeight, std::function<void()> then) {
  constexpr float LowestThing = -826, Seconds = 0.15f;  // of any level, from the middle of the screen
  // Free height below the lowest thing of a level. On a screen 1920 high it is 960 - 826 = 134, so
  // a cover of 600 lifts the screen by 466, while one of 100 fits in and leaves it at 0.
  float room = object->Size().y / 2 + LowestThing;
  // A new call replaces a move that is still running, so that two tweens do not pull at the same
  // position.
  Tweens::KillAll(object);
  Tweens::MoveAnchored(object, {0, std::max(0.0f, coveredHeight - room)}, Seconds)
      ->OnUpdate([this] { FadeButtons(); })
      ->OnComplete(std::move(then));
}

// Lifted higher than there is room above them, they would be cut by the screen's edge.
void GameScreenController::FadeButtons() {
  constexpr float RoomAbove = 22, LiftUntilGone = 30;
  // At a lift of 22 the share is 0 and the buttons are fully visible, at 26 they are at half
  // opacity, and from 30 on they are gone. Below 22 the share is negative and the clamp holds the
  // opacity at 1.
  float share = (object->anchoredPosition.y - RoomAbove) / (LiftUntilGone - RoomAbove);
  if (auto buttons = view->ContentRoot->Get<OpacityGroup>()) buttons->opacity = Clamp(1 - share, 0, 1);
}

// A solved level is not left before it is counted.
void GameScreenController::GoHome() {
  if (!LevelManager::IsLevelFinalized) UIManager::Instance()->ReturnToMap();
}

}  // namespace Core::UI
