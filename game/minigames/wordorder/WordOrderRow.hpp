#pragma once
#include "engine/text/Text.hpp"
#include "engine/touch/Drag.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/minigames/wordorder/WordOrderLevelData.hpp"

class AnswerLabel;

// A numbered place for a word.
class AnswerBox : public Component {
 public:
  int Id = 0;           // from 0
  bool IsDone = false;  // its own word is in it, for good
  Ref<AnswerLabel> AssignedAnswer;

  bool IsMarked() const { return static_cast<bool>(AssignedAnswer); }
  void Init(int index);
  void Reset();
  void CheckIsDone();
  // What a hint shows here.
  void PrepareHint(const RowDatas& answer, Color color);
  void ShowHintText() { FadeHint(1); }
  void HideHintText() { FadeHint(0); }

 private:
  void FadeHint(float opacity);

  Ref<SceneObject> _checkMarkIcon;
  Ref<TextGraphic> _idText, _hintText;
  Ref<Image> _hintImage;

  COMPONENT(AnswerBox, Component)
};

// The word itself. At home it lies unseen over its place in the sentence, ready to be taken.
class AnswerLabel : public Component {
 public:
  int CorrectBoxId = 0;
  Ref<AnswerBox> AssignedBox;  // none while it is carried
  Ref<AnswerBox> FormerBox;    // from which it was taken last
  Event<Ref<AnswerLabel>> Dropped, Tapped;

  void Init(const RowDatas& data);
  const std::string& Word() const { return _text->text; }
  Vector2 Size() const { return _image->object->Size(); }
  bool IsAtHome() const { return !AssignedBox && !_drag->isDragging; }
  void Snap(const Ref<AnswerBox>& box);
  void SetDragable(bool on);
  void ReturnInitPosition();
  void Lock() { SetDragable(false); }

  void OnCreated() override;
  void OnLateFrame() override;

 private:
  void OnLifted();
  void OnLetGo() { Dropped.Raise(this); }
  void SetOpacity(float opacity);

  Ref<TextGraphic> _text;
  Ref<Image> _image;
  Ref<Drag> _drag;
  Handle _freeing;

  COMPONENT(AnswerLabel, Component)
};

// A sentence whose word shines in its colour, the word, and the box below that has the row's number.
class WordOrderRow : public Component {
 public:
  Ref<AnswerLabel> Label() const { return _answerLabel; }
  Ref<AnswerBox> Box() const { return _answerBox; }
  const RowDatas& Data() const { return data; }
  void Init(int index, const RowDatas& row, Color color);
  // The sentence with its word.
  void SetShown(bool on);

  void OnLateFrame() override;

 private:
  void MarkWord();
  void Reposition();

  Ref<SceneObject> _card;
  Ref<TextGraphic> _clueText;
  Ref<Image> _keyWordImage;
  Ref<AnswerLabel> _answerLabel;
  Ref<AnswerBox> _answerBox;
  float _cardStep = 0, _boxStep = 0;  // from one row to the next
  Color _emptyColor;                  // where the word was

  RowDatas data;
  Color color;
  std::string plainClue, markedClue, markedWord;
  bool isWordShown = true;

  COMPONENT(WordOrderRow, Component)
};
