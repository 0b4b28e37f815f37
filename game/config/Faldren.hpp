#pragma once
#include "game/config/RemoteConfigAsset.hpp"
#include "game/foundation/Module.hpp"
#include "game/foundation/crodle/Crodle.hpp"

namespace PellucorGames::FaldrenModule {

using Jorbitt::InitializationResult;
using Jorbitt::ResultCallback;

// Where remote values come from. A value has the asked type, or is absent.
struct IRemoteSettingsService {
  virtual ~IRemoteSettingsService() = default;
  virtual void Initialize() = 0;
  virtual bool Ready() const = 0;
  virtual Value GetValue(const Type& type, const std::string& key) = 0;
  virtual void WhenReady(ResultCallback callback) = 0;
};

class FaldrenConfig : public Jorbitt::OfflineModuleConfig {
 public:
  std::string defaultProvider = "FirebaseRemoteConfigService";
  OrderedMap<std::string, std::string> settingProviderMap;  // key to provider name
  List<std::string> configList;                             // names of the assets

  COMPONENT(FaldrenConfig, Jorbitt::OfflineModuleConfig)
};

namespace FaldrenUtility {
// As the cache and the providers hold it: enums as whole numbers, records as JSON.
Value ExtractValue(const Thing& asset, const Member& field, RemoteSettingAttribute::Parser parser);
}  // namespace FaldrenUtility

class FaldrenDebugger;

// Turns marked fields of configuration assets into remotely set ones, and remembers their last values for the next
// start of the same application version.
class Faldren : public Jorbitt::Module<Faldren, FaldrenConfig, FaldrenDebugger> {
 public:
  // The first thing before the first scene: what others register later must find the cache of this version.
  static void PreInitialize();
  static void RegisterService(const std::string& name, IRemoteSettingsService& service);
  static void RegisterConfig(Ref<Shared> asset);
  static const List<Ref<Shared>>& ConfigList() { return configList; }
  static inline OrderedMap<std::string, IRemoteSettingsService*> Services;

  OrderedMap<std::string, Value> DefaultRemoteVariables;
  static CrodleModule::StoredValues CachedVariables();

 protected:
  void OnInitialize(ResultCallback setResult) override;

 private:
  struct Setting {
    Ref<Shared> asset;
    const Member* field;
    const RemoteSettingAttribute* mark;
    std::string key;  // also in the cache
  };
  static CrodleModule::Crodle& Store();
  void InitializeConfig(Ref<Shared> asset);
  static void LoadOrCreateCache(const Setting& setting);
  static IRemoteSettingsService* ProviderOf(const Setting& setting, std::string& name);

  void SetReady(InitializationResult result, Jorbitt::FailureReason reason);
  void InitializeServices();
  void AllServicesInitialized();
  static void Sync(const Setting& setting, bool isLate);
  static void SyncOffline(const Setting& setting);
  static void SyncValue(const Setting& setting, const Value& value);

  static inline List<Ref<Shared>> configList;
  List<Setting> settings;
  ResultCallback setResult;
  int answered = 0;

  friend class FaldrenDebugger;
};

class FaldrenDebugger : public Jorbitt::ModuleDebugger<FaldrenDebugger, Faldren, FaldrenConfig> {
 protected:
  void InitializeRequiredParameters() override;
  void InitializeOptionalParameters() override;
};

}  // namespace PellucorGames::FaldrenModule
