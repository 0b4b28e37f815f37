#pragma once
#include <atomic>

#include "services/StandIn.hpp"

// The social network's SDK. It answers on a thread of its own.
class Facebook : public StandIn {
 public:
  static Facebook& Instance();

  bool IsInitialized() const { return isInitialized; }
  void Init(std::function<void()> answer);
  void ActivateApp() { Record("ActivateApp"); }
  void SetAdvertiserTrackingEnabled(bool on) { Record("SetAdvertiserTrackingEnabled", on); }
  void Reset() override { StandIn::Reset(), isInitialized = false; }

 private:
  Facebook() : StandIn("Facebook") {}

  std::atomic<bool> isInitialized = false;
};
