#pragma once
#include "game/analytics/Nimbrel.hpp"
#include "game/foundation/Service.hpp"

namespace PellucorGames::NimbrelModule::Services {

using Jorbitt::InitializationResult;
using Jorbitt::ResultCallback;

// What the module's services share: their place in it. I is the interface by which callers find them.
template <class T, class I>
class AnalyticsService : public Jorbitt::Service<T, Nimbrel, NimbrelConfig, NimbrelDebugger>, public I {
 public:
  // Before the first scene.
  static void Inject() { T::Instance().RegisterToModule(); }
  void RegisterToModule() override { Nimbrel::RegisterService(*this); }
  void Initialize() override { Jorbitt::ServiceBase::Initialize(); }
  bool Ready() const override { return Jorbitt::ServiceBase::Ready(); }
  void WhenReady(ResultCallback callback) override { Jorbitt::ServiceBase::WhenReady(std::move(callback)); }

 protected:
  // Starts when the SDK's bridge has. One that is too late for the others' start, or comes back after a failure, counts
  // all the same.
  template <class B>
  void StartWith(B& bridge, ResultCallback setResult) {
    constexpr auto Limit = Jorbitt::TimeoutManager::InitializationContext;
    if (!bridge.Ready()) this->StartTimeout(Limit, true);
    // Nobody on the splash screen waits for what has failed already.
    bridge.WhenReady([this, setResult](InitializationResult result) {
      this->StopTimeout(Limit);
      if (result != InitializationResult::FailedToInitialize) return;
      this->SetFailureReason(Jorbitt::FailureReason::ThirdParty);
      setResult(result);
    });
    bridge.WhenInitialized([setResult] { setResult(InitializationResult::Initialized); });
  }
};

}  // namespace PellucorGames::NimbrelModule::Services
