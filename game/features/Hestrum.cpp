/*
 * Gives HestrumConfig its field list, which is empty here.
 */
#include "game/features/Hestrum.hpp"

namespace PellucorGames::HestrumModule {

FIELDS(HestrumConfig)

}  // namespace PellucorGames::HestrumModule
