#pragma once
#include "game/foundation/Singletons.hpp"
#include "game/startup/config/MapConfigs.hpp"

namespace Core::Managers {

// The way through a level, from its choice to its end.
class LevelManager : public SingletonWrapper<LevelManager> {
 public:
  void Initialize(IBaseManagerService* managerService) override;

  static inline Event<> OnLevelSuccessStart;

  int MaxCharacterCount() const { return characters ? characters->Characters.Count() : 0; }
  // The last one beyond the end.
  Configs::MapCharacterInfo& GetCharacterByIndex(int characterIndex);

 protected:
  void AwaitResult(ResultCallback callback) override { callback(InitializationResult::Initialized); }

 private:
  Ref<Configs::MapCharactersConfig> characters;

  COMPONENT(LevelManager, SingletonWrapper<LevelManager>)
};

}  // namespace Core::Managers
