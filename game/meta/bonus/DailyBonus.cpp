/*
 * Shows the rewards of the seven-day row in two popups, one for today's present and one for a
 * missed day that is made up for with a video. Both read the day from GameManager::DailyHelper()
 * when they start and keep what they need of it, since a claim moves the helper on. On a claim the
 * helper saves and grants first; then Celebrate lifts the won tile and FinishLater closes the
 * popup. Day numbers run from 1 to 7, while the lists of tiles, buttons and dots are indexed from
 * 0.
 */
#include "engine/animation/Tween.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/ads/core/AdsManager.hpp"
#include "game/analytics/AnalyticsManager.hpp"
#include "game/foundation/UtilityExtensions.hpp"
#include "game/foundation/dreskel/AudioManager.hpp"
#include "game/foundation/dreskel/ClipNames.hpp"
#include "game/meta/phases/GameManager.hpp"
#include "game/ui/LocalizationManager.hpp"
#include "game/ui/UIManager.hpp"
#include "game/ui/popups/PopupViews.hpp"

namespace Core::UI {

using Configs::DailyBonusConfig;
using Managers::AudioManager;
using Managers::GameManager;
using Managers::LocalizationManager;

namespace {

constexpr int Days = 7;
constexpr float LiftSeconds = 1, LiftedScale = 1.5f, DailyStays = 2.5f, MissedStays = 2;

void ShowDay(Ref<TextGraphic> text, int day) {
  Core::Utility::UtilityExtensions::CheckAndFixRTL(text, LocalizationManager::Instance()->LocalizedDayText(day));
}

// What was won comes to the front of all others.
void Celebrate(Ref<SceneObject> prize, Ref<SceneObject> confetti) {
  confetti->SetActive(true);
  AudioManager::Instance()->PlaySfx(ClipNames::Tada);
  auto parent = prize->Parent();
  prize->SetSiblingIndex(parent->ChildCount() - 1);
  Tweens::Move(prize, parent->WorldPosition(), LiftSeconds);
  // The lifted prize never gets wider than its parent: in a parent of 900, a prize of 400 could
  // grow 2.25 times and gets 1.5, while one of 800 gets only 1.125.
  Tweens::Scale(prize, std::min(LiftedScale, parent->Size().x / prize->Size().x), LiftSeconds)->SetEase(Ease::InCubic);
}

void FinishLater(Ref<Controller> popup, float seconds) {
  Later(popup, seconds, [popup] { UIManager::Finish(popup); });
}

}  // namespace

// The rewards of one day.
class BonusDayItemInfoController : public Component {
 public:
  void Initialize(const DailyBonusConfig& config, int day) {
    auto rewards = config.GetReward(day);
    // Stops at the shorter of rewards and icons. amountTexts is read with the same index, so it
    // needs an entry for each icon in use; icons past the last reward are left as they are.
    for (int i = 0; i < rewards.Count() && i < rewardIcons.Count(); ++i) {
      rewardIcons[i]->sprite = config.GetIcon(rewards[i].RewardType);
      amountTexts[i]->text = Format("+{0}", rewards[i].Amount);
      if (i < titleTexts.Count()) titleTexts[i]->SetKey(rewards[i].RewardKey);
    }
  }

 private:
  List<Ref<LocalizedText>> titleTexts;  // not everywhere
  List<Ref<TextGraphic>> amountTexts;
  List<Ref<Image>> rewardIcons;

  COMPONENT(BonusDayItemInfoController, Component)
};
FIELDS(BonusDayItemInfoController, titleTexts, amountTexts, rewardIcons)

// One day's tile: a wrapped gift until its day has come.
class BonusDayItemController : public Component {
 public:
  void Initialize(const DailyBonusConfig& config, int day, int activeDay) {
    dayIndex = day;
    // With activeDay 3, day 2 shows the active and the done group together, day 3 the active group
    // alone and day 4 the gift.
    giftIcon->SetActive(activeDay < day);
    activeItemGroup->SetActive(activeDay >= day);
    doneItemGroup->SetActive(activeDay > day);
    itemInfoController->Initialize(config, day);
    // Reads dayIndex, which therefore has to be set before. When the language changes, the same
    // method writes the text again without another Initialize.
    RefreshText();
  }

  void OnEnabled() override { LocalizationManager::OnLanguageChange.Add(this, &BonusDayItemController::RefreshText); }
  void OnDisabled() override { LocalizationManager::OnLanguageChange.RemoveAll(this); }

 private:
  void RefreshText() { ShowDay(dayText, dayIndex); }

  Ref<TextGraphic> dayText;
  Ref<SceneObject> giftIcon, activeItemGroup, doneItemGroup;
  Ref<BonusDayItemInfoController> itemInfoController;
  int dayIndex = 0;

  COMPONENT(BonusDayItemController, Component)
};
FIELDS(BonusDayItemController, dayText, giftIcon, activeItemGroup, doneItemGroup, itemInfoController)

// Today's present. The only way out is to take it.
class DailyBonusController : public ViewController<BaseEmptyPopupView> {
 public:
  void Claim() {
    // The flag is set and its former value tested in one step, so a second press, or the back key
    // after a press, does nothing.
    if (std::exchange(isClaimed, true)) return;
    GameManager::DailyHelper().ClaimPrize(*config);
    view->SetInputLock(true);
    // activeDay still names the day just granted, although ClaimPrize has already moved LastReward
    // on in the helper.
    Celebrate(dayItems[activeDay - 1]->object, confetti);
    FinishLater(this, DailyStays);
  }

  void AddHandlers() override { UIManager::WhenBackIsPressed(this, &DailyBonusController::Claim); }
  // A later day gets a new popup.
  void OnStarted() override {
    SetToUnmountOnClose = true;
    // Keeps the index into dayItems valid whatever the profile holds: 0 becomes 1, and 8, saved
    // after day 7, becomes 7.
    activeDay = std::clamp(GameManager::DailyHelper().LastReward, 1, Days);
    for (int day = 1; day <= Days; ++day) {
      dayItems[day - 1]->Initialize(*config, day, activeDay);
      dayButtons[day - 1]->interactable = day == activeDay;
    }
  }

 private:
  Ref<DailyBonusConfig> config;
  List<Ref<BonusDayItemController>> dayItems;
  List<Ref<Button>> dayButtons;
  Ref<SceneObject> confetti;
  int activeDay = 1;
  bool isClaimed = false;

  COMPONENT(DailyBonusController, ViewController<BaseEmptyPopupView>)
};
FIELDS(DailyBonusController, config, dayItems, dayButtons, confetti, Claim)

// The present of a day that was missed, for a video.
class DailyMissedBonusController : public ViewController<BasePopupView> {
 public:
  void OnClaimButtonClick() {
    // Set before the video starts, so a second press cannot ask for another one. The second
    // callback below clears it again, and the player may retry.
    if (std::exchange(isClaimed, true)) return;
    Ref<DailyMissedBonusController> self(this);
    Managers::AdsManager::Instance()->WatchRewarded(
        // The video was watched: the reward is due even if the popup has gone meanwhile.
        [self, config = config] {
          GameManager::DailyHelper().ClaimMissedPrize(*config);
          if (self) self->ShowPrize();
        },
        [self] {
          if (self) self->isClaimed = false;
        },
        RwType::DailyMissed);
  }
  void Exit() { UIManager::Finish(this); }

  void AddHandlers() override { UIManager::WhenBackIsPressed(this, &DailyMissedBonusController::Exit); }
  void Open() override {
    ViewController::Open();
    Managers::AxonEvents::RewardedAdOpportunity();
  }
  void OnStarted() override {
    SetToUnmountOnClose = true;
    int missedDay = GameManager::DailyHelper().MissedReward;
    // The lists below are indexed with missedDay - 1, so a day outside 1 to 7, such as 0 for
    // nothing missed, has to leave first.
    if (missedDay < 1 || missedDay > Days) return Exit();
    ShowDay(CursorDayText, missedDay);
    CursorPosition->anchoredPosition.x = days[missedDay - 1]->object->anchoredPosition.x;
    // For missedDay 4 the dots of days 1 to 3 get the passed sprite, the cursor stands at the
    // fourth dot, and tile 4 alone stays active.
    for (int day = 1; day < missedDay; ++day) days[day - 1]->sprite = passedDay;
    for (int day = 1; day <= Days; ++day) dayItems[day - 1]->object->SetActive(day == missedDay);
    dayItems[missedDay - 1]->Initialize(*config, missedDay);
    // Kept for ShowPrize, because ClaimMissedPrize refreshes the helper and its MissedReward is 0
    // by then.
    prize = dayItems[missedDay - 1]->object;
  }

 private:
  void ShowPrize() {
    InfoText->SetActive(false);
    Celebrate(prize, confetti);
    FinishLater(this, MissedStays);
  }

  Ref<DailyBonusConfig> config;
  List<Ref<BonusDayItemInfoController>> dayItems;
  List<Ref<Image>> days;  // the dots along the way
  Ref<Sprite> passedDay;
  Ref<SceneObject> CursorPosition, InfoText, confetti;
  Ref<TextGraphic> CursorDayText;
  Ref<SceneObject> prize;
  bool isClaimed = false;

  COMPONENT(DailyMissedBonusController, ViewController<BasePopupView>)
};
FIELDS(DailyMissedBonusController, config, dayItems, days, passedDay, CursorPosition, InfoText, CursorDayText, confetti,
       OnClaimButtonClick, Exit)

}  // namespace Core::UI
