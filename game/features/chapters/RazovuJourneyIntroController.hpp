/*
 * Declares the intro screen of a journey level: a view with two texts and one button, and a
 * controller that fills them and leads on to the level.
 */
#pragma once
#include "engine/text/Text.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/ui/framework/Controller.hpp"
#include "game/ui/popups/PopupViews.hpp"

namespace Core::UI {

class RazovuJourneyIntroView : public BasePopupView {
 public:
  Ref<TextGraphic> TitleText, IntroText;
  Ref<Button> ContinueButton;

  COMPONENT(RazovuJourneyIntroView, BasePopupView)
};

// Before a level of the mascot's journey: what has happened so far.
class RazovuJourneyIntroController : public ViewController<RazovuJourneyIntroView> {
 public:
  // Call this form rather than the inherited one, which leaves _levelNo at 1. journeyLevelIndex is
  // the episode number shown under the title.
  void Initialize(int levelNo, const std::string& questionNo, int journeyLevelIndex);

  using ViewController::Initialize;
  void AddHandlers() override;

 private:
  void OnContinue();

  int _levelNo = 1;

  COMPONENT(RazovuJourneyIntroController, ViewController<RazovuJourneyIntroView>)
};

}  // namespace Core::UI
