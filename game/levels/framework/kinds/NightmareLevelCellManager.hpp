#pragma once
#include "game/levels/framework/BaseCellManager.hpp"
#include "game/levels/framework/toolkit/LifeSystemController.hpp"

namespace Core::UI {
class SettingsCheckButtonController;
}

namespace PellucorGames::GameUtilities::Models {
class NightmareLevelRemoteConfig;
}

// One question with a right and a wrong answer, which stand on either side.
struct NightmareLevelQuestion {
  static constexpr int MAX_POSSIBLE_INDEX = 110;
  int QuestionIndex = 0;
  std::string QuestionKey, AnswerKey0, AnswerKey1;
  bool IsAnswerRightIndex = false;  // the right one is on the second button

  int CorrectIndex() const { return IsAnswerRightIndex; }
  void SetQuestion(int index);
};

struct SingleSequence {
  List<int> Sequence{0, 0};  // animation states; the next question comes after the first
};

// What the character plays.
struct NightmareAnimationSequence {
  int IdleIndex = 0, WinIndex = 0, FailIndex = 0;
  List<SingleSequence> Sequences;  // for a right answer, then for the first wrong one, the second and so on
};

// A quiz under threat: each wrong answer costs a life and brings a danger closer, which each level stages.
class NightmareLevelCellManager : public BaseCellManager {
 public:
  virtual void OnTrueClick();
  virtual void OnFalseClick();
  // Ends with OnSuccess or OnFail.
  virtual void OnGameOver();
  virtual void ResetGame(int trueStepCount, int falseStepCount);
  virtual void OnResetGame();
  virtual void PlaySequence(bool isTrue, int index);
  virtual void OnPlayAnimation(int index) { (void)index; }

  void ResetGame() override;
  void OnLocalizationChanged() override;
  void Failure() override { EndWithFailure(1); }

  void OnValidate() override;
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 protected:
  // The question on the screen is the last one.
  bool IsGameOver() const { return stepSize + 1 >= questionStepSize; }
  // 0 to 1.
  float UsedLives() const {
    return Clamp(static_cast<float>(_falseStepSize) / static_cast<float>(_questionFalseStepSize), 0, 1);
  }
  bool IsFail() const { return _falseStepSize >= _questionFalseStepSize; }
  // Both give how long the character plays.
  float OnSuccess();
  float OnFail(std::function<void()> callback = nullptr);

  NightmareAnimationSequence _animationSequence;
  Ref<SkeletonAnimationController> _animatedMan;
  int _nightmareLevelIndex = 0;  // within the chapter
  Ref<RichText> _questionText;
  List<Ref<RichText>> _answerTexts;
  List<Ref<Button>> _answerButtons;
  Ref<LifeSystemController> _lifeSystem;
  Ref<Core::UI::SettingsCheckButtonController> _vibrationCheckButton;  // if the level has one
  Ref<SoundSource> _music;
  Ref<SceneObject> _lock;
  // What begins to move with each wrong answer, at either end, and when all is put back for a further try.
  Ref<SceneObject> _slipStaging, _failStaging, _winStaging, _againStaging;
  int _trueStepSize = 0, _falseStepSize = 0;
  int _questionFalseStepSize = 0;  // wrong answers that end the game
  List<NightmareLevelQuestion> _questions;
  Handle _handle;

 private:
  using Config = PellucorGames::GameUtilities::Models::NightmareLevelRemoteConfig;

  int Limited(int Config::*setting, const char* name, int limit);
  void UpdateQuestion();
  void OnAnswerClick(int index, bool skip);
  void Mark(int button, Color image, Color text);
  Routine Play(SingleSequence sequence);
  void OnAnimationComplete();
  float PlayState(int index);
  void GoOn(int trueStepCount, int falseStepCount);
  void OnSkip() { OnAnswerClick(0, true); }
  void OnSecondChance() { ResetGame(_trueStepSize, std::max(0, _falseStepSize - 1)); }
  void OnBgMusicChanged(bool isOn);
  bool IsBehindIntro() const;
  void Lock(bool on);

  bool hasEnded = false;  // from the game over to a reset

  COMPONENT(NightmareLevelCellManager, BaseCellManager)
};
