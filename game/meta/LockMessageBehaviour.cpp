/*
 * Slides a message to its end height, holds it there and slides it back, all in one routine. The
 * callback runs when the way back begins, or sooner if another message opens.
 */
#include "game/meta/LockMessageBehaviour.hpp"

#include "engine/time/Time.hpp"

namespace Core::UI {

FIELDS(LockMessageBehaviour, _messageText, _root, _startingHeight, _endHeight, _openDuration, _stayDuration)

void LockMessageBehaviour::SetMessage(const std::string& text) { _messageText->SetText(text); }

void LockMessageBehaviour::Open(std::function<void()> onMessageClose) {
  // The former callback must run before the new one replaces it.
  BeginToClose();
  _handle.Stop();
  OnMessageClose = std::move(onMessageClose);
  _handle = Start(Show());
}

void LockMessageBehaviour::BeginToClose() {
  // Emptied before the call, so it runs only once.
  if (auto close = std::exchange(OnMessageClose, nullptr)) close();
}

void LockMessageBehaviour::SetHeight(float lerp) {
  _root->SetLocalPosition({0, _startingHeight + lerp * (_endHeight - _startingHeight), 0});
}

Routine LockMessageBehaviour::Show() {
  SetHeight(0);
  _root->SetActive(true);
  float time = 0;
  for (; time < _openDuration; time += Time::dt) {
    SetHeight(time / _openDuration);
    co_await EndOfFrame{};
  }
  SetHeight(1);
  co_await Seconds{_stayDuration};
  BeginToClose();
  for (; time > 0; time -= Time::dt) {
    // The way up may end past _openDuration: 0.32 of 0.3 seconds is capped at 1.
    SetHeight(std::min(time / _openDuration, 1.0f));
    co_await EndOfFrame{};
  }
  _root->SetActive(false);
}

void LockMessageBehaviour::OnDisabled() {
  _handle.Stop();
  _root->SetActive(false);
}

}  // namespace Core::UI
