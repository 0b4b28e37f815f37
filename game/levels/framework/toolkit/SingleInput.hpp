#pragma once
#include "engine/ui/InputField.hpp"
#include "game/levels/framework/BaseCellManager.hpp"

// A number that the player sets with plus and minus, or types, and hands in.
class SingleInput : public Component {
 public:
  void IncreaseNumber() { SetNumber(number + 1); }
  void DecreaseNumber() { SetNumber(std::max(0, number - 1)); }
  void ResetNumber() { SetNumber(0); }
  void SetNumber(int value) { number = value, UpdateText(); }  // for number keys
  void UpdateText();
  void Submit();

  void OnStarted() override;

 private:
  Ref<InputField> Field() const { return numpad ? numpad->Get<InputField>() : nullptr; }

  bool isNumpadEnabled = false;
  Ref<SceneObject> increase, decrease;
  Ref<SceneObject> numpad;  // has an InputField
  Ref<TextGraphic> numpadText, defaultText;
  bool enableSideButtons = true;
  int number = 0;
  Ref<TextGraphic> input;  // the one of the two in use
  Ref<BaseCellManager> cellManager;

  COMPONENT(SingleInput, Component)
};
