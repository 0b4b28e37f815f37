/*
 * Lists the start settings and the storage kinds by name for the engine's tables; their defaults
 * stay in the header.
 */
#include "game/config/GameConfig.hpp"

namespace Core {

ENUMERATION(DataType, Prefs, PersistentData)
FIELDS(GameConfig, frameRates, TargetFrameRate, DataType, AutoSave, DisableAutoLoadNextSceneOnDebug, sceneId,
       OpenDebugMenuOnTestDevices, TestDeviceIds, IsZandorInitializationEssential, IsInternetRequiredForMarnet,
       CustomProcesses, MediationService)

}  // namespace Core
