/*
 * Loads screens by name, spawns them under a UI root and keeps the live ones in activeControllers,
 * a map from each name to the controllers mounted under it. Mounting goes from the loader to
 * Spawn, which also registers the new instance; unmounting takes it off the register and then
 * disposes of it. Loader and object manager are made on first use if none is there. Searches pass
 * over controllers that have been destroyed or are leaving.
 */
#include "game/ui/framework/Wexmoor.hpp"

#include "engine/assets/Assets.hpp"

namespace PellucorGames::WexmoorCore {

FIELDS(Wexmoor, defaultRoot)

namespace {

constexpr const char *DEFAULT_UI_FOLDER = "Wexmoor/", *LogTag = "Wexmoor";
constexpr const char* NullInstance = "Object reference is not set to an instance of an object: ";

Ref<Controller> ControllerOf(Ref<SceneObject> screen) { return screen ? screen->Get<Controller>() : nullptr; }

// It only fades away, and has been used: who opens the screen meanwhile gets a new one.
bool IsUsedUp(const Controller& controller) {
  auto view = controller.object->Get<View>();
  return controller.SetToUnmountOnClose && view && view->IsClosing;
}

}  // namespace

Ref<Controller> ResourcesUiLoader::Load(const std::string& name) {
  // A missing screen is told by the mount.
  if (Assets::Find(DEFAULT_UI_FOLDER + name, {".json"}).empty()) return nullptr;
  return ControllerOf(Assets::Load<SceneObject>(DEFAULT_UI_FOLDER + name));
}
void ResourcesUiLoader::LoadAsync(const std::string& name, std::function<void(Ref<Controller>)> onLoad) {
  // Only the start is put off: the load itself then runs in one go, and the callback never comes
  // inside the LoadAsync call.
  Later(NoOwner, 0, [this, name, onLoad] {
    if (onLoad) onLoad(Load(name));
  });
}

Ref<Controller> AddressUiLoader::Load(const std::string&) {
  // With this loader MountAny throws, so screens have to be mounted through MountAnyAsync.
  throw NotSupported("screens are only loaded later by address");
}
void AddressUiLoader::LoadAsync(const std::string& name, std::function<void(Ref<Controller>)> onLoad) {
  Assets::Locate(name, [onLoad](List<std::string> places) {
    // The first place found is taken. No place gives a null controller, which Spawn reports as not
    // loaded.
    if (onLoad) onLoad(places.empty() ? nullptr : ControllerOf(Assets::Load<SceneObject>(places[0])));
  });
}

Ref<Controller> SimpleObjectManager::Spawn(Ref<Controller> source, Ref<SceneObject> uiRoot) {
  return Copy(source, uiRoot);
}
void SimpleObjectManager::Dispose(Ref<Thing> instance) {
  if (!instance) return LogOf(LogTag).Error(std::string(NullInstance) + "instance is null");
  auto component = instance.As<Component>();
  if (component && !component->object)
    return LogOf(LogTag).Error(std::string(NullInstance) + "Component gameobject is null");
  // A component takes its whole object with it; destroying the component alone would leave the
  // screen's object in the scene.
  if (component) Destroy(component->object);
  else Destroy(instance);
}

IObjectManager& Wexmoor::Manager() {
  if (!manager) manager = std::make_unique<SimpleObjectManager>();
  return *manager;
}
IUiLoader& Wexmoor::Loader() {
  if (!loader) loader = std::make_unique<ResourcesUiLoader>();
  return *loader;
}

Ref<SceneObject> Wexmoor::UiRoot() {
  if (!defaultRoot) defaultRoot = FindByTag(UIRootTag);
  if (!defaultRoot)
    throw MissingReference("Default root is not assigned in Wexmoor and cannot find an object with \"UIRoot\" tag.");
  return defaultRoot;
}

Ref<Controller> Wexmoor::MountAny(const std::string& name, const std::string& typeName, Ref<SceneObject> root,
                                  Test isWanted) {
  auto source = Loader().Load(name);
  // A screen of an unwanted type is passed on as null and so ends in the same error as a missing
  // one.
  return Spawn(source && isWanted(source) ? source : nullptr, name, typeName, root);
}

void Wexmoor::MountAnyAsync(const std::string& name, Ref<SceneObject> root, Test isWanted,
                            std::function<void(Ref<Controller>)> onLoad) {
  Loader().LoadAsync(name, [self = Ref<Wexmoor>(this), name, root, isWanted, onLoad](Ref<Controller> source) {
    if (!self) return;
    // The callback comes only on success; a failed load or spawn is logged and the caller hears
    // nothing.
    if (auto made = self->Spawn(source && isWanted(source) ? source : nullptr, name, name, root)) onLoad(made);
  });
}

Ref<Controller> Wexmoor::Spawn(Ref<Controller> source, const std::string& name, const std::string& spawnName,
                               Ref<SceneObject> root) {
  if (!source) return LogOf(LogTag).Error(name + " cannot not be loaded."), nullptr;
  // UiRoot is asked only when no root was given, so its exception cannot occur otherwise.
  auto instance = Manager().Spawn(source, root ? root : UiRoot());
  if (!instance) return LogOf(LogTag).Error(spawnName + " cannot not be spawned."), nullptr;
  // A mounted screen stays hidden until its controller is opened.
  instance->object->SetActive(false);
  Register(name, instance);
  return instance;
}

void Wexmoor::Unmount(Ref<Controller> controller) {
  for (auto& [name, controllers] : activeControllers) {
    if (!controllers.Contains(controller)) continue;
    // A copy, because removing the entry destroys the key that name refers to. The map has then
    // changed under the loop, so the break must follow.
    auto place = name;
    auto& list = activeControllers[place];
    list.Remove(controller);
    if (list.empty()) activeControllers.Remove(place);
    break;
  }
  // Reached for a controller that was not registered as well, which is still disposed of.
  Manager().Dispose(controller);
}

void Wexmoor::Unmount(const std::string& name) {
  auto found = activeControllers.Find(name);
  if (!found) return;
  // Goes over a copy, as each Unmount takes its controller out of the registered list and the last
  // one removes the entry itself.
  for (auto& controller : List<Ref<Controller>>(*found)) Unmount(controller);
}

Ref<Controller> Wexmoor::FindFirstAny(const std::string& name, Test isWanted) {
  auto found = activeControllers.Find(name);
  if (!found) return nullptr;
  bool wereDestroyed = false;
  for (auto& controller : *found) {
    if (!controller || controller->IsLeaving()) wereDestroyed = true;
    else if (isWanted(controller) && !IsUsedUp(*controller)) return controller;
  }
  // Left until the loop is over, since the cleaning replaces the map being searched. An early
  // return with a match skips it, and the dead entries wait for a later search.
  if (wereDestroyed) CleanNullified();
  return nullptr;
}

List<Ref<Controller>> Wexmoor::FindAllOf(Test isWanted) {
  List<Ref<Controller>> result;
  bool wereDestroyed = false;
  for (auto& [name, controllers] : activeControllers)
    for (auto& controller : controllers) {
      if (!controller || controller->IsLeaving()) wereDestroyed = true;
      else if (isWanted(controller)) result.push_back(controller);
    }
  if (wereDestroyed) CleanNullified();
  return result;
}

void Wexmoor::CleanNullified() {
  OrderedMap<std::string, List<Ref<Controller>>> kept;
  for (auto& [name, controllers] : activeControllers)
    for (auto& controller : controllers)
      if (controller && !controller->IsLeaving()) kept[name].push_back(controller);
  activeControllers = std::move(kept);
}

}  // namespace PellucorGames::WexmoorCore
