#include "game/levels/framework/LevelManager.hpp"

#include "game/foundation/Module.hpp"

namespace Core::Managers {

FIELDS(LevelManager)

void LevelManager::Initialize(IBaseManagerService*) {
  characters = PellucorGames::Jorbitt::ConfigUtility::LoadConfig<Configs::MapCharactersConfig>();
}

void LevelManager::Success(float) { SendLevelSuccessStart(true); }

void LevelManager::SendLevelSuccessStart(bool success) {
  if (!std::exchange(IsLevelFinalized, true)) OnLevelSuccessStart.Raise(success);
}

void LevelManager::Failure(float) { SendLevelFailStart(); }

int LevelManager::MaxCharacterCount() {
  auto& characters = Instance()->characters;
  return characters ? characters->Characters.Count() : 0;
}

Configs::MapCharacterInfo& LevelManager::GetCharacterByIndex(int characterIndex) {
  return Instance()->characters->Characters[std::min(characterIndex, MaxCharacterCount() - 1)];
}

}  // namespace Core::Managers
