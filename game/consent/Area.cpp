/*
 * Gives the privacy areas the names that the log shows.
 */
#include "game/consent/Area.hpp"

#include "engine/core/Table.hpp"

namespace Core {

ENUMERATION(Area, Safe, EuropeEconomicArea, California)

}  // namespace Core
