#include "game/levels/framework/LevelManager.hpp"

#include "game/foundation/Module.hpp"

namespace Core::Managers {

FIELDS(LevelManager)

void LevelManager::Initialize(IBaseManagerService*) {
  characters = PellucorGames::Jorbitt::ConfigUtility::LoadConfig<Configs::MapCharactersConfig>();
}

Configs::MapCharacterInfo& LevelManager::GetCharacterByIndex(int characterIndex) {
  return characters->Characters[std::min(characterIndex, MaxCharacterCount() - 1)];
}

}  // namespace Core::Managers
