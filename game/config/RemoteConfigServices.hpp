/*
 * Puts Firebase and Admost behind one interface, so that a config asset can read its values from
 * either. The shared base registers the provider under its name, passes the interface's calls on
 * to the general service code, and looks up the module's defaults. A provider is registered by
 * Inject, started by Initialize, and then asked through GetValue; OnInitialize is where the two
 * differ.
 */
#pragma once
#include <atomic>

#include "game/config/Faldren.hpp"
#include "game/foundation/Service.hpp"

namespace PellucorGames::FaldrenModule::Services {

// What both providers share: their place in the module.
template <class T>
class RemoteSettingsService : public Jorbitt::Service<T, Faldren, FaldrenConfig, FaldrenDebugger>,
                              public IRemoteSettingsService {
 public:
  // Goes through the instance because the name it registers under is virtual.
  static void Inject() { T::Instance().RegisterToModule(); }
  void RegisterToModule() override { Faldren::RegisterService(Name(), *this); }
  // This and the next two join the interface to the service base. The base must be named in full,
  // since a plain call would find the override itself and recurse without end.
  void Initialize() override { Jorbitt::ServiceBase::Initialize(); }
  bool Ready() const override { return Jorbitt::ServiceBase::Ready(); }
  void WhenReady(ResultCallback callback) override { Jorbitt::ServiceBase::WhenReady(std::move(callback)); }

 protected:
  // The key in the module's registry; the Firebase service can also use it as its timeout context,
  // so it should be unique among the services.
  virtual std::string Name() const = 0;
  // The module's default for the key; none is logged at the given level.
  const Value* DefaultOf(const std::string& key, LogLevel level) {
    // Null when the module has no such key; the callers must check before they read it.
    auto found = Faldren::Instance().DefaultRemoteVariables.Find(key);
    if (!found) LogOf(*this).Write(level, key + " isn't in defaultValues dictionary. Returning \"default\"...");
    return found;
  }
};

class FirebaseRemoteConfigServiceConfig : public Shared {
 public:
  // Milliseconds.
  bool CustomConfigSettings = true;
  uint64_t fetchTimeout = 5000, minimumFetchInterval = 42;
  bool CustomFetchCacheDuration = true;
  uint64_t fetchCacheDuration = 5000;
  // With all three off, the timeout uses the common context and runs only while the SDK is
  // awaited. The second starts it even if the SDK is ready, the third lets it run on until the
  // fetch is done.
  bool CustomInitializationTimeoutContext = false, StartTimeoutBeforeFirebaseSdkReady = false,
       StopTimeoutAfterFetchingComplete = false;

  COMPONENT(FirebaseRemoteConfigServiceConfig, Shared)
};

class FirebaseRemoteConfigService : public RemoteSettingsService<FirebaseRemoteConfigService> {
 public:
  std::string LoggerName() const override { return "Faldren-Firebase"; }
  Value GetValue(const Type& type, const std::string& key) override;

 protected:
  std::string Name() const override { return "FirebaseRemoteConfigService"; }
  void OnInitialize(ResultCallback setResult) override;

 private:
  void AbortInitialization(Jorbitt::FailureReason reason);
  std::string Context() const;
  void BeginTimeout();
  void EndTimeout();
  void OnFirebaseReady(InitializationResult result);
  Routine ConfigureFirebase();

  // The first is true between BeginTimeout and EndTimeout. GetValue asks Firebase only while the
  // third is set and the second is not.
  bool _timeoutStarted = false, _abortActivation = false, _firebaseDefaultConfigReady = false;
  // Kept because the result is known only later, in the bridge's callback or at the end of the
  // coroutine.
  ResultCallback _initResult;
  // Read by the coroutine long after OnInitialize has returned. If it cannot be loaded, the start
  // ends before anything else reads it.
  Ref<FirebaseRemoteConfigServiceConfig> _config;
};

class AdmostRemoteConfigServiceConfig : public Shared {
 public:
  bool UseTestConfigOnEditor = false;

  COMPONENT(AdmostRemoteConfigServiceConfig, Shared)
};

class AdmostRemoteConfigService : public RemoteSettingsService<AdmostRemoteConfigService> {
 public:
  std::string LoggerName() const override { return "Faldren-Admost"; }
  Value GetValue(const Type& type, const std::string& key) override;

 protected:
  std::string Name() const override { return "AdmostRemoteConfigService"; }
  void OnInitialize(ResultCallback setResult) override;

 private:
  // Kept for the bridge's callback, which may come after OnInitialize has returned.
  ResultCallback _initResult;
};

using AdmostRemoteConfigAsset = RemoteConfigAsset<AdmostRemoteConfigService>;

}  // namespace PellucorGames::FaldrenModule::Services
