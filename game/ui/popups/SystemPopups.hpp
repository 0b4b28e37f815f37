/*
 * Pairs views, which hold the buttons and raise events, with controllers that decide what follows.
 * The placeholder and the message box have no buttons here and go after a set time; the others
 * wait for a click or the back key. The ad popup can also be sent away by the result of the ad.
 */
#pragma once
#include "engine/ui/Widgets.hpp"
#include "game/ui/framework/Controller.hpp"
#include "game/ui/popups/PopupViews.hpp"

// Popups that the screen state machine opens by itself.
namespace Core::UI {

// Stands for a screen that cannot be opened, and goes by itself.
class PlaceHolderController : public ViewController<PlaceHolderView> {
 public:
  void AddHandlers() override {}
  void Open() override;
  bool TakesBackKey() const override { return false; }

 private:
  // Counted from the latest Open.
  float closeAfter = 1;  // seconds
  Handle closing;

  COMPONENT(PlaceHolderController, ViewController<PlaceHolderView>)
};

enum class LogType { Error = 0, Assert = 1, Warning = 2, Log = 3, Exception = 4 };

// One line.
class MessageBoxController : public PlaceHolderController {
 public:
  // Colours the text that is there; the message itself is set apart from it, in either order.
  void SetSeverity(LogType logType);
  void SetText(const std::string& message);
  // Looks the key up and hands the result to SetText.
  void SetLocalizedItem(const std::string& key);

  COMPONENT(MessageBoxController, PlaceHolderController)
};

// Opens in two steps: Open only starts the wait, and the popup appears once IsPromptActive is
// true.
class AdFailMessageBoxView : public BasePopupView {
 public:
  Ref<Button> exitButton, exitButton2;
  Event<> OnExitClick;
  bool IsPromptActive = false;

  // Shows nothing while the ad is awaited.
  void Open() override;
  void OnDestroyed() override { waiting.Stop(); }

 protected:
  void AddHandlers() override;
  void RemoveHandlers() override;

 private:
  Routine WaitForPrompt();
  Handle waiting;

  COMPONENT(AdFailMessageBoxView, BasePopupView)
};

// While a rewarded ad loads, and when there is none.
class AdFailMessageBoxController : public ViewController<AdFailMessageBoxView> {
 public:
  // To be called after Open, which clears the flag. True lets the waiting popup appear, false
  // closes it.
  void SetIsAdFailed(bool hasFailed);
  void Exit();
  void AddHandlers() override;

  COMPONENT(AdFailMessageBoxController, ViewController<AdFailMessageBoxView>)
};

class AttTrackingWarningView : public BasePopupView {
 public:
  Event<> OnExitButtonClick;

 protected:
  void AddHandlers() override;
  void RemoveHandlers() override;

 private:
  Ref<Button> exitButton, backgroundButton;

  COMPONENT(AttTrackingWarningView, BasePopupView)
};

// The exit button, the background and the back key all end in OnExitButtonClick.
class AttTrackingWarningController : public ViewController<AttTrackingWarningView> {
 public:
  void OnExitButtonClick();
  void Initialize() override;
  void AddHandlers() override;

  COMPONENT(AttTrackingWarningController, ViewController<AttTrackingWarningView>)
};

// Not a BasePopupView, so there is no paper to wait for and its controller finishes at once.
class LeavingGameConfirmationView : public AnimatedView {
 public:
  // The back key raises neither; it goes straight to the controller's OnReturn.
  Event<> OnContinueButtonClick, OnReturnButtonClick;

 protected:
  void AddHandlers() override;
  void RemoveHandlers() override;

 private:
  Ref<Button> continueButton, returnButton;

  COMPONENT(LeavingGameConfirmationView, AnimatedView)
};

// Before the player leaves the game.
class LeavingGameConfirmationController : public ViewController<LeavingGameConfirmationView> {
 public:
  void OnReturn();
  void OnContinue();
  void AddHandlers() override;

  COMPONENT(LeavingGameConfirmationController, ViewController<LeavingGameConfirmationView>)
};

}  // namespace Core::UI
