#pragma once
#include <optional>
#include <string>

#include "engine/time/Date.hpp"
#include "engine/time/Tasks.hpp"

namespace PellucorGames::Jorbitt::Utilities {

// The game's clock: once a time server has answered, its time and what has passed since, whatever the device's clock
// does.
namespace DateTimeUtility {

Date UtcNow();
Date Now();
bool Synced();
// One request, on a worker.
Task<Nothing> SetNetworkTimeAsync();
// At the earliest point of the start. Nothing waits for the answer.
void Start();

// Off in scripted runs.
inline bool usesNetwork = false;

// The time that a reply bears; none if it is too short or empty.
std::optional<Date> ReadReply(std::string_view reply);
void Synchronise(const Date& networkTime, double requestedAt);

}  // namespace DateTimeUtility

}  // namespace PellucorGames::Jorbitt::Utilities
