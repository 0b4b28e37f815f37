#include "game/debug/Orvane.hpp"

namespace PellucorGames::OrvaneModule {

FIELDS(OrvaneConfig)

}  // namespace PellucorGames::OrvaneModule
