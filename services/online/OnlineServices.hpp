#pragma once
#include "engine/time/Tasks.hpp"
#include "services/StandIn.hpp"

enum class OnlineServicesState { Uninitialized, Initializing, Initialized };

// The engine vendor's online services.
class OnlineServices : public StandIn {
 public:
  static OnlineServices& Instance();

  // Ends with the state after it.
  Task<OnlineServicesState> InitializeAsync(const std::string& environment);
  void SetExternalUserId(const std::string& id) { Record("SetExternalUserId", id); }

 private:
  OnlineServices() : StandIn("OnlineServices") {}
};
