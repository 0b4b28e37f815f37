/*
 * Runs the question screens, either all statements in a row or one part at a time from a menu. A
 * shared base loads the statements and the saved ratings, feeds the rating panel and stores each
 * answer, while its subclasses choose the range, the progress counter and what follows the end. A
 * part and its menu talk through two static members: the menu sets the index before it opens the
 * part, and the part raises an event on closing that opens the menu again with fresh progress.
 */
#include "engine/assets/Assets.hpp"
#include "game/ads/core/AdsManager.hpp"
#include "game/analytics/AnalyticsManager.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/TraumaRemoteConfig.hpp"
#include "game/features/selftest/TraumaRatePanel.hpp"
#include "game/meta/MainScreenController.hpp"
#include "game/player/ProfileManager.hpp"
#include "game/ui/LocalizationManager.hpp"
#include "game/ui/UIManager.hpp"

namespace Core::UI {

using Managers::AnalyticsManager;
using Managers::LocalizationManager;
using Managers::RemoteConfigManager;
using namespace TraumaTestData;

namespace {

PellucorGames::NimbrelModule::EventParameters Variant() {
  return {{"dim_from", RemoteConfigManager::TraumaTestConfig()->traumaTestVariant}};
}

}  // namespace

// Asks one statement after another. Each answer is kept at once: whoever is called away goes on where he was.
class TraumaTest : public Controller {
 public:
  // Subclasses must set first, count and answered before they call this.
  void Initialize() override {
    // The whole list is loaded even for one part, because SaveRatings writes the whole list back
    // and the other parts' answers must survive.
    ratings = GetRatings();
    test = Assets::Load<TraumaRatingTestData>("Shared/Statements/" + SubjectName());
    // The explanation opens by itself only at the very first statement. An untouched second part
    // has first 5, so the sum is not 0.
    _ratePanel->ShowInfo(first + answered == 0);
  }
  void AddHandlers() override {
    _ratePanel->OnRate.Add(this, &TraumaTest::HandleOnRate);
    _ratePanel->OnGoBack.Add(this, &TraumaTest::HandleOnGoBack);
    UIManager::WhenBackIsPressed(this, &TraumaTest::OnBackKey);
  }
  void Open() override {
    Controller::Open();
    UIManager::Instance()->MainScreen()->Close();
    // The last part has first 20 and count 5, so it needs a file with at least 25 statements.
    if (!test || first + count > test->QuestionData.Count()) {
      LogOf(*this).Error("No question found in trauma test data!");
      // Going back is put off so that the screen does not close itself while Open is still
      // running.
      Later(this, 0, [this] { HandleOnGoBack(); });
      return;
    }
    LoadQuestion();
  }

 protected:
  virtual void SaveProgress() = 0;
  virtual void CompleteTraumaTest() = 0;
  virtual void HandleOnGoBack() = 0;

  void ExitTraumaTest() {
    // Empties the picture slots, so a picture that arrives after the exit is not put on the panel.
    _ratePanel->ReleaseResources();
    AnalyticsManager::OnFeatureClose(FeatureType::TraumaTest, Variant());
  }

  int first = 0, count = 0;  // its statements among all
  // Counts within the range of this screen, not among all statements; first is added wherever a
  // list is indexed.
  int answered = 0;

 private:
  // Goes through the panel, which closes an open explanation first and raises OnGoBack only when
  // there is none.
  void OnBackKey() { _ratePanel->GoBack(); }

  // For the third part with three answers, first is 10: the panel shows "4/5" and statement 13,
  // and fetches the picture of 14. At the last statement there is no next one, hence the null.
  // Needs answered below count, which ScreenToOpen and Choose see to by keeping completed tests
  // away from here.
  void LoadQuestion() {
    auto& questions = test->QuestionData;
    int next = answered + 1;
    _ratePanel->ShowProgress(next, count);
    _ratePanel->InitializePanel(questions[first + answered], next < count ? &questions[first + next] : nullptr);
  }

  // The screen may take a moment to go after the last answer.
  void HandleOnRate(int rating) {
    // After the last answer answered equals count, and a further tap would write into the next
    // part's place or past the end.
    if (answered >= count) return;
    ratings[first + answered++] = rating;
    // Progress goes first because SaveRatings ends with the save. Both come before the ad, so an
    // answer is kept even if the player leaves during it.
    SaveProgress();
    SaveRatings(ratings);
    Managers::AdsManager::Instance()->WatchInterstitial(IntersType::Trauma);
    if (answered < count) LoadQuestion();
    else CompleteTraumaTest();
  }

  Ref<TraumaRatePanel> _ratePanel;
  Ref<TraumaRatingTestData> test;
  List<int> ratings;

  COMPONENT(TraumaTest, Controller)
};
FIELDS(TraumaTest, (_ratePanel, Needed()))

// All statements in a row.
class TraumaTestController : public TraumaTest {
 public:
  void Initialize() override {
    // Set before the base runs, which reads answered to decide on the explanation.
    count = TRAUMA_QUESTION_COUNT, answered = TraumaTestProgress();
    TraumaTest::Initialize();
    AnalyticsManager::OnFeatureDisplay(FeatureType::TraumaTest, Variant());
  }

 protected:
  void SaveProgress() override { SetTraumaTestProgress(answered); }
  void CompleteTraumaTest() override {
    ExitTraumaTest();
    UIManager::Instance()->SetGuiState(GuiState::TraumaTestComplete);
  }
  void HandleOnGoBack() override {
    ExitTraumaTest();
    UIManager::Instance()->ReturnToMap();
  }

  COMPONENT(TraumaTestController, TraumaTest)
};
FIELDS(TraumaTestController)

// The five statements of one theme, over the menu that it was chosen from.
class PartialTraumaTestController : public TraumaTest {
 public:
  // Set before the screen is opened and copied into part by Initialize, so a later choice does not
  // disturb a running part.
  static inline int PartialTraumaTestIndex = 0;  // which one opens next
  static inline Event<> PartialTestClosed;

  void Initialize() override {
    part = PartialTraumaTestIndex;
    // Part 3 begins at statement 15, counted from 0, so the statements must be grouped by part in
    // the file.
    first = part * PARTIAL_TRAUMA_TEST_QUESTION_COUNT, count = PARTIAL_TRAUMA_TEST_QUESTION_COUNT;
    answered = GetPartialTraumaTestProgress(part);
    TraumaTest::Initialize();
  }

 protected:
  void SaveProgress() override { SetPartialTraumaTestProgress(part, answered); }
  void CompleteTraumaTest() override {
    // The part is closed in the usual way first, which also refreshes the menu. Only when this was
    // the last open part does the completion screen follow; the answer is already stored, so the
    // check counts it.
    HandleOnGoBack();
    if (IsTestCompleted()) UIManager::Instance()->SetGuiState(GuiState::TraumaTestComplete);
  }
  void HandleOnGoBack() override {
    ExitTraumaTest();
    PartialTestClosed.Raise();
    UIManager::Finish(this);
  }

 private:
  int part = 0;

  COMPONENT(PartialTraumaTestController, TraumaTest)
};
FIELDS(PartialTraumaTestController)

// One part in the menu: how far it has come, or at which level it opens.
class TraumaScrollElement : public Component {
 public:
  void Refresh(int part, int unlockLevel) {
    int count = GetPartialTraumaTestProgress(part);
    // The opened level may equal the start level: a part for level 20 opens at 20.
    bool isLocked = Managers::ProfileManager::Instance()->Get<int>("OpenedLevel") < unlockLevel;
    bool isCompleted = IsPartialTraumaTestCompleted(part);
    auto texts = LocalizationManager::Instance();
    auto state = isCompleted ? "TestCompleted" : count > 0 ? "TestPlaying" : "TestNotStarted";
    // A locked part names its unlock level instead of its state, even if answers are stored for
    // it.
    _titleText->SetText(isLocked ? texts->LocalizedUnlockText(unlockLevel) : LocalizationManager::Get(state, ""));
    _lockLevelText->SetText(texts->LocalizedLevelText(std::to_string(unlockLevel)));
    _back->sprite = isCompleted ? _completedSprite : _openSprite;
    _inputLock->SetActive(isLocked);
    _start->SetActive(!isLocked && !isCompleted);
    _completedTick->SetActive(isCompleted);
    // With three answers the first three ticks turn green; the children must stand in order, each
    // with its own "GreenTick".
    for (int i = 0; i < _ticks->ChildCount(); ++i) _ticks->Child(i)->Child("GreenTick")->SetActive(i < count);
  }

 private:
  Ref<TextGraphic> _titleText, _lockLevelText;
  Ref<Image> _back;
  Ref<Sprite> _openSprite, _completedSprite;
  Ref<SceneObject> _inputLock, _start, _completedTick, _ticks;

  COMPONENT(TraumaScrollElement, Component)
};
FIELDS(TraumaScrollElement, _titleText, _lockLevelText, (_back, Needed()), _openSprite, _completedSprite, _inputLock,
       _start, _completedTick, _ticks)

// The five parts of the test. It waits behind the one that is played.
class TraumaScrollMenuController : public Controller {
 public:
  // The display event belongs here and not in Open, which runs again after each part that is
  // closed.
  void Initialize() override { AnalyticsManager::OnFeatureDisplay(FeatureType::TraumaTest, Variant()); }
  void AddHandlers() override {
    PartialTraumaTestController::PartialTestClosed.Add(this, &TraumaScrollMenuController::Open);
    _infoOkButton->click.Add(this, &TraumaScrollMenuController::ShowInfo);
    UIManager::WhenBackIsPressed(this, &TraumaScrollMenuController::OnBackKey);
  }
  void Open() override {
    Controller::Open();
    UIManager::Instance()->MainScreen()->Close();
    auto levels = RemoteConfigManager::TraumaTestConfig()->StartLevels();
    for (int i = 0; i < _traumaScrollElements.Count(); ++i) {
      // Parts without a start level are hidden, and the same check keeps levels[i] within the
      // list.
      _traumaScrollElements[i]->object->SetActive(i < levels.Count());
      if (i < levels.Count()) _traumaScrollElements[i]->Refresh(i, levels[i]);
    }
  }

  // Bound to its buttons.
  void Choose(int part) {
    // A completed part has no statement left to show, so it must not be opened.
    if (IsPartialTraumaTestCompleted(part)) return;
    PartialTraumaTestController::PartialTraumaTestIndex = part;
    // The index has to be set by now, as the new screen reads it in Initialize. The menu hides
    // only if that screen did open, else the player would be left with neither.
    if (UIManager::Instance()->Open<PartialTraumaTestController>()) object->SetActive(false);
  }
  void ShowInfo() { _infoPanel->SetActive(!_infoPanel->IsActive()); }
  void Exit() {
    AnalyticsManager::OnFeatureClose(FeatureType::TraumaTest, Variant());
    UIManager::Instance()->ReturnToMap();
  }

 private:
  // The first press closes an open explanation; the next one leaves the menu.
  void OnBackKey() { _infoPanel->IsActive() ? ShowInfo() : Exit(); }

  List<Ref<TraumaScrollElement>> _traumaScrollElements;
  Ref<SceneObject> _infoPanel;
  Ref<Button> _infoOkButton;

  COMPONENT(TraumaScrollMenuController, Controller)
};
FIELDS(TraumaScrollMenuController, _traumaScrollElements, _infoPanel, _infoOkButton, Choose, ShowInfo, Exit)

}  // namespace Core::UI
