#pragma once
#include "services/EventSdk.hpp"

// Collects what analytics services get, a line an event.
struct SentEvents {
  List<std::string> lines;

  SentEvents() = default;
  SentEvents(const SentEvents&) = delete;
  ~SentEvents() { EventSdk::sent.Remove(token); }

  List<std::string> Take() { return std::exchange(lines, {}); }
  // Only service and event.
  List<std::string> TakeNames() {
    auto names = Take();
    for (auto& line : names) line = line.substr(0, line.find(' ', line.find(' ') + 1));
    return names;
  }

 private:
  int token = EventSdk::sent.Add(NoOwner, [this](const SentEvent& event) { lines.push_back(event.ToText()); });
};
