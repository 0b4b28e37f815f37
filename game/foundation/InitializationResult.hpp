#pragma once
#include <functional>

#include "engine/core/Event.hpp"

// The state of everything that starts asynchronously, and how to wait for it.
namespace PellucorGames::Jorbitt {

enum class InitializationResult : int32_t {
  Initialized = 0,
  FailedToInitialize = 1,
  Initializing = 2,
  NotInitialized = 3
};

enum class FailureReason : int32_t {
  Unknown = 0,
  Disabled = 1,
  Timeout = 2,
  ThirdParty = 3,
  NoInternet = 4,
  InvalidConfig = 5,
  InEditor = 6,
  NoService = 7
};

constexpr bool IsSettled(InitializationResult result) {
  return result == InitializationResult::Initialized || result == InitializationResult::FailedToInitialize;
}

using ResultCallback = std::function<void(InitializationResult)>;

struct IAsyncInitialize {
  virtual ~IAsyncInitialize() = default;
  // The callback gets the settled result, at once or later.
  virtual void WhenReady(ResultCallback callback) = 0;
};

struct IInitializeHandler {
  virtual ~IInitializeHandler() = default;
  virtual Subject<InitializationResult>& State() = 0;
  virtual PellucorGames::Jorbitt::FailureReason FailureReason() const = 0;
  virtual double InitializationDuration() const = 0;  // seconds
};

// Of modules whose start waits for an answer from the player.
struct IUserResponseHandler {
  virtual ~IUserResponseHandler() = default;
  virtual double UserResponseDuration() const = 0;  // seconds
};

}  // namespace PellucorGames::Jorbitt
