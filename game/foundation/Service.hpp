#pragma once
#include "game/foundation/InternetConnectionManager.hpp"
#include "game/foundation/Module.hpp"
#include "game/foundation/TimeoutManager.hpp"

namespace PellucorGames::Jorbitt {

// What does not depend on the service's own types.
class ServiceBase : public Readiness {
 public:
  bool AbortInitializationOnTimeout = true;

  // Registers itself with its module.
  virtual void RegisterToModule() = 0;

  // With a name, the log tells that the call waits and that it was made.
  void WhenInitialized(std::function<void()> callback, const std::string& methodName);
  using Readiness::WhenInitialized;

  // Bounds the start by a named limit, which all that use the name share.
  void StartTimeout(const std::string& context, bool abortInitializationOnTimeout);
  void StopTimeout(const std::string& context);

 private:
  void OnTimeout();
};

// A provider behind a module: wraps one outside SDK. The base is that of all services of such a module.
template <class T, class M, class C, class D, class B = ServiceBase>
class Service : public B {
 public:
  static T& Instance() {
    static const Ref<T> instance = New<T>();
    return *instance;
  }
  static M& Module() { return M::Instance(); }
  static Ref<C> ModuleConfig() { return M::Config(); }
};

// Starts an outside SDK that stands on its own. It always needs the internet.
template <class T>
class SDKBridge : public NetworkedReadiness {
 public:
  static T& Instance() {
    static const Ref<T> instance = New<T>();
    return *instance;
  }
  // The start-up hook.
  static void Inject() { Instance().Initialize(); }

 protected:
  bool MayStart() override {
    if (InternetConnectionManager::IsReachable()) return true;
    LogOf(*this).Error("App is offline, will initialize again after being online.");
    WaitForNetwork();
    return false;
  }
};

}  // namespace PellucorGames::Jorbitt
