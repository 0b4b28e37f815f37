/*
 * Signs in one anonymous user and hands out tokens, both through tasks; a token needs an earlier
 * sign-in that has been answered.
 */
#include "services/firebase/Auth.hpp"

#include "engine/data/Random.hpp"
#include "services/StandInData.hpp"

FirebaseAuth& FirebaseAuth::DefaultInstance() {
  static auto& auth = *new FirebaseAuth;
  return auth;
}

void FirebaseAuth::Reset() {
  StandIn::Reset();
  user.reset();
  StateChanged.RemoveAll(), IdTokenChanged.RemoveAll();
}

Task<FirebaseUser> FirebaseAuth::SignInAnonymouslyAsync() {
  Record("SignInAnonymously");
  return AnswerTask<FirebaseUser>([this] {
    if (Fails()) throw FirebaseException(17, "nobody can be signed in");
    user.emplace();
    user->UserId = StandInData::InstallationId("AuthUser");
    // The user is complete before either event, because listeners get only the sender and must
    // read CurrentUser from it.
    StateChanged.Raise(this);
    IdTokenChanged.Raise(this);
    return *user;
  });
}

Task<std::string> FirebaseAuth::TokenAsync(bool forceRefresh) {
  Record("Token", forceRefresh);
  return AnswerTask<std::string>([this] {
    if (Fails() || !user) throw FirebaseException(17, "there is no token");
    // Each call makes a new token, whatever forceRefresh says.
    return Random::Guid();
  });
}
