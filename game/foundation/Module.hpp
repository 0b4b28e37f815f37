#pragma once
#include "engine/assets/Assets.hpp"
#include "game/foundation/ModuleDebugger.hpp"
#include "game/foundation/Readiness.hpp"

namespace PellucorGames::Jorbitt {

// Base of every module's configuration asset.
class ModuleConfig : public Shared {
 public:
  bool AutoInitialize = false;
  bool enabled = true;  // listed by each module's own: some can be changed from outside

  bool Enabled() const { return enabled; }
  void SetEnabled(bool on) { enabled = on; }
  virtual bool InternetRequired() const = 0;

  COMPONENT(ModuleConfig, Shared)
};

// Of a module that starts without the internet too.
class OfflineModuleConfig : public ModuleConfig {
 public:
  bool InternetRequired() const override { return false; }

  COMPONENT(OfflineModuleConfig, ModuleConfig)
};

namespace ConfigUtility {
// "Config/" and the type's simple name. None if there is no such asset; then it is looked for again at the next call.
template <class C>
Ref<C> LoadConfig() {
  return Assets::Load<C>("Config/" + Table::Of(typeid(C))->name);
}
}  // namespace ConfigUtility

// What does not depend on the module's own types.
class ModuleBase : public NetworkedReadiness {
 public:
  virtual Ref<ModuleConfig> ConfigAsset() const = 0;

 protected:
  bool MayStart() override;
  // The start-up hook: shows the debug page, and starts the module if its configuration says so.
  void InjectInto(ModulePage& page);
};

// A service module: one instance for the run, a configuration asset named after its type, and a debug page.
template <class T, class C, class D>
class Module : public ModuleBase {
 public:
  static T& Instance() {
    static const Ref<T> instance = New<T>();
    return *instance;
  }
  static Ref<C> Config() { return ConfigUtility::LoadConfig<C>(); }
  Ref<ModuleConfig> ConfigAsset() const override { return Config(); }

  D& ModuleDebugger() { return D::Instance(); }
  void InitializeDebugger() { ModuleDebugger().Initialize(); }
  static void Inject() { Instance().InjectInto(D::Instance()); }
};

}  // namespace PellucorGames::Jorbitt
