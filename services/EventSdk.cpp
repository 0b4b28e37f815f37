/*
 * Queues events and hands them, oldest first, to the listeners of sent once MaySend allows it;
 * with 1000 waiting, the oldest gives way to the new one.
 */
#include "services/EventSdk.hpp"

#include "engine/data/Format.hpp"

std::string SentEvent::ToText() const {
  auto text = service + " " + name;
  for (auto& [key, value] : parameters) text += " " + key + "=" + value;
  return Replaced(text, "\n", "\\n");
}

void EventSdk::Take(const std::string& event, const OrderedMap<std::string, std::string>& parameters) {
  constexpr int MostWaiting = 1000;  // a month without the network must not fill the memory
  if (waiting.Count() >= MostWaiting) waiting.erase(waiting.begin());
  waiting.push_back({Name(), event, parameters});
  SendWaiting();
}

void EventSdk::SendWaiting() {
  if (!MaySend()) return;
  // The list is emptied first, so a listener that causes another event does not change the list
  // being walked.
  for (auto& event : std::exchange(waiting, {})) sent.RaiseGuarded(event);
}
