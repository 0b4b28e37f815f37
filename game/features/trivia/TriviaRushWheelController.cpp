/*
 * Lets the player spin for a chapter of questions, free or for a video, and starts the chapter on
 * which the wheel stops. Initialize works out which chapters are finished and which button to
 * show, and OnStarted enables it. A click leads to Spin, at once or through the video; a timer
 * then stops the wheel, and its event reaches OnSpinResult. Two saved flags remember the free spin
 * and a paid one between visits, while _isUsed guards a single visit against second clicks and
 * early exits.
 */
#include "engine/data/Random.hpp"
#include "game/ads/core/AdsManager.hpp"
#include "game/analytics/AnalyticsManager.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/features/trivia/WheelBehaviour.hpp"
#include "game/foundation/PrefsExt.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/player/ProfileManager.hpp"
#include "game/ui/UIManager.hpp"
#include "game/ui/popups/PopupViews.hpp"
#include "game/ui/widgets/Relay.hpp"

namespace Core::UI {

using Core::Utility::PrefsExt::GetBool, Core::Utility::PrefsExt::SetBool;
using Managers::AnalyticsManager;
using Managers::LevelManager;

namespace {

using enum TriviaChapterType;

// In the order of the wheel's segments.
const List<TriviaChapterType> Chapters{Cartoon, Celebrity, PopCulture, Basketball, Capital, Food, Countries};
// Set when a spin has led to a game under FirstIsFree.
constexpr const char* PlayerPrefIsFreeSpinGiven = "PlayerPrefIsFreeSpinGiven";
// By a video from which no game has come yet.
constexpr const char* PlayerPrefIsSpinPaid = "PlayerPrefIsSpinPaid";
constexpr float ShortestSpin = 2, LongestSpin = 5, SlowDownSeconds = 2;

// What a spin costs.
enum SpinVariant { Free = 0, Video = 1, FirstIsFree = 2 };
int Variant() { return Managers::RemoteConfigManager::LevelConfig()->triviaRushSpinVariant; }

// A paid spin that is still owed comes before the variant. Under FirstIsFree the first spin needs
// no video; once its result has set the flag, each later one does.
bool NeedsVideo() {
  if (GetBool(PlayerPrefIsSpinPaid)) return false;
  return Variant() == Video || (Variant() == FirstIsFree && GetBool(PlayerPrefIsFreeSpinGiven));
}

// Finished means that the saved progress has reached the number of levels in the matching bonus
// category: with 10 levels, progress 10 counts and 9 does not.
bool IsFinished(TriviaChapterType chapter) {
  auto category = TriviaChapterTypeExtensions::ToBonusCategory(chapter);
  return Managers::ProfileManager::Instance()->GetBonusProgress(EnumName(category)) >=
         LevelManager::BonusCategoryLevelCount(category);
}

}  // namespace

class TriviaRushWheelView : public BasePopupView {
 public:
  void SetIsSpinActive(bool on) {
    if (on) _spinView->Open();
    else _spinView->Close();
    // Both buttons are switched together, though SetRvActive shows just one of them, so it doesn't
    // matter here which one the player sees.
    _spinButton->interactable = _spinButtonWithRv->interactable = on;
  }
  void SetRvActive(bool on) {
    Show(_spinButtonWithRv, on);
    Show(_spinButton, !on);
  }

  Ref<WheelBehaviour> _wheel;
  Ref<Button> _spinButton, _spinButtonWithRv;
  Ref<SceneObject> _finalText;
  Ref<View> _spinView;

 protected:
  void AddHandlers() override { UIManager::Instance()->TrySubscribeToHeaderBackButton(TypeName()); }
  void RemoveHandlers() override {
    if (auto screens = UIManager::Instance()) screens->TryUnsubscribeToHeaderBackButton(TypeName());
  }

  COMPONENT(TriviaRushWheelView, BasePopupView)
};
FIELDS(TriviaRushWheelView, (_wheel, Needed()), (_spinButton, Needed()), (_spinButtonWithRv, Needed()),
       (_finalText, Needed()), (_spinView, Needed()))

// A wheel draws one of seven chapters of questions and starts it. Finished ones are not drawn again.
class TriviaRushWheelController : public ViewController<TriviaRushWheelView> {
 public:
  void Initialize() override {
    ViewController::Initialize();
    List<TriviaChapterType> finished;
    for (auto chapter : Chapters)
      if (IsFinished(chapter)) finished.push_back(chapter);
    bool isAnyLeft = finished.Count() < Chapters.Count();
    // The wheel stands first in the condition so that its segments get their icons and ticks even
    // when no chapter is left. With all chapters finished canSpin must be false, because the wheel
    // would search for an unfinished one without end.
    canSpin = view->_wheel->Initialize(_config->GetSet(Chapters), finished) && isAnyLeft;
    view->SetRvActive(NeedsVideo());
    Show(view->_finalText, !isAnyLeft);
    AnalyticsManager::OnFeatureDisplay(FeatureType::TriviaRush);
  }

  void AddHandlers() override {
    view->_spinButton->click.Add(this, &TriviaRushWheelController::OnStartClick);
    view->_spinButtonWithRv->click.Add(this, &TriviaRushWheelController::OnStartWithRvClick);
    view->_wheel->OnStoppedSpinning.Add(this, &TriviaRushWheelController::OnSpinResult);
    UIManager::WhenBackIsPressed(this, &TriviaRushWheelController::OnExitClick);
  }
  void Open() override {
    ViewController::Open();
    Managers::AxonEvents::RewardedAdOpportunity();
  }

  void OnStarted() override { view->SetIsSpinActive(canSpin); }
  void OnDestroyed() override {
    ViewController::OnDestroyed();
    // Spin locks the footer and nothing else here unlocks it, so this has to happen when the
    // screen goes. At shutdown the manager may be gone before it.
    if (auto screens = UIManager::Instance(); screens && screens->IsFooterLocked()) screens->SetIsFooterLocked(false);
    AnalyticsManager::OnFeatureClose(FeatureType::TriviaRush);
  }

 private:
  void OnStartClick() {
    if (!std::exchange(_isUsed, true)) Spin();
  }
  void OnStartWithRvClick() {
    // Set before the video is asked for, so a second click cannot ask for another one, and
    // OnExitClick does nothing meanwhile.
    if (std::exchange(_isUsed, true)) return;
    Ref<TriviaRushWheelController> self(this);
    Managers::AdsManager::Instance()->WatchRewarded(
        [self] {
          // Saved before the spin and even if the screen has gone: the player has paid, and the
          // next visit then shows the free button. OnSpinResult clears it.
          SetBool(PlayerPrefIsSpinPaid, true);
          if (self) self->Spin();
        },
        [self] {
          // No video was watched, so the buttons and the way out work again.
          if (self) self->_isUsed = false;
        },
        RwType::TriviaRush);
  }

  void Spin() {
    _isUsed = true;  // a late video comes when the player has been told that there is none
    view->SetIsSpinActive(false);
    view->SetInputLock(true);
    UIManager::Instance()->SetIsFooterLocked(true);
    // From here the screen closes by its result, so the header's back button is let go before the
    // wheel turns.
    UIManager::Instance()->TryUnsubscribeToHeaderBackButton(view->TypeName());
    view->_wheel->StartSpinning();
    AnalyticsManager::OnFeatureSuccess(FeatureType::TriviaRush);
    // The wheel turns at full speed for 2 to 5 seconds and then slows down for at most about 2
    // more. The search for a chapter and the reveal come on top of that.
    LaterScaled(this, Random::Real(ShortestSpin, LongestSpin), [this] { view->_wheel->StopSpinning(SlowDownSeconds); });
  }

  void OnSpinResult(TriviaChapterType chapter) {
    // The paid spin is used up only now that a game follows. Clearing it in Spin would cost the
    // player the video if the app were closed while the wheel turned.
    SetBool(PlayerPrefIsSpinPaid, false);
    // Spins under the other variants leave the flag alone, so they don't use up the free one.
    if (Variant() == FirstIsFree) SetBool(PlayerPrefIsFreeSpinGiven, true);
    LevelManager::PlaySpecialChapter(TriviaChapterTypeExtensions::ToBonusCategory(chapter), 1);
  }

  // A spin may cost a video: there is no way out until it has led somewhere.
  void OnExitClick() {
    if (!_isUsed) UIManager::Finish(this);
  }

  Ref<Configs::TriviaRushConfig> _config;
  bool canSpin = false, _isUsed = false;

  COMPONENT(TriviaRushWheelController, ViewController<TriviaRushWheelView>)
};
FIELDS(TriviaRushWheelController, (_config, Needed()), OnExitClick)

}  // namespace Core::UI
