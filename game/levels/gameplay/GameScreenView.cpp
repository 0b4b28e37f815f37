/*
 * Gives the game screen its starting values, turns taps into events for the controller, and runs
 * the opening. Open draws a curtain over the level and starts OpenSequence, which announces that
 * the screen is open, waits for the level to be shown, and then opens the help buttons and fades
 * the curtain. Close stops that sequence wherever it stands.
 */
#include "engine/animation/Tween.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/levels/gameplay/GameScreenController.hpp"
#include "game/levels/gameplay/HintModel.hpp"
#include "game/levels/gameplay/HintRewardSideButtonController.hpp"
#include "game/levels/gameplay/LevelTimerController.hpp"
#include "game/levels/gameplay/ShowYourProofBehaviour.hpp"
#include "game/levels/gameplay/SubButtonController.hpp"
#include "game/meta/phases/GameManager.hpp"
#include "game/player/ProfileManager.hpp"
#include "game/ui/widgets/Relay.hpp"

namespace Core::UI {

FIELDS(GameScreenView, SettingsButton, CoinBarShopButton, LevelContainer, LevelCurtain, ResetButton, SmallResetButton,
       HomeButton, SmallHomeButton, HintButton, RewardedButton, SkipButton, LevelTimerController, HintRewardSideButton,
       ShowYourProof, DemoWinButton, TitleText, QuestionTitleText, CoinText)

using Managers::LevelManager, Managers::ProfileManager;

namespace {

constexpr float SecondsBeforeLevel = 0.25f, CurtainSeconds = 0.2f;

}  // namespace

void GameScreenModel::Initialize() {
  auto profile = ProfileManager::Instance();
  // Without a ready profile the count starts at 0.
  Set("Coin", profile && profile->IsReady() ? profile->CurrentUser().Coin : 0);  // counting up is for what is earned
  for (auto key : {"Hint", "Skip", "HintCost", "SkipCost", "RewardedCoinGift"}) Set(key, 0);
  Set("LevelNo", std::to_string(LevelManager::CurrentLevelNo));
  for (auto key : {"IsSkipWithRwEnabled", "IsHintWithRwEnabled", "IsSkipFreeBadgeActive", "IsHintFreeBadgeActive",
                   "IsSpecialLevel"})
    Set(key, false);
  for (auto key : {"IsRewardedEnabled", "IsSkipEnabled", "IsHintEnabled"}) Set(key, true);
}

// A text that is not empty is kept until ClearHintTranslation; an empty one is asked for again at
// the next call. The missing mark is set along with it and later hides the hint button through
// UpdateButtonsForLevel.
const std::string& GameScreenModel::HintTranslation() {
  if (!hintTranslation.empty()) return hintTranslation;
  hintTranslation = LevelManager::GetHint();
  isHintMissing = !HintModel::IsHintEnabled();
  return hintTranslation;
}

// One list for connecting and releasing, so the two cannot drift apart. Both sizes of the reset
// and home buttons share an event, and the controller need not know which was tapped.
List<std::pair<Ref<Button>, Event<>*>> GameScreenView::Buttons() {
  return {{SettingsButton, &OnSettingsButtonClick}, {CoinBarShopButton, &OnCoinBarShopButtonClick},
          {ResetButton, &OnResetButtonClick},       {SmallResetButton, &OnResetButtonClick},
          {HomeButton, &OnHomeButtonClick},         {SmallHomeButton, &OnHomeButtonClick},
          {DemoWinButton, &OnDemoWinButtonClick}};
}

void GameScreenView::AddHandlers() {
  for (auto& [button, event] : Buttons()) Relay(button, *this, *event);
  HintButton->OnClick.Add(this, [this] { OnHintButtonClick.Raise(); });
  RewardedButton->OnClick.Add(this, [this] { OnRewardedButtonClick.Raise(); });
  SkipButton->OnClick.Add(this, [this] { OnSkipButtonClick.Raise(); });
  Show(DemoWinButton, Managers::GameManager::DEBUG_MODE_ENABLED);
}
void GameScreenView::RemoveHandlers() {
  for (auto& [button, event] : Buttons()) Release(button, *this);
  for (auto& button : {HintButton, RewardedButton, SkipButton}) button->OnClick.RemoveAll(this);
}

bool GameScreenView::ShowOneOf(Ref<Button> large, Ref<Button> small, bool isActive, bool useSmall) {
  // The small button is used if it exists and is either wanted or the only one. With just a large
  // one, useSmall has no effect; with neither, the result is false.
  bool isSmall = small && (useSmall || !large);
  Show(large, isActive && !isSmall);
  Show(small, isActive && isSmall);
  return large || small;
}

void GameScreenView::Open() {
  // Read before the base class opens the view. A screen that was open already gets its start and
  // complete events at once, without curtain or delay, and not the event for the first opening.
  bool wasOpen = IsOpen;
  ModelView::Open();
  OnOpenAnimationStart.Raise();
  if (wasOpen) return OnOpenAnimationComplete.Raise();
  opening.Stop();
  // A fade left over from an earlier opening would go on lowering the opacity that is set to 1
  // below.
  Tweens::KillAll(LevelCurtain->object);
  DrawCurtain(true);
  LevelCurtain->opacity = 1;
  opening = Routines::Start(OpenSequence(), object, Bind::Life);
}

Routine GameScreenView::OpenSequence() {
  co_await Seconds{SecondsBeforeLevel};
  // The controller answers this by waking and activating the level, which is what the loop below
  // then waits for. The loop also ends if game play stops, so the curtain does not stay for a
  // level that will not come.
  OnOpenAnimationComplete.Raise();
  OnFirstOpenAnimationComplete.Raise();
  // Nothing can be touched, or paid for, before the riddle is there.
  while (LevelManager::IsGamePlayActive && !LevelManager::IsLevelShown()) co_await NextFrame{};
  for (auto& button : {HintButton, RewardedButton, SkipButton}) button->Open();
  // Touches pass from the start of the fade, not after its 0.2 seconds.
  DrawCurtain(false);
  Tweens::Field(LevelCurtain, &OpacityGroup::opacity, 0, CurtainSeconds);
}
void GameScreenView::DrawCurtain(bool on) { LevelCurtain->object->Get<RawImage>()->takesTouches = on; }

void GameScreenView::Close() {
  // Otherwise a screen closed during the opening would still raise its events and wake the level.
  opening.Stop();
  ModelView::Close();
}

}  // namespace Core::UI
