/*
 * Starts two providers of remote values and answers lookups by key and type. Each loads its
 * config, waits for its SDK bridge under a timeout if the bridge isn't ready yet, and reports
 * through the callback kept in _initResult. The Firebase service then runs a coroutine that
 * applies settings and defaults, fetches and activates, and two flags tell GetValue whether the
 * client may be asked yet. The Admost service has no such steps: it passes the module's default
 * along with each lookup. Both take those defaults from DefaultOf.
 */
#include "game/config/RemoteConfigServices.hpp"

#include "game/consent/SdkBridges.hpp"
#include "services/admost/Admost.hpp"
#include "services/firebase/RemoteConfig.hpp"

namespace PellucorGames::FaldrenModule::Services {

FIELDS(FirebaseRemoteConfigServiceConfig, CustomConfigSettings, fetchTimeout, minimumFetchInterval,
       CustomFetchCacheDuration, fetchCacheDuration, CustomInitializationTimeoutContext,
       StartTimeoutBeforeFirebaseSdkReady, StopTimeoutAfterFetchingComplete)
FIELDS(AdmostRemoteConfigServiceConfig, UseTestConfigOnEditor)

using Jorbitt::FailureReason;
using Jorbitt::TimeoutManager;
using Startup::AdmostBridge;
using Startup::FirebaseBridge;

namespace {
FirebaseRemoteConfigClient& Client() { return FirebaseRemoteConfigClient::Instance(); }
}  // namespace

// Firebase.

std::string FirebaseRemoteConfigService::Context() const {
  // Worked out anew for the start and the stop of the timeout, which must name the same context;
  // _config therefore has to stay the same between them.
  return _config->CustomInitializationTimeoutContext ? Name() : TimeoutManager::InitializationContext;
}
void FirebaseRemoteConfigService::BeginTimeout() {
  // Remembered so that EndTimeout stops only what was really started.
  _timeoutStarted = true;
  StartTimeout(Context(), true);
}
void FirebaseRemoteConfigService::EndTimeout() {
  // Clears the flag while testing it. The paths through OnFirebaseReady and ConfigureFirebase may
  // call this more than once, and only the first call after a start has an effect.
  if (std::exchange(_timeoutStarted, false)) StopTimeout(Context());
}

void FirebaseRemoteConfigService::AbortInitialization(Jorbitt::FailureReason reason) {
  // The reason is set before the result goes out, so whoever receives the failure can already read
  // it.
  SetFailureReason(reason);
  // From now on GetValue answers from the module's defaults, even if Firebase had accepted its own
  // before the failure.
  _abortActivation = true;
  _initResult(InitializationResult::FailedToInitialize);
}

void FirebaseRemoteConfigService::OnInitialize(ResultCallback setResult) {
  _initResult = std::move(setResult);
  _config = Jorbitt::ConfigUtility::LoadConfig<FirebaseRemoteConfigServiceConfig>();
  if (!_config) {
    LogOf(*this).Error("Config is null");
    return AbortInitialization(FailureReason::InvalidConfig);
  }
  // With this flag the timeout starts even when the SDK is ready already. Without it, the timeout
  // starts only if there is something to wait for, and a ready SDK leads to OnFirebaseReady with
  // no timeout running.
  if (_config->StartTimeoutBeforeFirebaseSdkReady) BeginTimeout();
  if (FirebaseBridge::Instance().Ready()) return OnFirebaseReady(InitializationResult::Initialized);
  if (!_config->StartTimeoutBeforeFirebaseSdkReady) BeginTimeout();
  FirebaseBridge::Instance().WhenReady([this](InitializationResult result) { OnFirebaseReady(result); });
}

void FirebaseRemoteConfigService::OnFirebaseReady(InitializationResult result) {
  // Unless the flag extends it over the fetch, the timeout covers just the wait for the SDK.
  if (!_config->StopTimeoutAfterFetchingComplete) EndTimeout();
  if (result == InitializationResult::Initialized) {
    Routines::Start(ConfigureFirebase());
  } else {
    // Needed when the flag above kept the timeout running; otherwise it was stopped already and
    // this does nothing.
    EndTimeout();
    LogOf(*this).Error("Firebase is failed to initialize");
    AbortInitialization(FailureReason::ThirdParty);
  }
}

Routine FirebaseRemoteConfigService::ConfigureFirebase() {
  // Names the operation under way, so that the handlers below can log which one failed.
  std::string step = "ConfigureFirebase";
  auto& log = LogOf(*this);
  try {
    if (_config->CustomConfigSettings) {
      step = "SetConfigSettings";
      log.Debug("Set config settings");
      co_await Client().SetConfigSettingsAsync(_config->fetchTimeout, _config->minimumFetchInterval);
    }
    step = "SetDefaults";
    log.Debug("Set defaults");
    auto defaults = Client().SetDefaultsAsync(Faldren::Instance().DefaultRemoteVariables);
    co_await Until{[defaults] { return defaults.IsDone(); }};  // whatever its outcome
    // Opens GetValue to the Firebase client before the fetch is done; until the activation it can
    // answer from the defaults just set.
    _firebaseDefaultConfigReady = true;

    step = "Fetch";
    log.Debug("Fetch configurations");
    co_await Client().FetchAsync(_config->CustomFetchCacheDuration ? std::optional(_config->fetchCacheDuration)
                                                                   : std::nullopt);
    // Stops a timeout that was extended over the fetch. The activation isn't part of it and has a
    // limit of its own.
    EndTimeout();
    step = "ActivateFirebase";
    log.Debug("Activate configurations");
    // It may stay without an answer, too.
    co_await WithTimeout(Client().ActivateAsync(), TimeoutManager::DefaultTimeout);
    co_return _initResult(InitializationResult::Initialized);
  } catch (const FirebaseException& fault) {
    log.Fatal(Format("Error occured while {0}. Error code: {1} {2}", step, fault.ErrorCode, std::string(fault.what())),
              fault);
  } catch (const std::exception& fault) {
    log.Fatal("Error occured while " + step + ". ", fault);
  }
  // Reached only after an exception, as success returns inside the try block. A failed fetch
  // therefore fails the whole start, though the defaults were set.
  EndTimeout();
  AbortInitialization(FailureReason::ThirdParty);
}

Value FirebaseRemoteConfigService::GetValue(const Type& type, const std::string& key) {
  // Before the defaults are in place, or after a failed start, the client isn't asked. A key
  // without a default then gives an empty Value.
  if (!_firebaseDefaultConfigReady || _abortActivation) {
    auto found = DefaultOf(key, LogLevel::Warn);
    return found ? *found : Value();
  }
  auto value = Client().GetValue(key);
  switch (type.kind) {
    case Kind::Bool: return value.BooleanValue();
    case Kind::Int32: {
      int64_t number = value.LongValue();
      // The cast back shows whether the number fits: 42 stays 42, but 2147483648 turns into
      // -2147483648, differs, and is refused instead of being cut.
      if (number != static_cast<int32_t>(number)) throw OutOfRange(key + " is too large: " + value.text);
      return static_cast<int32_t>(number);
    }
    case Kind::Int64:
    case Kind::Enum: return value.LongValue();
    case Kind::Float: return static_cast<float>(value.DoubleValue());
    case Kind::Double: return value.DoubleValue();
    default: return value.StringValue();
  }
}

// Admost.

void AdmostRemoteConfigService::OnInitialize(ResultCallback setResult) {
  _initResult = std::move(setResult);
  // A missing config ends the start here, before any timeout has begun.
  if (!Jorbitt::ConfigUtility::LoadConfig<AdmostRemoteConfigServiceConfig>()) {
    SetFailureReason(FailureReason::InvalidConfig);
    return _initResult(InitializationResult::FailedToInitialize);
  }
  auto& bridge = AdmostBridge::Instance();
  // A bridge that is ready needs neither a wait nor a timeout.
  if (bridge.Ready()) return _initResult(InitializationResult::Initialized);
  StartTimeout(TimeoutManager::InitializationContext, true);
  bridge.WhenReady([this](InitializationResult result) {
    // Stopped first and for either outcome, so the timeout cannot outlast the reported result.
    StopTimeout(TimeoutManager::InitializationContext);
    if (result == InitializationResult::FailedToInitialize) SetFailureReason(FailureReason::ThirdParty);
    _initResult(result);
  });
}

Value AdmostRemoteConfigService::GetValue(const Type& type, const std::string& key) {
  // Looked up first because each Admost call below takes a fallback. A key without a default is
  // never asked for and gives an empty Value, even if Admost has one.
  auto found = DefaultOf(key, LogLevel::Error);
  if (!found) return {};
  constexpr bool IsTest = false;  // only inside the engine's editor
  auto& admost = Admost::Instance();
  switch (type.kind) {
    case Kind::Enum: return static_cast<int32_t>(admost.GetLong(key, found->Get<int32_t>(), IsTest));
    case Kind::Bool: return admost.GetBoolean(key, found->Get<bool>(), IsTest);
    case Kind::Int32: return static_cast<int32_t>(admost.GetLong(key, found->Get<int32_t>(), IsTest));
    case Kind::Int64: return admost.GetLong(key, found->Get<int64_t>(), IsTest);
    case Kind::Float: return static_cast<float>(admost.GetDouble(key, found->Get<float>(), IsTest));
    case Kind::Double: return admost.GetDouble(key, found->Get<double>(), IsTest);
    // Other kinds travel as text, so the default is turned into text as well, whatever it holds.
    default: return admost.GetString(key, found->ToText(), IsTest);
  }
}

}  // namespace PellucorGames::FaldrenModule::Services
