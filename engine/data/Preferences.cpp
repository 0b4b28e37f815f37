#include "engine/data/Preferences.hpp"

#include <bit>
#include <chrono>
#include <filesystem>
#include <future>
#include <map>
#include <variant>

#include "engine/core/Log.hpp"
#include "engine/data/Files.hpp"
#include "engine/data/Hash.hpp"
#include "engine/data/Json.hpp"
#include "engine/time/Tasks.hpp"
#include "engine/time/Time.hpp"

namespace engine {
namespace {

constexpr double SecondsBetweenWrites = 1;
constexpr const char* PreviousEnding = ".previous";

constexpr const char* SumsKey = "#sums";  // of every entry, and at the end of themselves
constexpr size_t SumSize = 8;

using Entry = std::variant<int32_t, float, std::string>;
using Entries = std::map<std::string, Entry>;

struct Store {
  std::string file, keepAs;  // where the next write leaves what stands there now
  Entries entries;
  bool isReadable = true;                     // else the file may be sound, and is not written over
  bool isChanged = false, hasFailed = false;  // at the last write
  bool isSealed = false;
  double writtenAt = -SecondsBetweenWrites;
  std::future<void> writing;  // on another thread
  bool isUrgent = false;      // what changed meanwhile is written next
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
  if (store.isSealed) return;
  auto [place, isNew] = store.entries.try_emplace(key, value);
  if (!isNew && place->second == value) return;
  place->second = std::move(value);
  store.isChanged = true;
}

// Whole numbers and texts are written as such, floats by their bits.
nlohmann::json JsonOf(const Entry& entry) {
  if (auto number = std::get_if<int32_t>(&entry)) return *number;
  if (auto real = std::get_if<float>(&entry)) return {{"float", std::bit_cast<uint32_t>(*real)}};
  return std::get<std::string>(entry);
}

std::string TextOf(const nlohmann::json& json) { return json.dump(-1, ' ', false, Json::error_handler_t::replace); }

std::string SumOf(const std::string& text) { return Md5(text).substr(0, SumSize); }
std::string SumOf(const std::string& key, const Entry& entry) { return SumOf(key + ":" + TextOf(JsonOf(entry))); }

// Sorted: an ordered document searches all its keys for each new one.
std::string ToText(const Entries& entries) {
  auto json = nlohmann::json::object();
  std::string sums;
  for (auto& [key, entry] : entries) json[key] = JsonOf(entry), sums += SumOf(key, entry);
  json[SumsKey] = sums + SumOf(sums);
  return TextOf(json);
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

// The place behind the text that begins here with a quote.
size_t EndOfText(std::string_view text, size_t place) {
  for (++place; place < text.size() && text[place] != '"'; ++place) place += text[place] == '\\';
  return place + 1;
}

// The place behind the entry that begins here; none if it is broken or cut.
size_t EndOfEntry(std::string_view text, size_t place) {
  auto value = EndOfText(text, place) + 1;
  if (value >= text.size() || text[value - 1] != ':') return std::string::npos;
  auto end = text[value] == '"'   ? EndOfText(text, value)
             : text[value] == '{' ? text.find('}', value) + 1
                                  : text.find_first_of(",}", value);
  return end > value && end < text.size() && (text[end] == ',' || text[end] == '}') ? end : std::string::npos;
}

// Takes every entry of a known type. Tells what is wrong.
std::string ReadEntries(std::string_view text, Entries& entries) {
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
  (void)ParseJson(text, take);
  return faults;
}

// Also of a text that is broken somewhere: then each entry is read by itself.
std::string ReadDamaged(const std::string& text, Entries& entries) {
  try {
    return ReadEntries(text, entries);
  } catch (const std::exception& fault) {
    entries.clear();
    for (size_t place = 1; place < text.size();) {
      auto end = text[place] == '"' ? EndOfEntry(text, place) : std::string::npos;
      bool isSound = end != std::string::npos;
      try {
        if (isSound) ReadEntries("{" + text.substr(place, end - place) + "}", entries);
      } catch (const std::exception&) {
        isSound = false;
      }
      place = isSound ? end + 1 : text.find(",\"", place);
      if (!isSound && place != std::string::npos) ++place;
    }
    return fault.what();
  }
}

// Takes out what is not as it was written: a turned bit may leave an entry as readable as before.
Entries TakeChanged(Entries& entries) {
  Entries changed;
  auto node = entries.extract(SumsKey);
  auto text = node ? std::get_if<std::string>(&node.mapped()) : nullptr;
  if (!text || text->size() < SumSize) return changed;
  auto sums = text->substr(0, text->size() - SumSize);
  if (!text->ends_with(SumOf(sums))) return changed;
  for (auto next = entries.begin(); next != entries.end();) {
    auto entry = next++;
    if (sums.find(SumOf(entry->first, entry->second)) == std::string::npos) changed.insert(entries.extract(entry));
  }
  return changed;
}

// What a damaged file lacks, from the one before it.
void ReadPrevious(const std::string& file, Entries& entries) {
  Entries previous;
  if (Files::Exists(file + PreviousEnding))
    Guarded("preferences", [&] { ReadDamaged(Files::Read(file + PreviousEnding), previous); });
  auto changed = TakeChanged(previous);
  entries.merge(previous);
  entries.merge(changed);
}

std::string NameForDamaged(const std::string& file) {
  std::string name = file + ".damaged";
  for (int i = 2; std::filesystem::exists(name); ++i) name = file + ".damaged" + std::to_string(i);
  return name;
}

// Takes what became of a write, which may still be under way.
void EndWrite(Store& store) {
  if (!store.writing.valid()) return;
  try {
    store.writing.get();
    store.keepAs = store.file + PreviousEnding;
    store.hasFailed = false;
  } catch (const std::exception& fault) {
    // It is tried again a second later, perhaps for hours.
    store.isChanged = true;
    if (!std::exchange(store.hasFailed, true)) LogFault(fault, "preferences", "");
  }
}

bool IsWriting(const Store& store) {
  return store.writing.valid() && store.writing.wait_for(std::chrono::seconds(0)) != std::future_status::ready;
}

void BeginWrite(Store& store, bool isAside) {
  store.writtenAt = Clock::SinceStart();
  store.isChanged = store.isUrgent = false;
  auto write =
      std::make_shared<std::packaged_task<void()>>([file = store.file, entries = store.entries, keepAs = store.keepAs] {
        Files::Write(file, ToText(entries), keepAs);
      });
  store.writing = write->get_future();
  isAside ? Worker::Begin([write] { (*write)(); }) : (*write)();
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

void Preferences::Seal() { TheStore().isSealed = true; }

void Preferences::Open(const std::string& file) {
  auto& store = TheStore();
  EndWrite(store);
  store = {.file = file, .keepAs = file + PreviousEnding, .entries = {}, .writing = {}};
  std::string faults;
  Entries changed;
  try {
    faults = ReadDamaged(Files::Read(file), store.entries);
    changed = TakeChanged(store.entries);
    for (auto& [key, entry] : changed) faults += "\"" + key + "\" has changed; ";
  } catch (const MissingFile&) {
    // Either the first start, or the end came between the two steps of a write.
    ReadPrevious(file, store.entries);
    store.isChanged = !store.entries.empty();
  } catch (const std::exception& fault) {
    store.isReadable = false;
    ReadPrevious(file, store.entries);
    LogOf("Preferences").Error(std::string("nothing will be saved in this run: ") + fault.what());
  }
  if (faults.empty()) return;
  ReadPrevious(file, store.entries);
  store.entries.merge(changed);  // better than nothing
  // The next write moves it there: that takes no room on a full disk.
  store.keepAs = NameForDamaged(file);
  store.isChanged = true;
  LogOf("Preferences").Error("\"" + file + "\" is damaged and will be kept as \"" + store.keepAs + "\": " + faults);
}

bool Preferences::Save() {
  OnWriting.RaiseGuarded();
  auto& store = TheStore();
  EndWrite(store);
  if (!store.isChanged || store.file.empty()) return true;
  if (!store.isReadable) return false;
  BeginWrite(store, false);
  EndWrite(store);
  return !store.isChanged;
}

void Preferences::SaveAside() {
  if (!mayWriteAside) return (void)Save();
  auto& store = TheStore();
  if (IsWriting(store)) return (void)(store.isUrgent = true);
  store.isUrgent = false;
  OnWriting.RaiseGuarded();
  EndWrite(store);
  if (store.isChanged && !store.file.empty() && store.isReadable) BeginWrite(store, true);
}

void Preferences::WriteChanges() {
  auto& store = TheStore();
  if (store.writing.valid() && !IsWriting(store)) EndWrite(store);
  bool isDue = Clock::SinceStart() - store.writtenAt >= SecondsBetweenWrites;
  if ((store.isChanged && isDue) || (store.isUrgent && !store.hasFailed)) SaveAside();
}

}  // namespace engine
