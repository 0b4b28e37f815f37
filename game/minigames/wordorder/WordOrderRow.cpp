/*
 * Keeps a draggable word lying exactly over its place in a sentence, wherever the text layout puts
 * it. Each late frame WordOrderRow wraps the word in a link tag, asks the layout for the link's
 * area, and moves the coloured image and the resting label there. The label tells by its box and
 * drag state whether it is at home, and the sentence shows the word or a gap accordingly. Dragging
 * or tapping the sentence's word is handed on to the label, whose events leave the decision to
 * their listeners.
 */
#include "game/minigames/wordorder/WordOrderRow.hpp"

#include <algorithm>

#include "engine/animation/Tween.hpp"
#include "engine/core/Needed.hpp"
#include "engine/ui/Canvas.hpp"
#include "game/minigames/wordorder/KeywordSearch.hpp"

FIELDS(AnswerBox, (_checkMarkIcon, Needed()), (_idText, Needed()), (_hintText, Needed()), (_hintImage, Needed()))
FIELDS(AnswerLabel, (_text, Needed()), (_image, Needed()), _drag)
FIELDS(WordOrderRow, (_card, Needed()), (_clueText, Needed()), (_keyWordImage, Needed()), _answerLabel, _answerBox,
       _cardStep, _boxStep, _emptyColor)

namespace {

// In the player's language, or as it is written in a row without keys.
void Fill(const Ref<TextGraphic>& field, bool isLocalized, const std::string& key, const std::string& text) {
  // A field with a key needs a LocalizedText beside it. MarkWord notices when the text of the clue
  // or the word changes.
  if (isLocalized) field->object->Get<LocalizedText>()->SetKey(key);
  else field->SetText(text);
}

// Who taps or drags a sentence means its word, which comes to the finger.
class TakenByWord : public Component, public PointerTarget {
 public:
  void OnPointerDown(PointerEvent&) override {}
  void OnPointerClick(PointerEvent& event) override { Label().Get<TapGesture>()->OnPointerClick(event); }
  void OnBeginDrag(PointerEvent& event) override {
    auto drag = Label().Get<Drag>();
    if (drag->isDragging) return;  // by another finger
    // The word is put under the finger before the drag starts, as its middle may lie elsewhere. If
    // the drag doesn't take the event, it returns to where it was.
    Vector3 before = Label().WorldPosition(), place;
    if (ScreenToWorld(*object, event.pressPosition, place)) Label().SetWorldPosition(place);
    drag->OnBeginDrag(event);
    if (event.isPassedOn) Label().SetWorldPosition(before);  // it rests, or stays for good
  }
  void OnDrag(PointerEvent& event) override { Label().Get<Drag>()->OnDrag(event); }
  void OnEndDrag(PointerEvent& event) override { Label().Get<Drag>()->OnEndDrag(event); }

 private:
  // Reached through the row's own reference, so it works even when the label has been moved to
  // another parent.
  SceneObject& Label() const { return *object->GetUp<WordOrderRow>()->Label()->object; }

  COMPONENT(TakenByWord, Component)
};
FIELDS(TakenByWord)

}  // namespace

void AnswerBox::Init(int index) {
  Id = index;
  _idText->text = std::to_string(index + 1);
  object->name = "Box" + _idText->text;
}

void AnswerBox::Reset() {
  IsDone = false;
  AssignedAnswer = nullptr;
  _checkMarkIcon->SetActive(false);
  // Running fades have to end first, or they would overwrite the zero opacity.
  Tweens::KillAll(_hintImage->object), Tweens::KillAll(_hintText->object);
  _hintImage->color.a = _hintText->color.a = 0;
}

void AnswerBox::CheckIsDone() {
  constexpr float Growth = 0.3f, Time = 0.3f;
  IsDone = true;
  _checkMarkIcon->SetActive(true);
  _checkMarkIcon->localScale = {Growth, Growth, 1};
  Tweens::Scale(_checkMarkIcon, 1, Time)->SetEase(Ease::OutBack);
}

void AnswerBox::PrepareHint(const RowDatas& answer, Color color) {
  Fill(_hintText, answer.IsLocalized(), answer.AnswerLocalizeTag, answer.AnswerDefault);
  // Only the colour is set; the opacity stays at 0 until FadeHint raises it.
  _hintImage->color = color.WithAlpha(0);
}

void AnswerBox::FadeHint(float opacity) {
  constexpr float Time = 0.1f;
  Tweens::Fade(_hintImage, opacity, Time);
  Tweens::Fade(_hintText, opacity, Time);
}

void AnswerLabel::OnCreated() {
  _drag->begin.Add(this, &AnswerLabel::OnLifted);
  _drag->end.Add(this, &AnswerLabel::OnLetGo);
  object->Add<TapGesture>()->tapped.Add(this, [this](Ref<Finger>) {
    _drag->EndDrag();  // the finger may have slipped a little
    Tapped.Raise(this);
  });
  SetOpacity(0);
}

void AnswerLabel::Init(const RowDatas& data) {
  CorrectBoxId = data.AnswerCorrectBoxId;
  Fill(_text, data.IsLocalized(), data.AnswerLocalizeTag, data.AnswerDefault);
}

// As wide as its word needs, and never too small for a finger.
void AnswerLabel::OnLateFrame() {
  constexpr float Margin = 100, Narrowest = 240, Widest = 570;
  // A word 50 wide gets 240 rather than 150, one of 300 gets 400, and one of 500 is held at 570.
  // Measured each frame, since the word may change with the language.
  _image->object->SetWidth(Clamp(_text->PreferredSize().x + Margin, Narrowest, Widest));
}

void AnswerLabel::SetOpacity(float opacity) { _image->color.a = _text->color.a = opacity; }

void AnswerLabel::OnLifted() {
  // The box is free as soon as its word is lifted, so another finger can fill it. FormerBox
  // becomes null when the word comes from its sentence, which is how a listener tells the two
  // cases apart.
  if (AssignedBox) AssignedBox->AssignedAnswer = nullptr;
  FormerBox = std::exchange(AssignedBox, nullptr);
  SetOpacity(1);
  object->SetSiblingIndex(object->Parent()->ChildCount());
}

// Both links are set before the glide begins, so a check right afterwards sees the box filled. A
// box that the word was in before is not emptied here; the caller has to see to that. Dragging
// waits until the glide is over, so that the two don't move the word at once.
void AnswerLabel::Snap(const Ref<AnswerBox>& box) {
  constexpr float GlideTime = 0.12f;
  AssignedBox = box;
  box->AssignedAnswer = this;
  Tweens::Move(object, box->object->WorldPosition(), GlideTime)->SetEase(Ease::OutQuad);
  SetOpacity(1);
  SetDragable(false);
  _freeing = LaterScaled(this, GlideTime, [this] { SetDragable(true); });
}

void AnswerLabel::SetDragable(bool on) {
  // The latest call wins: a pending release from Snap must not undo a Lock.
  _freeing.Stop();
  _drag->interactable = on;
}

// Sets no position. With no box and no drag the label counts as at home, and the row's next late
// frame puts it over its word. The glide is stopped so that it doesn't pull the word away again.
// The box's AssignedAnswer is left to the caller.
void AnswerLabel::ReturnInitPosition() {
  Tweens::KillAll(object);
  AssignedBox = nullptr;
  _drag->isDragging = false;
  SetDragable(true);
  SetOpacity(0);
}

void WordOrderRow::Init(int index, const RowDatas& row, Color rowColor) {
  // Rows without keys keep the image's own colour instead of rowColor. It has to be read now,
  // since Reposition overwrites it later.
  data = row, color = row.IsLocalized() ? rowColor : _keyWordImage->color;
  auto number = static_cast<float>(index);
  // Counts from where the copied template stands: with a step of 100, index 2 lies 200 lower. A
  // second call would move the row again.
  _card->anchoredPosition.y -= number * _cardStep;
  _answerBox->object->anchoredPosition.y -= number * _boxStep;
  _answerBox->Init(index);
  _answerBox->Reset();
  _answerLabel->Init(row);
  _answerLabel->object->name = "Answer" + std::to_string(index + 1);
  Fill(_clueText, row.IsLocalized(), row.ClueLocalizeTag, row.ClueDefault);
}

void WordOrderRow::SetShown(bool on) {
  // The box is not touched, so it stays visible while its sentence is hidden.
  _card->SetActive(on);
  _answerLabel->object->SetActive(on);
}

void WordOrderRow::OnLateFrame() {
  // Has to come first, as Reposition measures the link and uses the isWordShown set here.
  MarkWord();
  Reposition();
}

// A link around the word, so that the layout tells where it stands. Whoever has it in hand has taken it out.
void WordOrderRow::MarkWord() {
  // The unseen form makes the word transparent rather than removing it, so the sentence keeps its
  // line breaks and the gap its width.
  constexpr const char *Begin = "<link=answer>", *End = "</link>", *BeginUnseen = "<color=#00000000><link=answer>",
                       *EndUnseen = "</link></color>";
  // Text that differs from what was written here last was set from elsewhere, such as by a change
  // of language, and becomes the new plain sentence. Tags are always put into that plain copy, so
  // they never pile up.
  bool isChanged = _clueText->text != markedClue, isShown = _answerLabel->IsAtHome();
  if (isChanged) plainClue = _clueText->text;
  if (!isChanged && markedWord == _answerLabel->Word() && isWordShown == isShown) return;
  markedWord = _answerLabel->Word(), isWordShown = isShown;
  markedClue = plainClue;
  size_t start = 0, length = 0;
  if (KeywordSearch::TryFindMatchRange(plainClue, markedWord, start, length)) {
    // The end goes in first, because inserting the beginning would shift it: for start 4 and
    // length 3 the closing tag goes in at 7, then the opening one at 4.
    markedClue.insert(start + length, isShown ? End : EndUnseen);
    markedClue.insert(start, isShown ? Begin : BeginUnseen);
  }
  _clueText->text = markedClue;
}

void WordOrderRow::Reposition() {
  constexpr Vector2 Margins{28, 8};
  auto& areas = _clueText->LayoutNow().linkAreas;
  _keyWordImage->visible = !areas.empty();
  // Without a match there is no link, so the image is hidden and the label stays where it is.
  if (areas.empty()) return;
  // One rectangle around all parts, as a word broken over two lines has several areas. From 10 to
  // 60 across and 5 to 25 in height, the middle is (35, 15) and the size with margins 78 by 28.
  Vector2 low{areas[0].place.x, areas[0].place.y}, high = low;
  for (auto& area : areas) {
    auto& place = area.place;
    low = {std::min(low.x, place.x), std::min(low.y, place.y)};
    high = {std::max(high.x, place.x + place.width), std::max(high.y, place.y + place.height)};
  }
  auto& clue = *_clueText->object;
  Vector2 middle = clue.ToWorld(clue.LocalCorner() + (low + high) / 2);
  _keyWordImage->object->SetWorldPosition(middle);
  _keyWordImage->object->SetSize(high - low + Margins);
  _keyWordImage->color = isWordShown ? color : _emptyColor;
  // Only a word at home follows the sentence; a carried or placed one would be torn from the
  // finger or its box.
  if (isWordShown) _answerLabel->object->SetWorldPosition(middle);
}
