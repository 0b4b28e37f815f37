#pragma once

// The building game beside the levels.
namespace Core::Managers {

namespace BuildingMetaCurrencyManager {
inline bool isInitialized = false;
inline void Initialize() { isInitialized = true; }
}  // namespace BuildingMetaCurrencyManager

namespace BuildingMetaManager {
inline int MetaStartLevel = 3;
inline void Initialize(int startLevel) { MetaStartLevel = startLevel; }
}  // namespace BuildingMetaManager

}  // namespace Core::Managers
