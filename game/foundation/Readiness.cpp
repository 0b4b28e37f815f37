/*
 * Runs the start of a module or service through its states and tells those who wait for it.
 * Initialize asks MayStart, then runs the start work, which reports through SetState at once or
 * later. SetState notes the time, logs, stores the state and only then raises the event that
 * waiting callbacks hang on. A start that failed for lack of network is reset and run again once
 * the device is online.
 */
#include "game/foundation/Readiness.hpp"

#include "engine/data/Format.hpp"
#include "game/foundation/InternetConnectionManager.hpp"
#include "game/foundation/TimeoutManager.hpp"

namespace PellucorGames::Jorbitt {

void Readiness::Initialize() {
  // A failed start is refused as well, until the state is set back to NotInitialized.
  if (state.Value() != InitializationResult::NotInitialized)
    return LogOf(*this).Error("Initialization already started or done!");
  failureReason = Jorbitt::FailureReason::Unknown;
  SetState(InitializationResult::Initializing);
  // Both the same, so the duration reads 0 until an outcome moves endTime.
  startTime = endTime = Date::UtcNow();
  if (!MayStart()) return;
  LogOf(*this).Info(std::string(LatePrefix("Late")) + "Initializing...");
  Ref<Readiness> self(this);
  // The callback holds a reference to this object, so it stays alive until a late result arrives.
  Work([&] { OnInitialize([self](InitializationResult result) { self->SetState(result); }); });
}

// Others wait for an outcome.
void Readiness::Work(const std::function<void()>& part) {
  // An outcome that was reported before the fault is kept.
  if (!Guarded("start of a module", part) && !IsSettled(state.Value()))
    SetState(InitializationResult::FailedToInitialize);
}

void Readiness::Fail(Jorbitt::FailureReason reason) {
  failureReason = reason;
  SetState(InitializationResult::FailedToInitialize);
}

void Readiness::After(Readiness& other, std::function<void()> goOn) {
  // The part after the last colon: "A::B" gives "B". Without a colon rfind gives npos, npos + 1 is
  // 0, and the whole name stays.
  auto nameOf = [](const Readiness& one) {
    auto name = one.TypeName();
    return name.substr(name.rfind(':') + 1);
  };
  if (!other.Ready())
    LogOf(*this).WarnFormat("{0} is required for {1}. Will continue after {0} initialization", nameOf(other),
                            nameOf(*this));
  // If the other is settled already, the work runs right here.
  other.WhenReady([this, goOn](InitializationResult) { Work(goOn); });
}

void Readiness::SetState(InitializationResult result) {
  if (IsSettled(result)) endTime = Date::UtcNow();
  if (result == InitializationResult::Initialized)
    LogOf(*this).InfoFormat("{0}Initialization completed in {1} seconds.", std::string(LatePrefix("Late ")),
                            InitializationDuration());
  else if (result == InitializationResult::FailedToInitialize) LogFailure();
  // Stored before the event is raised, because the callbacks of WhenInitialized ask Ready() and
  // not the event's value.
  state.SetValue(result);
  stateEvent.RaiseGuarded(state.Value());
}

void Readiness::LogFailure() {
  auto text = Format("{0}Initialization failed with reason: {1}. It took {2} seconds.",
                     std::string(LatePrefix("Late ")), failureReason, InitializationDuration());
  // Somebody has decided it so, perhaps the player.
  if (failureReason == Jorbitt::FailureReason::Disabled) LogOf(*this).Warn(text);
  else LogOf(*this).Error(text);
}

void Readiness::WhenReady(ResultCallback callback) {
  // Success and failure both count as settled, so the callback is also called at once after a
  // failure.
  if (IsSettled(state.Value())) {
    if (callback) callback(state.Value());
    return;
  }
  // The number is known only after Add returns, so the lambda shares a place that is filled in
  // then and uses it to remove itself.
  auto token = std::make_shared<int>();
  *token = stateEvent.Add(NoOwner, [this, callback, token](InitializationResult result) {
    // Initializing passes through here too and must not use up the callback.
    if (!IsSettled(result)) return;
    if (callback) callback(result);
    stateEvent.Remove(*token);
  });
}

void Readiness::WhenInitialized(std::function<void()> callback) {
  if (Ready()) {
    if (callback) callback();
    return;
  }
  auto token = std::make_shared<int>();
  *token = stateEvent.Add(NoOwner, [this, callback, token] {
    if (!Ready()) return;
    if (callback) callback();
    stateEvent.Remove(*token);
  });
}

void NetworkedReadiness::WaitForNetwork() {
  // Those in WhenReady hear of this failure now. Those in WhenInitialized stay for the second
  // start.
  Fail(Jorbitt::FailureReason::NoInternet);
  InternetConnectionManager::NetworkReachability.Subscribe(this, &NetworkedReadiness::OnNetworkReachabilityChanged);
}

void NetworkedReadiness::OnNetworkReachabilityChanged(bool init, Reachability reachability) {
  if (init || reachability == Reachability::NotReachable) return;
  // One subscription serves one retry. If the network is gone again by then, MayStart can
  // subscribe anew.
  InternetConnectionManager::NetworkReachability.Unsubscribe(this, &NetworkedReadiness::OnNetworkReachabilityChanged);
  SetFailureReason(Jorbitt::FailureReason::Unknown);
  // Without this, Initialize would refuse to run.
  SetState(InitializationResult::NotInitialized);
  // Set before the restart, so that its log lines carry the prefix.
  isLate = true;
  // The limit of the first start is over: who starts now gets a whole one.
  auto timeouts = TimeoutManager::Instance();
  if (timeouts->HasTimedOut(TimeoutManager::InitializationContext))
    timeouts->CreateContext(TimeoutManager::InitializationContext, TimeoutManager::DefaultTimeout);
  Initialize();
}

}  // namespace PellucorGames::Jorbitt
