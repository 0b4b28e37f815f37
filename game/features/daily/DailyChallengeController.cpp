/*
 * Runs the daily challenge screen: a spinner picks a game, and a start button or a watched video
 * stops it. Cooldown events decide whether the spinner turns or is locked; either start leads to
 * OnStartButtonClick, and the spinner's result comes back through OnSpinnerStopped, which plays
 * the game and notes the time. A saved flag carries a watched video over to the next visit until a
 * game is played. Handlers that can fire late check whether the view is closing.
 */
#include "engine/text/Text.hpp"
#include "game/ads/core/AdsManager.hpp"
#include "game/analytics/AnalyticsManager.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/features/daily/DailyChallengeCooldown.hpp"
#include "game/features/daily/DailyChallengeGameSelectionSpinner.hpp"
#include "game/foundation/PrefsExt.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/ui/UIManager.hpp"
#include "game/ui/popups/PopupViews.hpp"
#include "game/ui/widgets/Relay.hpp"

namespace Core::UI {

using Core::Utility::PrefsExt::GetBool, Core::Utility::PrefsExt::SetBool;
using Managers::AdsManager;
using Managers::AnalyticsManager;
namespace DailyChallengeCooldown = Managers::DailyChallengeCooldown;

class DailyChallengeView : public BasePopupView {
 public:
  // Both start buttons change together, although Initialize shows just one of them, so callers
  // need not know which.
  void SetIsStartButtonsInteractable(bool on) { _startButton->interactable = _startWithRwButton->interactable = on; }
  // The cooldown and normal controls are opposites; changing them here along with the spinner's
  // lock keeps the three in agreement.
  void SetIsCooldownLocked(bool on) {
    _spinner->SetIsLocked(on);
    _cooldownCtrls->SetActive(on);
    _noncooldownCtrls->SetActive(!on);
  }

  Ref<Button> _exitButton, _startButton, _startWithRwButton, _resetCooldownWithRwButton;
  Ref<TextGraphic> _cooldownText;
  Ref<SceneObject> _cooldownCtrls, _noncooldownCtrls, _footerArea;
  Ref<DailyChallengeGameSelectionSpinner> _spinner;

 protected:
  // The arrow at the top leads back, where there is one.
  void AddHandlers() override { Show(_exitButton, !UIManager::Instance()->TrySubscribeToHeaderBackButton(TypeName())); }
  void RemoveHandlers() override {
    // The manager may already be gone when the view is taken down, so it is tested here, unlike in
    // AddHandlers.
    if (auto screens = UIManager::Instance()) screens->TryUnsubscribeToHeaderBackButton(TypeName());
  }

  COMPONENT(DailyChallengeView, BasePopupView)
};
FIELDS(DailyChallengeView, (_exitButton, Needed()), (_startButton, Needed()), (_startWithRwButton, Needed()),
       (_resetCooldownWithRwButton, Needed()), (_cooldownText, Needed()), (_cooldownCtrls, Needed()),
       (_noncooldownCtrls, Needed()), _footerArea, (_spinner, Needed()))

// One challenge a day, drawn from seven games. Whoever wants another one at once watches a video.
class DailyChallengeController : public ViewController<DailyChallengeView> {
 public:
  void Initialize() override {
    ViewController::Initialize();
    // A video already watched but not yet used up makes the start free, as does spin version 0.
    // Any other version asks for a video.
    bool isFree =
        GetBool(PaidKey) || Managers::RemoteConfigManager::ChallengeLevelConfig()->dailyChallengeSpinVersion == 0;
    Show(view->_footerArea, UIManager::Instance()->IsFooterActive());
    Show(view->_startButton, isFree);
    Show(view->_startWithRwButton, !isFree);
    view->SetIsStartButtonsInteractable(true);
    AnalyticsManager::OnFeatureDisplay(FeatureType::DailyChallenge);
  }

  void AddHandlers() override {
    using Self = DailyChallengeController;
    view->_startWithRwButton->click.Add(this, [this] { WatchVideo(RwType::DailyChallenge); });
    view->_startButton->click.Add(this, &Self::OnStartButtonClick);
    view->_resetCooldownWithRwButton->click.Add(this, [this] { WatchVideo(RwType::DailyChallengeCooldown); });
    view->_exitButton->click.Add(this, &Self::Exit);
    view->_spinner->OnItemSelected.Add(this, &Self::OnSpinnerStopped);
    UIManager::WhenBackIsPressed(this, &Self::Exit);
    DailyChallengeCooldown::OnCooldownStateChanged.Add(this, &Self::OnCooldownStateChanged);
    DailyChallengeCooldown::OnCooldownTimeChanged.Add(this, &Self::OnCooldownTimeChanged);
    // Comes after the handlers are added: the state it announces is what locks the strip or sets
    // it spinning.
    DailyChallengeCooldown::CheckLastDailyChallengePlayDateTime();
  }
  void Open() override {
    ViewController::Open();
    Managers::AxonEvents::RewardedAdOpportunity();
  }

 private:
  void OnStartButtonClick() {
    // Set before the spinner is told to stop, so that a cooldown event in between cannot start it
    // again. Nothing in this class sets it back.
    isChoosing = true;
    view->SetIsStartButtonsInteractable(false);
    view->_spinner->StopSpinning();
  }
  // One video ends the rest and plays. It counts until a game is played, even if the screen has gone meanwhile.
  void WatchVideo(RwType placement) {
    // The video can outlast the screen, so the callback tests this reference before it touches the
    // controller. The saved flag and the cooldown do not need the screen and are changed either
    // way.
    Ref<DailyChallengeController> self(this);
    AdsManager::Instance()->WatchRewarded(
        [self] {
          SetBool(PaidKey, true);
          // Has to stay ahead of OnStartButtonClick: if the reset announces the end of the
          // cooldown, isChoosing is still false, so the strip is unlocked and set spinning before
          // it is asked to stop.
          DailyChallengeCooldown::ResetCooldown();
          if (self) self->OnStartButtonClick();
        },
        nullptr, placement);
  }

  void OnSpinnerStopped(BonusCategory selectedChallenge) {
    if (view->IsClosing) return;  // the player has left
    // The video is used up only here, when a game is really about to start. Leaving while the
    // strip runs out returns above and keeps it for the next visit.
    SetBool(PaidKey, false);
    AnalyticsManager::OnFeatureSuccess(FeatureType::DailyChallenge);
    Managers::LevelManager::PlaySpecialChapter(selectedChallenge, 1);
    // Noted only on the path that plays a game, so a spin the player walked away from does not use
    // up the day.
    DailyChallengeCooldown::SetDailyPlayDateTime();
  }

  void OnCooldownTimeChanged(TimeSpan remaining) {
    view->_cooldownText->SetText(Core::Utility::DateTimeExt::ToTimeString(remaining));
  }
  // Others ask for the state too: that must not set the strip going again while a game is being chosen.
  void OnCooldownStateChanged(bool isCooldownActive) {
    if (view->IsClosing) return;  // a game begins
    view->SetIsCooldownLocked(isCooldownActive);
    if (!isCooldownActive && !isChoosing) view->_spinner->StartSpinning();
  }

  void Exit() {
    // Finish waits for the view to wrap up, and the captured reference gives it the controller to
    // close.
    view->WrapUpAndFinish([self = Ref<DailyChallengeController>(this)] { UIManager::Finish(self); });
  }

  // Stored on the device under this text; changing it would forget videos that players have
  // watched but not used.
  static constexpr const char* PaidKey = "PlayerPrefIsDailyChallengePaid";
  bool isChoosing = false;

  COMPONENT(DailyChallengeController, ViewController<DailyChallengeView>)
};
FIELDS(DailyChallengeController)

}  // namespace Core::UI
