/*
 * Adds two things to the start of a service: log lines for calls that have to wait for it, and a
 * time limit. A timeout records its reason and, if so chosen, fails the start.
 */
#include "game/foundation/Service.hpp"

namespace PellucorGames::Jorbitt {

void ServiceBase::WhenInitialized(std::function<void()> callback, const std::string& methodName) {
  // Nothing is logged if the callback can run at once or the caller gave no name.
  if (Ready() || methodName.empty()) return Readiness::WhenInitialized(std::move(callback));
  LogOf(*this).Warn(methodName + " will be invoked after successful initialization");
  Readiness::WhenInitialized([this, callback, methodName] {
    if (callback) callback();
    LogOf(*this).Info(methodName + " invoked after successful initialization");
  });
}

void ServiceBase::StartTimeout(const std::string& context, bool abortInitializationOnTimeout) {
  AbortInitializationOnTimeout = abortInitializationOnTimeout;
  TimeoutManager::Instance()->StartListeningForTimeout(context, this, &ServiceBase::OnTimeout);
}

void ServiceBase::StopTimeout(const std::string& context) {
  TimeoutManager::Instance()->StopListeningForTimeout(context, this, &ServiceBase::OnTimeout);
}

void ServiceBase::OnTimeout() {
  StopTimeout(TimeoutManager::InitializationContext);
  SetFailureReason(Jorbitt::FailureReason::Timeout);
  // Without the abort only the reason changes, and the start may still report its own outcome.
  if (AbortInitializationOnTimeout) SetState(InitializationResult::FailedToInitialize);
}

}  // namespace PellucorGames::Jorbitt
