/*
 * Opens the store for the player's values and answers questions about level, app version and first
 * session from it. OnInitialize chooses a file or the preferences by the game config, then
 * compares the stored version with the running one before it reports its result. The static
 * accessors share that one store, and until it exists they log an error and return a default or do
 * nothing. The session counter stands apart in Preferences and needs no store.
 */
#include "game/player/PlayerData.hpp"

#include "engine/app/AppInfo.hpp"
#include "engine/data/Format.hpp"
#include "engine/data/Preferences.hpp"
#include "game/config/GameConfig.hpp"
#include "game/foundation/GlobalEventsManager.hpp"
#include "game/foundation/Module.hpp"

namespace PellucorGames::Startup {

using CrodleModule::Crodle;
using CrodleModule::CrodleError;

namespace {

// Stored values are found by these names: renaming one would leave behind what players already
// have.
constexpr const char *LevelKey = "Level", *VersionKey = "AppVersion", *FirstSessionKey = "FirstSession",
                     *SessionsKey = "PrefSessionCounter";
// A copy in memory, because the stored flag is turned to false during the very session that is the
// first.
bool isFirstSession = false;

}  // namespace

void PlayerDataManager::Set(const std::string& key, const Value& value) {
  if (store) store->Set(key, value);
  else LogOf("PlayerDataManager").Error("Crodle is null, couldn't save " + key);
}
bool PlayerDataManager::Has(const std::string& key) {
  if (store) return store->Has(key);
  return LogOf("PlayerDataManager").Error("Crodle is null, returning false for " + key), false;
}
void PlayerDataManager::Remove(const std::string& key) {
  if (store) store->Remove(key);
  else LogOf("PlayerDataManager").Error("Crodle is null, couldn't remove " + key);
}
void PlayerDataManager::Save() {
  if (store) store->Save();
  else LogOf("PlayerDataManager").Error("Crodle is null, couldn't save crodle");
}

void PlayerDataManager::OnInitialize(ResultCallback setResult) {
  if (store) return setResult(InitializationResult::Initialized);
  auto config = Jorbitt::ConfigUtility::LoadConfig<Core::GameConfig>();
  // Without a config there is no auto save, and the data goes to the preferences.
  bool autoSave = config && config->AutoSave, inFile = config && config->DataType == Core::DataType::PersistentData;
  if (!autoSave) Jorbitt::GlobalEventsManager::Save.Subscribe(this, [] { Save(); });
  bool hasFailed = false;
  // This handler refers to a local variable and must not be called after the method has returned.
  // ErrorCallback is therefore replaced as soon as the store is open.
  auto onError = [&hasFailed](CrodleError error) {
    hasFailed = true;
    LogOf("PlayerDataManager").ErrorFormat("Error loading crodle: {0}", EnumName(error));
  };
  store = inFile ? Crodle::PersistentPath("playerData", onError, autoSave)
                 : Crodle::Prefs(AppInfo::Identifier() + "_playerData", onError, autoSave);
  store->ErrorCallback = [](CrodleError error) {
    LogOf("PlayerDataManager").ErrorFormat("Error saving crodle: {0}", EnumName(error));
  };
  // After a failed load the defaults could pass for a first session, so the version is not
  // checked.
  if (!hasFailed) CheckIfNewVersionIsInstalled();
  setResult(hasFailed ? InitializationResult::FailedToInitialize : InitializationResult::Initialized);
}

void PlayerDataManager::CheckIfNewVersionIsInstalled() {
  Version before, now;
  // With no version stored, AppVersion gives the running one, so a fresh installation does not
  // count as updated. If either text cannot be parsed, nothing is changed.
  if (!Version::TryParse(PlayerData::AppVersion(), before) || !Version::TryParse(AppInfo::Version(), now)) return;
  // Stored 1.2 and running 1.3 is an update, with 1.2 as the previous version. Equal versions are
  // none, and PreviousVersion then stays empty.
  bool isUpdated = now > before;
  PlayerData::SetAppVersion(AppInfo::Version());
  // Has to be read before the stored flag is set to false below.
  isFirstSession = Get(FirstSessionKey, true);
  if (!isUpdated && !isFirstSession) return;
  Set(FirstSessionKey, false);
  PlayerData::IsGameUpdated = isUpdated;
  PlayerData::PreviousVersion = isUpdated ? before.ToText() : "";
}

// A player without a stored level is on level 1.
uint64_t PlayerData::Level() { return PlayerDataManager::Get<uint64_t>(LevelKey, 1); }
void PlayerData::SetLevel(uint64_t level) { PlayerDataManager::Set(LevelKey, level); }
std::string PlayerData::AppVersion() { return PlayerDataManager::Get<std::string>(VersionKey, AppInfo::Version()); }
void PlayerData::SetAppVersion(const std::string& version) { PlayerDataManager::Set(VersionKey, version); }
int PlayerData::SessionCounter() { return Preferences::GetInt(SessionsKey); }
void PlayerData::CountSession() { Preferences::SetInt(SessionsKey, SessionCounter() + 1); }

bool PlayerData::FirstSession() {
  PlayerDataManager::Instance();
  if (!PlayerDataManager::IsReady())
    throw InvalidOperation("Attempted to access PlayerData.FirstSession before initialization!");
  return isFirstSession;
}
bool PlayerData::TryGetFirstSession(bool& value) {
  // Does not throw when asked too early. value then is false, and it means something only if true
  // is returned.
  value = PlayerDataManager::IsReady() && isFirstSession;
  return PlayerDataManager::IsReady();
}
void PlayerData::SetFirstSession(bool on) { isFirstSession = on; }

}  // namespace PellucorGames::Startup
