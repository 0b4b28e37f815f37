/*
 * Spins a wheel of eight slices for a ticket or a video, then offers the same prize once more for
 * another video. The result is drawn and granted before the wheel moves; the turn only leads to
 * the slice already chosen. RewardIndex ties the parts together: its value gives the stopping
 * angle, its name finds the slice's picture, and PrizeOf turns it into coins, hints and skips.
 * After the first claim the popup closes but is kept, so that it can open again with the second
 * prize.
 */
#include "engine/animation/Tween.hpp"
#include "engine/data/Format.hpp"
#include "engine/data/Random.hpp"
#include "engine/text/Text.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/ads/core/AdsManager.hpp"
#include "game/analytics/AnalyticsManager.hpp"
#include "game/foundation/dreskel/AudioManager.hpp"
#include "game/foundation/dreskel/ClipNames.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/meta/bonus/SecondRewardedPanelController.hpp"
#include "game/meta/phases/GameManager.hpp"
#include "game/ui/UIManager.hpp"

namespace Core::UI {

using Managers::AdsManager;
using Managers::AudioManager;
using Managers::GameManager;
using Managers::LevelManager;
using Managers::ProfileManager;

// In the order of the slices, clockwise from the top.
enum class RewardIndex : int32_t {
  // The numbers are multiplied by SliceAngle and the names are looked up as children of the wheel,
  // so reordering or renaming an entry has to go along with the wheel's layout.
  JackPot = 0,
  Hintx1 = 1,
  Hintx2 = 2,
  Vornx25 = 3,
  Vornx50 = 4,
  Vornx100 = 5,
  Skip = 6,
  Vornx25_2 = 7
};
ENUMERATION(RewardIndex, JackPot, Hintx1, Hintx2, Vornx25, Vornx50, Vornx100, Skip, Vornx25_2)

struct Rewards {
  int percentage = 0;  // how many lots it has
  RewardIndex rewardIndex = RewardIndex::JackPot;
};
RECORD(Rewards, percentage, rewardIndex)

namespace {

constexpr float ButtonsAppearSeconds = 0.1f, TurnSeconds = 2.8f, ResultSeconds = 3, SliceAngle = 45, FullTurns = 4;

// Weighted draw: each entry is put into the list as often as its percentage says. Percentages of 5
// and 15 make 20 lots and chances of 1 in 4 and 3 in 4, so they need not add up to 100, but at
// least one has to be above 0.
RewardIndex Draw(const List<Rewards>& rewards) {
  List<RewardIndex> lots;
  for (auto& reward : rewards)
    for (int i = 0; i < reward.percentage; ++i) lots.push_back(reward.rewardIndex);
  Random::Seed(GameManager::Now().ticks % TimeSpan::PerSecond / TimeSpan::PerMillisecond);
  return lots[Random::Below(lots.Count())];
}

struct Prize {
  int coins = 0, hints = 0, skips = 0;
};
Prize PrizeOf(RewardIndex reward) {
  switch (reward) {
    case RewardIndex::JackPot: return {100, 1, 1};
    case RewardIndex::Hintx1: return {0, 1, 0};
    case RewardIndex::Hintx2: return {0, 2, 0};
    case RewardIndex::Vornx50: return {50, 0, 0};
    case RewardIndex::Vornx100: return {100, 0, 0};
    case RewardIndex::Skip: return {0, 0, 1};
    // Covers Vornx25 and Vornx25_2, two slices with the same prize.
    default: return {25, 0, 0};
  }
}

void Grant(RewardIndex reward) {
  auto profile = ProfileManager::Instance();
  if (!profile) return;
  auto [coins, hints, skips] = PrizeOf(reward);
  if (coins > 0) profile->AddCoin(coins);
  if (hints > 0) profile->AddHint(hints);
  if (skips > 0) profile->AddSkip(skips);
}

}  // namespace

// The wheel itself.
class LuckyWheelAnimController : public Component {
 public:
  // Some rounds, then the slice stops below the pointer.
  void TurnTo(RewardIndex reward) {
    // The whole turns do not change where the wheel stops, only how long the way is. Skip, slice
    // 6, ends at 270 - 1800 = -1530 degrees, four turns and a quarter; JackPot ends at -1800, five
    // turns exactly. No slice gets fewer than four.
    float end = static_cast<float>(reward) * SliceAngle - (FullTurns + 1) * 360;
    auto turn = [this] { return angle; };
    auto show = [this](float value) {
      // Compares with the angle of the step before, so it has to run before angle is overwritten
      // in the next line. A step that crosses several slices ticks once.
      if (SliceAt(value) != SliceAt(angle)) PlayPinClickSfx();
      object->SetLocalAngles({0, 0, angle = value});
    };
    // Each turn starts from 0, so the way to a slice does not depend on where the wheel stood.
    angle = 0;
    Tweens::Value(this, turn, show, end, TurnSeconds)->SetEase(Ease::OutCubic)->Unscaled();
  }

  Ref<SceneObject> PictureOf(RewardIndex reward) const { return object->Child(EnumName(reward)); }

 private:
  // Adding a half puts the borders midway between slice centres: -22 degrees is still slice 0 and
  // -23 is slice -1. floor is needed because the angles are negative and a plain cast would round
  // them towards zero.
  static int SliceAt(float angle) { return static_cast<int>(std::floor(angle / SliceAngle + 0.5f)); }
  static void PlayPinClickSfx() {
    AudioManager::Instance()->PlaySfx(ClipNames::WheelTick);
    AudioManager::Instance()->Vibrate(PellucorGames::VibratorModule::UIVibrationType::Soft);
  }

  float angle = 0;

  COMPONENT(LuckyWheelAnimController, Component)
};
FIELDS(LuckyWheelAnimController)

// A spin for a ticket or a video, and the same prize once more for another video.
class LuckyWheelController : public ViewController<BasePopupView>, public ILuckyWheel {
 public:
  void OnSpinButtonClick() {
    // Turned off before the ticket is taken, so a quick second press cannot spend another one.
    SetSpinButtonsInteractable(false);
    if (ProfileManager::Instance()->TryConsumeLuckyWheel(1)) Spin();
    else SetSpinButtonsInteractable(true);
  }
  void OnSpinRwButtonClick() {
    SetSpinButtonsInteractable(false);
    Ref<LuckyWheelController> self(this);
    AdsManager::Instance()->WatchRewarded(
        [self, level = levelNo, rewards = RewardList] {
          // With the popup gone there is no wheel to show, so the callback marks the level and
          // grants a draw from its own copies.
          if (self) return self->Spin();
          LevelManager::SetLuckyWheelClaimed(level);
          Grant(Draw(rewards));
        },
        [self] {
          if (self) self->SetSpinButtonsInteractable(true);
        },
        RwType::LuckyWheel);
  }
  void OnClaimButtonClick() {
    claimButton->interactable = false;
    // The button serves both prizes: the first press goes on to the offer, and after the second
    // prize it closes the popup.
    if (isSecondPrize) return UIManager::Finish(this);
    isTurning = false;
    OfferOnceMore();
  }
  void Exit() {
    // isTurning stays true until the claim button is pressed, so the back key is blocked while the
    // result is shown, too.
    if (NoThanksView->IsActivated && !isTurning) UIManager::Finish(this);
  }

  void AddHandlers() override { UIManager::WhenBackIsPressed(this, &LuckyWheelController::Exit); }
  void Open() override {
    ViewController::Open();
    Managers::AxonEvents::RewardedAdOpportunity();
  }
  void OnStarted() override {
    // Only looks whether there is a ticket, to choose between the two buttons; it is spent in
    // OnSpinButtonClick.
    bool canSpinForFree = ProfileManager::Instance()->CheckLuckyWheel(1);
    spinButton->object->SetActive(canSpinForFree);
    spinRwButton->object->SetActive(!canSpinForFree);
    Later(this, ButtonsAppearSeconds, [this] { SpinButtonsView->Open(); });
    NoThanksView->Open();
  }

 private:
  void SetSpinButtonsInteractable(bool on) { spinButton->interactable = spinRwButton->interactable = on; }

  // The prize is the player's before the wheel has shown it, whatever ends the popup or the game.
  void Spin() {
    isTurning = true;
    LevelManager::SetLuckyWheelClaimed(levelNo);
    NoThanksView->object->SetActive(false);
    SpinButtonsView->Close();
    Grant(prize = Draw(RewardList));
    wheel->TurnTo(prize);
    // The turn takes 2.8 seconds, so the wheel has just come to rest when the result appears.
    Later(this, ResultSeconds, [this] {
      AudioManager::Instance()->PlaySfx(ClipNames::Tada);
      Celebrate();
      ClaimView->Open();
    });
  }

  // The won field glows, and its prize stands in large figures over the wheel.
  void Celebrate() {
    auto [coins, hints, skips] = PrizeOf(prize);
    const int amounts[] = {coins, hints, skips};
    // sums has to follow the order of amounts and hold no more than its three entries. For Hintx2
    // the hints read +2 and the parents of the other two texts are hidden; JackPot shows all
    // three.
    for (int i = 0; i < sums.Count(); ++i) {
      sums[i]->text = Format("+{0}", amounts[i]);
      sums[i]->object->Parent()->SetActive(amounts[i] > 0);
    }
    // Switched off first because it is still active from the first prize when the second one is
    // celebrated.
    won->SetActive(false);
    won->SetActive(true);
  }

  void OfferOnceMore() {
    // Has to be set before Close, since ShowSecondPrize opens this same popup again.
    SetToUnmountOnClose = false;
    Close();
    Ref<LuckyWheelController> self(this);
    auto panel = UIManager::Instance()->Open<SecondRewardedPanelController>("SecondRewardedPanelControllerRevised");
    panel->Initialize(
        "GetOneMoreLuckyWheelReward",
        [self, prize = prize] {
          Grant(prize);
          if (self) self->ShowSecondPrize();
        },
        [self] { UIManager::Finish(self); }, RwType::x2LuckyWheel);
    panel->ShowReward(wheel->PictureOf(prize));
  }
  void ShowSecondPrize() {
    isSecondPrize = true;
    // OnClaimButtonClick turned it off at the first claim; without this the second prize could not
    // be confirmed.
    claimButton->interactable = true;
    Open();
    Celebrate();
  }

  List<Rewards> RewardList;
  Ref<LuckyWheelAnimController> wheel;
  Ref<StandaloneScaledView> SpinButtonsView, ClaimView;
  Ref<DelayedView> NoThanksView;
  Ref<Button> spinButton, spinRwButton, claimButton;
  Ref<SceneObject> won;         // what is seen of the prize
  List<Ref<TextGraphic>> sums;  // coins, hints, skips
  RewardIndex prize = RewardIndex::JackPot;
  bool isTurning = false, isSecondPrize = false;

  COMPONENT(LuckyWheelController, ViewController<BasePopupView>)
};
FIELDS(LuckyWheelController, RewardList, wheel, SpinButtonsView, ClaimView, NoThanksView, spinButton, spinRwButton,
       claimButton, won, sums, OnSpinButtonClick, OnSpinRwButtonClick, OnClaimButtonClick, Exit)

}  // namespace Core::UI
