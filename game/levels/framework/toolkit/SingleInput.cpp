/*
 * Two ways to hand an answer to the level's manager: a number kept here and changed by buttons or
 * keys, and a text typed freely. The number is written to a plain label or to the input field of a
 * number pad, as chosen by one flag at the start. Handing in reads the text that is shown, not the
 * number behind it.
 */
#include "game/levels/framework/toolkit/SingleInput.hpp"

#include "engine/core/Needed.hpp"

FIELDS(SingleInput, isNumpadEnabled, increase, decrease, numpad, numpadText, defaultText, enableSideButtons, number,
       IncreaseNumber, DecreaseNumber, ResetNumber, SetNumber, UpdateText, Submit)

void SingleInput::OnStarted() {
  // The search starts above this object, so a manager on the object itself is not taken.
  cellManager = object->GetUp<BaseCellManager>(SkipSelf);
  input = isNumpadEnabled ? numpadText : defaultText;
  // Of the two displays the one not in use is hidden: the plain label with a number pad, the whole
  // pad without.
  auto unused = isNumpadEnabled ? (defaultText ? defaultText->object : nullptr) : numpad;
  if (unused) unused->SetActive(false);
  for (auto& button : {increase, decrease})
    if (button && !enableSideButtons) button->SetActive(false);
  UpdateText();
}

void SingleInput::UpdateText() {
  auto text = std::to_string(number);
  // Without the pad this needs the label that OnStarted chooses, so SetNumber may only be called
  // after that.
  if (!isNumpadEnabled) input->text = text;
  else if (auto field = Field()) field->text = text;
}

void SingleInput::Submit() {
  if (!isNumpadEnabled) return cellManager->NextStepWithValues({input->text});
  if (auto field = Field()) cellManager->NextStepWithValues({field->text});
  else LogOf(*this).Info("Input Field is not among components.");
}

// A text that the player types and hands in.
class TextInput : public Component {
 public:
  void Submit() {
    cellManager->NextStepWithValues({defaultText->text});
    // Emptied only after the text has been handed in, so the next answer starts blank.
    ResetText();
  }
  void ResetText() { defaultText->text.clear(); }

  void OnStarted() override { cellManager = object->GetUp<BaseCellManager>(SkipSelf); }

 private:
  Ref<InputField> defaultText;
  Ref<BaseCellManager> cellManager;

  COMPONENT(TextInput, Component)
};
FIELDS(TextInput, (defaultText, Needed()), Submit, ResetText)
