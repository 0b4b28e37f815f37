#pragma once
#include "engine/animation/Transition.hpp"
#include "engine/text/Text.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/levels/framework/LevelInfo.hpp"
#include "game/levels/framework/SkeletonAnimationController.hpp"

// The script on a level's root, and the base of every other one: counts solved steps and ends the level.
class BaseCellManager : public Component, public Core::ILevelInfo {
 public:
  int questionStepSize = 1;  // steps that solve the level
  int stepSize = 0;          // steps solved so far

  Core::HintType LevelHintType() const override { return _hintType; }
  void SetLevelHintType(Core::HintType type) override { _hintType = type; }

  // Puts the puzzle back without leaving the level.
  virtual void ResetGame() {}
  virtual void OnLocalizationChanged();
  // One more step is solved; at the last one the level is.
  virtual void NextStep();
  virtual void SetStepSize(int size);
  // Two tagged objects touch, or no longer do.
  virtual void NextStepWithColliding(bool isEnter, const List<Ref<SceneObject>>& gos) { (void)isEnter, (void)gos; }
  // Something was dropped onto its target.
  virtual void NextStepWithInteraction(const List<Ref<SceneObject>>& gos) { (void)gos; }
  // The player has typed answers.
  virtual void NextStepWithValues(const List<std::string>& values) { (void)values; }
  // The attempt is lost; the level goes on from the beginning.
  virtual void Failure();

  // From the winning move on the level is won, however long its ending is staged: no button and no clock undoes that.
  // Where the winning move takes the last step only after a staging or a pause, this comes by itself.
  void AnnounceSuccess();
  // Another step is certain; it is taken when what is staged has been seen.
  void ExpectStep() { CountComingSteps(1); }
  // How every level ends. What comes when the player has left it is dropped.
  void EndWithSuccess(float delay = 0);
  void EndWithFailure(float delay = 0);

  // False unless there is exactly one answer and it is a whole number.
  static bool TryGetInputValue(int& result, const List<std::string>& values);
  void DelayedNextStep(float delay);
  // Also runs when the level has been hidden meanwhile.
  void DelayedAction(std::function<void()> callback, float delay);
  bool PlaySkeletonAnimation(int index);
  void DisplayShowYourProofText();

  // The level loop has shown the level. A few levels stay for the whole run: from the second time on they begin anew.
  void Begin();
  // A level shown as a sample can be played, but what it reports does not count.
  void KeepOutOfPlay() { play = Sample; }

  void OnValidate() override;
  void OnCreated() override { OnLocalizationChanged(); }
  void OnEnabled() override;
  void OnStarted() override;
  void OnDisabled() override;

 protected:
  void SetTextComponentsActive(bool isTextComponentsEnabled);
  void SoundFxActions(bool enabled);
  // Steps at the end that follow by themselves.
  virtual int StepsOfEnding() const { return 0; }

  Core::HintType _hintType = Core::HintType::Default;
  Ref<SkeletonAnimationController> _skeletonAnimationController;
  Ref<Button> _resetButton;
  bool _isSmallResetHomeButton = false, _isHomeButtonActive = false;
  // The same texts as plain and as rich ones.
  List<Ref<PlainText>> LocalizedTextComponents;
  List<Ref<RichText>> LocalizedRichTextComponents;
  // What moves once the level is solved, and for how long before the tick; and what does at each failure.
  Ref<SceneObject> successStaging, failureStaging;
  float successTime = 0;
  bool IsRichTextsEnabled = false;
  std::string activeLanguage;

 private:
  struct StagedStep {
    Ref<Transition> staging;
    int call;  // which of its steps calls NextStep
  };

  void FindStagedSteps();
  void CountComingSteps(int others = 0);
  void ShowHudButtons();
  bool IsLeft() const;

  static constexpr int Sample = -1;
  int play = 0;  // which one of the level loop's this is; 0: none of them
  bool isAnnounced = false, isSolved = false;
  List<StagedStep> stagedSteps;
  List<double> delayedSteps;  // when they come

  COMPONENT(BaseCellManager, Component)
};
