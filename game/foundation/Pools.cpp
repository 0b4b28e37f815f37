/*
 * Lends out scene objects and takes them back, so that copies are reused instead of made each
 * time. Both pools hand out the last object returned, or a new copy if none is idle, and switch
 * objects on when they leave and off when they come back. A full pool destroys what is returned to
 * it. The first pool tells its hooks about each step, the second keeps a separate list for each
 * id.
 */
#include "game/foundation/Pools.hpp"

namespace Core::Utility {

RECORD(UiRectPoolEntry, ID, SoftCap, HardCap, ObjectTemplate)
FIELDS(UiRectPool, _poolObjects)

void SceneObjectPool::Initialize(Ref<SceneObject> source, Hook actionOnInitialized, Ref<SceneObject> poolContainer,
                                 Hook actionOnGet, Hook actionOnRelease, Hook actionOnDestroy, bool collectionCheck,
                                 int maxSize, int defaultCapacity) {
  if (!source) throw MissingArgument("template");
  if (maxSize <= 0) throw InvalidArgument("Max Size must be greater than 0 (maxSize)");
  if (defaultCapacity <= 0) throw InvalidArgument("Initial Size must be greater than 0 (defaultCapacity)");
  if (defaultCapacity > maxSize)
    throw InvalidArgument("Initial Size must be less than or equal to Max Size (defaultCapacity)");
  _template = source;
  _poolContainer = _poolContainer ? poolContainer : NewObject(source->name + " Pool", poolContainer);
  _initialSize = defaultCapacity, _maxSize = maxSize, _collectionCheck = collectionCheck;
  _pooledObjects.clear();
  for (int i = 0; i < _initialSize; ++i) _pooledObjects.push_back(Make());
  // Attached after the first copies are made, so filling the pool calls none of them.
  for (auto [event, hook] : {std::pair{&_initialized, &actionOnInitialized},
                             {&_got, &actionOnGet},
                             {&_released, &actionOnRelease},
                             {&_destroyed, &actionOnDestroy}})
    if (*hook) event->Add(NoOwner, *hook);
}

Ref<SceneObject> SceneObjectPool::Make() {
  ++countAll;
  return CopyInactive(_template, _poolContainer);
}

Ref<SceneObject> SceneObjectPool::Get() {
  // References that have become null while idle are dropped, so that none is handed out.
  std::erase_if(_pooledObjects, [](auto& object) { return !object; });
  Ref<SceneObject> object = _pooledObjects.empty() ? Make() : _pooledObjects.back();
  if (!_pooledObjects.empty()) _pooledObjects.pop_back();
  // Raised at every Get, for reused objects too, and before the object is switched on. The other
  // hook follows once it is active.
  _initialized.Raise(object);
  object->SetActive(true);
  _got.Raise(object);
  return object;
}

void SceneObjectPool::Release(Ref<SceneObject> element) {
  if (_pooledObjects.Contains(element)) return LogOf("Pool").Error("released twice", element);
  _released.Raise(element);
  // With _maxSize 2 and two idle objects, a third one is destroyed instead of kept.
  if (CountInactive() >= _maxSize) {
    Destroy(element);
    _destroyed.Raise(element);
    return;
  }
  element->SetActive(false);
  element->SetParent(_poolContainer);
  _pooledObjects.push_back(element);
}

void SceneObjectPool::Clear() {
  // The list is emptied before the loop, so a hook that calls back into the pool does not change
  // what is being walked through.
  for (auto& object : std::exchange(_pooledObjects, {})) {
    Destroy(object);
    _destroyed.Raise(object);
  }
  countAll = 0;
}

void UiRectPool::InitializeDictionary() {
  // Later calls do nothing, so entries are read once.
  if (std::exchange(_isInitialized, true)) return;
  _pools.Clear();
  for (auto& entry : _poolObjects) {
    if (_pools.Has(entry.ID)) throw InvalidArgument("two pools have the id \"" + entry.ID + "\"");
    _pools.Set(entry.ID, {entry, {}});
  }
}

Ref<SceneObject> UiRectPool::Get(const std::string& id) {
  auto pool = _pools.Find(id);
  if (!pool) throw MissingKey("there is no pool \"" + id + "\"");
  // New copies are placed under this component's own object. HardCap is not checked here: it
  // limits the idle rects, not those in use.
  auto rect = pool->idle.empty() ? CopyInactive(pool->entry.ObjectTemplate, object) : pool->idle.back();
  if (!pool->idle.empty()) pool->idle.pop_back();
  rect->SetActive(true);
  return rect;
}

void UiRectPool::Release(const std::string& id, Ref<SceneObject> rect) {
  auto pool = _pools.Find(id);
  if (!pool) throw MissingKey("there is no pool \"" + id + "\"");
  // Checked before the cap, since otherwise a full pool would destroy a rect that it still lists
  // as idle.
  if (pool->idle.Contains(rect)) throw InvalidOperation("a rect is released twice to \"" + id + "\"");
  // With HardCap 3, the fourth idle rect is destroyed. With 0 nothing is ever kept.
  if (pool->idle.Count() >= pool->entry.HardCap) return Destroy(rect);
  rect->SetActive(false);
  // Brings the rect back from wherever its user had placed it.
  rect->SetParent(object);
  pool->idle.push_back(rect);
}

}  // namespace Core::Utility
