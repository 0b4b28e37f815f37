#pragma once
#include "game/analytics/Nimbrel.hpp"

// Keeps events within the limits of the service: repairs what it can, drops what it can't, and tells the crash reports
// of each problem.
namespace PellucorGames::NimbrelModule::Services::FirebaseAnalyticsValidator {

struct EventValidationResult {
  std::string ValidatedEventName;
  EventParameters ValidatedParameters;  // texts, 64-bit integers and doubles
  List<std::string> Errors;
  std::string ValidParametersString;

  bool HasErrors() const { return !Errors.empty(); }
};

EventValidationResult ValidateEvent(const std::string& eventName, const EventParameters& parameters);

// An id or property that may be set, as it may be set. Without one only the error counts.
struct Validated {
  bool isValid = false;
  std::string name, value, error;
};
Validated ValidateUserId(const std::string& userId);
Validated ValidateUserProperty(const std::string& name, const std::string& value);

}  // namespace PellucorGames::NimbrelModule::Services::FirebaseAnalyticsValidator
