#pragma once
#include "engine/time/Tasks.hpp"
#include "services/StandIn.hpp"

enum class DependencyStatus {
  Available,
  UnavailableDisabled,
  UnavailableInvalid,
  UnavailableMissing,
  UnavailablePermission,
  UnavailableOther
};

// A failed call of one of the Firebase services.
struct FirebaseException : Fault {
  FirebaseException(int errorCode, const std::string& message) : Fault(message), ErrorCode(errorCode) {}
  int ErrorCode;
};

// What all Firebase services wait for.
class FirebaseApp : public StandIn {
 public:
  static FirebaseApp& Instance();
  Task<DependencyStatus> CheckAndFixDependenciesAsync();
  // Before that no Firebase service works.
  bool IsAvailable() const { return isAvailable; }
  void Reset() override { StandIn::Reset(), isAvailable = false; }

 private:
  FirebaseApp() : StandIn("Firebase") {}

  bool isAvailable = false;
};
