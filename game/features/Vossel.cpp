/*
 * Gives VosselConfig its field list, which is empty here.
 */
#include "game/features/Vossel.hpp"

namespace PellucorGames::VosselModule {

FIELDS(VosselConfig)

}  // namespace PellucorGames::VosselModule
