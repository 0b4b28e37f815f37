#pragma once
#include <functional>

#include "engine/time/Routine.hpp"
#include "services/firebase/Auth.hpp"
#include "services/firebase/Firestore.hpp"

namespace Core::Managers {

// Signs the player in, without asking, for the cloud copy of the profile.
class FirebaseAuthHelper : public Shared {
 public:
  void Initialize();
  void WhenReady(std::function<void()> callback);
  bool IsReady() const { return isReady; }
  const std::string& UserId() const { return userId; }

 private:
  Routine SignIn();
  void AuthStateChanged(FirebaseAuth* sender);
  void IdTokenChanged(FirebaseAuth* sender);
  Routine LogNewToken();
  static void LogUser(const FirebaseUser& user);

  FirebaseAuth* auth = nullptr;
  bool isReady = false;
  std::string userId;
  std::vector<std::function<void()>> _onReadyCallbacks;
};

// The player's document in the cloud. Each operation is waited for.
class Database : public Shared {
 public:
  explicit Database(const std::string& id) : profileReference{"Users", id} {}

  // Either the fields, or whether there simply is no document.
  Routine GetUserProfile(std::function<void(const DocumentFields&)> result,
                         std::function<void(bool isMissing)> failState);
  Routine UpdateUserProfile(DocumentFields data);
  Routine CreateUserProfile(DocumentFields data, std::function<void(bool success)> callback);
  static std::string DictToString(const DocumentFields& fields);

 private:
  std::string Name() const;  // for logs

  DocumentReference profileReference;
  static inline bool isCreateUserJobFaulty = false;  // no more tries in this run
};

}  // namespace Core::Managers
