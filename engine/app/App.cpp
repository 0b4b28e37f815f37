#include "engine/app/App.hpp"

#include <atomic>

#include "engine/core/MainThread.hpp"
#include "engine/data/Preferences.hpp"
#include "engine/scene/Lifecycle.hpp"
#include "engine/touch/Touch.hpp"

namespace engine {
namespace {

bool isFocused = true, isQuitting = false;
std::atomic<bool> isPaused = false;  // the sound device asks too

// No further frame may come: what was queued runs now, and nothing stored waits.
void Settle() {
  MainThread::Drain();
  Preferences::Save();
}

}  // namespace

bool App::IsFocused() { return isFocused; }
bool App::IsPaused() { return isPaused; }
bool App::IsQuitting() { return isQuitting; }

void App::SetFocus(bool on) {
  if (!on) Touch::ReleaseAll();
  if (isFocused == on) return;
  isFocused = on;
  Lifecycle::Tell("OnAppFocus", [on](Component& component) { component.OnAppFocus(on); });
  focusChanged.RaiseGuarded(on);
  if (!on) Settle();
}

void App::SetPaused(bool on) {
  if (on) Touch::ReleaseAll();
  if (isPaused == on) return;
  isPaused = on;
  Lifecycle::Tell("OnAppPause", [on](Component& component) { component.OnAppPause(on); });
  pauseChanged.RaiseGuarded(on);
  if (on) Settle();
}

void App::Quit() {
  if (isQuitting) return;
  SetFocus(false);
  if (std::exchange(isQuitting, true)) return;  // whoever was told of it may have quit
  Lifecycle::Tell("OnAppQuit", [](Component& component) { component.OnAppQuit(); });
  quitting.RaiseGuarded();
  Settle();
}

}  // namespace engine
