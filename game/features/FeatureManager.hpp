#pragma once
#include "engine/time/Date.hpp"
#include "game/config/FeatureType.hpp"
#include "game/foundation/Singletons.hpp"

namespace Core::Managers {

// How a feature stands, and what it waits for.
struct FeatureState {
  FeatureStatus Status = FeatureStatus::Disabled;
  int UnlockLevel = 0;  // if it is locked by level
  TimeSpan Cooldown;    // what is left, if it is locked by that
};

// Which side features the player may use: those that open at some level, and perhaps rest for a while after a play.
class FeatureManager : public SingletonWrapper<FeatureManager> {
 public:
  static inline Event<FeatureType> OnStatusChanged;
  static inline Event<FeatureType> OnStatusSet;  // for the first time

  void Initialize(IBaseManagerService* managerService) override;

  // As it was last announced.
  FeatureState GetState(FeatureType type) const;
  bool IsLocked(FeatureType type) const { return GetState(type).Status != FeatureStatus::Active; }
  // Locked ones count: their buttons show, locked.
  bool IsActive(FeatureType type) const { return GetState(type).Status != FeatureStatus::Disabled; }

  FeatureStatus GetFeatureStatus(FeatureType type);
  void CheckAndSetState(FeatureType type);

  void OnFrame() override;

 protected:
  void AwaitResult(ResultCallback callback) override { callback(InitializationResult::Initialized); }

 private:
  struct Gate {
    std::function<bool()> isEnabled;
    std::function<int()> startLevel;
    std::function<TimeSpan()> cooldown;  // none: it never rests
  };
  void CheckAll();

  OrderedMap<FeatureType, Gate> gates;
  OrderedMap<FeatureType, FeatureStatus> _states;
  bool _checkDailyChallengeCooldown = false;

  COMPONENT(FeatureManager, SingletonWrapper<FeatureManager>)
};

}  // namespace Core::Managers
