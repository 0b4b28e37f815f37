/*
 * Holds the player's profile and carries it between the local preferences, the Firestore copy and
 * the inventory. Initialize loads the local profile and, given a connection, waits for the cloud
 * copy until an answer or the timeout comes. SetReady then settles the counts, connects the update
 * events and releases those who wait. Later changes go through Set or the inventory, are stored
 * locally a frame later, and are pushed to the cloud when the app loses focus. No push happens
 * before the import is complete, so a cloud copy not yet taken is not written over.
 */
#include "game/player/ProfileManager.hpp"

#include "engine/data/Json.hpp"
#include "engine/data/Preferences.hpp"
#include "engine/data/Random.hpp"
#include "game/analytics/AnalyticsManager.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/foundation/AppConstants.hpp"
#include "game/foundation/FileUtilities.hpp"
#include "game/foundation/InternetConnectionManager.hpp"
#include "game/foundation/PrefsExt.hpp"
#include "game/meta/phases/GameManager.hpp"
#include "game/player/CloudProfile.hpp"
#include "game/player/Tolvink.hpp"
#include "game/startup/GameInitializeManager.hpp"

namespace Core::Managers {

FIELDS(ProfileManager)

using Models::Share;
using Models::SharedList;
using PellucorGames::Jorbitt::InternetConnectionManager;
using PellucorGames::Startup::GameInitializeManager;
using PellucorGames::TolvinkModule::Tolvink;
using Utility::FileUtilities::DeleteFile;
using Utility::FileUtilities::DeserializeObjectFromFile;
using Utility::PrefsExt::GetBool;
using Utility::PrefsExt::SetBool;

namespace {

// The saved profile, the one saved before it and a text that could not be read have a key each, so
// that one bad write does not cost the player everything.
constexpr const char *SavedUserKey = "PlayerPrefSavedUser", *DamagedUserKey = "PlayerPrefSavedUser_damaged",
                     *PreviousUserKey = "PlayerPrefSavedUser_previous",
                     *LocalImportedKey = "PlayerPrefIsLocalCacheImported",
                     *CloudImportedKey = "PlayerPrefIsNewCloudCacheImported", *OldUserFile = "UserProfileFile.dat",
                     *OldBonusFile = "BonusProfileFile.dat", *ProcessName = "ProfileManager", *CloudField = "User",
                     *NoId = "00000000-0000-0000-0000-000000000000";

// The inventory owns the counts: what is written here in its place would be lost with its next change.
std::string MistakeInSetting(const ReactiveUser& user, const std::string& key, const Value& value) try {
  // An empty text as the result means that the value may be set.
  if (MirroredItems::Has(key)) return key + " is not set: the inventory owns it. Use AddToInventory.";
  // Get throws MissingKey for an unknown field, and the handler of the whole function makes a
  // message of it.
  bool fits = user.Get(key).ExactType() == value.ExactType();
  return fits ? "" : key + " is not set: the profile keeps another type there than " + value.ExactType()->Name();
} catch (const MissingKey&) {
  return key + " is not set: the profile has no such field";
}

// The game itself never lets the cloud know more levels than the phone.
bool IsBehind(const UserModel& local, const UserModel& cloud) {
  // Passed and skipped levels count together: 10 and 2 on the phone are behind 13 and 0 in the
  // cloud, but not behind 12 and 0.
  return local.PassedLevels.Count() + local.SkippedLevels.Count() <
         cloud.PassedLevels.Count() + cloud.SkippedLevels.Count();
}

}  // namespace

// Start.

ProfileManager::ProfileManager(Ref<ReactiveUser> user)
    : QuestionRoad(user), _user(user), items(New<MirroredItems>(user)), authHelper(New<FirebaseAuthHelper>()) {}

void ProfileManager::Initialize(IBaseManagerService*) {
  startTime = Clock::SinceStart();
  GameInitializeManager::StartedWaitingForCustomProcesses.Add(this,
                                                              &ProfileManager::OnCoreProcessesInitializationComplete);
  // A claim and what it pays are both stored, or neither.
  Preferences::OnWriting.Add(this, [this] {
    // Whoever causes the preferences to be written, changes still waiting go along. StoreUser and
    // not WriteUser, since a write is already under way.
    if (isLocalUserDirty) StoreUser();
  });
  authHelper->Initialize();
  // A profile from the old files ends the start here, without asking the cloud.
  if (!GetBool(LocalImportedKey) && TryLoadOldUserFromCache()) {
    LogOf(*this).Info("Old User has been retrieved from the local cache.");
    return SetReady(InitializationResult::Initialized);
  }
  // The local profile is in place before the cloud is asked, so a timeout still leaves something
  // to play with.
  _user->Initialize(LoadUserFromCache());
  if (!InternetConnectionManager::IsReachable()) return SetReady(InitializationResult::Initialized);
  ImportUserFromCloudWhenReady();
  // The chain may have begun to wait before the inventory was there.
  if (GameInitializeManager::HasStartedWaitingForCustomProcesses) OnCoreProcessesInitializationComplete();
}

// The files of earlier versions go only once their content is safe in its new place.
bool ProfileManager::TryLoadOldUserFromCache() {
  // A file that cannot be read counts as an empty one.
  auto read = [](const char* file) {
    std::string text;
    Guarded(file, [&] { text = DeserializeObjectFromFile(file).value_or(""); });
    return text;
  };
  auto userText = read(OldUserFile), bonusText = userText.empty() ? "" : read(OldBonusFile);
  std::shared_ptr<UserModel> user;
  std::shared_ptr<Models::BonusProfile> oldBonus;
  if (userText.empty()) {
    LogOf(*this).Info("Nothing found in local user cache");
  } else {
    if (bonusText.empty()) LogOf(*this).Info("BonusUser could not be found in local user cache");
    Guarded(OldUserFile, [&] {
      auto oldUser = FromJson<Models::UserProfile>(userText);
      // Guarded separately, so that damaged bonus data does not cost the rest of the profile:
      // oldBonus stays null and the user is built without it.
      Guarded(OldBonusFile, [&] { oldBonus = FromJson<Models::BonusProfile>(bonusText); });
      if (oldUser) user = std::make_shared<UserModel>(*oldUser, oldBonus.get());
    });
  }
  if (user) Preferences::SetText(SavedUserKey, user->ToJson());
  // Set even if nothing was found, so that later starts do not look for the files again.
  SetBool(LocalImportedKey, true);
  if (!user) return false;
  if (Preferences::Save()) {
    DeleteFile(OldUserFile);
    // A bonus file that could not be parsed is left on the disk.
    if (oldBonus) DeleteFile(OldBonusFile);
  }
  _user->Initialize(user);
  return true;
}

std::shared_ptr<UserModel> ProfileManager::LoadUserFromCache() {
  std::shared_ptr<UserModel> user;
  // With nothing saved, the counts of the new profile must not be imposed on the inventory. The
  // flag makes TakeCountsIfBehind fetch them from there.
  isProfileBehind = Preferences::GetText(SavedUserKey).empty();
  // The newer copy is tried first, and once one is parsed the other is passed over. If the newer
  // one is damaged and the previous one is good, the player goes on with the previous one, and the
  // import from the cloud is opened again.
  for (auto key : {SavedUserKey, PreviousUserKey}) {
    auto text = Preferences::GetText(key);
    if (user || text.empty() || Guarded(key, [&] { user = UserModel::Parse(text); })) continue;
    // The copy in the cloud is the better one now: it must be taken before anything is pushed.
    LogOf(*this).Error("The stored profile cannot be read. It is kept under another key.");
    Preferences::SetText(DamagedUserKey, text);
    SetBool(CloudImportedKey, false);
    isProfileBehind = true;
  }
  if (!user) user = std::make_shared<UserModel>();
  LogOf(*this).Info("Cached user is: " + user->ToLogText());
  return user;
}

void ProfileManager::OnCoreProcessesInitializationComplete() {
  // The wait is measured from startTime: if TIME_OUT were 10 and 4 seconds had gone, 6 would
  // remain, and after 12 seconds it would be 0. The check of the handle matters because both the
  // event and Initialize can lead here.
  if (!isReady && !cancelHandle.IsActive())
    cancelHandle = Start(CancellationRoutine(std::max(0.0, TIME_OUT - (Clock::SinceStart() - startTime))));
}

Routine ProfileManager::CancellationRoutine(double delay) {
  for (double left = delay; left > 0; left -= Time::dt) co_await NextFrame{};
  if (isReady) co_return;
  LogOf(*this).WarnFormat("Cancelled after {0} seconds waiting {1} seconds", static_cast<int>(TIME_OUT), delay);
  // The cloud may still answer after this. OnUserLoad then finds isReady set and merges instead of
  // replacing.
  SetReady(InitializationResult::FailedToInitialize);
}

void ProfileManager::AwaitResult(ResultCallback callback) {
  if (isReady) callback(InitializationResult::Initialized);
  else _onReadyCallbacks.push_back(std::move(callback));
}

void ProfileManager::SetReady(InitializationResult result) {
  // CancellationRoutine itself calls this method, so its handle is put aside here and stopped
  // last, when the work is done.
  auto counting = std::exchange(cancelHandle, {});
  // The timeout and the cloud answer can both arrive; the first one does the work.
  if (!isReady) {
    // Comes before the handlers are added, so that updates caused by taking over the counts do not
    // reach SaveUser one by one. SetInventory saves once at its end.
    SetInventory();
    RebuildPlayedQuestionIdCache();
    _user->OnUserUpdate.Add(this, &ProfileManager::SaveUser);
    _user->OnOpenedLevelUpdate.Add(this, [](int level) { OnOpenedLevelUpdate.RaiseGuarded(level); });
    _user->OnCoinUpdate.Add(this, [](int coins) { OnCoinUpdate.RaiseGuarded(coins); });
    // Set before the callbacks run, so that one which calls AwaitResult again is answered at once
    // and not put on a list.
    isReady = true;
    // They hear of success in any case: there is a profile to play with. None of them may keep the splash.
    for (auto& callback : std::exchange(_onReadyCallbacks, {}))
      if (callback) Guarded(ProcessName, [&] { callback(InitializationResult::Initialized); });
    GameInitializeManager::OnCustomProcessInitializationCompleted(ProcessName, result, Clock::SinceStart() - startTime);
    LogOf(*this).Info("Started the game with: " + CurrentUser().ToLogText());
  }
  counting.Stop();
}

const std::string& ProfileManager::UniqueId() {
  // The id in the profile comes first, that of UserModel second. The first one found is kept, so a
  // profile imported later does not change which cloud document is addressed.
  if (_uniqueId.empty() && _user->UserProfile) _uniqueId = _user->UserProfile->UserId;
  if (_uniqueId.empty()) _uniqueId = UserModel::GetUniqueId();
  return _uniqueId;
}

void ProfileManager::Set(const std::string& key, const Value& given) {
  // Lists are compared by identity: each one given is a new one.
  Value value = given;
  if (given.Is<List<Level>>()) value = Share(given.Get<List<Level>>());
  else if (given.Is<List<BonusChapter>>()) value = Share(given.Get<List<BonusChapter>>());
  // Checked after the lists have been wrapped, because types are compared exactly and the profile
  // keeps the shared kind.
  if (auto mistake = MistakeInSetting(*_user, key, value); !mistake.empty()) return LogOf(*this).Error(mistake);
  _user->Set(key, value);
  // The cache is derived from these two lists and would be out of date.
  if (key == "PassedLevels" || key == "SkippedLevels") RebuildPlayedQuestionIdCache();
}

// At the start and after an import the profile gives the counts; from then on it follows the inventory.

// A profile that was lost, or came back from an older copy, must not take what the inventory still has.
void ProfileManager::TakeCountsIfBehind() {
  // While the inventory is not ready the mark stays, so that a later call can still take the
  // counts.
  if (!isProfileBehind || !Tolvink::Instance().Ready()) return;
  isProfileBehind = false;
  items->Take();
}

void ProfileManager::SetInventory() {
  // Must come before Give, which writes the profile's counts over those in the inventory.
  TakeCountsIfBehind();
  items->Give();
  SaveUser();
}

// Saving.

void ProfileManager::SaveUser() {
  isCloudUserDirty = true;
  // Ten changes in one frame start one SaveLocal: the first finds the flag false and sets it, the
  // other nine find it true.
  if (!std::exchange(isLocalUserDirty, true)) Start(SaveLocal());
  OnUserUpdate.RaiseGuarded(CurrentUser());
}

Routine ProfileManager::SaveLocal() {
  co_await NextFrame{};
  // A pause or another write of the preferences may have stored the profile in the meantime, and
  // then there is nothing left to do.
  if (isLocalUserDirty) WriteUser();
}

void ProfileManager::StoreUser() {
  isLocalUserDirty = false;
  // The text saved last becomes the previous copy, on which LoadUserFromCache falls back. While
  // savedText is empty, the previous key keeps what it had.
  if (!savedText.empty()) Preferences::SetText(PreviousUserKey, savedText);
  savedText = CurrentUser().ToJson();
  Preferences::SetText(SavedUserKey, savedText);
  LogOf(*this).Info("Saved User Locally.");
}

void ProfileManager::WriteUser() {
  StoreUser();
  Preferences::SaveAside();  // the program may be ended at any moment
}

void ProfileManager::OnAppFocus(bool on) {
  if (on) return;
  if (isLocalUserDirty) WriteUser();
  // Changes made since the last loss of focus go out in one push.
  if (std::exchange(isCloudUserDirty, false)) ExportUserToCloud();
}
// No further frame may come.
void ProfileManager::OnAppPause(bool on) {
  if (on && isLocalUserDirty) WriteUser();
}
void ProfileManager::OnAppQuit() {
  if (isLocalUserDirty) WriteUser();
  SingletonWrapper::OnAppQuit();
}

// Progress.

void ProfileManager::SaveBonusProgress(BonusCategory category, int level) {
  // Works on a copy and hands it to Set, so that the profile sees a new list. Progress only rises:
  // with 7 stored, 5 returns without saving and 9 is stored.
  auto chapters = CurrentUser().BonusProgress;
  auto found = std::find_if(chapters.begin(), chapters.end(),
                            [&](const BonusChapter& one) { return one.Chapter == EnumName(category); });
  if (found == chapters.end()) chapters.push_back({category, level});
  else if (found->OpenedLevel >= level) return;
  else found->OpenedLevel = level;
  Set("BonusProgress", Share(chapters));
}

int ProfileManager::GetBonusProgress(const std::string& name) const {
  for (auto& chapter : CurrentUser().BonusProgress)
    if (chapter.Chapter == name) return chapter.OpenedLevel;
  // The same number by which BonusChapter marks a locked chapter, so one without an entry reads as
  // locked.
  return -1;
}

// The cloud.

bool ProfileManager::MayUseCloud() const {
  auto config = RemoteConfigManager::FirebaseConfig();
  return InternetConnectionManager::IsReachable() && config && config->ProfileSaveEnabled;
}

void ProfileManager::ImportUserFromCloudWhenReady() {
  authHelper->WhenReady([self = Ref<ProfileManager>(this)] {
    // Sign-in is waited for, but the document is addressed by UniqueId and not by the user id that
    // sign-in brings.
    if (self) self->Start(self->LoadUserWithFirestore(self->UniqueId()));
  });
}

Routine ProfileManager::LoadUserWithFirestore(std::string uniqueId) {
  // Three outcomes are told apart. With fetched set there is a profile; isComplete without it
  // means that there is no document; neither means that the cloud was not asked, did not answer or
  // sent something unreadable.
  std::shared_ptr<UserModel> fetched;
  bool isComplete = false, isMissing = false;
  if (MayUseCloud() && uniqueId != NoId) {
    remoteFirestoreProfile = New<Database>(uniqueId);
    LogOf(*this).Info("Trying to fetch current user...");
    struct Answer {
      std::shared_ptr<UserModel> user;
      bool isComplete = false, isMissing = false;
    };
    // Shared with the callbacks, so that they do not refer to local variables of the routine.
    auto answer = std::make_shared<Answer>();
    co_await remoteFirestoreProfile->GetUserProfile(
        [answer](const DocumentFields& fields) {
          answer->isComplete = Guarded("remote profile", [&] {
            auto text = fields[CloudField];
            LogOf("ProfileManager").InfoFormat("Getting remote profile: {0} characters", static_cast<int>(text.size()));
            // An empty field counts as a new profile, while text that cannot be parsed leaves
            // isComplete false.
            answer->user = text.empty() ? std::make_shared<UserModel>() : UserModel::Parse(text);
          });
        },
        [answer](bool isMissing) { answer->isComplete = answer->isMissing = isMissing; });
    fetched = answer->user, isComplete = answer->isComplete, isMissing = answer->isMissing;
  }
  // Called even without an answer, because the start waits for the SetReady in it.
  OnUserLoad(fetched, isComplete);
  // Made at once: who always leaves by the home button leaves no time for it later.
  if (isMissing) Start(remoteFirestoreProfile->CreateUserProfile({{CloudField, CurrentUser().ToJson()}}, [](bool) {}));
}

// Only once the profile is stored: an installation that says it has its copy never takes it again.
void ProfileManager::CompleteImportPhase() {
  WriteUser();
  SetBool(CloudImportedKey, true);
  // From here on ExportUserToCloud may push.
  isImportPhaseCompleted = true;
}

void ProfileManager::OnUserLoad(std::shared_ptr<UserModel> fetched, bool isComplete) {
  // Done before comparing and merging, so that the local profile goes into a merge with the counts
  // the player really has.
  TakeCountsIfBehind();
  // With the copy already taken, 12 levels here against 12 in the cloud keep the local profile,
  // while 12 against 13 take the cloud's again.
  if (GetBool(CloudImportedKey) && !(fetched && IsBehind(CurrentUser(), *fetched))) {
    // An installation takes its copy once, unless the phone brought an older profile back or had no room for the last.
    isImportPhaseCompleted = true;
  } else if (fetched && isReady) {
    // The player is already in the game with the local profile, so the two are merged. Returning
    // here leaves the import open until SetImportedUser completes it.
    return HandOverLateUser(std::make_shared<UserModel>(_user->MergeUser(*fetched)));
  } else if (fetched) {
    // Before the start the fetched profile replaces the local one as a whole.
    _user->Initialize(fetched);
    CompleteImportPhase();
  } else if (isComplete) {
    // There is no document to take, so the import counts as done. After a failed request this is
    // not reached, and a later start tries again.
    CompleteImportPhase();
  }
  SetReady(InitializationResult::Initialized);
}

// Came after the start: the map shows it when it next moves on. Until then nothing may be pushed over the copy.
void ProfileManager::HandOverLateUser(std::shared_ptr<UserModel> merged) {
  LogOf(*this).Info("Latent user import: " + merged->ToLogText());
  if (GameManager::IsReady) {
    GameManager::OnUserImportFromCloud(merged);
    AnalyticsManager::OnCustomModuleInitialization(ProcessName, Clock::SinceStart() - startTime,
                                                   InitializationResult::Initialized);
    return;
  }
  LogOf(*this).Error("GameManager is not ready");
  // The pointer is captured by value and keeps the merged profile alive until GameManager is
  // ready.
  GameManager::OnReady.Add(this, [merged] { GameManager::OnUserImportFromCloud(merged); });
}

void ProfileManager::SetImportedUser(std::shared_ptr<UserModel> imported) {
  LogOf(*this).Info("Added imported user: " + imported->ToLogText());
  // The order counts: the profile first, then the cache made from its lists, then the inventory
  // that gets its counts. Completing the import comes last, as it writes the result and allows
  // pushing.
  _user->Initialize(imported);
  RebuildPlayedQuestionIdCache();
  SetInventory();
  CompleteImportPhase();
}

void ProfileManager::ExportUserToCloud() {
  // remoteFirestoreProfile is created when the cloud is first asked, so a run that started without
  // a connection has none.
  if (!isImportPhaseCompleted || !remoteFirestoreProfile || !MayUseCloud()) return;
  LogOf(*this).Info("Pushing data to remote database...");
  Start(remoteFirestoreProfile->UpdateUserProfile({{CloudField, CurrentUser().ToJson()}}));
}

void ProfileManager::CreateUserIfDoesNotExist(std::function<void(bool)> callback) {
  if (!remoteFirestoreProfile) return callback(false);
  // Looks for the document first, since an update can fail for other reasons, and creating would
  // replace a document that is there.
  Start(remoteFirestoreProfile->GetUserProfile(
      [callback](const DocumentFields&) {
        LogOf("ProfileManager").Info("User already exists... ");
        callback(false);
      },
      [self = Ref<ProfileManager>(this), callback](bool isMissing) {
        // A failed request does not tell whether the document exists, so nothing is created.
        if (!isMissing || !self) return;
        LogOf("ProfileManager").Info("Creating Remote user...");
        self->Start(
            self->remoteFirestoreProfile->CreateUserProfile({{CloudField, self->CurrentUser().ToJson()}}, callback));
      }));
}

// For the debug panel.

void ProfileManager::OpenAllLevels() {
  LogOf(*this).Info("Opening all levels..");
  auto ids = RemoteConfigManager::GetLevelList();
  List<Level> passed;
  // Levels count from 1 and the list from 0: ids[0] becomes level 1.
  for (int i = 0; i < ids.Count(); ++i) passed.push_back(Level::Played(i + 1, ids[i]));
  Set("PassedLevels", Share(passed));
  Set("SkippedLevels", Share(List<Level>()));
  Set("LevelIndex", ids.Count());
  Set("OpenedLevel", ids.Count());
  // Raised last, when both lists and both level numbers agree.
  OnRoadReplaced.Raise();
}

void ProfileManager::ClearLevels(int maxLevel) {
  LogOf(*this).Info("Clearing all levels..");
  // A maxLevel of 5 puts the player on level 5 with levels 1 to 4 played, each put by chance among
  // the passed or the skipped ones. With 1 or less it is level 1 and both lists are empty.
  Set("LevelIndex", std::max(1, maxLevel));
  Set("OpenedLevel", std::max(1, maxLevel));
  List<Level> passed, skipped;
  for (int level = 1; level < maxLevel; ++level)
    (Random::Real01() < 0.5f ? passed : skipped)
        .push_back(Level::Played(level, RemoteConfigManager::LevelConfig()->GetQuestionId(level, false)));
  Set("PassedLevels", Share(passed));
  Set("SkippedLevels", Share(skipped));
  OnRoadReplaced.Raise();
}

void ProfileManager::ClearBonusProgress() {
  LogOf(*this).Info("Clearing bonus levels..");
  Set("BonusProgress", Share(List<BonusChapter>()));
  // The emoji tutorial counts as not yet played again.
  SetBool(AppConstants::PlayerPrefKeyEmojiTutorialPlayed, false);
}

void ProfileUpdateHelper::InitiatePhase() {
  IsProfileUpdated = false;
  // The profile is exchanged before the road is announced as replaced, so that listeners read the
  // new lists.
  ProfileManager::Instance()->SetImportedUser(_importedUser);
  ProfileManager::OnRoadReplaced.Raise();
}

}  // namespace Core::Managers
