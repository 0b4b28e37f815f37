#pragma once
#include "engine/text/Text.hpp"

// A panel with an answer and the share of people who gave it, under a shield that covers all of it.
class AnswerBox94Controls : public Component {
 public:
  void SetUITexts(const std::string& ratio, const std::string& answer) {
    ratioText->text = ratio, answerText->text = answer;
  }
  const std::string& GetAnswerText() const { return answerText->text; }
  Ref<SceneObject> GetTransition() const { return transtion; }

  void OnStarted() override { Start(StretchShield()); }

 private:
  Routine StretchShield();

  Ref<TextGraphic> ratioText, answerText;
  Ref<SceneObject> transtion, shield;

  COMPONENT(AnswerBox94Controls, Component)
};
