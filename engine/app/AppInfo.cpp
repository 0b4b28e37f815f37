#include "engine/app/AppInfo.hpp"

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

}  // namespace

void AppInfo::Read(const std::string& dataFolder) {
  auto home = std::getenv("HOME"), data = std::getenv("XDG_DATA_HOME");
  facts.dataFolder = !dataFolder.empty() ? dataFolder
                     : data && *data     ? std::string(data) + "/" + facts.identifier
                                         : std::string(home ? home : "/tmp") + "/.local/share/" + facts.identifier;
  facts.dataFolder = std::filesystem::absolute(facts.dataFolder);
  facts.readOnlyFolder = std::filesystem::absolute(facts.readOnlyFolder);
  Files::MakeFolder(facts.dataFolder);
  Files::DeleteLeftovers(facts.dataFolder);
  facts.language = SystemLanguage();
  utsname system{};
  if (uname(&system) == 0) facts.operatingSystem = std::string(system.sysname) + " " + system.release;
  Preferences::Open(facts.dataFolder + "/preferences.json");
  facts.deviceId = Preferences::GetText(DeviceIdKey, "");
  if (!facts.deviceId.empty()) return;
  facts.deviceId = Random::Guid();
  Preferences::SetText(DeviceIdKey, facts.deviceId);
}

}  // namespace engine
