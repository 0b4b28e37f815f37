#pragma once
#include "game/foundation/Singletons.hpp"
#include "game/foundation/crodle/Crodle.hpp"

namespace PellucorGames::Startup {

using Jorbitt::InitializationResult;
using Jorbitt::ResultCallback;

// Keeps a few values of the player, and finds out whether this is the first session and whether the game was updated.
class PlayerDataManager : public Jorbitt::AsyncSingleton<PlayerDataManager> {
 public:
  template <class T>
  static T Get(const std::string& key, const T& defaultValue) {
    if (store) return store->Get<T>(key, defaultValue);
    return LogOf("PlayerDataManager").Error("Crodle is null, returning defaultValue for " + key), defaultValue;
  }
  static void Set(const std::string& key, const Value& value);
  static bool Has(const std::string& key);
  static void Remove(const std::string& key);
  static void Save();

 protected:
  void OnInitialize(ResultCallback setResult) override;

 private:
  static void CheckIfNewVersionIsInstalled();

  static inline Ref<CrodleModule::Crodle> store;
};

namespace PlayerData {

uint64_t Level();
void SetLevel(uint64_t level);
std::string AppVersion();
void SetAppVersion(const std::string& version);
int SessionCounter();  // how many times the game was started
void CountSession();

// Asked too early it is a fault.
bool FirstSession();
bool TryGetFirstSession(bool& value);
void SetFirstSession(bool on);  // for this run only
inline bool IsGameUpdated = false;
inline std::string PreviousVersion;  // empty unless the game was updated
inline void SaveManually() { PlayerDataManager::Save(); }

}  // namespace PlayerData

}  // namespace PellucorGames::Startup
