/*
 * Signs in anonymously to Firebase, and reads, updates and creates the player's document in
 * Firestore. The first auth state that has a user marks the helper as ready and releases the
 * callbacks that wait for it. The database operations are routines: they start a task, yield until
 * it is done, and report by callback or log line. An update that fails leads over to
 * ProfileManager, which looks whether the document is missing and creates it if so.
 */
#include "game/player/CloudProfile.hpp"

#include "game/consent/SdkBridges.hpp"
#include "game/foundation/MainThreadDispatcher.hpp"
#include "game/foundation/StringExtensions.hpp"
#include "game/player/ProfileManager.hpp"

namespace Core::Managers {

using Utility::StringExtensions::ShortId;

namespace {

constexpr const char* LogTag = "Database";

// Tells what became of a task; a fault goes to the crash reports.
template <class T>
bool HasSucceeded(const Task<T>& task) {
  if (task.State() == TaskState::Succeeded) return true;
  // Result is called for the fault it throws, not for its value. Guarded catches it, so the caller
  // just goes on with false.
  Guarded(LogTag, [&] { task.Result(); });
  return false;
}

}  // namespace

void FirebaseAuthHelper::Initialize() {
  PellucorGames::Startup::FirebaseBridge::Instance().WhenInitialized(
      [self = Ref<FirebaseAuthHelper>(this)] { Routines::Start(self->SignIn()); });
}

void FirebaseAuthHelper::WhenReady(std::function<void()> callback) {
  // With a user already known the callback runs within this call. Otherwise it waits for
  // AuthStateChanged, and if nobody gets signed in it is not called.
  if (isReady) callback();
  else _onReadyCallbacks.push_back(std::move(callback));
}

Routine FirebaseAuthHelper::SignIn() {
  LogOf(*this).Info("Attempting to sign anonymously...");
  auto signIn = FirebaseAuth::DefaultInstance().SignInAnonymouslyAsync();
  co_await Until{[signIn] { return signIn.IsDone(); }};
  HasSucceeded(signIn);  // it goes on in any case, but the log says why nobody is signed in
  LogOf(*this).Info("Setting up Firebase Auth");
  auth = &FirebaseAuth::DefaultInstance();
  // auth is set before the handlers are added, because both compare the sender with it.
  auth->StateChanged.Add(this, &FirebaseAuthHelper::AuthStateChanged);
  auth->IdTokenChanged.Add(this, &FirebaseAuthHelper::IdTokenChanged);
  // Called by hand as well: the user may have been signed in before the handlers were there to
  // hear of it.
  AuthStateChanged(auth);
}

void FirebaseAuthHelper::AuthStateChanged(FirebaseAuth* sender) {
  // Events of another instance or without a user, as after signing out, are dropped. userId and
  // isReady then keep their last values.
  if (sender != auth || !auth->CurrentUser()) return;
  auto user = *auth->CurrentUser();
  userId = user.UserId;
  LogOf(*this).Info("Signed in " + ShortId(userId));
  LogUser(user);
  isReady = true;
  // The list is emptied before the calls, so a later state change does not run a callback twice.
  // One that registers again from inside the loop is called directly, since isReady is already
  // true.
  for (auto& callback : std::exchange(_onReadyCallbacks, {})) callback();
}

void FirebaseAuthHelper::IdTokenChanged(FirebaseAuth* sender) {
  if (sender == auth && auth->CurrentUser()) Routines::Start(LogNewToken());
}

Routine FirebaseAuthHelper::LogNewToken() {
  // With false a cached token will do as long as it has not expired; no refresh is forced.
  auto token = auth->TokenAsync(false);
  co_await Until{[token] { return token.IsDone(); }};
  if (token.State() == TaskState::Succeeded) LogOf(*this).Info("A new ID token was received.");
}

void FirebaseAuthHelper::LogUser(const FirebaseUser& user) {
  auto log = [](const std::string& line) {
    // The line is captured by copy, because the queued action may run after LogUser has returned.
    PellucorGames::Jorbitt::MainThreadDispatcher::Instance()->Enqueue(
        [line] { LogOf("FirebaseAuthHelper").Info(line); });
  };
  auto logRecord = [&](const FirebaseUserRecord& record, const std::string& indent) {
    for (auto& [label, value] : {std::pair("Display Name", record.DisplayName), std::pair("Email", record.Email),
                                 std::pair("Photo URL", record.PhotoUrl), std::pair("Provider ID", record.ProviderId),
                                 std::pair("User ID", ShortId(record.UserId))})
      if (!value.empty()) log(Format("{0}{1}: {2}", indent, std::string(label), value));
  };
  const std::string indent = "  ";
  logRecord(user, indent);
  log(Format("{0}Anonymous: {1}", indent, user.IsAnonymous));
  log(Format("{0}Email Verified: {1}", indent, user.IsEmailVerified));
  log(Format("{0}Phone Number: {1}", indent, user.PhoneNumber));
  for (int i = 0; i < user.ProviderData.Count(); ++i) {
    log(Format("{0}Provider Data: {1}", indent, i));
    logRecord(user.ProviderData[i], indent + indent + indent);
  }
}

std::string Database::Name() const { return profileReference.collection + "/" + ShortId(profileReference.id); }

// One field Coin with the value 5 gives "{ (Coin, 5), }".
std::string Database::DictToString(const DocumentFields& fields) {
  std::string text = "{ ";
  for (auto& [key, value] : fields) text += "(" + key + ", " + value + "), ";
  return text + "}";
}

Routine Database::GetUserProfile(std::function<void(const DocumentFields&)> result,
                                 std::function<void(bool)> failState) {
  auto task = Firestore::DefaultInstance().GetSnapshotAsync(profileReference);
  co_await Until{[task] { return task.IsDone(); }};
  // false stands for a request that failed, true for one that went through and found no document.
  // ProfileManager creates a document only on true, so a lost connection does not lead to writing
  // over an existing one.
  if (!HasSucceeded(task)) co_return failState(false);
  if (auto document = task.Result()) result(*document);
  else failState(true);
}

Routine Database::UpdateUserProfile(DocumentFields data) {
  Task<Nothing> task;
  // UpdateAsync can throw before there is a task to wait for. That ends the routine here, with a
  // log line.
  try {
    task = Firestore::DefaultInstance().UpdateAsync(profileReference, data);
  } catch (const std::exception& fault) {
    co_return LogOf(LogTag).Error("There is an error while trying to export user: " + std::string(fault.what()));
  }
  co_await Until{[task] { return task.IsDone(); }};
  if (task.State() == TaskState::Succeeded) co_return LogOf(LogTag).Info("Updated " + Name());
  if (task.State() == TaskState::Cancelled || isCreateUserJobFaulty) {
    HasSucceeded(task);
    co_return;
  }
  // Most likely there is no document yet.
  LogOf(LogTag).Info("Creating user...");
  // The task is captured so that the fault of the update can still be reported if creating fails
  // too. The flag is static and so holds for later Database objects as well.
  ProfileManager::Instance()->CreateUserIfDoesNotExist([task](bool success) {
    if (success) return LogOf(LogTag).Info("User has been successfully created.");
    isCreateUserJobFaulty = true;
    LogOf(LogTag).Error("Could not create user..");
    HasSucceeded(task);
  });
}

Routine Database::CreateUserProfile(DocumentFields data, std::function<void(bool)> callback) {
  auto task = Firestore::DefaultInstance().SetAsync(profileReference, data);
  co_await Until{[task] { return task.IsDone(); }};
  bool success = HasSucceeded(task);
  if (success) LogOf(LogTag).Info("Created " + Name());
  // The callback hears of success and failure alike.
  callback(success);
}

}  // namespace Core::Managers
