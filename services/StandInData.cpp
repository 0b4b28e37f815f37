/*
 * Keeps small tables of texts as JSON files, one per name, below the data folder. Reading and
 * writing run inside Try, which turns a std::exception into a line in the log, so callers get
 * false or whatever was read so far. InstallationId builds on both.
 */
#include "services/StandInData.hpp"

#include "engine/app/AppInfo.hpp"
#include "engine/data/Files.hpp"
#include "engine/data/Json.hpp"
#include "engine/data/Random.hpp"

namespace {

// A name may hold the player's id, and so may what a fault says: neither may stand in the log.
template <class F>
bool Try(const char* what, const std::string& name, F operation) {
  try {
    operation();
    return true;
  } catch (const std::exception&) {
    // Logs only what stands before the first slash: "Adjust/42" becomes "Adjust". A name without a
    // slash is logged whole.
    LogOf("StandIns").Error(name.substr(0, name.find('/')) + " cannot be " + what);
    return false;
  }
}

}  // namespace

std::string StandInData::PathOf(const std::string& name) {
  return AppInfo::facts.dataFolder + "/StandIns/" + name + ".json";
}

OrderedMap<std::string, std::string> StandInData::ReadTexts(const std::string& name) {
  OrderedMap<std::string, std::string> texts;
  // With an empty data folder the path would begin at the root of the disk.
  if (AppInfo::facts.dataFolder.empty() || !Files::Exists(PathOf(name))) return texts;
  Try("read", name, [&] {
    auto json = ParseJson(Files::Read(PathOf(name)));
    // Texts go in without their quotes, other values as JSON writes them: 5 becomes "5".
    for (auto& [key, value] : json.items()) texts.Set(key, value.is_string() ? value.get<std::string>() : value.dump());
  });
  return texts;
}

bool StandInData::WriteTexts(const std::string& name, const OrderedMap<std::string, std::string>& texts) {
  Json json = Json::object();
  for (auto& [key, text] : texts) json[key] = text;
  // Invalid UTF-8 is replaced; by default dump would throw on it.
  return Try("written", name,
             [&] { Files::Write(PathOf(name), json.dump(2, ' ', false, Json::error_handler_t::replace)); });
}

std::string StandInData::InstallationId(const std::string& name) {
  auto stored = ReadTexts(name);
  if (!stored.Has("id")) stored.Set("id", Random::Guid()), WriteTexts(name, stored);
  return stored["id"];
}
