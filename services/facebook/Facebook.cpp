/*
 * Records calls, turns app events into plain texts before handing them to Take, and answers Init
 * and link requests later through callbacks.
 */
#include "services/facebook/Facebook.hpp"

Facebook& Facebook::Instance() {
  static auto& facebook = *new Facebook;
  return facebook;
}

void Facebook::Init(std::function<void()> answer) {
  Record("Init");
  // The flag is set before the callback runs, so the callback can already read the outcome.
  Answer([this, answer] { isInitialized = !Fails(), answer(); }, 0.2f, true);
}

void Facebook::LogAppEvent(const std::string& name, std::optional<float> valueToSum,
                           const OrderedMap<std::string, Value>& parameters) {
  Record("LogAppEvent", name);
  OrderedMap<std::string, std::string> texts;
  if (valueToSum) texts.Set("valueToSum", Value(*valueToSum).ToText());
  for (auto& [key, value] : parameters) texts.Set(key, value.ToText());
  Take(name, texts);
}

void Facebook::FetchDeferredAppLink(std::function<void(const std::optional<std::string>&)> answer) {
  Record("FetchDeferredAppLink");
  // The link is read when the answer is due, so one set shortly after the call still counts.
  Answer([this, answer] { answer(Fails() ? std::nullopt : deferredLink); }, 0.2f, true);
}
