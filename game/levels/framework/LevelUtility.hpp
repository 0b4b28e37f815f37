#pragma once
#include "engine/scene/Scene.hpp"
#include "game/analytics/Nimbrel.hpp"

// A small general life cycle for levels: one at a time, with analytics and a timer that leaves pauses out. The riddles
// have their own, LevelManager.
namespace PellucorGames::Startup {

using Action = std::function<void()>;

class LevelBase : public Shared {
 public:
  Action Loaded, UnLoaded;

  virtual void Load(Action onLoaded, Action onLoading);
  virtual void Unload(Action onUnloaded, Action onUnloading);

  COMPONENT(LevelBase, Shared)
};

class LevelBehaviourBase;

// A level that is a template; its top object carries the behaviour.
class TemplateLevelBase : public LevelBase {
 public:
  Ref<SceneObject> levelTemplate;

  void Load(Action onLoaded, Action onLoading) override;
  void Unload(Action onUnloaded, Action onUnloading) override;
  Ref<LevelBehaviourBase> BehaviourBase() const { return behaviour; }
  void SetBehaviourBase(Ref<LevelBehaviourBase> value);

 private:
  Ref<LevelBehaviourBase> behaviour;

  COMPONENT(TemplateLevelBase, LevelBase)
};

// A level that is a scene.
class SceneLevelBase : public LevelBase {
 public:
  int buildIndex = 0;
  bool setAsActiveScene = false;
  static inline Event<float> LevelLoadingProgress, LevelUnloadingProgress;

  void Load(Action onLoaded, Action onLoading) override;
  void Unload(Action onUnloaded, Action onUnloading) override;

 private:
  Routine Follow(Ref<SceneLoad> operation, bool isLoading);

  COMPONENT(SceneLevelBase, LevelBase)
};

// An asset that holds one level of its kind.
template <class TLevel>
class LevelBaseAsset : public Shared {
 public:
  Ref<TLevel> Level;

  COMPONENT(LevelBaseAsset, Shared)
};
template <class TLevel>
void LevelBaseAsset<TLevel>::Describe(Table& table) {
  MEMBERS(Level)
}

class TemplateLevelBaseAsset : public LevelBaseAsset<TemplateLevelBase> {
  COMPONENT(TemplateLevelBaseAsset, LevelBaseAsset<TemplateLevelBase>)
};
class SceneLevelBaseAsset : public LevelBaseAsset<SceneLevelBase> {
  COMPONENT(SceneLevelBaseAsset, LevelBaseAsset<SceneLevelBase>)
};

class LevelBehaviourBase : public Component {
 public:
  virtual void Initialize() {}
  virtual void Dispose() {}

  void OnCreated() override;
  void OnDestroyed() override;

  COMPONENT(LevelBehaviourBase, Component)
};

// When a level ran, and when it stood still.
struct LevelTimeStat {
  std::optional<Date> StartTime, EndTime;
  List<std::pair<Date, Date>> PauseIntervals;
  double Duration() const;  // seconds
};

namespace LevelUtility {

inline Ref<LevelBase> CurrentLevel;
// Sent with the next event of their kind.
inline NimbrelModule::EventParameters LevelUpExtraParameters, LevelStartExtraParameters, LevelCompleteExtraParameters,
    LevelFailExtraParameters;

void LoadLevel(Ref<LevelBase> level, Action onLoaded = nullptr, Action onLoading = nullptr);
void UnloadCurrentLevel(Action onUnloaded = nullptr, Action onUnloading = nullptr);

void LevelUp(bool sendEvent, bool autoSave);
void SendLevelStartEvents(uint64_t level);
void SendLevelCompleteEvents(uint64_t level);
void SendLevelFailEvents(uint64_t level);

void StartLevelTimer();
double StopLevelTimer();  // seconds without the pauses

}  // namespace LevelUtility

}  // namespace PellucorGames::Startup
