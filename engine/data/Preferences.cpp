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
  bool isChanged = false;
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

// Whole numbers and texts are written as such, floats by their bits.
Json ToJson(const std::map<std::string, Entry>& entries) {
  Json json = Json::object();
  for (auto& [key, value] : entries)
    if (auto number = std::get_if<int32_t>(&value)) json[key] = *number;
    else if (auto real = std::get_if<float>(&value)) json[key] = {{"float", std::bit_cast<uint32_t>(*real)}};
    else json[key] = std::get<std::string>(value);
  return json;
}

int32_t WholeFrom(const Json& json) {
  int32_t number = 0;
  JsonReader().Read(json, TypeOf<int32_t>(), &number);
  return number;
}

std::map<std::string, Entry> FromJson(const Json& json) {
  std::map<std::string, Entry> entries;
  if (!json.is_object()) throw BadFormat("no map of values");
  for (auto& [key, value] : json.items())
    if (value.is_number_integer()) entries[key] = WholeFrom(value);
    else if (value.is_string()) entries[key] = value.get<std::string>();
    else if (value.is_object()) entries[key] = std::bit_cast<float>(value.at("float").get<uint32_t>());
    else throw BadFormat("\"" + key + "\" has no known type");
  return entries;
}

void KeepDamaged(const std::string& file, const std::string& why) {
  std::string kept = file + ".damaged";
  for (int i = 2; std::filesystem::exists(kept); ++i) kept = file + ".damaged" + std::to_string(i);
  std::error_code fault;
  std::filesystem::rename(file, kept, fault);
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
  try {
    store.entries = FromJson(ParseJson(Files::Read(file)));
  } catch (const std::exception& fault) {
    KeepDamaged(file, fault.what());
  }
}

bool Preferences::Save() {
  auto& store = TheStore();
  if (!store.isChanged || store.file.empty()) return true;
  store.writtenAt = Clock::SinceStart();
  // What cannot be written now is tried again a second later.
  if (Guarded("preferences", [&] {
        Files::Write(store.file, ToJson(store.entries).dump(-1, ' ', false, Json::error_handler_t::replace));
      }))
    store.isChanged = false;
  return !store.isChanged;
}

void Preferences::WriteChanges() {
  auto& store = TheStore();
  if (store.isChanged && Clock::SinceStart() - store.writtenAt >= SecondsBetweenWrites) Save();
}

}  // namespace engine
