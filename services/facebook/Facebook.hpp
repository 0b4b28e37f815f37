#pragma once
#include <atomic>
#include <optional>

#include "services/EventSdk.hpp"

// The social network's SDK. It answers on a thread of its own.
class Facebook : public EventSdk {
 public:
  static Facebook& Instance();

  bool IsInitialized() const { return isInitialized; }
  void Init(std::function<void()> answer);
  void ActivateApp() { Record("ActivateApp"); }
  void SetAdvertiserTrackingEnabled(bool on) { Record("SetAdvertiserTrackingEnabled", on); }
  void LogAppEvent(const std::string& name, std::optional<float> valueToSum,
                   const OrderedMap<std::string, Value>& parameters);
  // The link of the advertisement through which the game was found, if there was one. On any thread.
  void FetchDeferredAppLink(std::function<void(const std::optional<std::string>& url)> answer);
  void Reset() override { EventSdk::Reset(), isInitialized = false, deferredLink.reset(); }

  std::string appId;                        // from the SDK's own settings
  std::optional<std::string> deferredLink;  // what the stand-in answers

 private:
  Facebook() : EventSdk("Facebook") {}

  std::atomic<bool> isInitialized = false;
};
