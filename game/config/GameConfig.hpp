#pragma once
#include "engine/core/Table.hpp"

namespace Core {

// Where the player's data is kept: in the preferences, or in a file of its own.
enum class DataType : int32_t { Prefs = 0, PersistentData = 1 };

// How the game starts.
class GameConfig : public Shared {
 public:
  List<int> frameRates{30, 60, 90, 120};
  int TargetFrameRate = 120;
  Core::DataType DataType = Core::DataType::Prefs;
  bool AutoSave = false, DisableAutoLoadNextSceneOnDebug = false;
  int sceneId = 1;
  bool OpenDebugMenuOnTestDevices = false;
  List<std::string> TestDeviceIds;
  bool IsZandorInitializationEssential = true, IsInternetRequiredForMarnet = false;
  List<std::string> CustomProcesses;
  std::string MediationService = "Applovin";  // or "Dummy", in automated runs

  COMPONENT(GameConfig, Shared)
};

}  // namespace Core
