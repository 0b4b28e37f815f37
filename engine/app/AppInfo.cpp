/*
 * Finds and locks the folder for the program's data, and fills AppInfo::facts with what the
 * machine tells. TakeFolder and Read both get their path from FolderFor, so with the same argument
 * they mean the same folder. The identifier must be set before either, since the default folder is
 * named after it.
 */
#include "engine/app/AppInfo.hpp"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/utsname.h>

#include <cstdlib>
#include <filesystem>

#include "engine/data/Files.hpp"
#include "engine/data/Preferences.hpp"
#include "engine/data/Random.hpp"

namespace engine {
namespace {

constexpr const char* DeviceIdKey = "EngineDeviceId";

// "de_DE.UTF-8" is "de"; only the two kinds of Chinese keep their region.
std::string SystemLanguage() {
  // The first variable that is not empty decides alone, even if it only leads to "en", as
  // "C.UTF-8" does: "C" is too short for a language.
  for (auto name : {"LC_ALL", "LC_MESSAGES", "LANG"})
    if (auto value = std::getenv(name); value && *value) {
      std::string text = value;
      if (text.starts_with("zh_TW") || text.starts_with("zh_HK")) return "zh-TW";
      if (text.starts_with("zh")) return "zh-CN";
      text = text.substr(0, text.find_first_of("_.@"));
      return text.size() == 2 || text.size() == 3 ? text : "en";
    }
  return "en";
}

std::string FolderFor(const std::string& given) {
  auto home = std::getenv("HOME"), data = std::getenv("XDG_DATA_HOME");
  auto& identifier = AppInfo::facts.identifier;
  // Made absolute, so that a later change of the working directory does not move it. An empty
  // XDG_DATA_HOME counts as none.
  return std::filesystem::absolute(!given.empty()  ? given
                                   : data && *data ? std::string(data) + "/" + identifier
                                                   : std::string(home ? home : "/tmp") + "/.local/share/" + identifier);
}

}  // namespace

bool AppInfo::TakeFolder(const std::string& dataFolder) {
  auto folder = FolderFor(dataFolder);
  Files::MakeFolder(folder);
  // It stays open: the system lets go of it however the program ends.
  int file = open((folder + "/lock").c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600);
  // LOCK_NB answers at once instead of waiting. Only a lock held elsewhere gives false; a file
  // that cannot be opened or locked for other reasons does not stop the program.
  return file < 0 || flock(file, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
}

void AppInfo::Read(const std::string& dataFolder) {
  facts.dataFolder = FolderFor(dataFolder);
  facts.readOnlyFolder = std::filesystem::absolute(facts.readOnlyFolder);
  Files::MakeFolder(facts.dataFolder);
  Files::DeleteLeftovers(facts.dataFolder);
  facts.language = SystemLanguage();
  utsname system{};
  if (uname(&system) == 0) facts.operatingSystem = std::string(system.sysname) + " " + system.release;
  Preferences::Open(facts.dataFolder + "/preferences.json");
  facts.deviceId = Preferences::GetText(DeviceIdKey, "");
  // Made at the first start and kept in the preferences, which must therefore be open by now.
  if (!facts.deviceId.empty()) return;
  facts.deviceId = Random::Guid();
  Preferences::SetText(DeviceIdKey, facts.deviceId);
}

}  // namespace engine
