/*
 * Ties the buttons of small system popups to what they do. A view passes clicks on to its own
 * events, and its controller listens to those and to the back key. Most paths end in
 * UIManager::Finish. The ad popup takes a longer way: its view stays unseen until the controller
 * reports a failed ad, and its paper closes before it finishes.
 */
#include "game/ui/popups/SystemPopups.hpp"

#include "engine/app/App.hpp"
#include "game/ui/LocalizationManager.hpp"
#include "game/ui/UIManager.hpp"
#include "game/ui/widgets/Relay.hpp"

namespace Core::UI {

FIELDS(PlaceHolderController, closeAfter)
FIELDS(MessageBoxController)
FIELDS(AdFailMessageBoxView, exitButton, exitButton2)
FIELDS(AdFailMessageBoxController)
FIELDS(AttTrackingWarningView, exitButton, backgroundButton)
FIELDS(AttTrackingWarningController)
FIELDS(LeavingGameConfirmationView, continueButton, returnButton)
FIELDS(LeavingGameConfirmationController)

namespace {

constexpr float SecondsBetweenLooks = 0.1f;

}  // namespace

void PlaceHolderController::Open() {
  ViewController::Open();
  // Opening again starts the countdown anew, so the notice stays for its full time.
  closing.Stop();
  closing = Later(this, closeAfter, [self = Ref<Controller>(this)] { UIManager::Finish(self); });
}

void MessageBoxController::SetSeverity(LogType logType) {
  // White is for Log alone; a warning is as red as an error.
  if (view->messageText)
    view->messageText->color = logType == LogType::Log ? engine::Color{1, 1, 1, 1} : engine::Color{1, 0, 0, 1};
}
void MessageBoxController::SetText(const std::string& message) {
  if (view->messageText) view->messageText->SetText(message);
}
void MessageBoxController::SetLocalizedItem(const std::string& key) {
  SetText(Managers::LocalizationManager::GetFormatted(key, "Message"));
}

void AdFailMessageBoxView::Open() {
  ResetView();
  // Cleared before the routine starts, or the failure of an earlier ad would show the popup at
  // once.
  IsPromptActive = false;
  waiting.Stop();
  waiting = Routines::Start(WaitForPrompt());
}
// The flag is looked at every 0.1 seconds, so the popup may appear that much after it is set.
Routine AdFailMessageBoxView::WaitForPrompt() {
  while (!IsPromptActive) co_await Seconds{SecondsBetweenLooks};
  // The base class is called by name, because this view's own Open would start the wait again.
  if (!IsLeaving()) BasePopupView::Open();
}
void AdFailMessageBoxView::AddHandlers() {
  Relay(exitButton, *this, OnExitClick);
  Relay(exitButton2, *this, OnExitClick);
}
// Mirrors AddHandlers: a button relayed there needs its release here.
void AdFailMessageBoxView::RemoveHandlers() {
  Release(exitButton, *this);
  Release(exitButton2, *this);
}

void AdFailMessageBoxController::AddHandlers() {
  view->OnExitClick.Add(this, &AdFailMessageBoxController::Exit);
  UIManager::WhenBackIsPressed(this, &AdFailMessageBoxController::Exit);
}
void AdFailMessageBoxController::SetIsAdFailed(bool hasFailed) {
  // Without a failure the popup is not needed, and it leaves even if its view is still waiting
  // unseen.
  if (hasFailed) view->IsPromptActive = true;
  else Exit();
}
void AdFailMessageBoxController::Exit() {
  // Further presses while the paper closes do nothing, since WrapUpAndFinish works once until the
  // popup is opened again.
  view->WrapUpAndFinish([self = Ref<Controller>(this)] { UIManager::Finish(self); });
}

void AttTrackingWarningView::AddHandlers() {
  Relay(exitButton, *this, OnExitButtonClick);
  // A tap beside the popup raises the same event as the exit button.
  Relay(backgroundButton, *this, OnExitButtonClick);
}
void AttTrackingWarningView::RemoveHandlers() {
  Release(exitButton, *this);
  Release(backgroundButton, *this);
}

void AttTrackingWarningController::Initialize() {
  ViewController::Initialize();
  SetToUnmountOnClose = true;
}
void AttTrackingWarningController::AddHandlers() {
  view->OnExitButtonClick.Add(this, &AttTrackingWarningController::OnExitButtonClick);
  UIManager::WhenBackIsPressed(this, &AttTrackingWarningController::OnExitButtonClick);
}
void AttTrackingWarningController::OnExitButtonClick() { UIManager::Finish(this); }

void LeavingGameConfirmationView::AddHandlers() {
  Relay(continueButton, *this, OnContinueButtonClick);
  Relay(returnButton, *this, OnReturnButtonClick);
}
void LeavingGameConfirmationView::RemoveHandlers() {
  Release(continueButton, *this);
  Release(returnButton, *this);
}

void LeavingGameConfirmationController::AddHandlers() {
  view->OnContinueButtonClick.Add(this, &LeavingGameConfirmationController::OnContinue);
  view->OnReturnButtonClick.Add(this, &LeavingGameConfirmationController::OnReturn);
  // Back means staying: only the continue button leads to OnContinue and so to quitting.
  UIManager::WhenBackIsPressed(this, &LeavingGameConfirmationController::OnReturn);
}
void LeavingGameConfirmationController::OnReturn() { UIManager::Finish(this); }
void LeavingGameConfirmationController::OnContinue() {
  LogOf(object).Info("Application is shutting down..");
  App::Quit();
}

}  // namespace Core::UI
