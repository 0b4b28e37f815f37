#pragma once
#include "game/foundation/Singletons.hpp"

namespace Core::Managers {

// Which side features the player may use.
class FeatureManager : public SingletonWrapper<FeatureManager> {
 public:
  void Initialize(IBaseManagerService* managerService) override { (void)managerService; }

 protected:
  void AwaitResult(ResultCallback callback) override { callback(InitializationResult::Initialized); }

  COMPONENT(FeatureManager, SingletonWrapper<FeatureManager>)
};

}  // namespace Core::Managers
