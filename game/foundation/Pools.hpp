/*
 * Declares two pools of scene objects: one for copies of a single template, with events for its
 * users, and one component that holds a pool for each id. Initialize has to come before Get in the
 * first. The second sets itself up when it is created.
 */
#pragma once
#include "engine/scene/SceneObject.hpp"

namespace Core::Utility {

// Reuses copies of one template.
class SceneObjectPool {
 public:
  using Hook = std::function<void(Ref<SceneObject>)>;

  // Throws on a missing source, on sizes below 1 and on a defaultCapacity above maxSize. That many
  // copies are made at once.
  void Initialize(Ref<SceneObject> source, Hook actionOnInitialized, Ref<SceneObject> poolContainer,
                  Hook actionOnGet = nullptr, Hook actionOnRelease = nullptr, Hook actionOnDestroy = nullptr,
                  bool collectionCheck = true, int maxSize = 10000, int defaultCapacity = 10);
  Ref<SceneObject> Get();
  // An object that lies in the pool already is left there.
  void Release(Ref<SceneObject> element);
  // What is handed out is not touched.
  void Clear();
  void Dispose() { Clear(); }
  // Only idle objects, not those handed out.
  int CountInactive() const { return _pooledObjects.Count(); }
  int CountAll() const { return countAll; }

  Event<Ref<SceneObject>> _initialized, _got, _released, _destroyed;

 private:
  Ref<SceneObject> Make();

  Ref<SceneObject> _template, _poolContainer;
  List<Ref<SceneObject>> _pooledObjects;
  int _initialSize = 10, _maxSize = 10000, countAll = 0;
  bool _collectionCheck = true;
};

struct UiRectPoolEntry {
  std::string ID;
  int SoftCap = 0, HardCap = 0;
  Ref<SceneObject> ObjectTemplate;
};

// Several pools of rects, by id.
class UiRectPool : public Component {
 public:
  void InitializeDictionary();
  Ref<SceneObject> Get(const std::string& id);
  void Release(const std::string& id, Ref<SceneObject> rect);

  void OnCreated() override { InitializeDictionary(); }

 private:
  struct Pool {
    UiRectPoolEntry entry;
    List<Ref<SceneObject>> idle;
  };

  List<UiRectPoolEntry> _poolObjects;
  // Built from the list above. Each pool has its own copy of the entry, so later changes to the
  // list do not reach it.
  OrderedMap<std::string, Pool> _pools;
  bool _isInitialized = false;

  COMPONENT(UiRectPool, Component)
};

}  // namespace Core::Utility
