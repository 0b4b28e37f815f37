#include "game/levels/framework/GameManager.hpp"

#include "game/foundation/DateTimeUtility.hpp"

namespace Core::Managers {

Date GameManager::Now() { return PellucorGames::Jorbitt::Utilities::DateTimeUtility::Now(); }

}  // namespace Core::Managers
