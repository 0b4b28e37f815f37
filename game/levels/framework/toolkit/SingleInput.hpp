#pragma once
#include "game/levels/framework/BaseCellManager.hpp"

// A number that the player sets with plus and minus and hands in.
class SingleInput : public Component {
 public:
  void IncreaseNumber() { SetNumber(number + 1); }
  void DecreaseNumber() { SetNumber(std::max(0, number - 1)); }
  void ResetNumber() { SetNumber(0); }
  void SetNumber(int value) { number = value, UpdateText(); }  // for number keys
  void UpdateText();
  void Submit() { cellManager->NextStepWithValues({defaultText->text}); }

  void OnStarted() override;

 private:
  Ref<SceneObject> increase, decrease;
  Ref<TextGraphic> defaultText;
  bool enableSideButtons = true;
  int number = 0;
  Ref<BaseCellManager> cellManager;

  COMPONENT(SingleInput, Component)
};
