#pragma once
#include "engine/animation/VideoPlayer.hpp"
#include "game/levels/framework/BaseCellManager.hpp"

// A number is typed.
class NumberInputCellManager : public BaseCellManager {
 public:
  void NextStepWithValues(const List<std::string>& values) override;

 protected:
  int answer = 0;

  COMPONENT(NumberInputCellManager, BaseCellManager)
};

// Things are tapped in the right order. The name of each is its number.
class OrderedInputCellManager : public BaseCellManager {
 public:
  void SetNumberOnObject(Ref<Button> button);
  void NextStep() override;

 protected:
  List<int> answer;
  Ref<SceneObject> numberBoxTemplate;  // the badge with a place in the order
  // Shown until the first right tap; the second one with rich texts.
  Ref<SceneObject> hideText, hideRichText;
  float finalTranstionStartTime = 0.5f, finalTranstionEndTime = 0.5f;
  Ref<SceneObject> finalTransitionObject;

 private:
  Ref<SceneObject> HideText() const { return IsRichTextsEnabled ? hideRichText : hideText; }
  void StartOver();

  List<int> orderList;
  List<Ref<SceneObject>> numberBoxList;
  int order = 0;

  COMPONENT(OrderedInputCellManager, BaseCellManager)
};

// A film shows somebody speak, without a sound. The player taps the words in their order; a word may be picked more
// than once.
class LipReadingCellManager : public BaseCellManager {
 public:
  void TryAnswer(int index);
  void NextStep() override;
  void ResetGame() override;

  void OnValidate() override;
  void OnEnabled() override;
  void OnDisabled() override;

 protected:
  List<int> answer;  // numbers of words
  Ref<VideoPlayer> videoPlayer;
  Ref<RawImage> videoImage;  // shows the film
  float finalTranstionWaitTime = 0.5f;
  List<Ref<SceneObject>> selectedImages, wrongImages, trueImages;  // marks, one for each word
  List<Ref<RichText>> wordTexts;
  Ref<RichText> answerText;  // what has been picked so far
  Ref<SoundSource> finalSfx;

 private:
  Routine ShowFilm();
  void ShowPhrase();
  void Mark(const List<Ref<SceneObject>>& marks);
  Routine Fail();
  Routine Finish();

  List<int> orderList;
  bool protectFromClicking = false;

  COMPONENT(LipReadingCellManager, BaseCellManager)
};

// Whoever accuses somebody must have seen all proofs.
class WhoIsLyingCellManager : public BaseCellManager {
 public:
  void CompleteProof(int index);
  bool IsAllProofShowed() const;
  virtual void CorrectAnswer();
  void WrongAnswer();

  void OnStarted() override;

 protected:
  int proofCount = 1;
  List<bool> proofCompletedList;

  COMPONENT(WhoIsLyingCellManager, BaseCellManager)
};

// Shaking brings something out.
class ShakeInputCellManager : public BaseCellManager {
 public:
  void NextStep() override;

 protected:
  List<Ref<SceneObject>> effectedObjects;

  COMPONENT(ShakeInputCellManager, BaseCellManager)
};

// Covered answers are uncovered one by one.
class Percent94CellManager : public BaseCellManager {
  COMPONENT(Percent94CellManager, BaseCellManager)
};
