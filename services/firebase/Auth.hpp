#pragma once
#include "services/firebase/FirebaseApp.hpp"

struct FirebaseUserRecord {
  std::string DisplayName, Email, PhotoUrl, ProviderId, UserId;
};

struct FirebaseUser : FirebaseUserRecord {
  bool IsAnonymous = true, IsEmailVerified = false;
  std::string PhoneNumber;
  List<FirebaseUserRecord> ProviderData;
};

// Signs the player in without asking for anything. The stand-in remembers its one user.
class FirebaseAuth : public StandIn {
 public:
  static FirebaseAuth& DefaultInstance();

  Task<FirebaseUser> SignInAnonymouslyAsync();
  const std::optional<FirebaseUser>& CurrentUser() const { return user; }
  Task<std::string> TokenAsync(bool forceRefresh);
  // Both hand over the sender.
  Event<FirebaseAuth*> StateChanged, IdTokenChanged;
  void Reset() override;

 private:
  FirebaseAuth() : StandIn("FirebaseAuth") {}

  std::optional<FirebaseUser> user;
};
