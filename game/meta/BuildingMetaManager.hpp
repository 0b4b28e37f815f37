#pragma once
#include "game/startup/Tolvink.hpp"

// The building game beside the levels.
namespace Core::Managers {

namespace BuildingMetaCurrencyManager {
inline bool isInitialized = false;
inline void Initialize() { isInitialized = true; }
inline void AddCurrency(int amount) {
  using namespace PellucorGames::TolvinkModule;
  Tolvink::AddItem(TolvinkItemIds::MetaToken, amount);
}
}  // namespace BuildingMetaCurrencyManager

namespace BuildingMetaManager {
inline int MetaStartLevel = 3;
inline void Initialize(int startLevel) { MetaStartLevel = startLevel; }
}  // namespace BuildingMetaManager

}  // namespace Core::Managers
