/*
 * Runs two gift popups: a single gift from the map, free or for a video, and a panel of three
 * shuffled boxes of which two can be opened for a video each. In both, the reward goes to the
 * profile before the opening is shown, so closing the popup early loses nothing. The video
 * callbacks carry copies of the gift and touch the popup only if it is still there. What the
 * player can press is switched in one place for each popup, ShowButtons for the first and
 * ShowChoice for the second.
 */
#include "engine/animation/Tween.hpp"
#include "engine/data/Random.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/ads/core/AdsManager.hpp"
#include "game/analytics/AnalyticsManager.hpp"
#include "game/config/Rewards.hpp"
#include "game/foundation/dreskel/AudioManager.hpp"
#include "game/foundation/dreskel/ClipNames.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/meta/phases/MapAdvanceHelper.hpp"
#include "game/player/ProfileManager.hpp"
#include "game/ui/UIManager.hpp"
#include "game/ui/popups/PopupViews.hpp"
#include "game/ui/widgets/UIExtensions.hpp"

namespace Core::UI {

using Managers::AdsManager;
using Managers::AudioManager;
using Managers::LevelManager;

namespace {

constexpr int Boxes = 3;
constexpr float LidSeconds = 0.5f, AppearPause = 0.3f, LookSeconds = 1.5f, ShuffleSeconds = 0.4f, RaySeconds = 1,
                AdmireSeconds = 2.5f, NoThanksSeconds = 3;

void Grant(RewardType type, int amount) {
  auto profile = Managers::ProfileManager::Instance();
  // A value outside these three cases gives nothing and is not reported.
  switch (type) {
    case RewardType::Vorn: return profile->AddCoin(amount);
    case RewardType::Hint: return profile->AddHint(amount);
    case RewardType::Skip: return profile->AddSkip(amount);
  }
}

// The level's gift is taken with it.
void Grant(const Configs::Gift& gift, int level) {
  Grant(static_cast<RewardType>(gift.GiftType), gift.Amount);
  LevelManager::SetGiftClaimed(level);
}

}  // namespace

// A gift from the map, free or for a video.
class GiftBoxPanelController : public ViewController<BasePopupView>, public IGiftBoxPanel {
 public:
  // Chooses one of two ways. A video variant only makes the offer, and the grant waits for
  // OnRwClaimButtonClick; otherwise the gift is granted at once and the box opens.
  // DOUBLE_GIFT_BOX_WITH_RW begins like the free variant, and its video comes with the continue
  // button.
  void Initialize(bool isFirstTime, int levelNo, const Configs::Gift& newGift) override {
    giftLevelNo = levelNo, gift = newGift;
    // Set before the checks, because OnContinueButtonClick reads the same field later; for a
    // returning player it is then replaced by the video variant.
    giftBoxVersion = LevelManager::MapGiftVersion();
    if (giftBoxVersion == GiftBoxVersion::NO_GIFT_BOX) {
      LogOf(*this).Error("NO_GIFT_BOX is not defined.");
      Later(this, 0, [this] { UIManager::Finish(this); });
      return;
    }
    // Whoever comes back for it watches a video.
    if (!isFirstTime) giftBoxVersion = GiftBoxVersion::DEFAULT_GIFT_BOX_WITH_RW;
    ShowGift();
    if (giftBoxVersion == GiftBoxVersion::DEFAULT_GIFT_BOX_WITH_RW) return ShowVideoOffer(false);
    Grant(gift, giftLevelNo);
    ShowOpenGift();
  }

  void OnRwClaimButtonClick() {
    AdsManager::Instance()->WatchRewarded(
        [self = Ref<GiftBoxPanelController>(this), gift = gift, level = giftLevelNo] {
          Grant(gift, level);
          if (self) self->ShowOpenGift();
        },
        nullptr, RwType::OpenGift);
  }
  // In the double variant the first press leads to the offer, which sets isRvActive, so the next
  // press closes the popup, whether or not the video was watched.
  void OnContinueButtonClick() {
    if (giftBoxVersion == GiftBoxVersion::DOUBLE_GIFT_BOX_WITH_RW && !isRvActive) ShowVideoOffer(true);
    else UIManager::Finish(this);
  }

  using ViewController::Initialize;
  void AddHandlers() override { UIManager::WhenBackIsPressed(this, &GiftBoxPanelController::OnBackKey); }
  void Open() override {
    ViewController::Open();
    Managers::AxonEvents::RewardedAdOpportunity();
  }

 private:
  // Works just while the video offer is up and its no-thanks view has been activated. While an
  // opened gift is shown that view's object is inactive, so the back key does nothing and the
  // continue button is the way on.
  void OnBackKey() {
    if (NoThanksView->IsActivated && NoThanksView->object->IsActive()) OnContinueButtonClick();
  }

  void ShowGift() {
    // GiftType is used as an index into giftSprites, so it is checked against both ends first.
    if (gift.GiftType < 0 || gift.GiftType >= giftSprites.Count())
      return LogOf(*this).Error("Gift Type is not recognized.");
    GiftImage->sprite = giftSprites[gift.GiftType];
    GiftAmountText->text = Format("+{0}", gift.Amount);
  }
  void ShowOpenGift() {
    ShowButtons(false);
    // Closing the lid first lets the same animation play again for the second gift, when the box
    // is already open from the first.
    GiftBoxAnimation->SetBool("Open", false);
    lid = Later(this, LidSeconds, [this] {
      GiftBoxAnimation->SetBool("Open", true);
      AudioManager::Instance()->PlaySfx(ClipNames::GiftOpens);
    });
  }
  void ShowVideoOffer(bool isSecondGift) {
    isRvActive = true;
    // If the player continues within the half second before the lid opens, the waiting call would
    // otherwise open the box, with its sound, under the video offer.
    lid.Stop();
    GiftBoxAnimation->SetBool("Open", false);
    ShowButtons(true);
    SecondRewardText->SetActive(isSecondGift);
    NoThanksView->Open();
  }
  void ShowButtons(bool forVideo) {
    FreeGiftUi->SetActive(!forVideo);
    RwGiftUi->SetActive(forVideo);
    NoThanksView->object->SetActive(forVideo);
  }

  List<Ref<Sprite>> giftSprites;  // by RewardType
  Ref<Image> GiftImage;
  Ref<TextGraphic> GiftAmountText;
  Ref<Animator> GiftBoxAnimation;
  Ref<SceneObject> FreeGiftUi, RwGiftUi, SecondRewardText;
  Ref<DelayedView> NoThanksView;

  Configs::Gift gift;
  int giftLevelNo = 0;
  GiftBoxVersion giftBoxVersion = GiftBoxVersion::DEFAULT;
  bool isRvActive = false;  // the video has been offered
  Handle lid;

  COMPONENT(GiftBoxPanelController, ViewController<BasePopupView>)
};
FIELDS(GiftBoxPanelController, giftSprites, GiftImage, GiftAmountText, GiftBoxAnimation, FreeGiftUi, RwGiftUi,
       SecondRewardText, NoThanksView, OnRwClaimButtonClick, OnContinueButtonClick)

struct GiftInfo {
  RewardType Reward = RewardType::Vorn;
  Ref<Sprite> Icon;
  int Amount = 0;
};
RECORD(GiftInfo, Reward, Icon, Amount)

// One of the three boxes.
class GiftBoxAnimController : public Component {
 public:
  void SetGift(const GiftInfo& gift) {
    _icon->sprite = gift.Icon;
    _reward->text = Format("x{0}", gift.Amount);
  }
  void Open() {
    // The opened box becomes the last child, so that it is drawn over its neighbours.
    object->SetSiblingIndex(object->Parent()->ChildCount() - 1);
    _animator->SetTrigger("open");
    AudioManager::Instance()->PlaySfx(ClipNames::GiftOpens);
  }
  void SetRayActive() {
    _ray->SetActive(true);
    _ray->localScale = {};
    Start(UIRoutineExtensions::ScaleIn(_ray, RaySeconds));
  }

 private:
  Ref<Image> _icon;
  Ref<TextGraphic> _reward;
  Ref<Animator> _animator;
  Ref<SceneObject> _ray;

  COMPONENT(GiftBoxAnimController, Component)
};
FIELDS(GiftBoxAnimController, _icon, _reward, _animator, _ray)

// Three boxes change places. Two of them may be opened, each for a video.
class MultiGiftBoxPanelController : public ViewController<BaseEmptyPopupView> {
 public:
  void PickFirst() { Pick(0); }
  void PickSecond() { Pick(1); }
  void PickThird() { Pick(2); }
  // Draws among the boxes not yet opened. After one win, with box 1 open, the list is 0 and 2, and
  // either comes with the same chance.
  void PickForMe() {
    List<int> closed;
    for (int box = 0; box < Boxes; ++box)
      if (!_isSelected[box]) closed.push_back(box);
    Pick(closed[Random::Below(closed.Count())]);
  }
  void Exit() {
    // The back key and the exit button share this test, so neither closes the panel before the
    // no-thanks view is activated.
    if (_noThanksButtonView->IsActivated) UIManager::Finish(this);
  }

  void AddHandlers() override { UIManager::WhenBackIsPressed(this, &MultiGiftBoxPanelController::Exit); }
  void Open() override {
    ViewController::Open();
    Managers::AxonEvents::RewardedAdOpportunity();
  }
  void OnStarted() override {
    int first = Random::Below(Boxes);
    for (int box = 0; box < Boxes; ++box) {
      _giftAnims[box]->SetGift(GiftOf(box, first));
      _giftAnims[box]->object->SetActive(false);
    }
    // Pick works out the gift again from this number, so it must be the one the boxes were filled
    // with; otherwise a box would grant something other than it shows.
    firstGift = first;
    Start(Intro(Random::Between(5, 7)));
  }

 private:
  // Turns the gift list so that box number first gets entry 0. With first 2, boxes 0, 1 and 2 get
  // entries 1, 2 and 0. Adding Boxes keeps the left side of % from going negative.
  const GiftInfo& GiftOf(int box, int first) const { return _giftInfos[(box + Boxes - first) % Boxes]; }

  Routine Intro(int rounds) {
    // With 5 rounds this is 2 + 0.6 + 1.5 + 3 = 7.1 seconds, while the shuffle itself ends after
    // 4.5, so the boxes come to rest well before the way out appears.
    _noThanksButtonView->Open(static_cast<float>(rounds) * ShuffleSeconds + 2 * AppearPause + LookSeconds +
                              NoThanksSeconds);
    for (auto& box : _giftAnims) {
      box->object->SetActive(true);
      co_await Seconds{AppearPause};
    }
    // The pause after the last box has already used 0.3 of the 1.5 seconds.
    co_await Seconds{LookSeconds - AppearPause};
    for (int round = 1; round <= rounds; ++round) {
      float seconds = round < rounds ? ShuffleSeconds : 2 * ShuffleSeconds;
      // In each round every box moves on by one place: box 0 goes to places 1, 2, 0 and so on. The
      // index keeps naming the box, not the place, so the picks and _isSelected stay right after
      // the shuffle.
      for (int box = 0; box < Boxes; ++box)
        Tweens::MoveAnchored(_giftAnims[box]->object, _giftLocations[(box + round) % Boxes], seconds)
            ->SetEase(Ease::Linear);
      co_await Seconds{seconds};
    }
    for (auto& box : _giftAnims) box->SetRayActive();
    // Has to precede SetBoxesInteractable, which leaves the buttons off as long as this is false.
    isInitAnimCompleted = true;
    SetBoxesInteractable(true);
  }
  void SetBoxesInteractable(bool on) {
    for (int box = 0; box < Boxes; ++box)
      _giftButtons[box]->interactable = on && isInitAnimCompleted && !_isSelected[box];
  }

  void Pick(int box) {
    // Takes the choice away before the video starts, so that no second one can be asked for
    // meanwhile; the second callback brings it back.
    ShowChoice(false);
    Ref<MultiGiftBoxPanelController> self(this);
    AdsManager::Instance()->WatchRewarded(
        [self, box, gift = GiftOf(box, firstGift)] {
          Grant(gift.Reward, gift.Amount);
          if (self) self->Start(self->OpenBox(box));
        },
        [self] {
          if (self) self->ShowChoice(true);
        },
        RwType::MultiOpenGift);
  }
  Routine OpenBox(int box) {
    // Both lines come before the wait, so the box counts as taken even while the intro is still
    // running, and ShowChoice below picks its text by the new count.
    _isSelected[box] = true;
    --_remainingSelectionCount;
    co_await Until{[this] { return isInitAnimCompleted; }};
    // Repeated after the wait, because Intro makes the boxes that are not selected interactable
    // when it ends.
    ShowChoice(false);
    _giftAnims[box]->Open();
    co_await Seconds{AdmireSeconds};
    if (_remainingSelectionCount > 0) ShowChoice(true);
    else _nextButton->SetActive(true);
  }
  void ShowChoice(bool on) {
    // The count starts at 2, so anything lower means that a box has been won and the text asks for
    // another.
    bool hasWon = _remainingSelectionCount < 2;
    _chooseOneText->SetActive(!hasWon);
    _chooseAnotherText->SetActive(hasWon);
    _claimButton->SetActive(on);
    _noThanksButtonView->object->SetActive(on);
    if (on) _noThanksButtonView->Open(NoThanksSeconds);
    SetBoxesInteractable(on);
  }

  List<GiftInfo> _giftInfos;
  List<Ref<GiftBoxAnimController>> _giftAnims;
  List<Vector2> _giftLocations;
  List<Ref<Button>> _giftButtons;
  Ref<SceneObject> _claimButton, _nextButton, _chooseOneText, _chooseAnotherText;
  Ref<DelayedView> _noThanksButtonView;
  std::array<bool, Boxes> _isSelected{};
  int _remainingSelectionCount = 2, firstGift = 0;
  bool isInitAnimCompleted = false;

  COMPONENT(MultiGiftBoxPanelController, ViewController<BaseEmptyPopupView>)
};
FIELDS(MultiGiftBoxPanelController, _giftInfos, _giftAnims, _giftLocations, _giftButtons, _claimButton, _nextButton,
       _chooseOneText, _chooseAnotherText, _noThanksButtonView, PickFirst, PickSecond, PickThird, PickForMe, Exit)

}  // namespace Core::UI
