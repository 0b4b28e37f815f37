#pragma once
#include "engine/text/Text.hpp"

namespace Core::UI {

// Beside a text: a number that has grown runs up to its new value.
class RunningNumber : public Component {
 public:
  // A text without one shows the number at once.
  static void Show(Ref<TextGraphic> text, int number);
  // What still flies towards it is not counted yet.
  void KeepBack(int amount);

  // What came while nobody saw it is no news.
  void OnEnabled() override {
    if (isKnown) Write(static_cast<float>(goal));
  }
  void OnFrame() override;

 private:
  void SetGoal(int newGoal);
  void Write(float value);

  int number = 0, keptBack = 0, goal = 0;
  float shown = 0, perSecond = 0;
  bool isKnown = false;

  COMPONENT(RunningNumber, Component)
};

}  // namespace Core::UI
