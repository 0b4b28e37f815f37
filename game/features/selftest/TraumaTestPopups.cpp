/*
 * These popups frame the self-assessment: an invitation, a panel for the completed test that gives
 * the result freely or for a video, and the result itself. Control passes between them through
 * UIManager's GUI states, and the stored test data decides where a later tap leads. Showing the
 * result marks it as shown, and so does a watched video even before the result opens. The opening
 * and closing steps also send the analytics events, with the test and the result told apart by
 * feature type and variant.
 */
#include "game/ads/core/AdsManager.hpp"
#include "game/analytics/AnalyticsManager.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/TraumaRemoteConfig.hpp"
#include "game/features/selftest/TraumaTestData.hpp"
#include "game/features/settings/DataConsentManager.hpp"
#include "game/foundation/dreskel/AudioManager.hpp"
#include "game/foundation/dreskel/ClipNames.hpp"
#include "game/meta/MainScreenController.hpp"
#include "game/ui/UIManager.hpp"
#include "game/ui/popups/PopupViews.hpp"
#include "game/ui/widgets/Relay.hpp"

namespace Core::UI {

using Managers::AnalyticsManager;
using Managers::DataConsentManager;
using Managers::RemoteConfigManager;

namespace {

// Events about the result carry the result variant, whereas those about the test itself carry the
// test variant.
PellucorGames::NimbrelModule::EventParameters ResultVariant() {
  return {{"dim_from", RemoteConfigManager::TraumaTestConfig()->traumaTestResultVariant}};
}

}  // namespace

class TraumaTestIntroView : public BasePopupView {
 public:
  Ref<Button> _beginButton, _closeButton;

  COMPONENT(TraumaTestIntroView, BasePopupView)
};
FIELDS(TraumaTestIntroView, (_beginButton, Needed()), (_closeButton, Needed()))

// Invites a player who has reached the level of a new part.
class TraumaTestIntroController : public ViewController<TraumaTestIntroView> {
 public:
  void Initialize() override {
    ViewController::Initialize();
    AnalyticsManager::OnFeatureDisplay(FeatureType::TraumaTestIntro);
  }
  void AddHandlers() override {
    view->_beginButton->click.Add(this, &TraumaTestIntroController::Begin);
    view->_closeButton->click.Add(this, &TraumaTestIntroController::Exit);
    UIManager::WhenBackIsPressed(this, &TraumaTestIntroController::Exit);
  }

 private:
  // The test takes the place of this popup: the map must not go on behind them.
  void Begin() {
    // Success tells an accepted invitation from a dismissed one, since Exit sends the close event
    // alone.
    AnalyticsManager::OnFeatureSuccess(FeatureType::TraumaTestIntro);
    AnalyticsManager::OnFeatureClose(FeatureType::TraumaTestIntro);
    UIManager::Instance()->SetGuiState(TraumaTestData::ScreenToOpen());
  }
  void Exit() {
    AnalyticsManager::OnFeatureClose(FeatureType::TraumaTestIntro);
    UIManager::Finish(this);
  }

  COMPONENT(TraumaTestIntroController, ViewController<TraumaTestIntroView>)
};
FIELDS(TraumaTestIntroController)

class TraumaCompletePanelView : public BasePopupView {
 public:
  Ref<SceneObject> _adsPopup, _freePopup;
  Ref<Button> _watchAdsButton, _freeButton, _closeButton, _ppButton, _tcButton;

  COMPONENT(TraumaCompletePanelView, BasePopupView)
};
// The last two buttons are not marked as needed, so AddHandlers checks them before use.
FIELDS(TraumaCompletePanelView, _adsPopup, _freePopup, (_watchAdsButton, Needed()), (_freeButton, Needed()),
       (_closeButton, Needed()), _ppButton, _tcButton)

// All is answered. The result is free, or costs a video.
class TraumaCompletePanel : public ViewController<TraumaCompletePanelView> {
 public:
  void Initialize() override {
    ViewController::Initialize();
    // Only variant 1 asks for a video; with another value the free offer is shown.
    bool isForVideo = RemoteConfigManager::TraumaTestConfig()->traumaTestResultVariant == 1;
    Show(view->_adsPopup, isForVideo);
    Show(view->_freePopup, !isForVideo);
    // The success of the test is reported here and not by the question screens, so one place
    // serves both the single and the partial test.
    AnalyticsManager::OnFeatureSuccess(FeatureType::TraumaTest,
                                       {{"dim_from", RemoteConfigManager::TraumaTestConfig()->traumaTestVariant}});
    AnalyticsManager::OnFeatureDisplay(FeatureType::TraumaTestResult, ResultVariant());
  }
  void AddHandlers() override {
    view->_watchAdsButton->click.Add(this, &TraumaCompletePanel::WatchVideo);
    view->_freeButton->click.Add(this, &TraumaCompletePanel::ShowResult);
    view->_closeButton->click.Add(this, &TraumaCompletePanel::Exit);
    if (view->_ppButton) view->_ppButton->click.Add(this, [] { DataConsentManager::OpenPrivacyPolicy(); });
    if (view->_tcButton) view->_tcButton->click.Add(this, [] { DataConsentManager::OpenTermsOfServices(); });
    UIManager::WhenBackIsPressed(this, &TraumaCompletePanel::Exit);
  }
  void Open() override {
    ViewController::Open();
    UIManager::Instance()->MainScreen()->Close();
    Managers::AxonEvents::RewardedAdOpportunity();
  }

 private:
  // The callback stores the flag before it looks at the panel. From then on ScreenToOpen answers
  // TraumaTestResult and passes this offer by, so the player need not watch a second video.
  void WatchVideo() {
    Managers::AdsManager::Instance()->WatchRewarded(
        [self = Ref<TraumaCompletePanel>(this)] {
          TraumaTestData::SetTestResultShown();  // the next tap leads there, if the panel has gone meanwhile
          if (self) self->ShowResult();
        },
        nullptr, RwType::Trauma);
  }
  // Both ways end here, the free button directly and the video through its callback.
  void ShowResult() {
    AnalyticsManager::OnFeatureClose(FeatureType::TraumaTestResult, ResultVariant());
    UIManager::Instance()->SetGuiState(GuiState::TraumaTestResult);
  }
  // Leaving does not mark the result as shown, so ScreenToOpen goes on answering
  // TraumaTestComplete and the offer can be taken up later.
  void Exit() {
    AnalyticsManager::OnFeatureClose(FeatureType::TraumaTestResult, ResultVariant());
    UIManager::Instance()->ReturnToMap();
  }

  COMPONENT(TraumaCompletePanel, ViewController<TraumaCompletePanelView>)
};
FIELDS(TraumaCompletePanel)

// Who the player is, among four.
class TraumaTestResultController : public Controller {
 public:
  void Initialize() override {
    // Each set of statements has its own four.
    auto subject = TraumaTestData::SubjectName();
    // One index runs through three lists, so names, descriptions and arrows must match in number
    // and order. For the set "Adventure" the first entry gets the keys "AdventureBand1" and
    // "AdventureBand1Info".
    for (int i = 0; i < _scoreDescriptionTexts.Count(); ++i) {
      auto key = Format("{0}Band{1}", subject, i + 1);
      _scoreNames[i]->SetKey(key);
      _scoreDescriptionTexts[i]->SetKey(key + "Info");
      // The arrow's parent holds a child named after each set of statements; only the one in use
      // is switched on.
      _arrows[i]->Parent()->Child(subject)->SetActive(true);
    }
    // From here on HasBar is false and the entrance leads straight to the result. The first time,
    // it also restarts the session count behind IsTestOver.
    TraumaTestData::SetTestResultShown();
    // Band returns 0 to 3, so there must be four arrows.
    _arrows[Band(TraumaTestData::TraumaTestTotalPoint())]->SetActive(true);
    AnalyticsManager::OnFeatureSuccess(FeatureType::TraumaTestResult, ResultVariant());
  }
  void AddHandlers() override {
    _closeButton->click.Add(this, &TraumaTestResultController::Exit);
    UIManager::WhenBackIsPressed(this, &TraumaTestResultController::Exit);
  }
  void Open() override {
    Controller::Open();
    UIManager::Instance()->MainScreen()->Close();
    Managers::AudioManager::Instance()->PlaySfx(ClipNames::WinPanelClap);
  }

 private:
  // The upper bounds belong to their bands: 50 gives 0, 51 and 75 give 1, 76 and 100 give 2, 101
  // and 125 give 3. A total above 125 falls back to 0.
  static int Band(int points) {
    if (points <= 50 || points > 125) return 0;
    return points <= 75 ? 1 : points <= 100 ? 2 : 3;
  }
  void Exit() { UIManager::Instance()->ReturnToMap(); }

  List<Ref<LocalizedText>> _scoreNames, _scoreDescriptionTexts;
  List<Ref<SceneObject>> _arrows;
  Ref<Button> _closeButton;

  COMPONENT(TraumaTestResultController, Controller)
};
FIELDS(TraumaTestResultController, (_scoreNames, Needed()), (_scoreDescriptionTexts, Needed()), (_arrows, Needed()),
       (_closeButton, Needed()))

// The test's name, which depends on its set of statements.
class TraumaTestTitle : public Component {
 public:
  // The key is set at each enabling, so a changed set of statements shows the next time the title
  // appears.
  void OnEnabled() override { object->Get<LocalizedText>()->SetKey(TraumaTestData::SubjectName() + "Test"); }

  COMPONENT(TraumaTestTitle, Component)
};
FIELDS(TraumaTestTitle)

}  // namespace Core::UI
