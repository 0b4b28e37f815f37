/*
 * Lists the enumerators of the two start-up enums for the engine's tables, in the order of their
 * values.
 */
#include "game/foundation/InitializationResult.hpp"

#include "engine/core/Table.hpp"

namespace PellucorGames::Jorbitt {

ENUMERATION(InitializationResult, Initialized, FailedToInitialize, Initializing, NotInitialized)
ENUMERATION(FailureReason, Unknown, Disabled, Timeout, ThirdParty, NoInternet, InvalidConfig, InEditor, NoService)

}  // namespace PellucorGames::Jorbitt
