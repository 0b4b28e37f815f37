#pragma once
#include "services/StandIn.hpp"

// An event that a service took from the game.
struct SentEvent {
  std::string service, name;
  OrderedMap<std::string, std::string> parameters;
  // One line: "Firebase level_start dim_level=7 level_name=7".
  std::string ToText() const;
};

// Base of SDKs that collect events. They wait on the phone while the service can't be reached or may not be told.
class EventSdk : public StandIn {
 public:
  static inline Event<const SentEvent&> sent;

  void Reset() override { StandIn::Reset(), waiting.clear(); }

 protected:
  using StandIn::StandIn;
  void Take(const std::string& event, const OrderedMap<std::string, std::string>& parameters);
  void SendWaiting();
  void ForgetWaiting() { waiting.clear(); }
  virtual bool MaySend() const { return mode == ServiceMode::Normal || mode == ServiceMode::Slow; }

 private:
  List<SentEvent> waiting;
};
