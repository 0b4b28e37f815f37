#pragma once
#include "engine/text/Text.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/levels/gameplay/HintVariantHelper.hpp"
#include "game/levels/gameplay/SkipVariantHelper.hpp"
#include "game/ui/framework/Controller.hpp"

namespace Core::Models {
struct UserModel;
}

namespace Core::UI {

using namespace PellucorGames::WexmoorCore;

// Include the part that you talk to.
class HintRewardSideButtonController;
class LevelTimerController;
class ShowYourProofBehaviour;
class SubButtonController;

class GameScreenModel : public BaseModel {
 public:
  void Initialize() override;

  // The hint text of the level in play, asked for once.
  const std::string& HintTranslation();
  void ClearHintTranslation() { hintTranslation.clear(), isHintMissing = false; }
  bool IsHintMissing() const { return isHintMissing; }

 private:
  std::string hintTranslation;
  bool isHintMissing = false;
};

class GameScreenView : public ModelView<GameScreenModel> {
 public:
  Ref<SceneObject> LevelContainer;
  Ref<OpacityGroup> LevelCurtain;  // hides everything until the level is there
  Ref<Button> DemoWinButton;
  Ref<SubButtonController> HintButton, RewardedButton, SkipButton;
  Ref<Core::UI::LevelTimerController> LevelTimerController;
  Ref<HintRewardSideButtonController> HintRewardSideButton;
  Ref<ShowYourProofBehaviour> ShowYourProof;
  Ref<RichText> TitleText, QuestionTitleText, CoinText;

  Event<> OnSettingsButtonClick, OnCoinBarShopButtonClick, OnHintButtonClick, OnRewardedButtonClick, OnSkipButtonClick,
      OnResetButtonClick, OnHomeButtonClick, OnDemoWinButtonClick;
  Event<> OnOpenAnimationStart, OnOpenAnimationComplete, OnFirstOpenAnimationComplete;

  static constexpr float GameOpenDelay = 0.3f;  // seconds

  // False if there is no such button. Without a small one the large one serves.
  bool ShowResetButton(bool isActive, bool useSmall) {
    return ShowOneOf(ResetButton, SmallResetButton, isActive, useSmall);
  }
  bool ShowHomeButton(bool useSmall) { return ShowOneOf(HomeButton, SmallHomeButton, true, useSmall); }

  void Open() override;
  void Close() override;
  void OnDestroyed() override { opening.Stop(); }

 protected:
  void AddHandlers() override;
  void RemoveHandlers() override;

 private:
  static bool ShowOneOf(Ref<Button> large, Ref<Button> small, bool isActive, bool useSmall);
  List<std::pair<Ref<Button>, Event<>*>> Buttons();
  Routine OpenSequence();
  void DrawCurtain(bool on);

  Ref<Button> SettingsButton, CoinBarShopButton, ResetButton, SmallResetButton, HomeButton, SmallHomeButton;
  Handle opening;

  COMPONENT(GameScreenView, ModelView<GameScreenModel>)
};

// The screen around a level: its title, the player's coins, the way home, and what helps the player on. It decides how
// a hint or a skip is paid for. What is asked of a level counts in that level only: what an answer brings later is
// kept.
class GameScreenController : public ModelController<GameScreenView> {
 public:
  // For levels that bring their own hint, skip or reset.
  static inline Event<const std::string&> OnCustomHint;
  // Such a hint that is paid for each time, while it is to be seen: until it ends, the button asks for no other.
  static inline Handle RunningHint;
  static inline Event<> OnCustomSkip, OnResetClick;
  static inline Event<bool> OnHintEnableStatusChanged;

  // Level instances live below it. It sleeps while another screen is in the level's place, so that nothing is lost.
  Ref<SceneObject> LevelRoot() const { return view->LevelContainer; }
  void SetInputLock(bool on) { view->SetInputLock(on); }

  void PrepareForLevel(int levelNo);
  void PrepareForBonusLevel(int levelNo, bool isChapterEntrance);
  // Lets the level begin once the screen has opened.
  void EnterLevelWhenReady();
  // Once it is there; until then a challenge costs no time.
  void LetTimeRun();
  void UpdateLevelTitle(const std::string& title);
  void DisplayShowYourProofText();
  // Lifts the screen until all of the level is seen above what covers its foot up to this height; 0 lets it down.
  void KeepInSight(float coveredHeight, std::function<void()> then = nullptr);
  // Sprites of the screen's own icons, by tag, for levels that borrow them.
  Ref<Sprite> GetIcon(const std::string& tag) const { return backupTaggedIcons.Get(tag, nullptr); }
  // False if the screen has no such button. The way home is there in every level.
  bool TrySetResetButton(bool isActive, bool useSmallButton) { return view->ShowResetButton(isActive, useSmallButton); }
  bool TrySetHomeButton(bool, bool useSmallButton) { return view->ShowHomeButton(useSmallButton); }

  void UseHint();
  void UseSkip();
  // Whether a hint was shown.
  bool OpenHintMenu();
  static bool IsHintsEnabled();
  // Whether the next look at the hint is free.
  static bool IsHintUsed();
  // Kept for ever, by question.
  static bool IsHintUsedInThisLevel();
  static void SetIsHintUsedInThisLevel(bool on);

  void Initialize() override;
  void AddHandlers() override;
  void RemoveHandlers() override;
  void OnStarted() override;
  void Open() override;
  void Close() override;

 private:
  void ShowValues();
  void ListenToButtons();
  void ListenToLevel();
  void ShowTitle();

  void RefreshRemote();
  void RefreshProfile(const Models::UserModel& user);
  void RefreshAll();
  void RecheckCoins();
  void UpdateButtonsForLevel();
  void PrepareHelpers();
  void CheckProgressOnce();
  void FadeButtons();

  // A request of the player, by the level in which it was made.
  int Request();
  bool IsStillPlayed(int play) const;
  bool CanBeSkipped(int play) const;
  bool HasHint();
  void ShowPaidHint(std::function<void()> giveBack);
  void WatchForHint();
  void OfferFreeHint();
  void WatchForSkip();
  void Skip();
  void OpenHelpShop(bool isHint);
  void RepeatLater(float seconds, void (GameScreenController::*use)());
  void WatchForGift();
  void GoHome();

  HintVariantHelper hintVariantHelper;
  SkipVariantHelper skipVariantHelper;
  bool isBonusLevelProgressChecked = false, isCustomSkipActive = false;
  Handle repeating;  // of what the player asked for, once it can be paid
  OrderedMap<std::string, Ref<Sprite>> backupTaggedIcons;

  COMPONENT(GameScreenController, ModelController<GameScreenView>)
};

}  // namespace Core::UI
