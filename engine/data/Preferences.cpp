#include "engine/data/Preferences.hpp"

#include <bit>
#include <filesystem>
#include <map>
#include <variant>

#include "engine/core/Log.hpp"
#include "engine/data/Files.hpp"
#include "engine/data/Json.hpp"
#include "engine/time/Time.hpp"

namespace engine {
namespace {

constexpr double SecondsBetweenWrites = 1;

using Entry = std::variant<int32_t, float, std::string>;

struct Store {
  std::string file;
  std::map<std::string, Entry> entries;
  bool isChanged = false, hasFailed = false;  // at the last write
  double writtenAt = -SecondsBetweenWrites;
};

Store& TheStore() {
  static auto& store = *new Store;
  return store;
}

template <class T>
T Get(const std::string& key, const T& fallback) {
  auto& entries = TheStore().entries;
  auto found = entries.find(key);
  auto value = found == entries.end() ? nullptr : std::get_if<T>(&found->second);
  return value ? *value : fallback;
}

void Set(const std::string& key, Entry value) {
  auto& store = TheStore();
  auto [place, isNew] = store.entries.try_emplace(key, value);
  if (!isNew && place->second == value) return;
  place->second = std::move(value);
  store.isChanged = true;
}

// Whole numbers and texts are written as such, floats by their bits. Sorted: an ordered document searches all its keys
// for each new one.
nlohmann::json ToJson(const std::map<std::string, Entry>& entries) {
  auto json = nlohmann::json::object();
  for (auto& [key, value] : entries)
    if (auto number = std::get_if<int32_t>(&value)) json[key] = *number;
    else if (auto real = std::get_if<float>(&value)) json[key] = {{"float", std::bit_cast<uint32_t>(*real)}};
    else json[key] = std::get<std::string>(value);
  return json;
}

template <class T>
T WholeFrom(const Json& json) {
  T number = 0;
  JsonReader().Read(json, TypeOf<T>(), &number);
  return number;
}

Entry EntryFrom(const Json& json) {
  if (json.is_number_integer()) return WholeFrom<int32_t>(json);
  if (json.is_string()) return json.get<std::string>();
  if (auto bits = json.find("float"); bits != json.end() && bits->is_number())
    return std::bit_cast<float>(WholeFrom<uint32_t>(*bits));
  throw BadFormat("of no known type");
}

// Takes every entry that can be read, also those before a place where the text breaks off. Tells what is wrong.
std::string ReadEntries(const std::string& file, std::map<std::string, Entry>& entries) {
  using Event = Json::parse_event_t;
  std::string key, faults;
  auto take = [&](int depth, Event event, Json& json) {
    if (depth == 0 && event != Event::object_start && event != Event::object_end) throw BadFormat("no map of values");
    if (depth != 1 || event == Event::object_start || event == Event::array_start) return true;
    if (event == Event::key) return key = json.get<std::string>(), true;
    try {
      entries[key] = EntryFrom(json);
    } catch (const BadFormat& fault) {
      faults += "\"" + key + "\": " + fault.what() + "; ";
    }
    return false;
  };
  try {
    (void)Json::parse(Files::Read(file), take);
  } catch (const std::exception& fault) {
    entries.erase(key);  // it may be cut
    faults += fault.what();
  }
  return faults;
}

// A copy, so that the file itself stays until it is written anew. Only what cannot be copied is moved away.
void KeepDamaged(const std::string& file, const std::string& why) {
  std::string kept = file + ".damaged";
  for (int i = 2; std::filesystem::exists(kept); ++i) kept = file + ".damaged" + std::to_string(i);
  std::error_code fault;
  std::filesystem::copy_file(file, kept, fault);
  if (fault) std::filesystem::rename(file, kept, fault);
  Log::Error("Preferences", "\"" + file + "\" is damaged and was kept as \"" + kept + "\": " + why);
}

}  // namespace

int32_t Preferences::GetInt(const std::string& key, int32_t fallback) { return Get(key, fallback); }
float Preferences::GetFloat(const std::string& key, float fallback) { return Get(key, fallback); }
std::string Preferences::GetText(const std::string& key, const std::string& fallback) { return Get(key, fallback); }
void Preferences::SetInt(const std::string& key, int32_t value) { Set(key, value); }
void Preferences::SetFloat(const std::string& key, float value) { Set(key, value); }
void Preferences::SetText(const std::string& key, std::string value) { Set(key, std::move(value)); }
bool Preferences::Has(const std::string& key) { return TheStore().entries.contains(key); }

void Preferences::Delete(const std::string& key) {
  if (TheStore().entries.erase(key)) TheStore().isChanged = true;
}

void Preferences::DeleteAll() {
  TheStore().isChanged |= !TheStore().entries.empty();
  TheStore().entries.clear();
}

void Preferences::Open(const std::string& file) {
  auto& store = TheStore();
  store = {.file = file, .entries = {}};
  if (!Files::Exists(file)) return;
  auto faults = ReadEntries(file, store.entries);
  if (faults.empty()) return;
  KeepDamaged(file, faults);
  store.isChanged = true;
}

bool Preferences::Save() {
  auto& store = TheStore();
  if (!store.isChanged || store.file.empty()) return true;
  store.writtenAt = Clock::SinceStart();
  try {
    Files::Write(store.file, ToJson(store.entries).dump(-1, ' ', false, Json::error_handler_t::replace));
    store.isChanged = store.hasFailed = false;
  } catch (const std::exception& fault) {
    // It is tried again a second later, perhaps for hours.
    if (!std::exchange(store.hasFailed, true)) LogFault(fault, "preferences", "");
  }
  return !store.isChanged;
}

void Preferences::WriteChanges() {
  auto& store = TheStore();
  if (store.isChanged && Clock::SinceStart() - store.writtenAt >= SecondsBetweenWrites) Save();
}

}  // namespace engine
