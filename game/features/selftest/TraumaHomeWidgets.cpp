/*
 * Two home-screen widgets lead the player to the self-assessment, a button and a progress bar.
 * Both rest on a base that opens the fitting screen on a tap and, while enabled, redraws when the
 * opened level or the language changes. Neither stores progress: a redraw reads the remote config,
 * the profile and the saved answers afresh. Asking whether the test is complete can also write,
 * since the first such finding is stamped with the current session.
 */
#include "engine/text/Text.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/analytics/AnalyticsManager.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/TraumaRemoteConfig.hpp"
#include "game/features/selftest/TraumaTestData.hpp"
#include "game/player/ProfileManager.hpp"
#include "game/ui/LocalizationManager.hpp"
#include "game/ui/UIManager.hpp"

namespace Core::UI {

using Managers::LocalizationManager;
using Managers::ProfileManager;
using Managers::RemoteConfigManager;
using namespace TraumaTestData;

namespace {

Ref<PellucorGames::GameUtilities::Models::TraumaRemoteConfig> Config() {
  return RemoteConfigManager::TraumaTestConfig();
}

}  // namespace

// What on the home screen leads to the test, and shows how it stands while it can be seen.
class TraumaTestEntrance : public Component {
 public:
  // Once there is a result, to that.
  void OpenTest() {
    // A tap on a locked test ends here, before the analytics call, so it is not counted as a
    // click.
    if (IsLevelLocked()) return;
    Managers::AnalyticsManager::OnFeatureClick(FeatureType::TraumaTest, {{"dim_from", Config()->traumaTestVariant}});
    if (auto screen = ScreenToOpen(); screen != GuiState::None) UIManager::Instance()->SetGuiState(screen);
  }

  void OnEnabled() override {
    ProfileManager::OnOpenedLevelUpdate.Add(this, &TraumaTestEntrance::Refresh);
    LocalizationManager::OnLanguageChange.Add(this, &TraumaTestEntrance::Refresh);
    // Catches up with level or language changes that came while the handlers were removed.
    Refresh();
  }
  void OnDisabled() override {
    ProfileManager::OnOpenedLevelUpdate.RemoveAll(this);
    LocalizationManager::OnLanguageChange.RemoveAll(this);
  }

 protected:
  virtual void Refresh() = 0;

  COMPONENT(TraumaTestEntrance, Component)
};
FIELDS(TraumaTestEntrance, OpenTest)

class TraumaTestButtonController : public TraumaTestEntrance {
 protected:
  void Refresh() override {
    bool isLocked = IsLevelLocked();
    _activeGo->SetActive(!isLocked);
    _disabledGo->SetActive(isLocked);
    _resultMark->SetActive(!isLocked && IsTestCompleted());
    _title->SetKey(SubjectName() + "Test");
    if (int first = Config()->MinimumStartLevel(); first > 0)
      _disabledText->SetText(LocalizationManager::Instance()->LocalizedUnlockText(first));
  }

 private:
  Ref<SceneObject> _activeGo, _disabledGo, _resultMark;
  Ref<LocalizedText> _title;
  Ref<TextGraphic> _disabledText;

  COMPONENT(TraumaTestButtonController, TraumaTestEntrance)
};
FIELDS(TraumaTestButtonController, _activeGo, _disabledGo, _resultMark, _title, _disabledText)

// A place on the bar that stands for one part of the test.
class TraumaMilestone : public Component {
 public:
  // How far the fill reaches, as an anchor value, once the opened level equals this milestone's
  // start level.
  float FillTarget = 0;
  void SetBackgroundSprite(Ref<Sprite> sprite) { object->Get<Image>()->sprite = sprite; }

  COMPONENT(TraumaMilestone, Component)
};
FIELDS(TraumaMilestone, FillTarget)

// The way from part to part: it fills with the levels that the player reaches.
class TraumaBar : public TraumaTestEntrance {
 protected:
  void Refresh() override {
    auto levels = Config()->StartLevels();
    int openedLevel = ProfileManager::Instance()->Get<int>("OpenedLevel");
    int finished = 0;
    for (int i = 0; i < _milestone.Count(); ++i) {
      // Needs both the level and the part's answers, while the fill goes by the level alone. The
      // index check comes first because there may be more milestones than start levels.
      bool isFinished = i < levels.Count() && openedLevel >= levels[i] && IsPartialTraumaTestCompleted(i);
      _milestone[i]->SetBackgroundSprite(isFinished ? _filledSprite : _emptySprite);
      _milestone[i]->object->SetActive(i < levels.Count());
      finished += isFinished;
    }
    (_isHorizontal ? _fill->anchorMax.x : _fill->anchorMax.y) = FillAt(openedLevel, levels);
    _countText->SetText(Format("{0}/{1}", finished, std::min(levels.Count(), _milestone.Count())));
  }

 private:
  // Straight from one milestone to the next.
  float FillAt(int openedLevel, const List<int>& levels) const {
    // With start levels 10 and 20, fill targets 0.3 and 0.6 and opened level 15, the first round
    // moves on to 0.3 at level 10. The second finds a share of 5/10 and returns 0.45.
    float target = 0;
    int level = 0;
    for (int i = 0; i < std::min(levels.Count(), _milestone.Count()); ++i) {
      float nextTarget = _milestone[i]->FillTarget;
      if (levels[i] >= openedLevel) {
        // Only a first start level of 0 can equal level here; the share of 0 then avoids a
        // division by zero.
        float share = levels[i] == level ? 0 : static_cast<float>(openedLevel - level) / (levels[i] - level);
        return Lerp(target, nextTarget, Clamp(share, 0.0f, 1.0f));
      }
      target = nextTarget, level = levels[i];
    }
    // Past the last start level the fill rests at the last target until the answers are complete
    // too.
    return IsTestCompleted() ? 1 : target;
  }

  Ref<SceneObject> _fill;
  Ref<Sprite> _emptySprite, _filledSprite;
  List<Ref<TraumaMilestone>> _milestone;
  Ref<TextGraphic> _countText;
  bool _isHorizontal = false;  // it fills to the right, else upwards

  COMPONENT(TraumaBar, TraumaTestEntrance)
};
FIELDS(TraumaBar, _fill, _emptySprite, _filledSprite, _milestone, _countText, _isHorizontal)

}  // namespace Core::UI
