#pragma once
#include "engine/time/Date.hpp"
#include "game/foundation/InitializationResult.hpp"
#include "services/network/Reachability.hpp"

namespace PellucorGames::Jorbitt {

// What modules, services and bridges share: one start, its state and times, those who wait for it, and its log lines.
class Readiness : public Shared, public IAsyncInitialize, public IInitializeHandler {
 public:
  Subject<InitializationResult>& State() override { return state; }
  Jorbitt::FailureReason FailureReason() const override { return failureReason; }
  void SetFailureReason(Jorbitt::FailureReason reason) { failureReason = reason; }
  double InitializationDuration() const override { return (endTime - startTime).TotalSeconds(); }
  bool Ready() const { return state.Value() == InitializationResult::Initialized; }

  void Initialize();
  void WhenReady(ResultCallback callback) override;
  // Only success counts: a failure leaves the callback in place for a later start.
  void WhenInitialized(std::function<void()> callback);
  // Also handed to the start work, which reports its outcome through it.
  void SetState(InitializationResult result);

 protected:
  // The start work of the concrete class; reports at once or later.
  virtual void OnInitialize(ResultCallback setResult) = 0;
  // Whether the start work may begin; if not, the reason has been told.
  virtual bool MayStart() { return true; }
  virtual const char* LatePrefix(const char* prefix) const { return (void)prefix, ""; }

  void Fail(Jorbitt::FailureReason reason);
  // Goes on once the other has answered, whatever the answer. The log tells if it has to wait.
  void After(Readiness& other, std::function<void()> goOn);

 private:
  // Does a part of the start. A fault in it is an outcome, too.
  void Work(const std::function<void()>& part);
  void LogFailure();

  Subject<InitializationResult> state{InitializationResult::NotInitialized};
  Event<InitializationResult> stateEvent;
  Jorbitt::FailureReason failureReason = Jorbitt::FailureReason::Unknown;
  Date startTime, endTime;
};

// One that needs the network: started offline it fails, and starts again by itself when the device is back online.
class NetworkedReadiness : public Readiness {
 public:
  // Set once it has been started again after the network came back.
  bool LateInitialized() const { return isLate; }
  void SetLateInitialized(bool on) { isLate = on; }

 protected:
  void WaitForNetwork();
  const char* LatePrefix(const char* prefix) const override { return isLate ? prefix : ""; }

 private:
  void OnNetworkReachabilityChanged(bool init, Reachability reachability);

  bool isLate = false;
};

}  // namespace PellucorGames::Jorbitt
