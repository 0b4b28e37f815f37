/*
 * Records the start of the services and ends its task with Initialized, or with Uninitialized when
 * set to fail, so a failure arrives as a state.
 */
#include "services/online/OnlineServices.hpp"

ENUMERATION(OnlineServicesState, Uninitialized, Initializing, Initialized)

OnlineServices& OnlineServices::Instance() {
  static auto& services = *new OnlineServices;
  return services;
}

Task<OnlineServicesState> OnlineServices::InitializeAsync(const std::string& environment) {
  Record("Initialize", environment);
  return AnswerTask<OnlineServicesState>(
      [this] { return Fails() ? OnlineServicesState::Uninitialized : OnlineServicesState::Initialized; });
}
