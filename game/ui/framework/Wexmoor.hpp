#pragma once
#include "game/foundation/Singletons.hpp"
#include "game/ui/framework/Controller.hpp"

namespace PellucorGames::WexmoorCore {

// Finds the asset of a screen, which is the template for its copies.
struct IUiLoader {
  virtual ~IUiLoader() = default;
  virtual Ref<Controller> Load(const std::string& name) = 0;
  virtual void LoadAsync(const std::string& name, std::function<void(Ref<Controller>)> onLoad) = 0;
};

// From the folder Wexmoor/.
struct ResourcesUiLoader : IUiLoader {
  Ref<Controller> Load(const std::string& name) override;
  void LoadAsync(const std::string& name, std::function<void(Ref<Controller>)> onLoad) override;
};

// By address; it cannot load at once.
struct AddressUiLoader : IUiLoader {
  Ref<Controller> Load(const std::string& name) override;
  void LoadAsync(const std::string& name, std::function<void(Ref<Controller>)> onLoad) override;
};

struct IObjectManager {
  virtual ~IObjectManager() = default;
  virtual Ref<Controller> Spawn(Ref<Controller> source, Ref<SceneObject> uiRoot) = 0;
  virtual void Dispose(Ref<Thing> instance) = 0;
};

struct SimpleObjectManager : IObjectManager {
  Ref<Controller> Spawn(Ref<Controller> source, Ref<SceneObject> uiRoot) override;
  void Dispose(Ref<Thing> instance) override;
};

// The root of all screens: makes them from their assets, finds them again by name, and removes them.
class Wexmoor : public Jorbitt::SingletonBehaviour<Wexmoor> {
 public:
  static constexpr const char* UIRootTag = "UIRoot";

  // None of the assigned ones: the defaults.
  std::unique_ptr<IObjectManager> manager;
  std::unique_ptr<IUiLoader> loader;

  // The default parent of screens; without one in the scene it is a fault.
  Ref<SceneObject> UiRoot();

  void Register(const std::string& name, Ref<Controller> controller) { activeControllers[name].push_back(controller); }
  bool IsAny() const { return activeControllers.Count() > 0; }
  bool IsAny(const std::string& name) const { return activeControllers.Has(name); }
  template <class T>
  bool IsAny() const {
    return IsAny(NameOf<T>({}));
  }

  // A screen's name is its class name unless another asset is named. None: logged.
  template <class T>
  Ref<T> Mount(const std::string& name = {}, Ref<SceneObject> root = nullptr) {
    return MountAny(NameOf<T>(name), NameOf<T>({}), root, IsA<T>).template As<T>();
  }
  // The one that is there already, moved below the root, or a new one.
  template <class T>
  Ref<T> MountSingle(const std::string& name = {}, Ref<SceneObject> root = nullptr) {
    if (auto found = FindFirst<T>(NameOf<T>(name))) return found->object->SetParent(root ? root : UiRoot()), found;
    return Mount<T>(name, root);
  }
  template <class T>
  void MountAsync(const std::string& name, Ref<SceneObject> root, std::function<void(Ref<T>)> onLoad) {
    MountAnyAsync(NameOf<T>(name), root, IsA<T>, [onLoad](Ref<Controller> made) {
      if (onLoad) onLoad(made.As<T>());
    });
  }
  template <class T>
  void MountSingleAsync(Ref<SceneObject> root, std::function<void(Ref<T>)> onLoad) {
    auto found = FindFirst<T>();
    if (!found) return MountAsync<T>({}, root, onLoad);
    found->object->SetParent(root ? root : UiRoot());
    if (onLoad) onLoad(found);
  }

  template <class T>
  Ref<T> FindFirst(const std::string& name = {}) {
    return FindFirstAny(NameOf<T>(name), IsA<T>).template As<T>();
  }
  // One that is registered under two names comes twice.
  template <class T>
  List<Ref<T>> FindAll() {
    List<Ref<T>> result;
    for (auto& found : FindAllOf(IsA<T>)) result.push_back(found.template As<T>());
    return result;
  }

  // From the first list that holds it; it is destroyed in any case.
  void Unmount(Ref<Controller> controller);
  void Unmount(const std::string& name);
  // All of a kind, the latest first.
  template <class T>
  void Unmount() {
    auto all = FindAll<T>();
    for (int i = all.Count(); i-- > 0;)
      if (all[i]) Unmount(Ref<Controller>(all[i]));
  }

  void OnCreated() override {}

 protected:
  IUiLoader& Loader();

 private:
  using Test = bool (*)(const Ref<Controller>&);
  template <class T>
  static bool IsA(const Ref<Controller>& controller) {
    return static_cast<bool>(controller.As<T>());
  }
  template <class T>
  static std::string NameOf(const std::string& name) {
    return name.empty() ? Table::Of(typeid(T))->name : name;
  }
  Ref<Controller> MountAny(const std::string& name, const std::string& typeName, Ref<SceneObject> root, Test isWanted);
  void MountAnyAsync(const std::string& name, Ref<SceneObject> root, Test isWanted,
                     std::function<void(Ref<Controller>)> onLoad);
  Ref<Controller> Spawn(Ref<Controller> source, const std::string& name, const std::string& spawnName,
                        Ref<SceneObject> root);
  Ref<Controller> FindFirstAny(const std::string& name, Test isWanted);
  List<Ref<Controller>> FindAllOf(Test isWanted);
  void CleanNullified();
  IObjectManager& Manager();

  Ref<SceneObject> defaultRoot;
  OrderedMap<std::string, List<Ref<Controller>>> activeControllers;

  COMPONENT(Wexmoor, Jorbitt::SingletonBehaviour<Wexmoor>)
};

}  // namespace PellucorGames::WexmoorCore
