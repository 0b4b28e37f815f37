/*
 * Runs the check that decides whether Firebase is available; until it has succeeded,
 * FirebaseAnalytics::LogEvent throws.
 */
#include "services/firebase/FirebaseApp.hpp"

ENUMERATION(DependencyStatus, Available, UnavailableDisabled, UnavailableInvalid, UnavailableMissing,
            UnavailablePermission, UnavailableOther)

FirebaseApp& FirebaseApp::Instance() {
  static auto& app = *new FirebaseApp;
  return app;
}

Task<DependencyStatus> FirebaseApp::CheckAndFixDependenciesAsync() {
  Record("CheckAndFixDependencies");
  return AnswerTask<DependencyStatus>([this] {
    // Each check sets this anew, so a later failure takes availability away again.
    isAvailable = !Fails();
    return isAvailable ? DependencyStatus::Available : DependencyStatus::UnavailableOther;
  });
}
