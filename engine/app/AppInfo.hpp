#pragma once
#include <string>

namespace engine {

enum class BatteryStatus { Unknown, Charging, Discharging, NotCharging, Full };

// What the system knows of the application and the phone. Read before anything else starts, so that any thread may ask;
// tests set what they need.
namespace AppInfo {

struct Facts {
  std::string identifier = "com.pellucorgames.riddles", product = "Kelvora", company = "Pellucor Games";
  std::string version = "1.0.0", platform = "Android", language = "en";
  std::string deviceModel = "Desktop", operatingSystem = "Linux", deviceId;
  float batteryLevel = -1;  // 0 to 1, -1 unknown
  BatteryStatus batteryStatus = BatteryStatus::Unknown;
  std::string openedWith;  // the address by which the game was started, or empty
  std::string dataFolder, readOnlyFolder = "assets";
  int targetFrameRate = 60;
  bool waitsForDisplay = true;  // what the game asks for: a window on a desktop always does
};
inline Facts facts;

inline const std::string& Identifier() { return facts.identifier; }
inline const std::string& Version() { return facts.version; }

// Fills in what depends on the machine. The data folder is the given one, else the user's own for this application.
void Read(const std::string& dataFolder = {});
// Keeps every other program away from that folder until this one ends. False if another one has it: two would write
// over each other.
bool TakeFolder(const std::string& dataFolder = {});

}  // namespace AppInfo

}  // namespace engine

using namespace engine;
