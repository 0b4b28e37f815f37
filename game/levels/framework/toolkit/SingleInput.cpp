#include "game/levels/framework/toolkit/SingleInput.hpp"

FIELDS(SingleInput, increase, decrease, defaultText, enableSideButtons, number, IncreaseNumber, DecreaseNumber,
       ResetNumber, SetNumber, UpdateText, Submit)

void SingleInput::OnStarted() {
  cellManager = object->GetUp<BaseCellManager>(SkipSelf);
  for (auto& button : {increase, decrease})
    if (button && !enableSideButtons) button->SetActive(false);
  UpdateText();
}

void SingleInput::UpdateText() { defaultText->text = std::to_string(number); }
