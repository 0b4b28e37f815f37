/*
 * Shows for a moment that a level was won, failed or skipped, then runs the caller's continuation
 * and closes itself. SetWin, SetFail and SetSkip each choose the panels and the lock on the
 * background and hand over to CloseAfter. That replaces a pending wait with a new one, so the
 * continuation of the replaced wait does not run. Wait counts the time, calls the continuation
 * first and closes only if that has not already done so.
 */
#include "game/levels/gameplay/SuccessFailController.hpp"

#include "engine/time/Time.hpp"
#include "engine/touch/Touch.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/foundation/dreskel/AudioManager.hpp"
#include "game/foundation/dreskel/ClipNames.hpp"
#include "game/ui/UIManager.hpp"
#include "game/ui/widgets/Relay.hpp"

namespace Core::UI {

FIELDS(WinFailView, winPanel, revisedWinPanel, failPanel, revisedFailPanel, revisedSkipPanel, defaultGroup,
       revisedGroup)
FIELDS(SuccessFailController, CloseInManager)

using Managers::AudioManager;
using Managers::RemoteConfigManager;
using PellucorGames::VibratorModule::UIVibrationType;

namespace {

constexpr float minimumSuccessTimeInSec = 0.5f, FailSeconds = 0.75f, SkipSeconds = 0.2f;

}  // namespace

void SuccessFailController::Initialize() {
  ViewController::Initialize();
  // Read once here; the later panel choices all go by this value, so they match the group shown
  // below.
  isRevised = RemoteConfigManager::IsRevisedUI();
  Show(isRevised ? view->revisedGroup : view->defaultGroup, true);
}

void SuccessFailController::ShowPanels(bool isWin, bool isFail) {
  Show(isRevised ? view->revisedWinPanel : view->winPanel, isWin);
  Show(isRevised ? view->revisedFailPanel : view->failPanel, isFail);
  // A win or a fail must not show the skip panel as well.
  if (isRevised) Show(view->revisedSkipPanel, false);
}

void SuccessFailController::SetWin(std::function<void()> continuation) {
  ShowPanels(true, false);
  view->SetBgLock(true);
  AudioManager::Instance()->PlaySfx(ClipNames::Success);
  AudioManager::Instance()->Vibrate(UIVibrationType::Medium);
  auto config = RemoteConfigManager::AdmostConfig();
  // The config counts in milliseconds: 2000 stays for 2 seconds, 300 is raised to 0.5, and without
  // a config it is 0.5 too.
  CloseAfter(std::max(minimumSuccessTimeInSec, config ? static_cast<float>(config->successStaysFor) / 1000 : 0),
             std::move(continuation), minimumSuccessTimeInSec);
}

void SuccessFailController::SetFail(std::function<void()> continuation, bool blockInput) {
  ShowPanels(false, true);
  view->SetBgLock(blockInput);
  AudioManager::Instance()->PlaySfx(ClipNames::Failure);
  AudioManager::Instance()->Vibrate(UIVibrationType::Heavy);
  CloseAfter(FailSeconds, std::move(continuation));
}

void SuccessFailController::SetSkip(std::function<void()> continuation) {
  ShowPanels(false, false);
  // A skip shows no panel, and in the revised look what surrounds them is hidden as well.
  if (isRevised && view->revisedSkipPanel) Show(view->revisedSkipPanel->Parent(), false);
  view->SetBgLock(true);
  CloseAfter(SkipSeconds, std::move(continuation));
}

void SuccessFailController::CloseAfter(float seconds, std::function<void()> continuation, float afterTouch) {
  pending.Stop();
  // Without a time of its own, a touch shortens nothing: fail and skip run their full length.
  pending = Routines::Start(Wait(seconds, std::move(continuation), afterTouch > 0 ? afterTouch : seconds));
}

// The continuation is taken by value, since the coroutine outlives the call that started it.
Routine SuccessFailController::Wait(float seconds, std::function<void()> continuation, float afterTouch) {
  bool isTouched = false;
  // With 2 seconds and 0.5 after a touch, a touch at 0.2 ends the wait at 0.5, and one at 1.3 ends
  // it at once.
  for (float t = 0; t < (isTouched ? afterTouch : seconds); t += Time::dt) {
    co_await NextFrame{};
    isTouched |= Touch::AnyNew();
  }
  if (continuation) continuation();
  // The continuation may have closed and removed it already.
  if (IsLeaving()) co_return;
  view->SetBgLock(false);
  UIManager::Finish(this);  // the back key is the level's again
}

void SuccessFailController::CloseInManager() { UIManager::Finish(this); }

}  // namespace Core::UI
