#pragma once
#include <optional>

// How the phone is connected, as the platform reports it.
enum class Reachability { NotReachable, CarrierData, LocalNetwork };

namespace Network {

Reachability PlatformReachability();
// For tests and the debug panel; none follows the machine.
inline std::optional<Reachability> forcedReachability;

}  // namespace Network
