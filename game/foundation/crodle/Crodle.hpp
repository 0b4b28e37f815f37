#pragma once
#include "engine/time/Tasks.hpp"
#include "game/foundation/crodle/ObjectGraph.hpp"

namespace PellucorGames::CrodleModule {

enum class CrodleError : int32_t { Unknown = 0, CorruptedFile = 1 };
using CrodleErrorHandler = std::function<void(CrodleError)>;

// The encrypted store in which a module keeps its own data: a map from text to values that keep their exact type.
class Crodle : public Shared {
 public:
  Crodle(std::string id, CrodleErrorHandler errorCallback, bool autoSave)
      : ErrorCallback(std::move(errorCallback)), autoSave(autoSave), id(std::move(id)) {}

  // Kept in the preferences, loaded at once.
  static Ref<Crodle> Prefs(const std::string& id, CrodleErrorHandler errorCallback, bool autoSave);
  // The same, loaded when the main thread comes to it. Never wait for it there.
  static Task<Ref<Crodle>> PrefsAsync(const std::string& id, CrodleErrorHandler errorCallback, bool autoSave);
  // Kept in a file of the data folder.
  static Ref<Crodle> PersistentPath(const std::string& id, CrodleErrorHandler errorCallback, bool autoSave);

  bool Has(const std::string& key) const { return values.Has(key); }
  // A stored value of another type is a fault.
  template <class T>
  T Get(const std::string& key, T defaultValue = {}) const {
    auto value = values.Find(key);
    if (!value) return defaultValue;
    T result{};
    if (!value->IsAbsent()) ObjectGraph::Convert(*value, TypeOf<T>(), &result);
    return result;
  }
  // As it is stored; absent for a missing key too.
  Value GetValue(const std::string& key) const { return values.Get(key, {}); }
  const StoredValues& Values() const { return values; }
  // With automatic saving it is written at once.
  void Set(const std::string& key, Value value);
  // Takes effect with the next save.
  void Remove(const std::string& key) { values.Remove(key); }
  void Clear() { values.Clear(); }
  virtual void Save() = 0;

  CrodleErrorHandler ErrorCallback;

 protected:
  // What cannot be read leaves an empty store and answers false.
  bool FromBytes(std::string_view bytes);
  // Empty if it failed.
  std::string ToBytes();

  bool autoSave;
  StoredValues values;
  std::string id;

 private:
  void Report(const char* what, const std::exception& fault);
};

namespace Encryptor {
// Salt, initialisation vector, then the cipher text; both are new each time.
std::string Encrypt(std::string_view plain, const std::string& passPhrase);
// None for anything else.
std::optional<std::string> Decrypt(std::string_view block, const std::string& passPhrase);
}  // namespace Encryptor

}  // namespace PellucorGames::CrodleModule
